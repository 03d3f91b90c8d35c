/*
 * Exercises lists and the controls around them: scroll position, column layout, dependent choices,
 * late answers, dates and the note at the end. Several journeys measure where rows stand on the
 * screen, because a list that jumps or draws too much still shows the right texts. Others slow or
 * cut requests, or shift the clock, to bring about an order of events that is otherwise rare.
 * Pauses and polling let the layout settle before it is compared.
 */
import type { Locator } from 'playwright-core';
import { expect, vi } from 'vitest';
import { setClock } from '../scripts/clock.mjs';
import { button, named, openSale, PHONE, signIn } from './browser';
import { journey } from './journey';

journey('a list keeps its place below a form, and draws no more of its rows', async (page) => {
  const prices = page.getByText('Precio: ');
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Productos / Servicios').click();
  await button(page, 'Productos').click();
  // Waits until the row can be touched: what scrolls just after a scene has opened is lost.
  await prices.first().hover();
  await page.mouse.wheel(0, 1800);
  // The top edge of each row that is drawn at the moment, not of the whole list.
  const place = () => prices.evaluateAll((rows) => rows.map((row) => row.getBoundingClientRect().top));
  // A row within 100 pixels of the top edge shows that the list has drawn its rows for the new
  // position.
  await vi.waitFor(async () => expect(Math.min(...(await place()).map(Math.abs))).toBeLessThan(100));
  const before = await place();

  await button(page, 'Agregar').click();
  await page.getByPlaceholder('Nombre del producto').waitFor();
  // The list stays in the document below the form, and may gain at most four rows there.
  expect((await place()).length).toBeLessThan(before.length + 5);
  // The list below has a button of the same name, so only the visible one is meant. "Regresar"
  // then confirms leaving the form.
  await button(page, 'Atras').filter({ visible: true }).click();
  await button(page, 'Regresar').click();
  await page.getByPlaceholder('Nombre del producto').waitFor({ state: 'detached' });
  // Compares the number of rows as well as each position.
  expect(await place()).toEqual(before);
});

journey("the sale's tiles go on where they were when the phone is turned", async (page) => {
  await signIn(page);
  await openSale(page);
  await page.mouse.move(250, 400);
  await page.mouse.wheel(0, 900);
  await page.waitForTimeout(500);
  // Runs in the page and names the tile under a fixed point, which is then followed through the
  // turn.
  const tile = () =>
    document.elementFromPoint(250, 240)?.closest('[role="button"], button')?.getAttribute('aria-label');
  const name = (await page.evaluate(tile)) ?? 'none';
  // The short timeout lets a tile that isn't drawn yet fail quickly, so `vi.waitFor` can try again
  // within its five seconds.
  const top = async () => (await page.getByLabel(name, { exact: true }).boundingBox({ timeout: 500 }))?.y;
  await page.setViewportSize({ width: PHONE.height, height: PHONE.width });
  // After the turn the viewport is as high as the phone was wide, so a top between 0 and that
  // value is in sight.
  await vi.waitFor(async () => expect(await top()).toBeLessThan(PHONE.width), 5000);
  expect(await top()).toBeGreaterThan(0);
});

journey(
  'a list shows what a form above it has saved, for the company chosen before, and leads home',
  async (page, { shop }) => {
    const { name } = shop.companies[1];
    const company = page.getByRole('combobox', { name: 'Seleccionar compañía' });
    await signIn(page, 'gerencia@tarvelo.cr', 'gerencia123');
    await button(page, 'Menu').click();
    await button(page, 'Restaurante').click();
    await button(page, 'Mesas').click();
    // Serves both the list's own company field and the one in the form.
    const choose = () => page.getByRole('list').getByText(name, { exact: true }).click();
    await company.click();
    await choose();
    // The list must have taken the company over before the form covers it.
    await company.getByText(name).waitFor();

    await button(page, 'Agregar').click();
    await page.getByPlaceholder('Nombre').fill('Mesa del patio');
    await page.getByPlaceholder('Espacios').fill('4');
    await page.getByRole('combobox', { name: named('Compañía') }).click();
    await choose();
    await button(page, 'Guardar').click();
    await page.getByText('Mesa del patio').waitFor();
    // Saving must not set the list back to another company.
    expect(await company.innerText()).toContain(name);
    await button(page, 'Atras').click();
    await button(page, 'Menu').waitFor();
  },
  { edition: 7 },
);

journey('a small phone stays upright while somebody types', async (page) => {
  await page.setViewportSize({ width: 360, height: 600 });
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Productos / Servicios').click();
  await button(page, 'Productos').click();
  const lefts = () =>
    page.getByText('Precio: ').evaluateAll((rows) => rows.map((row) => row.getBoundingClientRect().left));
  await page.getByPlaceholder('Buscar...').fill('arroz');
  // With a single row, the comparison of left edges below would prove nothing.
  await vi.waitFor(async () => expect((await lefts()).length).toBeGreaterThan(1));
  // The keyboard comes up.
  await page.setViewportSize({ width: 360, height: 300 });
  // Typing goes on in the search field, so the list has a reason to draw itself again.
  await page.keyboard.type(' ');
  await page.waitForTimeout(700);
  // One common left edge means one column; a layout for a turned phone with two would give two
  // values.
  expect(new Set(await lefts()).size).toBe(1);
});

