/*
 * Runs `Reception` with its real pages against a simulated back end. `open()` sets an order to a
 * step, opens it and shows its page; the tests then compare `order`, the copy that the pages
 * change, with `stored`, the back end's own record. Faults are queued in `bench.trouble`,
 * navigation is read from `bench.moves`, and questions are answered with `press`. A call that ends
 * in a question must not be awaited before it is answered, or the test would hang.
 */
import { beforeEach, expect, it } from 'vitest';
import { dice } from '../../../backend/dice';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { whole } from '../../api/answers';
import type { RepairOrder } from '../../api/workshop/records';
import { dialogs } from '../../platform/dialogs';
import { openOrder, renewOrder } from '../order';
import { Reception } from './Reception';
import { receptionPages, startPage } from './receptionPages';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

const received: RepairOrder[] = [];
// Emptied in place, because the callback given to `Reception` pushes into this same array.
beforeEach(() => void received.splice(0));

/** The reception of an order at a step, and what the back end has of it. */
async function open(current_step = 11) {
  const stored = bench.shop.garage.orders.find(
    ({ status_id }) => status_id === 1,
  ) as (typeof bench.shop.garage.orders)[0];
  // The step has to be set before `openOrder`, since `startPage` picks the page by the step of the
  // opened order.
  Object.assign(stored, { current_step });
  const order = await openOrder(stored.company_id, stored.id);
  const pages = receptionPages(order);
  const reception = new Reception(order, pages, (done) => void received.push(done), startPage(pages, order));
  reception.show();
  // Showing a page may note its step at the back end; this waits until that is done.
  await idle();
  return { order, pages, reception, stored };
}

// Step 10 belongs to no page: `startPage` falls back to the details, and showing them stores their
// step, 2. Steps 12 and 7 show the details as well but keep their step, because such an order is
// no longer open.
it.each([
  [11, 'Cliente', 11],
  [9, 'Daños', 9],
  [6, 'Firma', 6],
  [0, 'Detalles', 2],
  [10, 'Detalles', 2],
  [50, 'Detalles', 2],
  [12, 'Detalles', 12],
  [7, 'Detalles', 7],
])('opens an order at step %i on "%s" and leaves it at %i', async (step, name, after) => {
  const { reception, stored } = await open(step);
  expect([reception.name, stored.current_step, reception.open]).toEqual([name, after, ![7, 12].includes(step)]);
});

it('offers the clients anew, with the plate as it is by now, each time they are shown', async () => {
  const { order, reception } = await open(11);
  const plates = () => bench.requests.flatMap(({ path, body }) => (path === 'client/search' ? body : []));
  // Opening at step 11 already shows the clients, so earlier searches are counted and cut off
  // below. What remains must be exactly one, with the new plate.
  const before = plates().length;
  reception.select(1);
  order.vehicle.plaque = 'TLR-200';
  reception.select(0);
  await idle();
  expect(plates().slice(before)).toEqual([expect.objectContaining({ plaque: 'TLR-200' })]);
});

it('loses nothing and never stores an older copy, however quickly pages change and lines break', async () => {
  for (let seed = 1; seed <= 12; seed++) {
    const roll = dice(seed * 7919);
    const { order, pages, reception, stored } = await open();
    const { Detalles } = pages;
    for (let move = 0; move < 40; move++) {
      // Different at each move, so an older copy that overtakes a newer one shows in the
      // comparison.
      const word = `${seed}-${move}`;
      const paths = ['order/update_order_basic_data', 'vehicle/update'];
      if (roll(3) === 0) {
        // Without an answer named, the request is merely delayed, which lets later ones overtake
        // it.
        const answer = ([undefined, 'drop', 'lost', 'error'] as const)[roll(4)];
        bench.trouble.push({ path: paths[roll(2)], delay: roll(12), answer, times: 1 });
      }
      const change = [
        () => Detalles.page.setOrder({ damages: word }),
        () => Detalles.page.setOrder({ message: word }),
        () => Detalles.page.set({ chassis: word }),
        () => Detalles.page.setKilometers(String(move)),
      ][roll(4)];
      change();
      // Changes to any of the eight pages without waiting, so saves of several pages overlap.
      reception.select(roll(8));
      if (roll(4) === 0) await new Promise((resolve) => setTimeout(resolve, roll(15)));
    }
    reception.select(2);
    await idle();
    // The line is whole again before leaving: whatever failed on the way must be made good by
    // `back()`. The moves are cleared so that only this departure is compared.
    bench.trouble.length = 0;
    bench.moves.length = 0;
    await reception.back();
    expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
    const { damages, message, kilometers, vehicle } = order;
    expect(stored).toMatchObject({ damages, message, kilometers });
    expect(stored.vehicle.chassis).toBe(vehicle.chassis);
    // The last page may have been noted without an answer: the next look at the order brings its step.
    await renewOrder(order);
    expect(order.current_step).toBe(stored.current_step);
  }
});

