/*
 * Drives the repair order editor and the list of orders against a simulated back end and checks
 * what was sent, stored and shown. A new order takes two steps: `addDeviceRepairOrder` checks the
 * form and opens the signature, then `sign` sends it. An order that exists already is sent by
 * `addDeviceRepairOrder` itself. Many tests queue a failure in `bench.trouble` just before a save,
 * then save again and look in `bench.shop` for duplicates or losses. Links, the clock and the
 * signature's picture are replaced, so nothing is opened or drawn, and time can be moved by hand.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { keepRepairBill } from '../../backend/deviceRepair';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { Brand } from '../api/brand';
import { addDeviceRepairOrder, type DeviceRepairOrder } from '../api/deviceRepair';
import type { Customer, Product } from '../api/pos';
import type { SceneInputs } from '../core/scenes';
import { dialogs } from '../platform/dialogs';
import { DeviceOrder, TABS } from './DeviceOrder';
import { DeviceOrders } from './DeviceOrders';

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory uses has to be lifted as well. A
 * plain constant would not be initialised yet when the mocked module is loaded.
 */
const openAddress = vi.hoisted(() => vi.fn(async (_address: string) => true));
vi.mock('../platform/links', () => ({ openAddress }));
/** Milliseconds that went by in one step. */
const later = vi.hoisted(() => ({ by: 0 }));
// Real time plus an offset. After `later.by += 60_000` the code under test believes that a minute
// went by, though no timer has run. The offset is not set back between tests, so it adds up:
// 60,000 after the first such step, 120,000 after the second.
vi.mock('../core/clock', () => ({ steadyTime: () => performance.now() + later.by }));
vi.mock('../platform/drawingPictures', () => ({ pictureOf: async () => 'iVBORsign' }));

/**
 * With `numbersAsTexts` the answers carry numbers as texts, while `bench.shop` keeps numbers. A
 * listed order therefore has `is_done: '0'`, and its id must go through `Number` before it is
 * compared with a stored one.
 */
const bench = testBackend(5, { numbersAsTexts: true });
const SAVE = 'deviceRepair/addDeviceRepairOrder';
/**
 * Read anew at each call, so it includes what went out since the last one. A request that met a
 * `drop` is in here too, although nothing was stored for it.
 */
const sent = () =>
  bench.requests.filter(({ path }) => path === SAVE).map(({ body }) => body as Record<string, unknown>);

beforeEach(async () => {
  // Forgets the recorded calls but keeps the implementation. Tests read `mock.calls[0]` or expect
  // no call, and would otherwise see the notices of earlier tests.
  openAddress.mockClear();
  await bench.signIn('gerencia@tarvelo.cr');
});

/**
 * Waits for the makes, because `fill` picks make and model by their position in the loaded list.
 * `from` decides where the editor starts: 1 opens on the repairs tab with the WhatsApp notice off.
 */
async function edit(order: DeviceRepairOrder | null = null, from: 0 | 1 = 0, company_index = 0): Promise<DeviceOrder> {
  const editor = new DeviceOrder({ order, company_index, from });
  await editor.device.brands.start();
  return editor;
}

/**
 * Builds a new list for each call, so the rows show what the back end holds now and not what an
 * earlier list had loaded.
 */
async function listed(): Promise<DeviceRepairOrder[]> {
  const { list } = new DeviceOrders();
  await list.start();
  return list.rows ?? [];
}

/**
 * A fresh copy each time. Choosing the same product twice thus passes two different objects, and
 * the order must still recognise them as one item.
 */
const product = (position = 0) => ({ ...bench.shop.products[position] }) as Product;

/**
 * The blanks around the serial number are deliberate: the form keeps them as typed, while the body
 * goes out trimmed. The make comes before the model, since position 0 counts within the models of
 * the chosen make.
 */
async function fill(editor: DeviceOrder, serial_number = '356789'): Promise<void> {
  editor.selectCustomer(bench.shop.customers[4]);
  editor.form.set('serial_number', ` ${serial_number} `);
  editor.device.selectBrand(1);
  editor.device.selectModel(0);
}

