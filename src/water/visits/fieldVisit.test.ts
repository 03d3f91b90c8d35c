/*
 * Runs visits against a test back end and a test database, from the tap to what has arrived.
 * visitNew puts fresh work into the back end, report fills in the dialog, and arrived reads back
 * what was stored, to be compared with expected. Entries in bench.trouble spoil or delay the next
 * answers on a path. The back end, the database and the kept jobs are shared by the tests, so
 * beforeEach clears what waits and what was done.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { whole } from '../../api/answers';
import { getServices } from '../../api/water';
import { store } from '../../core/deviceStore';
import { router } from '../../core/router';
import { currentUser } from '../../core/session';
import { setEngine } from '../../platform/database';
import { dialogs } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { openTestEngine } from '../../platform/testEngine';
import { FieldVisit, sendUnsent } from './FieldVisit';
import { restoreJobs, unsentJobs } from './jobs';
import { KINDS, type Kind, type Work } from './kinds';

const bench = testBackend(12);
/**
 * One database for the whole file: the test of a new start opens it again under fresh modules and
 * must find there what the old ones wrote.
 */
const device = openTestEngine();
setEngine(async () => device);

beforeEach(async () => {
  vi.restoreAllMocks();
  // Set after restoreAllMocks, which would take it away again.
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await bench.signIn();
  // Needs the sign-in before it, as unsentJobs knows just the jobs of the current person.
  for (const job of unsentJobs()) job.forget();
  bench.shop.water.done = [];
});

const KIND_NAMES = Object.keys(KINDS) as Kind[];

/**
 * Asks as the app does, so the tests get rows in the form in which the back end answers.
 */
const listed = async (kind: Kind): Promise<Work[]> => (await getServices('', 1, 0))[KINDS[kind].list];

/** Each test has work of its own, which this person may finish. */
async function visitNew(kind: Kind): Promise<FieldVisit> {
  const { failures, disconnections, reconnections } = bench.shop.water;
  // A new id keeps the work apart from jobs that earlier tests left in the registry.
  const id = bench.shop.nextId();
  if (kind === 'failure') {
    // A repair can be finished when it is "Trabajando" and in this person's name; an order below
    // must have nobody in it yet.
    failures.unshift({ ...failures[0], id, state_failure: 'Trabajando', responsable_id: currentUser()?.id ?? 0 });
  } else {
    const orders = kind === 'disconnection' ? disconnections : reconnections;
    orders.unshift({ ...orders[0], id, responsable_id: 0 });
  }
  return new FieldVisit(kind, (await listed(kind))[0], 1);
}

function report(visit: FieldVisit, note = 'Tubería cambiada'): void {
  // Must come first: open may change visit.job, and the report has to be written on the job that
  // is kept.
  visit.open();
  visit.job.report.write(note);
  for (const base64 of ['b25l', 'dHdv']) visit.job.report.photos.put({ uri: `file:///${base64}.jpg`, base64 });
}

/**
 * Ends right before the comma of the full sentence, because a test below cuts the messages there.
 */
const FIRST_STAYS = 'Quedó el reporte que se envió primero';

/** What the back end has been told of finished work. */
const arrived = () =>
  bench.shop.water.done.map(({ id, observation, images }) => [
    id,
    observation,
    images.map(({ image }) => bench.shop.pictures.get(image)),
  ]);
const expected = ({ job }: FieldVisit) => [whole(job.work.id), 'Tubería cambiada', ['b25l', 'dHdv']];