it('is left without its last changes only when the person says so', async () => {
  const { order, pages, reception } = await open();
  pages.Detalles.page.setOrder({ damages: 'Golpe atrás' });
  // No `times` here, so the fault also meets the second attempt to leave.
  bench.trouble.push({ path: 'order/', answer: 'drop' });
  // Not awaited: it ends only when the question is answered.
  const leaving = reception.back();
  await idle();
  expect([dialogs.question?.title, bench.moves]).toEqual(['¡No se pudo guardar todo!', []]);
  press('Quedarse');
  await leaving;
  // Staying moves nowhere and keeps the change in the order, so it can still be saved.
  expect([bench.moves, order.damages]).toEqual([[], 'Golpe atrás']);
  const again = reception.back();
  await idle();
  press('Salir');
  await again;
  expect(bench.moves[0]).toEqual(['back']);
});

it('is authorised only when the back end has it, and then offers the e-mail', async () => {
  const { order, reception, stored } = await open(6);
  order.client.email = '';
  bench.trouble.push({ path: 'order/', answer: 'drop' });
  await reception.authorize();
  // The step in memory must not run ahead of the back end: both remain at 6, and nobody is told
  // that the order was received.
  expect([order.current_step, stored.current_step, received]).toEqual([6, 6, []]);
  expect(lastToast()).toContain('¡Error de conexión!');
  bench.trouble.length = 0;
  const done = reception.authorize();
  // A second tap while the first is under way must neither ask twice nor report the order twice.
  void reception.authorize();
  await idle();
  // Step 12 is stored before the e-mail question is answered, so the authorisation does not depend
  // on the answer.
  expect([stored.current_step, dialogs.questions.length]).toEqual([12, 1]);
  press('No enviar');
  await done;
  expect(received).toEqual([order]);
});

it('attaches a client of the order’s company, and a style, only when the back end has them', async () => {
  const { order, pages, stored } = await open();
  const { Cliente, Estilo } = pages;
  await Cliente.page.list.start();
  const client = Cliente.page.list.rows?.find(({ id }) => id !== order.client.id) ?? {};
  const { id: before } = order.client;
  bench.trouble.push({ path: 'order/add_client', answer: 'drop', times: 1 });
  // Tried twice: the first attempt is dropped on the line, the second reaches the back end, which
  // refuses the unknown client. The message checked is that of the second.
  await Cliente.page.attach({ ...client, id: 999_999 });
  await Cliente.page.attach({ ...client, id: 999_999 });
  expect([order.client.id, lastToast()]).toEqual([before, '¡Ha sucedido un error inesperado! / Intente nuevamente']);
  // A bare file name becomes a full address in the order, so the picture can be shown without
  // opening the order again.
  await Cliente.page.attach({ ...client, photo_url: 'ana.png' });
  expect([order.client.photo_url, stored.client.id]).toEqual([`${bench.url}/upload/customer/ana.png`, client.id]);

  await Estilo.page.styles.start();
  // `whole` makes a number of the order's style before comparing; a differing type would let the
  // present style pass for another.
  const style = Estilo.page.styles.value?.find(({ id }) => id !== whole(order.vehicle.style_id));
  if (!style) throw new Error('no style');
  const { style_name } = order.vehicle;
  bench.trouble.push({ path: 'vehicle/update', answer: 'error', times: 1 });
  await Estilo.page.select(style);
  expect(order.vehicle.style_name).toBe(style_name);
  // A style without a picture leaves an empty text, not null and not the picture of the style
  // before.
  await Estilo.page.select({ ...style, photo_url: null });
  expect(order.vehicle).toMatchObject({ style_id: style.id, style_name: style.name, style_photo_url: '' });
  expect(stored.vehicle.style_id).toBe(style.id);
});

it.each(['lost', 'garbled'] as const)(
  'shows the client and the style that the order has after an answer was %s',
  async (answer) => {
    const { order, pages, stored } = await open();
    const { Cliente, Estilo } = pages;
    await Promise.all([Cliente.page.list.start(), Estilo.page.styles.start()]);
    const client = Cliente.page.list.rows?.find(({ id }) => id !== order.client.id);
    const style = Estilo.page.styles.value?.find(({ id }) => id !== whole(order.vehicle.style_id));
    if (!client || !style) throw new Error('nothing to choose');
    // The back end carries out both changes and only the answers are spoilt, once each. The page
    // must find out what holds and show no error.
    for (const path of ['order/add_client', 'vehicle/update']) bench.trouble.push({ path, answer, times: 1 });
    await Cliente.page.attach(client);
    await Estilo.page.select(style);
    expect([order.client.id, order.vehicle.style_name, lastToast()]).toEqual([client.id, style.name, '']);
    expect([stored.client.id, stored.vehicle.style_id]).toEqual([client.id, style.id]);
  },
);