/**
 * One stroke in three steps, as a finger would make it. An order can go out without it: several
 * tests call `sign` on an empty signature.
 */
function scribble({ signature }: DeviceOrder): void {
  const canvas = { width: 300, height: 150 };
  signature.begin({ x: 20, y: 20 }, canvas);
  signature.extend({ x: 90, y: 60 }, canvas);
  signature.end();
}

/**
 * Callers start a save without awaiting it, because it may still be pending while its question is
 * open. The title is read before the button is pressed, since the answer takes the question away,
 * and `idle` lets the consequences settle before the caller goes on.
 */
async function answerQuestion(label: string): Promise<string | undefined> {
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  const { title } = dialogs.question ?? {};
  press(label);
  await idle();
  return title;
}

it('takes a telephone in: one signed order with its items and photos, and a notice to its owner', async () => {
  const before = bench.shop.repairs.length;
  const editor = await edit();
  await fill(editor);
  editor.items.selectProduct(product());
  // The same product again raises the quantity instead of adding a line, so three choices give two
  // items with quantities 2 and 1.
  editor.items.selectProduct(product());
  editor.items.selectProduct(product(1));
  editor.photos.put({ uri: 'file:a', base64: 'iVBORa' });
  editor.photos.put({ uri: 'file:b', base64: 'iVBORb' });
  editor.photos.activeImage(1);
  // Two presses at once must open the signature and send nothing yet. The same is done with `sign`
  // below, where two presses may cause one request.
  await Promise.all([editor.addDeviceRepairOrder(), editor.addDeviceRepairOrder()]);
  expect([editor.open, sent()]).toEqual(['sign', []]);
  scribble(editor);
  const saved = Promise.all([editor.sign(), editor.sign()]);
  expect(await answerQuestion('Aceptar')).toBe('Orden guardada correctamente');
  await saved;
  expect(sent()).toHaveLength(1);
  // Compares names and order with what `bodyOf` builds. `notice` and `company_index` belong to the
  // form alone and must not go out.
  expect(Object.keys(sent()[0])).toEqual(
    'id company_id title client_id device_brand_id device_model_id serial_number responsable_id observation services images is_done customer_sign'.split(
      ' ',
    ),
  );
  // The second photo was switched off by `activeImage(1)`. It still goes out, with `is_active: 0`,
  // but is not kept: the listed order further down has one photo. The pictures travel as JSON
  // texts, hence the quotes inside the quotes.
  expect(sent()[0]).toMatchObject({
    services: [{ quantity: 2 }, { quantity: 1 }],
    images: [
      { photo_url: '"iVBORa"', new: 1, is_active: 1 },
      { photo_url: '"iVBORb"', new: 1, is_active: 0 },
    ],
    is_done: 0,
    customer_sign: 'iVBORsign',
  });
  // `searchParams` turns a bare plus sign into a blank, so `+506` comes back whole only if the
  // address was encoded properly.
  const { phone, text } = Object.fromEntries(new URL(openAddress.mock.calls[0][0]).searchParams);
  expect(phone).toBe(`+506 ${bench.shop.customers[4].phone}`);
  expect(text).toContain(`*Estimado/a ${bench.shop.customers[4].name}, ${bench.shop.companies[0].name}* le saluda`);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
  expect(bench.shop.repairs.length).toBe(before + 1);
  expect((await listed())[0]).toMatchObject({ serial_number: '356789', photos: [{}], is_done: '0' });
});

