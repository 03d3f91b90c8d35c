/*
 * Drives the agenda in a browser against a back end whose data the test holds as shop. So it can
 * read what a booking saved, and change appointments behind the page's back to see what the page
 * does with them. Days are chosen by their buttons, and where the list then stands is judged by
 * the rows really visible on the screen, not by what is in the document.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { addMonths, companyDate, weekOf } from '../src/core/calendar';
import { COSTA_RICA } from '../src/core/config';
import { button, PHONE, signIn, TABLET } from './browser';
import { journey } from './journey';

journey(
  'an appointment is booked while the patient is on the telephone, in ten taps',
  async (page, { shop }) => {
    const today = companyDate({ country_id: COSTA_RICA });
    const patient = 'Gabriela Brenes Segura';
    // Only what goes through tap counts, not the way to the agenda or typing the name.
    let taps = 0;
    const tap = async (name: string) => {
      taps += 1;
      await button(page, name).click();
    };
    await signIn(page);
    await button(page, 'Menu').click();
    await button(page, 'Médico').click();
    await button(page, 'Citas').click();
    await page.getByText('Desde: ').first().waitFor();

    await tap('Agregar');
    await tap('Paciente');
    await page.getByPlaceholder('Buscar...').fill('gabriela brenes');
    await tap(patient);
    await tap('Agregar');
    await tap('Consulta general primera vez');
    await tap('Fecha de inicio: hora');
    await tap('10 AM');
    await tap('Confirmar');
    await tap('Guardar');
    await tap('Aceptar');
    expect(taps).toBe(10);
    const saved = shop.appointments.at(-1);
    expect(saved).toMatchObject({ start_date: `${today} 10:00:00`, end_date: `${today} 11:00:00` });
    expect(shop.customers.find(({ id }) => id === saved?.client_id)?.name).toBe(patient);

    // Somebody else books an earlier one: what a finger may be on its way to stays where it is.
    const cards = page.getByText(`Desde: ${today.split('-').reverse().join('/')}`).filter({ visible: true });
    const texts = async () => (await cards.allInnerTexts()).slice(0, 3);
    await cards.first().waitFor();
    const before = await texts();
    const offered = page.getByRole('list').getByRole('button');
    // It has to be one that can still be confirmed, as its menu is expected to offer 'Confirmar
    // cita'.
    const waiting = shop.appointments.find(
      ({ company_id, start_date, is_active, is_started, is_confirm }) =>
        company_id === 1 && start_date.startsWith(today) && is_active && !is_started && !is_confirm,
    );
    if (!saved || !waiting) throw new Error('nobody waits');
    // On the days before others came for the same.
    waiting.title = 'Vacuna';
    // A new scene takes no tap at first: a click that is tried again would scroll the list.
    await button(page, 'Opciones de Vacuna').dispatchEvent('click');
    const entries = await offered.allInnerTexts();
    expect(entries.join()).toContain('Confirmar cita');
    // Both changes touch what is on the screen: one the appointment whose menu is open, the other
    // the order, as 06:10 comes before the 10:00 just booked. Menu and first three cards must stay
    // as they are until 'Ver los cambios' is pressed.
    waiting.is_confirm = 1;
    shop.appointments.push({ ...saved, id: shop.nextId(), start_date: `${today} 06:10:00` });
    await page.getByText('Ver los cambios').waitFor();
    expect(await offered.allInnerTexts()).toEqual(entries);
    await page.keyboard.press('Escape');
    expect(await texts()).toEqual(before);
    await button(page, 'Ver los cambios').click();
    await page.getByText('6:10 AM').waitFor();

    // The chosen day is the one that is booked.
    const [other] = weekOf(today).slice(-1);
    await page
      .getByRole('button', { name: new RegExp(`^${Number(other.slice(8))} de `) })
      .first()
      .click();
    await button(page, 'Agregar').click();
    await page.getByText(other.split('-').reverse().join('-')).first().waitFor();
  },
  { edition: 3 },
);

/** The rows in sight from the top: where each one's first line stands, and what it says. */
const inSight = async (page: Page) => {
  const rows = await page.getByText(/^(Desde: |No posee)/).evaluateAll((lines) =>
    lines.map((line) => {
      const { left, top } = line.getBoundingClientRect();
      // Asks what is drawn 2 px right of and 5 px below the line's corner. Under a header that is
      // another element, and outside the window null, so such rows don't count.
      const shows = line.contains(document.elementFromPoint(left + 2, top + 5));
      return { top, shows, text: line.textContent ?? '' };
    }),
  );
  return rows.filter(({ shows }) => shows).sort((one, other) => one.top - other.top);
};

const openAgenda = async (page: Page, ...person: string[]) => {
  await signIn(page, ...person);
  for (const name of ['Menu', 'Médico', 'Citas']) await button(page, name).click();
};

/**
 * For 2025-03-07 this looks for '7 de ': Number drops the zero, and ^ keeps out 17 and 27.
 */
const choose = (page: Page, day: string) =>
  page
    .getByRole('button', { name: new RegExp(`^${Number(day.slice(8))} de `) })
    .first()
    .click();

journey(
  'a chosen day stands first with all of its appointments, also on a phone that is turned',
  async (page) => {
    await openAgenda(page, 'gerencia@tarvelo.cr', 'gerencia123');
    const [monday, , , , , , sunday] = weekOf(companyDate({ country_id: COSTA_RICA }));
    const first = () => expect.poll(async () => (await inSight(page))[0]?.text);
    for (const day of [sunday, monday]) {
      await choose(page, day);
      await first().toContain(day === sunday ? 'No posee' : day.split('-').reverse().join('/'));
      const tops = (await inSight(page)).map(({ top }) => top);
      // A row reaches to the next top, the last one to the foot of the screen: tops 300, 420 and
      // 560 on a height of 700 give 120, 140 and 140. Under 200 leaves no blank gap, over 60 no
      // overlap. The last is left out of the second check, as the edge may cut it.
      const heights = [...tops.slice(1), PHONE.height].map((top, row) => top - tops[row]);
      expect(Math.max(...heights)).toBeLessThan(200);
      expect(Math.min(...heights.slice(0, -1))).toBeGreaterThan(60);
    }
    // Monday was chosen last, so its row must still be first after the phone is turned on its side
    // and back.
    const [{ text }] = await inSight(page);
    for (const [width, height] of [
      [PHONE.height, PHONE.width],
      [PHONE.width, PHONE.height],
    ]) {
      await page.setViewportSize({ width, height });
      await first().toBe(text);
    }
  },
  { edition: 3 },
);

journey(
  'a tap on a free day books that day, however few days follow it',
  async (page) => {
    await openAgenda(page);
    for (let month = 0; month < 3; month++) await button(page, 'Siguiente').click();
    // Keeps year and month and sets the day: 2025-02-10 becomes 2025-05-10, is cut to '2025-05-'
    // and ends as 2025-05-17.
    const day = `${addMonths(companyDate({ country_id: COSTA_RICA }), 3).slice(0, 8)}17`;
    await choose(page, day);
    await page.getByText('No posee').first().waitFor();
    // The position is read only once, so the list must have come to rest, or the click would land
    // on another row.
    await page.waitForTimeout(500);
    const [{ top }] = await inSight(page);
    // Near the right edge, at the height of the row's first line: the free space has to take the
    // tap, not just the text.
    await page.mouse.click(TABLET.width - 200, top);
    await page.getByText(day.split('-').reverse().join('-')).first().waitFor();
  },
  { edition: 3, viewport: TABLET },
);
