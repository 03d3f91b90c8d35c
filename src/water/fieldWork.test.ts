/*
 * Checks how FieldWork loads, keeps and replaces its lists, against a back end made for tests. The
 * polling is replaced by a stand that only remembers its callback, so a round happens when a test
 * calls tick and at no other time. What was asked is read from the recorded requests, what came of
 * it from the FieldWork, which is new for each test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { routes } from '../../backend/routes';
import { idle, lastToast, testBackend } from '../../backend/testing';
import { network } from '../platform/network';
import { FieldWork } from './FieldWork';
import { FieldJob } from './visits/FieldJob';

const bench = testBackend(12);
const SERVICES = 'api/darav/pending_service_client';
const ZONES = 'api/darav/darav_get_zones';

let work: FieldWork;
/** What happens every three seconds, while home is open. */
const beat = vi.hoisted(() => ({ pause: 0, work: async (_wanted: () => boolean): Promise<unknown> => undefined }));
// vi.mock is lifted above the imports, so beat has to come from vi.hoisted to exist by then.
// Stopping sets the pause to 0, which lets a test see that it happened.
vi.mock('../core/poll', () => ({
  poll: (pause: number, work: typeof beat.work) => {
    Object.assign(beat, { pause, work });
    return () => Object.assign(beat, { pause: 0 });
  },
}));

beforeEach(async () => {
  vi.restoreAllMocks();
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await bench.signIn();
  work = new FieldWork();
  work.setCompany(1);
});
/**
 * A round rejects when its load fails, and here nothing else would catch that.
 */
const tick = () => beat.work(() => true).catch(() => undefined);
const asked = () =>
  bench.requests.filter(({ path }) => path === SERVICES).map(({ body }) => body as { zone_id: number });

it('follows the work every three seconds while there is a connection, until home closes', async () => {
  const stop = work.start();
  await idle();
  // Starting asks for the zones alone; the first lists come with the first round.
  expect([asked(), work.zones[0]]).toEqual([[], { id: 0, name: 'Todas las zonas' }]);
  await tick();
  const { failures, disconnections, reconnections } = bench.shop.water;
  const open = failures.filter(({ state_failure }) => state_failure !== 'Finalizado').length;
  const pending = [...disconnections, ...reconnections].filter(({ responsable_id }) => !responsable_id).length;
  expect([work.openFailures, work.openConnections]).toEqual([open, pending]);
  // Without a connection the round returns before it asks, so the number of requests stays at 1.
  const online = vi.spyOn(network, 'online', 'get').mockReturnValue(false);
  await tick();
  expect(asked()).toHaveLength(1);
  online.mockReturnValue(true);
  expect(beat.pause).toBe(3000);
  stop();
  expect(beat.pause).toBe(0);
});

it('shows an order as carried out as soon as that was reported', async () => {
  const stop = work.start();
  await tick();
  const [order] = work.service_disconection.filter(({ responsable_id }) => !responsable_id);
  const pending = work.openConnections;
  // No further tick follows: the lists must come anew through the reaction to reports.sent.
  await new FieldJob('disconnection', order, 1).finish();
  await idle();
  expect(work.openConnections).toBe(pending - 1);
  stop();
});

it('shows the chosen zone, whatever arrives late', async () => {
  work.start();
  await idle();
  // Only the first question is slowed down, so the second overtakes it. After setCompany the
  // counter stands at 1; the two loads take 2 and 3, and the late answer finds 3 where it expects
  // 2 and is dropped.
  bench.trouble.push({ path: SERVICES, delay: 60, times: 1 });
  work.selectZone(1);
  work.selectZone(2);
  await idle();
  expect(asked().map(({ zone_id }) => zone_id)).toEqual([work.zones[1].id, work.zones[2].id]);
  expect(new Set(work.failure.map(({ zone }) => zone))).toEqual(new Set([work.zones[2].name]));
});

it.each(['drop', 'html', 'error', 'empty'] as const)('keeps its lists after "%s"', async (answer) => {
  work.start();
  await tick();
  const { failure } = work;
  bench.trouble.push({ path: SERVICES, answer, times: 1 });
  await tick();
  // The very same array must still be there, not an equal one, and it must hold something, or
  // keeping it would prove nothing.
  expect([work.failure === failure, failure.length > 0, lastToast()]).toEqual([true, true, '']);
});

it.each([0, null, '', { error: 'server_error' }])('keeps a list in whose place it gets %j', async (odd) => {
  await work.start();
  await tick();
  const { failure, service_reconection } = work;
  const answer = vi.spyOn(routes.signedIn, SERVICES);
  // Three cases in one answer: a failure that is no array is passed over, an empty array counts as
  // a real list and replaces the former one, and the list left out stays.
  answer.mockReturnValue({ failure: odd, service_disconection: [] });
  await tick();
  expect([work.failure, work.service_disconection, work.service_reconection]).toEqual([
    failure,
    [],
    service_reconection,
  ]);
  expect(work.openFailures).toBeGreaterThan(0);
});

it('asks for the zones again when the day began without a signal', async () => {
  // The failed request leaves zonesAnswered false, which is why the next round asks for the zones
  // again.
  bench.trouble.push({ path: ZONES, answer: 'drop', times: 1 });
  work.start();
  await idle();
  expect([work.zones, lastToast()]).toEqual([[], '¡Error de conexión! / Revisa tu conexión a internet']);
  await tick();
  // The entry for all zones alone would make 1, so more than 1 means that real zones have come.
  expect(work.zones.length).toBeGreaterThan(1);
});
