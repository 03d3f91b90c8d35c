/*
 * Checks that reports of failures outlive the end of the app and reach the back end once each. One
 * test engine plays the device for the whole file, while startAnew loads the modules afresh, so a
 * new run knows only what was stored. The store imported here stays with the same device, and the
 * tests read its field_report table to see what is kept. Since that table is shared, rows left
 * behind would show up in later tests.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import { store } from '../core/deviceStore';
import { setEngine } from '../platform/database';
import { openTestEngine } from '../platform/testEngine';
import { failureReports } from './meters/FailureReports';
import type { CustomerRow } from './meters/store';

const bench = testBackend(12);
const device = openTestEngine();
setEngine(async () => device);

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await bench.signIn();
  // Signing in comes first, on real time. From here the delayed saving of a note, 1000 ms after
  // the last change, waits until the clock is moved, which vi.waitFor does while it checks.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => void vi.useRealTimers());

/** The app ends and starts anew on the same device. What it was about to write a moment later is never written. */
async function startAnew(): Promise<typeof failureReports> {
  vi.useRealTimers();
  // The next import then builds a new failureReports with no drafts; the one imported above
  // remains the earlier run. The new database module has to be given the device again before
  // anything uses it.
  vi.resetModules();
  (await import('../platform/database')).setEngine(async () => device);
  return (await import('./meters/FailureReports')).failureReports;
}

/**
 * The id starts at 1 because addFailureModal turns away a client whose id is 0.
 */
const client = (position: number): CustomerRow => {
  const { name, nise, meter_number, address, identification } = bench.shop.water.subscribers[position];
  const last = { last_measurement_date: '', last_mether_cubic: null };
  return { id: position + 1, name, nise, meter_number, address, identification, ...last };
};

/**
 * The photo comes after the note on purpose: a change of photos is saved without delay, and the
 * note is saved along with it.
 */
function write(position: number, note: string): void {
  failureReports.addFailureModal(client(position));
  failureReports.shown?.report.write(note);
  failureReports.shown?.report.photos.put({ uri: 'file:///a.jpg', base64: 'YQ==' });
}

/**
 * A report filed twice would appear here as two entries.
 */
const filed = (note: string) =>
  bench.shop.water.failures
    .filter(({ description }) => description === note)
    .map(({ meter_number, images }) => [meter_number, images?.length]);

it('files a failure for the subscriber it was seen at, once, after a lost answer and a new start', async () => {
  const [first, second] = [client(0), client(1)];
  write(0, 'Fuga en la acera');
  bench.trouble.push({ path: 'api/darav/save_failure', answer: 'drop', times: 1 });
  await failureReports.addFailure(1);
  expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');

  write(1, 'Tapa quebrada');
  bench.trouble.push({ path: 'api/darav/save_failure', answer: 'lost', times: 1 });
  await failureReports.addFailure(1);
  expect(failureReports.unsent).toHaveLength(2);

  // Saving is not awaited by the reports, so the new start must wait until both rows are there.
  await vi.waitFor(async () => expect(await store.all('SELECT * FROM field_report WHERE waits = 1')).toHaveLength(2));
  const next = await startAnew();
  await next.restore();
  // The second call must add nothing, since a draft with the same key and writer is already there.
  await next.restore();
  // Both drafts wait, so the back end is first asked whether it has them, and only what it lacks
  // is filed.
  await next.sendUnsent(1);
  expect([filed('Fuga en la acera'), filed('Tapa quebrada'), next.unsent]).toEqual([
    [[first.meter_number, 1]],
    [[second.meter_number, 1]],
    [],
  ]);
  // Once sent, a draft is emptied and waits no more, and that takes its row off the device.
  await vi.waitFor(async () => expect(await store.all('SELECT * FROM field_report')).toEqual([]));
});

it('brings back a report whose first photo was being taken when the app ended', async () => {
  failureReports.addFailureModal(client(4));
  // It is not awaited, as the photo is never finished in this run. The draft has neither note nor
  // photo; it is kept only because a photo is being taken.
  void failureReports.shown?.report.photos.add();
  await vi.waitFor(async () => expect(await store.all('SELECT * FROM field_report')).toHaveLength(1));
  // Unlike vi.mock, doMock stays where it stands and works on later imports only, so just the new
  // run finds the pending photo.
  vi.doMock('../platform/photos', () => ({ pendingPhoto: async () => ({ uri: 'file:b', base64: 'Yg==' }) }));
  const next = await startAnew();
  await next.restore();
  expect(next.drafts.map(({ report }) => report.photos.photos)).toEqual([[{ uri: 'file:b', base64: 'Yg==' }]]);
  vi.doUnmock('../platform/photos');
  press('Cancelar');
  // This draft is neither sent nor closed, so its row has to be removed by hand.
  await store.run('DELETE FROM field_report');
});

it.each([{ nise: '' }, { nise: null, meter_number: null }])(
  'begins anew for another subscriber, also where neither has a number of his own: %o',
  async (numbers) => {
    // With both numbers null, keyOf falls back on name and address, which still tells the two
    // clients apart.
    const [one, other] = [client(2), client(3)].map((row) => ({ ...row, ...numbers }));
    failureReports.addFailureModal(one);
    failureReports.shown?.report.write('Sin agua');
    failureReports.addFailureModal(other);
    expect(failureReports.shown?.report.note).toBe('');
    failureReports.addFailureModal(one);
    // Closing stops at its question, so it can be awaited only after the button is pressed;
    // awaiting it at once would never end.
    const closing = failureReports.close();
    press('Regresar');
    await closing;
    failureReports.addFailureModal(one);
    expect(failureReports.shown?.report.isEmpty).toBe(true);
  },
);

it('sends what is kept for a house without numbers once, wherever that lies', async () => {
  const [one, other] = [client(2), client(3)].map((row) => ({ ...row, nise: '', meter_number: null }));
  const content = JSON.stringify({ about: one, note: 'Sin agua', photos: [] });
  // The row lies under a single space, while keyOf would now give name and address. The restored
  // draft keeps the id of its row, so that sending clears this row and not another. No sent
  // content is stored, so the note itself is compared with what the back end has.
  await store.run("INSERT INTO field_report VALUES (1, 'subscriber', ' ', 1, ?)", [content]);
  Object.assign(bench.shop.water.subscribers[2], { nise: '', meter_number: null });
  const next = await startAnew();
  await next.restore();
  next.addFailureModal(other);
  next.shown?.report.write('Sin agua');
  bench.trouble.push({ path: 'api/darav/save_failure', answer: 'drop', times: 1 });
  await next.addFailure(1);
  await next.sendUnsent(1);
  const addresses = bench.shop.water.failures.filter(({ description }) => description === 'Sin agua');
  // Both houses have the same note and no meter, so only the address keeps the report of one from
  // passing for that of the other.
  expect(addresses.map(({ address }) => address)).toEqual([other.address, one.address]);
  await vi.waitFor(async () => expect(await store.all('SELECT * FROM field_report')).toEqual([]));
});