it('says what is missing, one after the other, and shows where', async () => {
  const editor = await edit();
  // Starts away from the general tab, so that the first refusal has to bring the person back to
  // it.
  editor.selectTab(TABS.PHOTOS);
  const refused = async () => {
    await editor.addDeviceRepairOrder();
    return [lastToast(), Object.keys(editor.form.marks)[0], editor.tab_index];
  };
  expect(await refused()).toEqual(['¡Advertencia! / Debe de seleccionar un cliente', 'customer', TABS.GENERAL]);
  editor.selectCustomer({ ...bench.shop.customers[4], phone: null });
  editor.form.values.notice.setSendWhatsapp(true);
  // The tab is left out from here on: it stands on the general one since the first refusal and
  // would prove nothing. Each gap is closed before the next try, because a refusal names one thing
  // at a time.
  expect((await refused()).slice(0, 2)).toEqual([
    '¡Advertencia! / Para enviar por whatsapp debe de escribir un número de teléfono',
    'notice',
  ]);
  editor.form.values.notice.setSendWhatsapp(false);
  // Blanks alone count as no serial number.
  editor.form.set('serial_number', '  ');
  expect((await refused()).slice(0, 2)).toEqual([
    '¡Advertencia! / Debe de escribir el número de serie del dipositivo',
    'serial_number',
  ]);
  expect(sent()).toEqual([]);
});

it('changes only what was changed', async () => {
  const order = (await listed()).find(({ photos, device_model_id }) => photos?.length === 3 && device_model_id);
  if (!order) throw new Error('no such order');
  const stored = () => bench.shop.repairs.find(({ id }) => id === Number(order.id));
  // A deep copy, so that a save which changes the record in place can not change what it is
  // compared with.
  const before = structuredClone(stored());
  const editor = await edit(order);
  expect(editor.form.values.notice.send_whatsapp).toBe(true);
  editor.form.values.notice.setSendWhatsapp(false);
  editor.form.set('observation', 'Clave nueva: 1234');
  // For a photo that is stored already this means deletion: of three photos the last two remain,
  // which is `slice(1)` below.
  editor.photos.activeImage(0);
  void editor.addDeviceRepairOrder();
  await answerQuestion('Aceptar');
  // The items are compared apart from the rest, since their ids may come back from the form as
  // texts. `products: undefined` in the expected order does no harm, as `toEqual` ignores
  // undefined properties.
  const { products, ...after } = stored() ?? {};
  expect(after).toEqual({
    ...before,
    products: undefined,
    observation: 'Clave nueva: 1234',
    photos: before?.photos.slice(1),
  });
  expect(products?.map(({ id, observation }) => [Number(id), observation])).toEqual(
    before?.products.map(({ id, observation }) => [id, observation]),
  );
  expect(openAddress).not.toHaveBeenCalled();
});

it('finishes only when that was answered and stored', async () => {
  const order = (await listed()).find(({ products }) => products?.length === 2 && Number(products[1].is_done) === 0);
  if (!order) throw new Error('no such order');
  const editor = await edit(order, 1);
  expect([editor.tab_index, editor.form.values.notice.send_whatsapp]).toEqual([TABS.REPAIRS, false]);
  // `checkItem` toggles, so items that are finished already must be skipped or they would be
  // opened again.
  for (const [position, item] of editor.items.products.entries()) {
    if (Number(item.is_done) === 0) editor.items.checkItem(position);
  }
  void editor.addDeviceRepairOrder();
  expect(await answerQuestion('Cancelar')).toBe('Todos los items están finalizados');
  expect(sent()).toEqual([]);
  // `lost` stores the order and loses just the answer; `drop` loses the request before anything is
  // stored. The editor sees the same connection error in both cases. `times: 1` lets the following
  // request through.
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  void editor.addDeviceRepairOrder();
  await answerQuestion('Finalizar');
  expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');
  // Takes the tick off the first item. The order is no longer complete, so the next save does not
  // ask about finishing and sends `is_done: 0` after the 1 of the lost try.
  editor.items.checkItem(0);
  void editor.addDeviceRepairOrder();
  await answerQuestion('Aceptar');
  expect(sent().map(({ is_done }) => is_done)).toEqual([1, 0]);
});

