/*
 * Runs Jobs and OrderServices against a test back end and compares three things: the row on
 * screen, the record the back end holds, and the requests that were sent. Most cases switch the
 * first item of the first service between job, observation and nothing. A second Jobs on the same
 * order plays another device, and planned trouble makes single requests fail. The rest covers
 * notes, which are written in an open editor, and the search among services.
 */
import { beforeEach, expect, test } from 'vitest';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import { openOrder } from '../order';
import { Jobs } from './Jobs';
import { OrderServices } from './OrderServices';
import { WORKSHOP } from './trade';

const bench = testBackend(1);

beforeEach(() => bench.signIn());

/** The jobs of the first service, on an order that has none yet. */
async function open() {
  // This is the back end's own record, not a copy: tests read it to see what was stored and write
  // to it to play a colleague.
  const stored = bench.shop.garage.orders.find(({ work, company_id }) => company_id === 1 && !work.jobs.length);
  const order = await openOrder(1, stored?.id ?? 0);
  const services = new OrderServices(order, WORKSHOP);
  await services.list.start();
  const [service] = services.list.rows ?? [];
  const jobs = new Jobs(order, service);
  await jobs.list.start();
  const [row] = jobs.list.rows ?? [];
  return { stored, order, services, jobs, row };
}

/**
 * Matches the end of the path, so the prefix can be left out.
 */
const sent = (path: string) => bench.requests.filter((request) => request.path.endsWith(path));

test('an item becomes a job, an observation, and leaves the order', async () => {
  const { stored, services, jobs, row } = await open();
  // Both start before either is answered. The row is busy with the first, so the second is turned
  // away: one request, and a job rather than an observation.
  await Promise.all([jobs.switch(row, 'is_repair', true), jobs.switch(row, 'is_observation', true)]);
  expect(sent('add_order_service_item')).toHaveLength(1);
  expect(stored?.work.jobs).toMatchObject([{ order_item_id: row.order_item_id, is_repair: 1, is_observation: 0 }]);
  // Its price screen must not begin from nothing.
  expect(Number(row.total)).toBeGreaterThan(0);

  // Job and observation exclude each other, so switching one on takes the other off the same order
  // item.
  await jobs.switch(row, 'is_observation', true);
  expect(row).toMatchObject({ is_repair: 0, is_observation: 1, mechanics: [] });
  expect(stored?.work.jobs).toMatchObject([{ is_repair: 0, is_observation: 1 }]);

  // With neither left the item leaves the order, and its order_item_id falls back to 0.
  await jobs.switch(row, 'is_observation', false);
  expect([stored?.work.jobs, row.order_item_id, jobs.touches.isBusy(row)]).toEqual([[], 0, false]);
  services.reload();
  await idle();
  expect(services.list.rows?.[0]).toMatchObject({ total_to_repair: 0, total_observations: 0 });
});

test.each([
  ['drop', '¡Error de conexión!'],
  ['error', '¡Ha sucedido un error inesperado!'],
] as const)('a change that fails (%s) is taken back, and told', async (answer, told) => {
  const { jobs, row } = await open();
  // Only the next such request fails. The touch shows at once, so the row has to return to 0
  // afterwards and be free again.
  bench.trouble.push({ path: 'order/add_order_service_item', answer, times: 1 });
  await jobs.switch(row, 'is_repair', true);
  expect([row.is_repair, row.order_item_id, jobs.touches.isBusy(row)]).toEqual([0, 0, false]);
  expect(lastToast()).toContain(told);
});