it.each(KIND_NAMES)('reports a finished %s once, however often it is tapped', async (kind) => {
  const visit = await visitNew(kind);
  // Fetched before the work is finished, to play a list that hasn't been loaded again.
  const [stale] = (await listed(kind)).filter(({ id }) => id === visit.job.work.id);
  report(visit);
  // The second call finds the job busy and returns, so there is one request and one way back.
  await Promise.all([visit.finish(), visit.finish()]);
  expect([arrived(), bench.moves, lastToast()]).toEqual([[expected(visit)], [['back']], KINDS[kind].finished]);
  const sent = bench.requests.filter(({ path }) => /end_work|conection_service/.test(path)).map(({ body }) => body);
  expect(sent).toMatchObject([
    { photos: [{ image: { uri: 'file:///b25l.jpg' }, photo_url: '"b25l"' }, { photo_url: '"dHdv"' }] },
  ]);

  // The list is as old as its last answer: it still offers the same work.
  const again = new FieldVisit(kind, stale, 1);
  expect(again.job.report.isEmpty).toBe(true);
  report(again);
  // The job remembers that it has sent a finish, so it looks at the list first, finds the work
  // done by this person and sends nothing. The same text isn't a correction, hence the usual
  // toast.
  await again.finish();
  expect([arrived(), lastToast()]).toEqual([[expected(visit)], KINDS[kind].finished]);
  const other = new FieldVisit(kind, stale, 1);
  report(other, 'Medidor cambiado');
  // A different note can't replace the one that arrived, so the outcome is "uncorrected" and a
  // dialog says which holds.
  await other.finish();
  expect([arrived(), dialogs.question?.message]).toEqual([[expected(visit)], expect.stringContaining(FIRST_STAYS)]);
});

it.each(
  KIND_NAMES.flatMap((kind) => (['drop', 'lost', 'error', 'html', 'empty'] as const).map((answer) => [kind, answer])),
)('keeps the report on a %s when the answer is "%s", and sends it with one more tap', async (kind, answer) => {
  const visit = await visitNew(kind as Kind);
  report(visit);
  // Nothing gets through, not even the question what has become of it.
  bench.trouble.push({ path: 'api/darav', answer: answer as 'drop', times: 2 });
  // The first bad answer spoils the sending, the second the look at the list after it. So the
  // outcome is "failed" and the report opens again.
  await visit.finish();
  expect([visit.reporting, visit.job.report.isEmpty, bench.moves]).toEqual([true, false, []]);
  expect(lastToast()).toBe('¡Ha sucedido un error inesperado! / Intente nuevamente');
  // Looks at the list before sending. After "lost" the report is there already and isn't sent
  // again; after "drop" it isn't, and goes out now. Both ways it arrives once.
  await visit.finish();
  expect([arrived(), bench.moves, lastToast()]).toEqual([[expected(visit)], [['back']], KINDS[kind as Kind].finished]);
});

it('knows at once that a report has arrived whose answer was lost', async () => {
  const visit = await visitNew('disconnection');
  report(visit);
  // Just the answer to the sending is lost. The look that follows gets through, so the same tap
  // ends well.
  bench.trouble.push({ path: 'api/darav/desconection_service', answer: 'lost', times: 1 });
  await visit.finish();
  expect([arrived(), bench.moves, lastToast()]).toEqual([
    [expected(visit)],
    [['back']],
    '¡Desconexión finalizada correctamente!',
  ]);
});

it.each(['corrected', 'typed back'])('tells which report holds when it was %s after a lost answer', async (how) => {
  const visits = [await visitNew('disconnection'), await visitNew('reconnection')];
  for (const visit of visits) {
    report(visit);
    bench.trouble.push({ path: 'api/darav', answer: 'lost', times: 2 });
    await visit.finish();
    visit.job.report.write('Medidor cambiado');
    // Back to the text that was sent: what counts is the difference from it, not that somebody has
    // typed.
    if (how === 'typed back') visit.job.report.write('Tubería cambiada');
  }
  const [here, later] = visits;
  // One goes from its screen and the other through sendUnsent, since both must tell which report
  // holds.
  await here.finish();
  await sendUnsent();
  expect([arrived(), unsentJobs()]).toEqual([visits.map(expected), []]);
  const held = [here, later].map(({ job }) => `${job.work.client}\n${FIRST_STAYS}`);
  expect(dialogs.questions.map(({ message }) => message.split(',')[0])).toEqual(how === 'corrected' ? held : []);
});