it('never records a device twice, nor a picture, when the answer was lost', async () => {
  const before = bench.shop.repairs.length;
  const editor = await edit();
  await fill(editor, 'PERDIDA');
  editor.photos.put({ uri: 'file:a', base64: 'iVBORa' });
  await editor.addDeviceRepairOrder();
  scribble(editor);
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await editor.sign();
  // After a failed save the signature is still there and the form can be edited, so the person
  // need not begin again.
  expect([editor.signature.drawn, editor.form.locked]).toEqual([true, false]);
  editor.photos.put({ uri: 'file:b', base64: 'iVBORb' });
  editor.form.set('title', 'No carga');
  // Even the serial number differs from what was stored. The order can therefore not be found by
  // what the form says now, but by what was sent before.
  editor.form.set('serial_number', 'HALLADA');
  await editor.addDeviceRepairOrder();
  void editor.sign();
  await answerQuestion('Aceptar');
  const [order] = await listed();
  expect(bench.shop.repairs.length).toBe(before + 1);
  expect(order).toMatchObject({ title: 'No carga', serial_number: 'HALLADA' });
  // The second request carries the id of the stored order and so changes it. The first photo is
  // there already and goes as `new: 0` without its picture; the one added since goes as `new: 1`.
  expect(sent()[1]).toMatchObject({ id: Number(order.id), images: [{ new: 0, photo_url: '' }, { new: 1 }] });
});

it("never takes somebody else's photo for the one that did not arrive", async () => {
  const [order] = (await listed()).filter(({ is_done }) => Number(is_done) === 0);
  const stored = () => bench.shop.repairs.find(({ id }) => id === Number(order.id))?.photos ?? [];
  const before = stored().length;
  // Two people open the same order before either has saved.
  const [mine, theirs] = [await edit(order, 1), await edit(order, 1)];
  mine.photos.put({ uri: 'file:a', base64: 'iVBORa' });
  theirs.photos.put({ uri: 'file:b', base64: 'iVBORfrente' });
  // The first photo does not reach the back end. By the time of the second try the order has
  // gained one photo, but it is the other person's. Counting photos would mistake it for the
  // missing one, so the test compares the pictures themselves.
  bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await mine.addDeviceRepairOrder();
  for (const editor of [theirs, mine]) {
    void editor.addDeviceRepairOrder();
    await answerQuestion('Aceptar');
  }
  expect(
    stored()
      .slice(before)
      .map((name) => bench.shop.pictures.get(name)),
  ).toEqual(['iVBORfrente', 'iVBORa']);
});

it('tells when a photo can no longer be kept, because a lost save has deleted it', async () => {
  const [order] = (await listed()).filter(({ photos, is_done }) => photos?.length && Number(is_done) === 0);
  const stored = () => bench.shop.repairs.find(({ id }) => id === Number(order.id))?.photos.length;
  const before = Number(stored());
  const editor = await edit(order, 1);
  // Marks the stored photo for deletion. The lost save carries that out, and the second
  // `activeImage(0)` asks to keep a photo that no longer exists.
  editor.photos.activeImage(0);
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await editor.addDeviceRepairOrder();
  editor.photos.activeImage(0);
  // Whatever becomes of the next save, it can be read.
  bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await editor.addDeviceRepairOrder();
  expect([stored(), dialogs.question?.message]).toEqual([before - 1, 'Una foto que eliminó ya no se puede recuperar']);
});

/** Pauses last until the test moves them on. */
function stopTimers(): void {
  // Fakes just these two, so promises and `performance.now` go on as usual. Restoring is tied to
  // the end of the test and also happens when an expectation fails.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
}

it('waits for an order that the back end was still storing when the line broke', async () => {
  const before = bench.shop.repairs.length;
  const editor = await edit();
  await fill(editor, 'TARDE');
  await editor.addDeviceRepairOrder();
  // To the editor this looks like a broken line. The order is not in the shop yet, and the test
  // itself delivers it later.
  bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await editor.sign();
  stopTimers();
  await editor.addDeviceRepairOrder();
  void editor.sign();
  // The editor does not send again at once but looks whether the order has arrived meanwhile.
  // `vi.waitFor` moves faked timers on by itself, so it does not get stuck here.
  await vi.waitFor(() => expect(dialogs.wait).toBe('Comprobando si la orden ya se guardó'));
  await idle();
  // Stores the body of the dropped request, as if the back end had finished late. After two more
  // seconds the editor finds it, and one order is left instead of two.
  await addDeviceRepairOrder(sent()[0] as never);
  await vi.advanceTimersByTimeAsync(2000);
  await answerQuestion('Aceptar');
  expect(bench.shop.repairs.slice(before)).toMatchObject([{ serial_number: 'TARDE' }]);
});