it('forgets the model of another brand and the contact of another insurer', async () => {
  const { order, pages } = await open();
  const { page } = pages.Detalles;
  page.set({ model_id: 5, model_name: 'Hilux', insurance_policy_id: 1, insurance_contact_id: 12 });
  // Opens the list of brands, which decides what the following `select` sets; the choice closes it
  // again.
  page.pickBrand();
  page.select({ id: 2, name: 'Hyundai' });
  expect([order.vehicle.brand_name, order.vehicle.model_id, order.vehicle.model_name]).toEqual(['Hyundai', 0, '']);
  expect(page.picker).toBeNull();
  await page.selectInsurancePolicy({ id: 2, name: '' });
  expect([order.vehicle.insurance_policy_id, order.vehicle.insurance_contact_id]).toEqual([2, 0]);
  // Everything but the digits is dropped, the point too: 12.5 becomes 125. An empty text gives
  // null rather than 0, so "unknown" stays apart from a real reading.
  page.setKilometers('12.5 km');
  expect(order.kilometers).toBe(125);
  page.setKilometers('');
  expect(order.kilometers).toBeNull();
});

it('tells of an amount that could be misread, and stores none', async () => {
  const { pages, reception, stored } = await open();
  const { page } = pages.Detalles;
  reception.select(reception.names.indexOf('Detalles'));
  // As typed bit by bit. The last could mean 150 or 150 thousand, so it is kept in `unread` and
  // the stored amount remains empty, without the 150 readable a moment before. Two decimals, as in
  // 7500.50, leave no doubt.
  for (const text of ['150', '150.00', '150.000']) page.typePaid('deductible', text);
  page.typePaid('demerito', '7500.50');
  await reception.back();
  expect(page.unread).toEqual({ deductible: '150.000', demerito: '' });
  expect(stored.vehicle).toMatchObject({ deductible: '', demerito: '7500.50' });
  page.typePaid('deductible', '150000');
  // The elements are worked out from left to right, so the stored amount is read after the save
  // has ended.
  expect([page.unread.deductible, await page.save(), stored.vehicle.deductible]).toEqual(['', true, '150000']);
});

it('asks before a known vehicle gets another plate: it may be another client’s', async () => {
  const { orders, vehicles } = bench.shop.garage;
  // The back end's orders share one vehicle object, so a new plate on one of them shows on the
  // others and in `known`.
  const known = vehicles.find((vehicle) => orders.filter((order) => order.vehicle === vehicle).length > 1);
  const [before, stored] = orders.filter(({ vehicle }) => vehicle === known);
  const plaque = known?.plaque ?? '';
  const order = await openOrder(stored.company_id, stored.id);
  const { page } = receptionPages(order).Detalles;
  const correct = async (text: string, answer?: string) => {
    page.typePlaque(text);
    // Two saves at once must lead to one question: `mayRename` keeps the pending one by the
    // order's id, and the second save waits for the same answer.
    const saving = Promise.all([page.save(), page.save()]);
    await idle();
    expect(dialogs.questions.length).toBe(answer ? 1 : 0);
    if (answer) {
      // The name comes from another order of the vehicle, as `otherOrders` leaves out the one
      // being asked about.
      expect(dialogs.question?.message).toContain(before.client.name);
      press(answer);
    }
    expect(await saving).toEqual([true, true]);
    return [page.plaque, known?.plaque];
  };
  // Declining is no failed save: it answers true and puts the old plate back on the page.
  expect(await correct('NUE-100', 'No cambiar')).toEqual([plaque, plaque]);
  expect(await correct('NUE-100', 'Cambiar')).toEqual(['NUE-100', 'NUE-100']);
  // Differs from NUE-100 only in case and hyphen, which `isSameText` takes for the same plate, so
  // it is stored without a question.
  expect(await correct('nue100')).toEqual(['nue100', 'nue100']);
  bench.trouble.push({ path: 'order/search', answer: 'drop' });
  page.typePlaque('NUE-200');
  // When the search for other orders fails nobody can be asked, so the save fails too: the typed
  // text stays on the page and the stored plate is untouched.
  await expect(page.save()).rejects.toThrow();
  expect([page.plaque, known?.plaque]).toEqual(['NUE-200', 'nue100']);
});