it('keeps reports without a signal through closed screens and a new start, for their own person alone', async () => {
  const online = vi.spyOn(network, 'online', 'get').mockReturnValue(false);
  const visits = [await visitNew('disconnection'), await visitNew('reconnection')];
  // Drops the requests of the setup, so that the check below sees what was sent offline: nothing.
  bench.requests.length = 0;
  for (const visit of visits) {
    report(visit);
    // Not awaited, as it ends when the dialog is answered. The dialog is up at once, because
    // nothing before it waits.
    void visit.finish();
    expect([dialogs.question?.title, visit.reporting]).toEqual(['No tiene conexión a internet', true]);
    press('Aceptar');
    // Asks nothing, since a waiting report isn't lost by closing.
    await visit.close();
    expect(visit.reporting).toBe(false);
  }
  expect([bench.requests, unsentJobs().length]).toEqual([[], 2]);
  const [first] = visits;
  expect(new FieldVisit('disconnection', first.job.work, 1).job.report.note).toBe('Tubería cambiada');

  // The reports are written in the background; both must be in the database before the modules are
  // thrown away.
  await vi.waitFor(async () => expect(await store.all('SELECT * FROM field_report WHERE waits = 1')).toHaveLength(2));
  // The imports below then load anew with an empty registry, as after a new start of the app.
  vi.resetModules();
  const next = {
    ...(await import('./jobs')),
    ...(await import('./FieldVisit')),
    network: (await import('../../platform/network')).network,
  };
  // The fresh database module knows no engine yet, and restoreJobs reads from it.
  (await import('../../platform/database')).setEngine(async () => device);
  await next.restoreJobs();
  expect(next.unsentJobs().map(({ report }) => report.note)).toEqual(['Tubería cambiada', 'Tubería cambiada']);
  online.mockReturnValue(true);
  await next.sendUnsent();
  expect(arrived()).toEqual(visits.map(expected));
  expect(next.unsentJobs()).toEqual([]);
  await vi.waitFor(async () => expect(await store.all('SELECT * FROM field_report')).toEqual([]));
});

it('shows nobody the reports of another person', async () => {
  const visit = await visitNew('reconnection');
  report(visit);
  bench.trouble.push({ path: 'api/darav', answer: 'drop', times: 1 });
  await visit.finish();
  expect(unsentJobs()).toHaveLength(1);
  // The keys of the jobs begin with the person, so the other's job stays in the registry but isn't
  // found.
  await bench.signIn('gerencia@tarvelo.cr');
  await restoreJobs();
  expect([unsentJobs(), new FieldVisit('reconnection', visit.job.work, 1).job.report.isEmpty]).toEqual([[], true]);
});

it('closes no other screen when somebody has left before the answer', async () => {
  const visit = await visitNew('disconnection');
  report(visit);
  // Leaves time to go back and open the work again before the answer comes.
  bench.trouble.push({ path: 'api/darav/desconection_service', delay: 50, times: 1 });
  const sending = visit.finish();
  router.back();
  // Opened again meanwhile, it is the same work and still on its way.
  const again = new FieldVisit('disconnection', visit.job.work, 1);
  // Shares the busy job, so it returns without sending.
  await again.finish();
  await sending;
  // The one move is the test's own: the first visit finds its scene left and doesn't go back a
  // second time.
  expect([bench.moves, arrived()]).toEqual([[['back']], [expected(visit)]]);
});

it('asks before it throws a report away, and keeps none of it then', async () => {
  const visit = await visitNew('disconnection');
  report(visit);
  const refused = visit.close();
  press('Cancelar');
  await refused;
  expect([visit.reporting, visit.job.report.isEmpty]).toEqual([true, false]);
  const closing = visit.close();
  press('Regresar');
  await closing;
  expect([visit.reporting, visit.job.report.isEmpty, unsentJobs()]).toEqual([false, true, []]);
});