it("moves an order to another company without the first one's people, also one whose answer was lost", async () => {
  const [order] = (await listed()).filter(({ is_done }) => Number(is_done) === 0);
  const [, second] = bench.shop.companies;
  const client = bench.shop.customers.find(({ company_id }) => company_id === second.id) as Customer;
  // Gives the order a responsible person other than the one signed in, so that the change to user
  // 4 below can be seen.
  const moved = await edit({ ...order, responsable_id: 3, responsable_name: 'Otra persona' });
  await moved.selectCompany(1);
  // Customer and responsible person belong to the first company. Moving empties the customer, puts
  // the signed-in user in charge and turns the notice off; the save is refused until a customer of
  // the new company is chosen.
  expect(moved.form.values).toMatchObject({ customer: null, user: { id: '4' }, notice: { send_whatsapp: false } });
  await moved.addDeviceRepairOrder();
  expect(lastToast()).toBe('¡Advertencia! / Debe de seleccionar un cliente');
  moved.selectCustomer(client);
  void moved.addDeviceRepairOrder();
  await answerQuestion('Aceptar');
  expect(bench.shop.repairs.find(({ id }) => id === Number(order.id))).toMatchObject({
    company_id: second.id,
    client_id: client.id,
    responsable_id: 4,
  });

  const before = bench.shop.repairs.length;
  const taken = await edit();
  await fill(taken, 'MUDADA');
  await taken.addDeviceRepairOrder();
  // The order is now stored under the first company, while the form is about to move to the
  // second. The retry has to find it where it was sent and move it, or each company would have
  // one.
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await taken.sign();
  await taken.selectCompany(1);
  taken.selectCustomer(client);
  await taken.addDeviceRepairOrder();
  void taken.sign();
  await answerQuestion('Aceptar');
  expect(bench.shop.repairs.slice(before)).toMatchObject([{ company_id: second.id, serial_number: 'MUDADA' }]);
});

it('leaves the finished order of a device alone that comes back', async () => {
  const before = bench.shop.repairs.length;
  const takeIn = async () => {
    const editor = await edit();
    await fill(editor, 'DE VUELTA');
    await editor.addDeviceRepairOrder();
    return editor;
  };
  void (await takeIn()).sign();
  await answerQuestion('Aceptar');
  const [first] = bench.shop.repairs.slice(before);
  // Finishes the first order directly in the shop and puts its bill there, as if the device had
  // been repaired and was now brought back.
  first.is_done = 1;
  keepRepairBill(bench.shop, first);
  const again = await takeIn();
  bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await again.sign();
  // A minute passes on the mocked clock, long after the dropped save. The first order matches it
  // in customer, device and serial number, yet it is finished, so the retry must create a second
  // one: `[1, 0]`.
  later.by += 60_000;
  await again.addDeviceRepairOrder();
  void again.sign();
  await answerQuestion('Aceptar');
  expect(bench.shop.repairs.slice(before).map(({ is_done }) => is_done)).toEqual([1, 0]);
});

it('never takes one device for another of the same customer', async () => {
  const before = bench.shop.repairs.length;
  const takeIn = async () => {
    const orders = new DeviceOrders();
    await orders.list.start();
    orders.add();
    // Takes the inputs that the list hands on when an order is added, instead of the bare ones of
    // `edit`. The two orders are alike down to the serial number `N/A`, and the editor must still
    // see that the first was there before.
    const editor = new DeviceOrder(bench.moves.at(-1)?.[1] as SceneInputs['addDeviceOrder']);
    await editor.device.brands.start();
    await fill(editor, 'N/A');
    await editor.addDeviceRepairOrder();
    return editor;
  };
  void (await takeIn()).sign();
  await answerQuestion('Aceptar');
  const second = await takeIn();
  bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await second.sign();
  later.by += 60_000;
  await second.addDeviceRepairOrder();
  void second.sign();
  await answerQuestion('Aceptar');
  expect(bench.shop.repairs.length).toBe(before + 2);
});

