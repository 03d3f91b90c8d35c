/*
 * Plays a doctor's visit from the agenda to the register: the appointment is started, an allergy,
 * measurements, a diagnosis, a procedure and a prescription are entered, and the finished
 * consultation is opened in the sale. The total seen by the doctor must be the one in the cart.
 * All along, console messages and request addresses are gathered in `said`, to prove at the end
 * that neither they nor the browser's storage hold the patient's data.
 */
import { expect } from 'vitest';
import { companyDate } from '../src/core/calendar';
import { COSTA_RICA } from '../src/core/config';
import { button, openSale, signIn } from './browser';
import { journey } from './journey';

const FINDING = 'Migraña con aura';

journey(
  'a doctor starts a consultation from the agenda, writes it, and it waits at the register',
  async (page, { shop }) => {
    // Any active appointment of the first company will do, as long as nobody has started it.
    const visit = shop.appointments.find(
      ({ company_id, is_active, is_started }) => company_id === 1 && is_active && !is_started,
    );
    const patient = shop.customers.find(({ id }) => id === visit?.client_id);
    if (!visit || !patient) throw new Error('nobody waits');
    const today = companyDate({ country_id: COSTA_RICA });
    // The visit is moved to today in the company's own calendar and given to user 1, with a title
    // that the agenda's button can be found by. This has to happen before the app loads the
    // agenda.
    Object.assign(visit, {
      responsable_id: 1,
      title: 'Dolor de cabeza',
      start_date: `${today} 07:00:00`,
      end_date: `${today} 07:30:00`,
    });
    // Listening starts before signing in, so that nothing said or requested on the way is missed.
    const said: string[] = [];
    page.on('console', (message) => said.push(message.text()));
    page.on('request', (request) => said.push(request.url()));

    await signIn(page);
    await button(page, 'Menu').click();
    await button(page, 'Médico').click();
    await button(page, 'Citas').click();
    // A new scene takes no tap at first: a click that is tried again would scroll the list.
    await button(page, 'Opciones de Dolor de cabeza').dispatchEvent('click');
    await page.getByText('Empezar Consulta').click();

    await page.getByRole('tab', { name: 'Ant Clínicos' }).click();
    await page.getByPlaceholder('Alergia').fill('Polen');
    // A double tap adds it once, and asks for no other.
    await page.getByRole('group', { name: 'Alergias' }).getByRole('button', { name: 'Agregar' }).dblclick();
    await page.getByText('Polen').waitFor();
    // A second tap that got through would find the field already emptied and ask for an allergy.
    expect(await page.getByText('¡Debe de escribir una alergia!').count()).toBe(0);

    await page.getByRole('tab', { name: 'Consulta', exact: true }).click();
    await page.getByLabel('Altura').fill('170');
    await page.getByLabel('Peso').fill('70,5');
    // The body mass index: 70.5 kg over 1.70 m squared, 2.89, gives 24.39. It also shows that the
    // comma in the weight was understood.
    await page.getByText('24.39').waitFor();
    await page.getByRole('tab', { name: 'Diagnóstico' }).click();
    const add = (list: string) => page.getByRole('group', { name: list }).getByRole('button', { name: 'Agregar' });
    await add('Diagnósticos').click();
    await page.getByLabel('Título', { exact: true }).fill(FINDING);
    await page.getByRole('dialog', { name: 'Diagnóstico' }).getByRole('button', { name: 'Agregar' }).click();
    await page.getByText(`• ${FINDING}`).waitFor();
    await add('Procedimientos médicos').click();
    await page.getByRole('dialog', { name: 'Servicios' }).getByText('Certificado médico laboral').click();
    await add('Receta de medicamentos').click();
    await page.getByLabel('Nombre del medicamento').fill('Jarabe');
    await page.getByLabel('Cantidad', { exact: true }).last().fill('2,2');
    // One step down takes off a whole unit and keeps the fraction: 2.2 becomes 1.2, without the
    // long tail that subtracting such numbers can leave.
    await button(page, 'Menos Cantidad').click();
    await page.getByRole('dialog', { name: 'Receta médica' }).getByRole('button', { name: 'Agregar' }).click();
    await page.getByText('• 1.2 Jarabe').waitFor();
    // The label and its amount are separate texts, so the amount is read from the element around
    // them. It must be taken before the consultation is finished and its screen left.
    const total = await page
      .getByText(/^Total: /)
      .locator('..')
      .innerText();
    await button(page, 'Finalizar').click();
    // By now the page can hold two buttons of this name, and the later one confirms.
    await button(page, 'Finalizar').last().click();
    await button(page, 'Aceptar').click();

    await button(page, 'Atras').click();
    await openSale(page);
    await page.getByRole('tab', { name: 'Consultas' }).last().click();
    await button(page, `Consulta #${visit.id}`).click();
    // The label is cut off, because the cart shows the bare amount.
    await expect.poll(() => page.getByTestId('cart-total').innerText()).toBe(total.replace(/^Total:\s*/, ''));

    // Nothing of it stays on the device, or in what others may read.
    const kept = await page.evaluate(() =>
      JSON.stringify([{ ...localStorage }, { ...sessionStorage }, history.state, location.href]),
    );
    for (const secret of [patient.name, patient.identification, FINDING])
      expect([...said, kept].join()).not.toContain(secret);
  },
  { edition: 3 },
);