journey('what is chosen once more keeps what hangs on it', async (page) => {
  const open = async (section: string, list: string, add: string) => {
    for (const name of ['Menu', section, list, add]) await button(page, name).click();
  };
  // Names match in part, so "Categoría" also finds "Sub Categoría"; `first` relies on the main
  // field coming first.
  const field = (name: string) => page.getByRole('combobox', { name }).or(page.getByRole('button', { name })).first();
  const choose = async (name: string, choice = 0) => {
    await field(name).click();
    await page.locator('[aria-modal="true"] [aria-selected]').nth(choice).click();
    // The next field can't be clicked while the window is still closing over it.
    await page.locator('[aria-modal="true"]').waitFor({ state: 'detached' });
  };
  await signIn(page);
  await open('Productos / Servicios', 'Productos', 'Agregar');
  // Each call takes the first option, so the third picks the same category as the first. The
  // subcategory chosen in between must not fall back to "Seleccione".
  for (const name of ['Categoría', 'Sub Categoría', 'Categoría']) await choose(name);
  expect(await field('Sub Categoría').innerText()).not.toContain('Seleccione');
  // Leaves the form, confirms that, and then leaves the list, because `open` starts at home.
  await button(page, 'Atras').click();
  await button(page, 'Regresar').click();
  await button(page, 'Atras').click();

  await open('Contactos', 'Clientes', 'Agregar');
  for (const name of ['Provincia', 'Cantón', 'Provincia']) await choose(name);
  expect(await field('Cantón').innerText()).not.toContain('Seleccione');
});

journey('a wrong choice on a slow line can be taken back at once', async (page, { trouble }) => {
  await signIn(page);
  for (const name of ['Menu', 'Facturación Electrónica', 'Recepción de documentos']) await button(page, name).click();
  const state = page.getByRole('combobox', { name: 'Estado' });
  const choose = async (name: string) => {
    await state.click();
    await page.getByRole('list', { name: 'Estado' }).getByRole('button', { name }).click();
  };
  trouble.push({ path: '', delay: 1500, times: 1 });
  for (const name of ['Pendientes', 'Todos']) await choose(name);
  // Two seconds outlast the delay of 1.5, so a late answer to the first choice would have had time
  // to replace the second.
  await page.waitForTimeout(2000);
  await expect.poll(() => state.innerText()).toContain('Todos');
});

journey('the calendar over a list shows the day of its rows, also after midnight', async (page, { trouble }) => {
  await signIn(page);
  for (const name of ['Menu', 'Ventas', 'Lista de cobros']) await button(page, name).click();
  await page.getByText('Saldo: ').first().waitFor();
  const day = page.locator('button[aria-selected="true"]');
  const before = await day.getAttribute('aria-label');
  // No limit is given, so the list can't load again and keeps the rows of the day before.
  trouble.push({ path: 'collection/', answer: 'drop' });
  // 24 × 60 × 60 × 1000 is one day in milliseconds.
  await page.evaluate(setClock, 24 * 60 * 60 * 1000);
  await button(page, 'Buscar').click();
  await page.getByPlaceholder('Buscar factura').waitFor();
  // The rows are still the old ones, so the marked day must not move on with the clock.
  expect(await day.getAttribute('aria-label')).toBe(before);
});

journey('a typed date moves the other one only if it must', async (page) => {
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Ventas').click();
  await button(page, 'Histórico de ventas').click();
  await button(page, 'Buscar').click();
  const [from, to] = [page.getByLabel('Desde'), page.getByLabel('Hasta')];
  await from.fill('2026-11-01');
  await to.focus();
  // The first "1" of the month would be January.
  await page.keyboard.type('11112026', { delay: 100 });
  await to.blur();
  // The finished date lies after the first one, which therefore stays, even though January on the
  // way lay before it.
  expect([await from.inputValue(), await to.inputValue()]).toEqual(['2026-11-01', '2026-11-11']);
  await to.focus();
  await page.keyboard.type('10102026', { delay: 100 });
  // 10 October lies before 1 November, so the start has to move along this time.
  await vi.waitFor(async () => expect(await from.inputValue()).toBe('2026-10-10'));
});

journey("the note at a list's end lets no tap through, and lies over no menu", async (page, { shop }) => {
  // Copies of one user, each with an id (1000 to 1054) and token of its own, so they count as
  // different people and make the list long.
  const people = Array.from({ length: 55 }, (_, place) => ({ ...shop.users[0], id: 1000 + place, token: `t${place}` }));
  shop.users.push(...people);
  await signIn(page);
  // The rows of a long list find their places while it jumps: a busy machine would end a click on another one.
  const press = (target: Locator) => target.press('Enter');
  const toTheEnd = async () => {
    for (const name of ['Menu', 'Configuración', 'Usuarios']) await button(page, name).click();
    await press(button(page, 'Ver más'));
  };
  // By itself it goes after three seconds, which a busy machine may need for one tap.
  await page.evaluate(() => {
    // The original is kept first, or the replacement would call itself without end. Timers of
    // exactly 3000 milliseconds are never started; others run as usual. This has to be in place
    // before the note appears.
    const { setTimeout } = window;
    Object.assign(window, { setTimeout: (run: () => void, time = 0) => (time === 3000 ? 0 : setTimeout(run, time)) });
  });
  await toTheEnd();
  const note = page.getByRole('alert');
  await note.click();
  await note.waitFor({ state: 'detached' });
  // A tap that went through the note would have opened the menu of the row below it.
  expect(await page.getByRole('list').count()).toBe(0);

  await button(page, 'Atras').click();
  await toTheEnd();
  await note.waitFor();
  await press(page.getByRole('button', { name: /^Opciones de/ }).last());
  // With its timer switched off, the note can have gone only because the menu opened.
  await note.waitFor({ state: 'detached' });
});
