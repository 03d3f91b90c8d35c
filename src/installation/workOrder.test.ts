/*
 * Drives WorkOrder and InstallationOrders against a running test back end, from filling in a form
 * to what is stored in the end. The orders live on a second back end, `service`, apart from the
 * one that signs people in, so a test can look at each one's requests. Entries in
 * `service.trouble` spoil the answer to a path: after 'lost' the order is stored though the answer
 * fails, after 'drop' it never arrived. Dialogs are answered through `press`, the camera is
 * replaced, and time is moved by hand. Both stores outlive a single test, which is why most tests
 * use order numbers of their own.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { type Backend, startBackend } from '../../backend/server';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { SentInstallation } from '../api/installation';
import { AppConfig } from '../core/config';
import { keptDrafts } from '../core/formDrafts';
import { dialogs } from '../platform/dialogs';
import { InstallationOrders } from './InstallationOrders';
import { plans } from './orderService';
import { CATEGORIES } from './record';
import { WorkOrder } from './WorkOrder';

/** Milliseconds that went by in one step. */
const later = vi.hoisted(() => ({ by: 0 }));
// Vitest lifts this mock above the imports, so `later` has to come from `vi.hoisted` to exist by
// then. Adding to `later.by` ages an attempt without any waiting.
vi.mock('../core/clock', () => ({ steadyTime: () => performance.now() + later.by }));

/** The camera never comes back: the system has ended the app behind it. */
vi.mock('../platform/photos', () => ({
  pickPhoto: () => new Promise(() => undefined),
  // What the next start of the app finds: the photo taken while the app was gone, which `resume`
  // puts into the place that was asked for.
  pendingPhoto: async () => ({ uri: 'file:pendiente', base64: 'iVBORpendiente' }),
}));
const bench = testBackend();
const FOLDER = 'pos_apiMerontel/public/api/';
const SAVE = `${FOLDER}addOrder`;

/** The orders are kept on a host of their own. */
let service: Backend;
beforeAll(async () => {
  service = await startBackend({ numbersAsTexts: true, products: 1, priceListEntries: 1 });
  AppConfig.INSTALLATION_SERVICE = `${service.url}/`;
});
afterAll(() => service.close());

beforeEach(async () => {
  // Emptied in place, because the back end goes on using the same arrays.
  service.trouble.length = 0;
  service.requests.length = 0;
  await bench.signIn('instalaciones@tarvelo.cr');
  // Cleared after the sign-in, whose own requests would otherwise count in the test that expects
  // none.
  bench.requests.length = 0;
});
// Here rather than at the end of a test, so that a failing one doesn't leave its fake clock to the
// next.
afterEach(() => void vi.useRealTimers());

/**
 * Bodies of all saves that were asked for, also of those that were dropped and left nothing in the
 * store.
 */
const sent = () => service.requests.filter(({ path }) => path === SAVE).map(({ body }) => body as SentInstallation);
const inventoryOf = (body: SentInstallation) => JSON.parse(body.tecnico_inventario);
const consumablesOf = (body: SentInstallation) => JSON.parse(body.tecnico_consumibles);
const withNumber = (number: string) => service.shop.installations.filter(({ order_number }) => order_number === number);

/**
 * Loads an order without looking for a draft; `reopen` further down does both.
 */
async function open(id: number): Promise<WorkOrder> {
  const order = new WorkOrder(id);
  await order.loading.start();
  return order;
}

/**
 * The name is in the address and in the picture, so a test can tell which photo ended up where.
 */
const photo = (name: string) => ({ uri: `file:${name}`, base64: `iVBOR${name}` });

/**
 * The least that passes `missing`: one box with its two serials, a plan without internet devices,
 * and one photo in each category.
 */
function fill(order_number: string): WorkOrder {
  const order = new WorkOrder(0);
  const { form } = order;
  form.set('order_number', order_number);
  form.set('customer_identification', '104560789');
  form.set('order_type_index', 0);
  order.selectQuantity(1);
  order.selectPlan({ nombre: 'TV Básico', is_internet: '0', is_lfi: '0' });
  order.setSerial('stb', 0, 'STB1');
  order.setSerial('smartcard', 0, 'SC1');
  for (const { key } of CATEGORIES) order.putPhoto(key, 0, photo(key));
  return order;
}