test('a job that another device has added meanwhile is shown, not added twice', async () => {
  const { stored, order, jobs, row } = await open();
  const other = new Jobs(order, jobs.service);
  await other.list.start();
  const [same] = other.list.rows ?? [];
  await jobs.switch(row, 'is_repair', true);
  // This list still believes the item is free. The stored repair wins over the wanted observation,
  // and the row takes over its state and total.
  await other.switch(same, 'is_observation', true);
  expect(stored?.work.jobs).toMatchObject([{ order_item_id: same.order_item_id, is_repair: 1 }]);
  expect(same).toMatchObject({ is_repair: 1, is_observation: 0, total: row.total });
  // Taken off there, it comes back with the next switch here.
  await jobs.switch(row, 'is_repair', false);
  await other.switch(same, 'is_observation', true);
  expect(stored?.work.jobs).toMatchObject([{ order_item_id: same.order_item_id, is_observation: 1 }]);
});

test('a job that two devices add at the same moment is billed once', async () => {
  const { stored, order, jobs, row } = await open();
  const other = new Jobs(order, jobs.service);
  await other.list.start();
  const [same] = other.list.rows ?? [];
  // Neither list knows of the other's job yet, and still both rows must end with the same
  // order_item_id.
  await Promise.all([jobs.switch(row, 'is_repair', true), other.switch(same, 'is_repair', true)]);
  expect(stored?.work.jobs).toMatchObject([{ order_item_id: row.order_item_id }]);
  expect(same.order_item_id).toBe(row.order_item_id);
});

test('notes stay open, as typed, until the order has them', async () => {
  const { jobs, row, stored } = await open();
  await jobs.switch(row, 'is_repair', true);
  jobs.writeNotes(row);
  // The first save is lost, so the editor stays open and the row keeps its old, empty notes; the
  // second goes through and closes it.
  bench.trouble.push({ path: 'serviceController/update_notes', answer: 'drop', times: 1 });
  await jobs.saveNotes('Revisar el otro lado');
  expect([jobs.noted, row.notes]).toEqual([row, '']);
  await jobs.saveNotes('Revisar el otro lado');
  expect([jobs.noted, row.notes]).toEqual([null, 'Revisar el otro lado']);
  expect(stored?.work.jobs[0].notes).toBe('Revisar el otro lado');
  // A colleague's are seen before they are written over.
  Object.assign(stored?.work.jobs[0] ?? {}, { notes: 'Ya revisado' });
  // Opening the editor looks the stored notes up again, which is how the colleague's text arrives.
  jobs.writeNotes(row);
  await idle();
  expect(row.notes).toBe('Ya revisado');
  // With the job, somebody else takes away what could be noted about it.
  Object.assign(stored?.work ?? {}, { jobs: [] });
  await jobs.saveNotes('Ruido al girar');
  expect([jobs.noted, lastToast()]).toEqual([row, expect.stringContaining('¡Este registro ya no existe!')]);
});

test('notes that are saved while they are looked up stay in sight', async () => {
  const { jobs, row } = await open();
  await jobs.switch(row, 'is_repair', true);
  const ask = globalThis.fetch;
  // Set to the resolver below, so the test decides when the held answer arrives.
  let arrive: (answer: unknown) => void = () => undefined;
  const late = new Promise((resolve) => {
    arrive = resolve;
  });
  // Holds back one request only: the first call puts the real fetch back, so the save that follows
  // is not delayed. The answer is fetched before the wait and thus still carries the old notes.
  globalThis.fetch = async (...request) => {
    globalThis.fetch = ask;
    const answer = await ask(...request);
    await late;
    return answer;
  };
  jobs.writeNotes(row);
  await jobs.saveNotes('Listo');
  // The old answer lands after the save and must not replace "Listo".
  arrive(undefined);
  await idle();
  expect(row.notes).toBe('Listo');
});

// Neither accents nor capitals matter: both words find the same service.
test.each(['electrico', 'Eléctrico'])('services are searched for "%s" without asking again', async (word) => {
  const { services } = await open();
  // Counted after loading, so any further request would come from the search.
  const asked = sent('get_order_services').length;
  services.list.setSearch(word);
  await idle();
  expect(services.list.rows?.map(({ name }) => name)).toEqual(['Sistema eléctrico']);
  expect(sent('get_order_services')).toHaveLength(asked);
});