it('tells that somebody else was faster', async () => {
  const visit = await visitNew('disconnection');
  const stored = bench.shop.water.disconnections.find(({ id }) => id === visit.job.work.id);
  if (!stored) throw new Error('no order');
  report(visit);
  // Changed after the visit has read its order, which therefore still looks open to it. The look
  // finds 999 in it, not this person, and the outcome is "over".
  Object.assign(stored, { responsable_id: 999, responsable: 'Ana Mora' });
  await visit.finish();
  expect([lastToast(), arrived(), unsentJobs(), bench.moves]).toEqual([
    '¡Ya estaba finalizada! / Ana Mora',
    [],
    [],
    [['back']],
  ]);
});

it.each(['deleted', 'given to somebody else'])('lets go of a report whose work was %s', async (what) => {
  const visit = await visitNew('failure');
  report(visit);
  const { failures } = bench.shop.water;
  // visitNew has put the work in front, so this takes away the right one. In the other case it
  // stays "Trabajando" under 999, which is neither finished nor this person's, and so "gone" as
  // well.
  if (what === 'deleted') failures.shift();
  else Object.assign(failures[0], { responsable_id: 999, responsable: 'Luis Vargas' });
  const kept = visit.finish();
  // Tried until the question is there, as the answers of the back end come first.
  await vi.waitFor(() => press('Cancelar'));
  await kept;
  expect([bench.moves, unsentJobs().length]).toEqual([[['back']], 1]);
  // The refused question has left the job waiting, so the next sending comes to the same end and
  // asks again.
  const sending = sendUnsent();
  await vi.waitFor(() => press('Eliminar'));
  await sending;
  expect([arrived(), unsentJobs()]).toEqual([[], []]);
});

it.each([
  [undefined, '¡Cambio de estado en la averia correctamente!', 'Trabajando'],
  ['lost', '¡Cambio de estado en la averia correctamente!', 'Trabajando'],
  ['drop', '¡Ha sucedido un error inesperado! / Intente nuevamente', 'Pendiente'],
] as const)('begins a repair, answer: %s', async (answer, told, state) => {
  const stored = bench.shop.water.failures[0];
  Object.assign(stored, { state_failure: 'Pendiente', responsable_id: 0 });
  const [work] = await listed('failure');
  const visit = new FieldVisit('failure', work, 1);
  bench.trouble.push({ path: 'api/darav/start_work_failure', answer, times: 1 });
  // Two taps, one start. After "lost" the look finds the repair begun by this person and calls it
  // done; after "drop" it is still "Pendiente", which is a failure.
  await Promise.all([visit.start(), visit.start()]);
  expect([lastToast(), stored.state_failure, bench.moves]).toEqual([told, state, [['back']]]);
  expect(bench.requests.filter(({ path }) => path.includes('start_work')).length).toBeLessThan(2);
});

it('offers each person what he may do next', async () => {
  const me = currentUser()?.id ?? 0;
  const next = (kind: Kind, work: Partial<Work>) => new FieldVisit(kind, { id: 1, ...work } as Work, 1).next;
  // Ids may come as text: "0" means nobody, so the order is open, and this person's id as text is
  // still his. An order with his id in it is finished and offers nothing.
  expect([
    next('failure', { state_failure: 'Pendiente', responsable_id: null }),
    next('failure', { state_failure: 'Trabajando', responsable_id: String(me) }),
    next('failure', { state_failure: 'Trabajando', responsable_id: me + 1 }),
    next('failure', { state_failure: 'Finalizado', responsable_id: me }),
    next('reconnection', { responsable_id: '0' }),
    next('disconnection', { responsable_id: me }),
  ]).toEqual(['start', 'finish', undefined, undefined, 'finish', undefined]);
  await idle();
});