/** Saves, answers what is told of it, and gives its two lines. */
async function save(order: WorkOrder): Promise<string> {
  // Not awaited yet: `addOrder` ends only after its message has been answered.
  const work = order.addOrder();
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  // Read before the button is pressed, since the answer closes the question.
  const { title, message } = dialogs.question ?? {};
  press('Aceptar');
  await work;
  return [title, message].filter(Boolean).join(' / ');
}

const SAVED = '¡Orden guardada con éxito!';
const NO_LINE = '¡Error de conexión! / Revisa tu conexión a internet';

it('records a new order once, whole and in the order of the service', async () => {
  const order = fill('OT-1');
  order.form.set('cable', '25m');
  order.form.set('grapas', 'muchas');
  // The second call begins while the first is under way, like a double tap, and must end without a
  // request or a message of its own.
  const twice = Promise.all([order.addOrder(), order.addOrder()]);
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  press('Aceptar');
  await twice;
  expect(sent()).toHaveLength(1);
  const [body] = sent();
  // Object keys keep the order in which they were written, so this pins the order of the fields in
  // `bodyOf`.
  expect(Object.keys(body).join(' ')).toBe(
    'id created_by order_number identification_client type_order quantity package_name tecnico_inventario tecnico_consumibles imagenes',
  );
  expect(body).toMatchObject({ id: 0, created_by: 'Esteban Núñez Araya', type_order: 'Instalación', quantity: 1 });
  const none = { serial: '', old_serial: '' };
  // All four places are sent although there is one box, each with an empty old serial because the
  // order is new.
  expect(inventoryOf(body)).toEqual({
    stb: [{ serial: 'STB1', old_serial: '' }, none, none, none],
    smartcard: [{ serial: 'SC1', old_serial: '' }, none, none, none],
    imei_internet: none,
    sim_imei_internet: none,
    lfi_internet: none,
    sim_lfi_internet: none,
  });
  expect(consumablesOf(body)).toMatchObject({
    cable: { new: 25, old: 0 },
    grapas: { new: 0 },
    eltel: { new: 0, old: 0 },
  });
  expect(
    Object.entries(body.imagenes)
      .map(([key, slots]) => `${key} ${slots.length}`)
      .join(),
  ).toBe('antena 4,fachada 4,order 1,lnb 1,wires 4,quality 1,location 1,inventory 12');
  expect(body.imagenes.antena.slice(0, 2)).toEqual([
    { id: 1, image: { uri: 'file:antena' }, name: '', photo_url: 'iVBORantena' },
    { id: 1, image: '', name: '', photo_url: '' },
  ]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

it('tells the order service nothing of the account, and the back end nothing of the orders', async () => {
  // The spy has no replacement, so the requests still reach the back end while being recorded.
  const ask = vi.spyOn(globalThis, 'fetch');
  await new InstallationOrders().list.start();
  const order = fill('OT-2');
  await plans.start();
  await save(order);
  expect(bench.requests).toEqual([]);
  expect(ask.mock.calls).toHaveLength(4);
  for (const [address, options] of ask.mock.calls) {
    expect(String(address)).toMatch(new RegExp(`^${service.url}/${FOLDER}\\w+$`));
    expect(options).toMatchObject({ credentials: 'omit' });
    // Compared as a whole: an additional header, such as one for authorization, would fail here.
    expect(options?.headers).toEqual({ Accept: 'application/json', 'Content-Type': 'application/json' });
    expect(String(options?.body)).not.toMatch(/token|tarvelo\.cr/);
  }
  ask.mockRestore();
});

it('gives an untouched order back as it came, with what the form does not show', async () => {
  for (const stored of service.shop.installations.slice(0, 12)) {
    // Left over from when there were more boxes, and written by hand.
    stored.stb[3] = ' STB 9 ';
    // The save changes the stored object itself, so the comparison needs a deep copy from before.
    const before = structuredClone(stored);
    const order = await open(stored.id);
    expect(await save(order)).toContain(SAVED);
    // Blanks around the hand-written serial survive too. Only the technician changes, to the one
    // who is signed in.
    expect(stored).toEqual({ ...before, created_by: 'Esteban Núñez Araya' });
    const body = sent().at(-1) as SentInstallation;
    for (const { serial, old_serial } of Object.values(inventoryOf(body)).flat() as Record<string, string>[]) {
      expect(serial).toBe(old_serial);
    }
    for (const { new: now, old } of Object.values(consumablesOf(body)) as Record<string, number>[]) {
      expect(now).toBe(old);
    }
  }
});

it('keeps the old serials when boxes go, and replaces only the photo that was taken again', async () => {
  const [stored] = service.shop.installations.filter(({ quantity }) => quantity === 4);
  // Copied out now, as the save below empties the second serial in the store.
  const [first, second] = [...stored.stb];
  const order = await open(stored.id);
  // Choosing the quantity that is already there must leave the serials alone.
  order.selectQuantity(4);
  expect(order.form.values.stb[1]).toBe(second);
  order.selectQuantity(1);
  order.putPhoto('antena', 1, photo('nueva'));
  await save(order);
  const [body] = sent();
  // The service learns of the removed box from the old serial beside the empty one.
  expect(inventoryOf(body).stb.slice(0, 2)).toEqual([
    { serial: first, old_serial: first },
    { serial: '', old_serial: second },
  ]);
  // The first photo goes by its name, without its picture; the second has no name, which makes it
  // a new one.
  expect(body.imagenes.antena.map(({ name, photo_url }) => [!!name, photo_url])).toEqual([
    [true, ''],
    [false, 'iVBORnueva'],
    [false, ''],
    [false, ''],
  ]);
});

it('marks every field that is missing, and photos only after them', async () => {
  const order = new WorkOrder(0);
  const { form } = order;
  expect(await save(order)).toBe('¡Error al guardar la orden! / Debe de llenar todos los campos establecidos');
  // Serials and devices are not among the marks: with no quantity no box is expected, and with no
  // plan no device.
  expect(Object.keys(form.marks).join()).toBe(
    'order_number,customer_identification,order_type_index,quantity_index,plan',
  );
  // A complete order but for two photo categories, so that the marks that follow come from the
  // changes made here.
  form.load({ ...fill('OT-3').form.values, antena: form.values.antena, inventory: form.values.inventory });
  order.selectQuantity(2);
  // Both flags count as included, one given as a number and the other as a text.
  order.selectPlan({ nombre: 'Combo', is_internet: 1, is_lfi: '1' });
  await save(order);
  // The second box has no serials yet. The empty photo categories stay unmarked as long as a field
  // is lacking.
  expect(Object.keys(form.marks).join()).toBe(
    'stb,smartcard,imei_internet,sim_imei_internet,lfi_internet,sim_lfi_internet',
  );
  order.selectQuantity(1);
  order.selectPlan({ nombre: 'Solo TV', is_internet: 0, is_lfi: 0 });
  const lack = '¡Error al subir imágenes! / Debe de seleccionar al menos una imagen en cada categoría';
  expect(await save(order)).toBe(lack);
  expect(Object.keys(form.marks).join()).toBe('antena,inventory');
  // Without boxes the inventory needs no photo, and only the antenna is left.
  order.selectQuantity(0);
  await save(order);
  expect(Object.keys(form.marks).join()).toBe('antena');
  expect(sent()).toEqual([]);
});

it('finds an order whose answer was lost, and sends none of its photos again', async () => {
  const order = fill('OT-4');
  // The service stores the order, but the form hears nothing of it.
  service.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  expect(await save(order)).toBe(NO_LINE);
  expect(order.form.values.antena[0].photo_url).toBe('iVBORantena');
  expect(bench.moves).toEqual([]);
  expect(await save(order)).toContain(SAVED);
  // The second save found the stored order and took over its photo names, so the picture itself
  // stays behind.
  expect(sent().at(-1)?.imagenes.antena[0]).toMatchObject({ name: expect.any(String), photo_url: '' });
  expect(withNumber('OT-4')).toMatchObject([{ photos: { length: CATEGORIES.length } }]);
});

it('corrects the order that a lost answer left behind, without sending its photos twice', async () => {
  const order = fill('OT-5');
  service.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await save(order);
  // The search goes by what was sent the first time, not by what the form says now; otherwise the
  // new number would hide the order.
  order.form.set('order_number', 'OT-5B');
  order.form.set('cable', '30');
  order.putPhoto('antena', 1, photo('otra'));
  // Takes the place of a photo that had arrived, while the one before it fills an empty slot. That
  // makes one more photo than there are categories.
  order.putPhoto('wires', 0, photo('mejor'));
  expect(await save(order)).toContain(SAVED);
  const [stored] = withNumber('OT-5B');
  expect(withNumber('OT-5')).toEqual([]);
  expect(stored).toMatchObject({ cable: 30 });
  expect(stored.photos).toHaveLength(CATEGORIES.length + 1);
  // The old amount is 0 and not 30: the order left behind by the lost answer had no cable.
  expect(consumablesOf(sent()[1]).cable).toEqual({ new: 30, old: 0 });
  expect(sent()[1].imagenes.fachada[0].photo_url).toBe('');
});

it('sends a serial whose dash alone was corrected after a lost answer', async () => {
  const order = fill('OT-8');
  // Moving the dash leaves letters and digits the same. A comparison that ignored dashes would
  // take the order for unchanged and never send the correction.
  order.setSerial('stb', 0, 'A1-23');
  service.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await save(order);
  order.setSerial('stb', 0, 'A12-3');
  expect(await save(order)).toContain(SAVED);
  expect(withNumber('OT-8').map(({ stb }) => stb[0])).toEqual(['A12-3']);
});

it.each(['drop', 'html', 'empty'] as const)('sends again what never arrived: %s', async (answer) => {
  const order = fill(`OT-${answer}`);
  service.trouble.push({ path: SAVE, answer, times: 1 });
  expect(await save(order)).toContain('Revisa tu conexión a internet');
  // A minute later nothing can still be on its way, so the retry sends without a long wait. After
  // seven seconds, as in the next test, it still looks first.
  later.by += 60_000;
  expect(await save(order)).toContain(SAVED);
  // Two requests but one order: the first left nothing behind.
  expect([sent().length, withNumber(`OT-${answer}`).length]).toEqual([2, 1]);
});

it('waits for an order that the service was still writing down when the line broke', async () => {
  const order = fill('OT-6');
  service.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await save(order);
  later.by += 7000;
  // Only the timeouts are faked, so the pause between two looks is in the test's hands while
  // requests run as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const retry = save(order);
  await vi.waitFor(() => expect(dialogs.wait).toBe('Comprobando si la orden ya se guardó'));
  await idle();
  // The first request arrives after all, played by posting its recorded body once more while the
  // retry is still looking.
  const late = await fetch(`${service.url}/${SAVE}`, { method: 'POST', body: JSON.stringify(sent()[0]) });
  expect(late.ok).toBe(true);
  await vi.advanceTimersByTimeAsync(2000);
  expect(await retry).toContain(SAVED);
  expect(withNumber('OT-6')).toHaveLength(1);
});

it("never takes another technician's photo for the one that did not arrive", async () => {
  const [stored] = service.shop.installations.filter(({ photos }) => photos.length > 0);
  const before = stored.photos.length;
  // Both copies are loaded before either is saved, so neither knows of the other's photo.
  const [mine, theirs] = [await open(stored.id), await open(stored.id)];
  mine.putPhoto('wires', 2, photo('mio'));
  theirs.putPhoto('wires', 2, photo('ajeno'));
  service.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await save(mine);
  // The other's photo is stored first, in the very category and place of the dropped one. The
  // retry sees a new name there and must tell by the picture that it isn't its own.
  for (const order of [theirs, mine]) expect(await save(order)).toContain(SAVED);
  const pictures = stored.photos.map(({ photo_url }) => service.shop.pictures.get(photo_url));
  // Two more than before: each photo is stored once, and neither pushed the other out.
  expect([stored.photos.length, pictures]).toEqual([before + 2, expect.arrayContaining(['iVBORmio', 'iVBORajeno'])]);
});

it('tells why the service refused an order, and keeps it', async () => {
  const order = fill('OT-7');
  // Taken before the spy is set; inside it, `globalThis.fetch` would be the spy itself and call
  // without end.
  const ask = globalThis.fetch;
  const refuse = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation((url, options) =>
      String(url).endsWith('addOrder')
        ? Promise.resolve(Response.json({ status: 0, note: 'El número de orden ya existe' }))
        : ask(url, options),
    );
  expect(await save(order)).toBe('¡Error al guardada la orden! / El número de orden ya existe');
  expect(bench.moves).toEqual([]);
  refuse.mockRestore();
  // The refusal left the form filled and unlocked, so the same order goes through once the service
  // accepts it.
  expect(await save(order)).toContain(SAVED);
});

it('does not open an order whose serials it could not give back', async () => {
  const [stored] = service.shop.installations;
  stored.stb.push('STB5');
  const order = await open(stored.id);
  // Removed before the check, so that a failure here doesn't leave five serials to the tests that
  // follow.
  stored.stb.pop();
  expect([order.loading.failed, order.form.values.order_number]).toEqual([true, '']);
});

it("lists the technician's own orders by days, page by page; with the right those of all", async () => {
  // The setter is used apart from its object, so it has to be bound to it.
  const { list, setStartDate } = new InstallationOrders();
  await list.start();
  expect(new Set(list.rows?.map(({ created_by }) => created_by))).toEqual(new Set(['Esteban Núñez Araya']));
  expect(list.more).toBe(false);
  setStartDate('2000-01-01');
  await idle();
  // The early start date brings in more than one page: 50 rows are the first, and `next` adds to
  // them instead of replacing them.
  expect([list.rows?.length, list.more]).toEqual([50, true]);
  await list.next();
  expect(list.rows?.length).toBeGreaterThan(60);

  await bench.signIn('admin@tarvelo.cr');
  // Made anew after the sign-in, so that the list starts out under the other account.
  const all = new InstallationOrders();
  await all.list.start();
  expect(new Set(all.list.rows?.map(({ created_by }) => created_by)).size).toBeGreaterThan(1);
});

it('shows what was saved since on a home that was opened the day before', async () => {
  const { list, returned, setEndDate } = new InstallationOrders();
  await list.start();
  const { end_date } = list.filter;
  // Only the date moves; the timeouts stay real because `save` waits for its dialog with them.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 60 * 60 * 1000 });
  await save(fill('OT-9'));
  returned({ refresh: 1 });
  await idle();
  // The list was opened with the day before as its end, so the new order shows up only if that end
  // has moved along with the date.
  expect(list.rows?.[0].order_number).toBe('OT-9');
  vi.setSystemTime(Date.now() + 24 * 60 * 60 * 1000);
  await save(fill('OT-11'));
  await list.start();
  expect(list.rows?.[0].order_number).toBe('OT-11');
  // An end date that was chosen by hand stays, even though the clock is two days past it.
  setEndDate(end_date);
  await idle();
  expect(list.filter.end_date).toBe(end_date);
});

it('offers the plans where there is no signal, once the home had one', async () => {
  await new InstallationOrders().start();
  // `plans` is one Load for the whole module, so what was fetched before is still there when this
  // request breaks off.
  service.trouble.push({ path: `${FOLDER}getPlanes`, answer: 'drop', times: 1 });
  new WorkOrder(0).getPlan();
  await idle();
  expect([plans.failed, plans.value?.[0].nombre]).toEqual([false, 'TV Básico']);
});

/** What the device has of forms that are being filled. */
const kept = () => keptDrafts('installation');

/** Opens a form as after an end of the app, which has put away by then what was typed last. */
async function reopen(id = 0): Promise<WorkOrder> {
  if (!vi.isFakeTimers()) vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await vi.advanceTimersByTimeAsync(600);
  const order = new WorkOrder(id);
  // `resume` of a stored order waits for its loaded value and would never end without this.
  if (id) await order.loading.start();
  await order.resume();
  return order;
}

it('brings back what was filled in when the app ended behind the camera, and the photo too', async () => {
  const first = await reopen();
  const { form } = fill('OT-10');
  // Copied field by field into a form whose draft has been started by `resume`; the one from
  // `fill` keeps no draft.
  for (const key of Object.keys(form.values) as (keyof typeof form.values)[]) first.form.set(key, form.values[key]);
  // Not awaited, since the replaced camera never answers. The request alone leaves the place in
  // the draft.
  void first.selectPhoto('antena', 2);
  await vi.waitFor(async () => expect((await kept()).length).toBeGreaterThan(15));
  const next = await reopen();
  expect(lastToast()).toBe('Se recuperó lo que no se había guardado');
  // The first photo comes from the kept form, the third from the camera, at the place 2 that was
  // asked for.
  expect(next.form.values.antena.map(({ photo_url }) => photo_url)).toEqual(['iVBORantena', '', 'iVBORpendiente', '']);
  expect(next.form.values).toMatchObject({ order_number: 'OT-10', quantity_index: 1, stb: ['STB1', '', '', ''] });

  service.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await save(next);
  // The values that were sent must be on the device before the app "ends", or the next form could
  // not look for the order.
  await vi.waitFor(async () => expect((await kept()).some(({ id }) => /sent/.test(id))).toBe(true));
  const last = await reopen();
  last.form.set('cable', '12');
  expect(await save(last)).toContain(SAVED);
  // The third form started without an id and still corrected the stored order: one order, with a
  // photo for each category and the one from the camera.
  expect(withNumber('OT-10')).toMatchObject([{ cable: 12, photos: { length: CATEGORIES.length + 1 } }]);
  await vi.waitFor(async () => expect(await kept()).toEqual([]));
});

it('lays what was changed before the app ended over the order as it is now, and forgets what is given up', async () => {
  const [stored] = service.shop.installations.filter(({ quantity }) => quantity === 2);
  const order = await reopen(stored.id);
  order.setSerial('stb', 0, 'STB-NUEVO');
  // One entry, because a single field was changed.
  await vi.waitFor(async () => expect(await kept()).toHaveLength(1));
  // Somebody else changes another field while the app is closed.
  stored.grapas = 77;
  const again = await reopen(stored.id);
  // The form shows the other's amount and the user's serial; the remaining serials come from the
  // order as it is now.
  expect(again.form.values).toMatchObject({ grapas: '77', stb: ['STB-NUEVO', ...stored.stb.slice(1)] });
  const leaving = again.leave();
  await idle();
  press('Regresar');
  await leaving;
  await vi.waitFor(async () => expect(await kept()).toEqual([]));
  // Opened once more, the order shows its stored serial, so nothing of the abandoned draft came
  // back.
  expect((await reopen(stored.id)).form.values.stb[0]).toBe(stored.stb[0]);
});

it.each(['drop', 'lost'] as const)(
  'stores a serial and a photo once when the app ended after a save without an answer: %s',
  async (answer) => {
    const [stored] = service.shop.installations.filter(({ quantity }) => quantity === 3);
    const photos = stored.photos.length;
    const order = await reopen(stored.id);
    order.setSerial('stb', 1, `STB-${answer}`);
    order.putPhoto('wires', 2, photo(answer));
    service.trouble.push({ path: SAVE, answer, times: 1 });
    await save(order);
    const next = await reopen(stored.id);
    // After 'lost' the photo is both in the order and in the draft, and must be shown once. After
    // 'drop' it is in the draft alone and must not vanish.
    expect(next.form.values.wires.filter(({ image }) => image)).toHaveLength(
      order.form.values.wires.filter(({ image }) => image).length,
    );
    expect(await save(next)).toContain(SAVED);
    // Both cases end alike: the new serial is stored, and there is exactly one photo more.
    expect([stored.stb[1], stored.photos.length]).toEqual([`STB-${answer}`, photos + 1]);
  },
);

it.each([
  ['after a weekend', 3],
  ['on a clock that was put back', -3],
])('finds an order whose answer was lost %s', async (_when, days) => {
  const order = fill(`OT-9${days}`);
  service.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await save(order);
  // Three days either way lie within the seven that `ordersLike` searches on both sides of the
  // device's date.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + days * 24 * 60 * 60_000 });
  expect(await save(order)).toContain(SAVED);
  expect(withNumber(`OT-9${days}`)).toHaveLength(1);
});