it('shows the list anew when an order is left whose answer was lost', async () => {
  const editor = await edit();
  await fill(editor, 'ABANDONADA');
  await editor.addDeviceRepairOrder();
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await editor.sign();
  // The editor was not told that the order is stored, but it may be. Leaving therefore refreshes
  // the list just as a successful save does.
  void editor.leave();
  await answerQuestion('Regresar');
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

it('closes after a save for a customer without a name, with a make that has no models', async () => {
  const editor = await edit();
  await fill(editor, 'SIN NOMBRE');
  // The back end can send null where the types promise a value, hence the casts. Neither the
  // missing name nor the missing models may stop the editor from closing after the save.
  editor.selectCustomer({ ...bench.shop.customers[4], name: null } as unknown as Customer);
  editor.device.brands.set(editor.device.list.map((brand) => ({ ...brand, models: null }) as unknown as Brand));
  expect(editor.device.models).toEqual([]);
  await editor.addDeviceRepairOrder();
  void editor.sign();
  await answerQuestion('Aceptar');
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

it.each([
  ['empty', '¡Error al guardar la orden! / Intente nuevamente'],
  ['html', '¡Ha sucedido un error inesperado! / Intente nuevamente'],
] as const)('keeps all that was written after an answer that is %s', async (answer, told) => {
  const editor = await edit();
  await fill(editor);
  await editor.addDeviceRepairOrder();
  bench.trouble.push({ path: SAVE, answer, times: 1 });
  await editor.sign();
  // The signature is closed, and the serial number still has its blanks: the form keeps what was
  // typed, not what was sent.
  expect([lastToast(), editor.form.values.serial_number, editor.open]).toEqual([told, ' 356789 ', null]);
  expect(bench.moves).toEqual([]);
});

it('keeps make and model while their list can not be loaded, and forgets them with the company', async () => {
  const order = (await listed()).find(({ device_model_id, is_done }) => device_model_id && Number(is_done) === 0);
  if (!order) throw new Error('no such order');
  bench.trouble.push({ path: 'brand/getBrands', answer: 'drop', times: 1 });
  const editor = await edit(order);
  expect(editor.device.brands.failed).toBe(true);
  // Without this, a customer who has no telephone number would have the save refused before
  // anything is sent.
  editor.form.values.notice.setSendWhatsapp(false);
  bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await editor.addDeviceRepairOrder();
  // No list of makes is loaded, so there are no positions to derive the ids from. They come from
  // the order itself; sending null would wipe make and model.
  expect(sent()[0]).toMatchObject({
    device_brand_id: Number(order.device_brand_id),
    device_model_id: Number(order.device_model_id),
  });
  // Coming back from the screen of the makes loads the list again, and the kept ids find their
  // positions in it.
  editor.returned({ refresh_brand: 1 });
  await idle();
  expect([editor.device.brand_index, editor.device.model_index]).not.toContain(null);
  await editor.selectCompany(1);
  expect([editor.device.brand_index, editor.device.model_index, editor.items.products]).toEqual([null, null, []]);
  expect(editor.device.brands.value?.length).toBeGreaterThan(0);
});

it('hands a finished order to the register once, and deletes what was asked for', async () => {
  const orders = new DeviceOrders();
  await orders.list.start();
  const [first, second] = (orders.list.rows ?? []).filter(({ is_done }) => Number(is_done) === 0);
  const waiting = () => bench.shop.documents.filter(({ id }) => id === Number(first.id)).length;
  // Both presses ask and both are confirmed, yet the register may receive one document.
  const finished = Promise.all([orders.finishOrder(first), orders.finishOrder(first)]);
  await answerQuestion('Finalizar');
  await answerQuestion('Finalizar');
  await finished;
  expect([waiting(), lastToast()]).toEqual([1, 'Orden finalizada correctamente']);
  // The second time there is nothing left to delete.
  for (const _tries of [1, 2]) {
    const deleted = orders.deleteOrder(second);
    await answerQuestion('Eliminar');
    await deleted;
    expect(lastToast()).toBe('Orden eliminada correctamente');
  }
  const isListed = ({ id }: DeviceRepairOrder) => orders.list.rows?.some((row) => row.id === id);
  expect([first, second].map(isListed)).toEqual([true, false]);
  // Billed.
  bench.shop.documents = bench.shop.documents.filter(({ id }) => id !== Number(first.id));
  // The row in hand dates from before the order was finished, so it is marked as finished here.
  // Its document is gone from the register: there is nothing to delete, and the row leaves the
  // list with a warning.
  const late = orders.deleteOrder({ ...first, is_done: 1 });
  await answerQuestion('Eliminar');
  await late;
  expect([isListed(first), lastToast()]).toEqual([false, '¡Advertencia! / La orden ya no está en la lista']);
});

it('tells that an order is not finished after all when somebody else has added to it', async () => {
  const [order] = (await listed()).filter(({ is_done }) => Number(is_done) === 0);
  const [mine, theirs] = [await edit(order, 1), await edit(order, 1)];
  // Seen from this editor, the order consists of one item, and that one is done. The other
  // person's item is unknown here until the save.
  mine.items.clear();
  mine.items.selectProduct(product(2));
  mine.items.checkItem(0);
  theirs.items.selectProduct(product(3));
  // The order of saving matters: the unfinished item must be stored first, so that the confirmed
  // finish meets it and the order stays at `is_done: 0`.
  for (const [editor, ...labels] of [[theirs, 'Aceptar'] as const, [mine, 'Finalizar', 'Aceptar'] as const]) {
    void editor.addDeviceRepairOrder();
    for (const label of labels) await answerQuestion(label);
  }
  expect(lastToast()).toContain('¡La orden no se finalizó!');
  expect(bench.shop.repairs.find(({ id }) => id === Number(order.id))).toMatchObject({ is_done: 0 });
});

it('does not call an order deleted that was paid for while somebody wrote on it', async () => {
  const [order] = (await listed()).filter(({ is_done }) => Number(is_done) === 1);
  const editor = await edit(order);
  // A finished order whose document has left the register is billed or deleted. Clearing the items
  // and saving must then not be reported as a deletion.
  bench.shop.documents = bench.shop.documents.filter(({ id }) => id !== Number(order.id));
  editor.items.clear();
  await editor.addDeviceRepairOrder();
  expect(lastToast()).toContain('Ya se facturó o se eliminó');
  void editor.leave();
  await answerQuestion('Regresar');
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

it('opens an order as it stands now, and as it is listed without a line', async () => {
  const orders = new DeviceOrders();
  await orders.list.start();
  const [first, second] = orders.list.rows ?? [];
  const opened = async (order: DeviceRepairOrder) => {
    // Empties the list in place, since the bench goes on writing to this same array. Afterwards
    // `moves[0]` is the scene just opened, or undefined if none was.
    bench.moves.length = 0;
    await orders.open(order, 1);
    return (bench.moves[0]?.[1]?.order as DeviceRepairOrder | undefined)?.observation;
  };
  const stored = bench.shop.repairs.find(({ id }) => id === Number(first.id));
  Object.assign(stored ?? {}, { observation: 'Clave 4711' });
  expect(await opened(first)).toBe('Clave 4711');
  // When the single order can not be fetched, the listed row is opened instead. When the answer is
  // that it no longer exists, as after the next step, nothing is opened.
  bench.trouble.push({ path: 'deviceRepair/getDeviceRepairOrder', answer: 'drop', times: 1 });
  expect(await opened(second)).toBe(second.observation);
  bench.shop.repairs = bench.shop.repairs.filter(({ id }) => id !== Number(second.id));
  expect([await opened(second), lastToast()]).toEqual([undefined, '¡Advertencia! / La orden ya no está en la lista']);
});

it('brings back what was filled in when the app ended, and records no order twice', async () => {
  const before = bench.shop.repairs.length;
  stopTimers();
  /** What was typed last is on the device by then. */
  const reopen = async () => {
    // Typed values are written to the device with a delay, so time has to move before a new editor
    // stands in for the restarted app.
    await vi.advanceTimersByTimeAsync(600);
    const editor = await edit();
    await editor.resume();
    return editor;
  };
  // What the failures above have left.
  sessionStorage.clear();
  const first = await reopen();
  await first.selectCompany(1);
  first.selectCustomer(bench.shop.customers.find(({ company_id }) => company_id === 2) as Customer);
  first.form.set('serial_number', 'CORTADA');
  first.items.selectProduct(product());
  first.photos.put({ uri: 'file:a', base64: 'iVBORa' });

  const next = await reopen();
  // The editor opens with the first company, and the draft brings it to the second. A draft is
  // found by the company in which it was begun, not by the one it was moved to.
  expect([lastToast(), next.company.id]).toEqual(['Se recuperó lo que no se había guardado', '2']);
  await next.addDeviceRepairOrder();
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await next.sign();

  // This editor has sent nothing itself. That a save went unanswered must come from the draft, or
  // the order would be created a second time.
  const last = await reopen();
  last.form.set('observation', 'Sin cargador');
  await last.addDeviceRepairOrder();
  void last.sign();
  await answerQuestion('Aceptar');
  expect(bench.shop.repairs.slice(before)).toMatchObject([
    {
      serial_number: 'CORTADA',
      observation: 'Sin cargador',
      products: [{ quantity: '1' }],
      photos: [expect.any(String)],
    },
  ]);
  // A confirmed save removes the draft, so the next new order starts empty.
  expect((await reopen()).form.values.serial_number).toBe('');
});

it('a new order comes back in the company that it was begun in, when the app was ended meanwhile', async () => {
  stopTimers();
  sessionStorage.clear();
  const serialIn = async (company_index: number, typed?: string) => {
    const editor = await edit(null, 0, company_index);
    await editor.resume();
    if (typed) editor.form.set('serial_number', typed);
    await vi.advanceTimersByTimeAsync(600);
    return editor.form.values.serial_number;
  };
  await serialIn(1, 'S-1');
  // Looking in from the first company finds nothing and must also leave the other company's draft
  // alone, which is why it is read last.
  expect([await serialIn(0), await serialIn(1)]).toEqual(['', 'S-1']);
  sessionStorage.clear();
});

it('stores what stands in the form, once, when the app ended after a save without an answer', async () => {
  stopTimers();
  const [{ id }] = (await listed()).filter(({ is_done }) => Number(is_done) === 0);
  const stored = () => bench.shop.repairs.find((order) => order.id === Number(id));
  const before = structuredClone(stored());
  const reopen = async () => {
    await vi.advanceTimersByTimeAsync(600);
    const editor = await edit(
      (await listed()).find((order) => order.id === id),
      1,
    );
    await editor.resume();
    return editor;
  };
  const first = await reopen();
  first.photos.put({ uri: 'file:a', base64: 'iVBORa' });
  // The first try is stored without an answer. The second puts the old text back but does not
  // arrive, so the shop keeps `Clave 4711` while the form says otherwise.
  for (const [observation, answer] of [
    ['Clave 4711', 'lost'],
    [before?.observation ?? '', 'drop'],
  ] as const) {
    first.form.set('observation', observation);
    bench.trouble.push({ path: SAVE, answer, times: 1 });
    await first.addDeviceRepairOrder();
    await vi.advanceTimersByTimeAsync(600);
    expect(stored()?.observation).toBe('Clave 4711');
  }
  const next = await reopen();
  // The photo is stored by now and is in the draft as well; it must show up once. With two photos
  // before, there are three and not four.
  expect(next.photos.photos).toHaveLength((before?.photos.length ?? 0) + 1);
  void next.addDeviceRepairOrder();
  await answerQuestion('Aceptar');
  expect(stored()).toMatchObject({
    observation: before?.observation,
    photos: [...(before?.photos ?? []), expect.any(String)],
  });
});
