/*
 * Tests how reports of failures are drafted, sent, kept and thrown away, by driving the shared
 * failureReports object against a test back end. `house` makes a customer out of a back end
 * subscriber, `report` opens its modal and writes a note, and `filed` reads what the back end has
 * stored. Both failureReports and the back end outlive a test, so each test begins with their
 * lists emptied.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../../backend/testing';
import { dialogs } from '../../platform/dialogs';
import { failureReports } from './FailureReports';
import type { CustomerRow } from './store';

const bench = testBackend(12);
const FILE = 'api/darav/save_failure';

// The requests are emptied last, after signing in, because the first test compares the whole list
// with what addFailure sent.
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await bench.signIn();
  failureReports.drafts = [];
  failureReports.shown = undefined;
  bench.shop.water.failures = [];
  bench.requests.length = 0;
});

/**
 * The id is position + 1, so house(0) has id 1: an id of 0 would count as no subscriber chosen.
 * The nise comes from the back end's own list, by which a report finds its subscriber.
 */
const house = (position: number): CustomerRow => {
  const { meter_number, name, identification, address, nise } = bench.shop.water.subscribers[position];
  const none = { last_measurement_date: null, last_mether_cubic: null };
  return { id: position + 1, meter_number, name, identification, address, nise, ...none };
};

/**
 * For a house with a draft the modal opens with that draft, and the note replaces the one in it.
 * If no modal opens nothing is written, and the expectations that follow fail.
 */
function report(client: CustomerRow, note: string): void {
  failureReports.addFailureModal(client);
  failureReports.shown?.report.write(note);
}
const filed = () => bench.shop.water.failures.map(({ meter_number, description }) => [meter_number, description]);

it('files a failure for its subscriber, with its photos in their order', async () => {
  failureReports.addFailureModal({ ...house(0), id: 0 });
  expect([failureReports.shown, lastToast()]).toEqual([undefined, '¡Advertencia! / ¡Debe de seleccionar un abonado!']);
  // A note of blanks alone counts as empty: the flag is set and no request goes out.
  report(house(0), ' ');
  await failureReports.addFailure(1);
  expect([failureReports.failure_description_error, bench.requests]).toEqual([true, []]);
  report(house(0), 'Fuga en la acera');
  expect(failureReports.failure_description_error).toBe(false);
  for (const base64 of ['MQ==', 'Mg==', 'Mw==']) {
    failureReports.shown?.report.photos.put({ uri: `file:///${base64}`, base64 });
  }
  // Positions count from 0, so this takes the middle one of three photos; the first and the third
  // must arrive in that order.
  failureReports.shown?.report.photos.remove(1);
  // Two calls at once, as from a double tap, may lead to one request only.
  await Promise.all([failureReports.addFailure(1), failureReports.addFailure(1)]);
  expect(bench.requests.map(({ body }) => body)).toEqual([
    {
      nise: house(0).nise,
      description: 'Fuga en la acera',
      failure_address: house(0).address,
      type_client: 3,
      employee_report: 1,
      images: ['"MQ=="', '"Mw=="'],
    },
  ]);
  expect([lastToast(), failureReports.shown, failureReports.drafts]).toEqual([
    '¡Avería reportada correctamente!',
    undefined,
    [],
  ]);
});

it.each(['drop', 'lost', 'html'] as const)(
  'keeps a report after "%s", for its own subscriber, and sends it with one tap',
  async (answer) => {
    report(house(0), 'Tubo roto');
    // The trouble lasts for one request, so the sendUnsent further down gets through.
    bench.trouble.push({ path: FILE, answer, times: 1 });
    await failureReports.addFailure(1);
    expect([failureReports.unsent.length, failureReports.shown]).toEqual([1, undefined]);

    failureReports.addFailureModal(house(1));
    expect(failureReports.shown?.report.isEmpty).toBe(true);
    await failureReports.close();
    failureReports.addFailureModal(house(0));
    expect(failureReports.shown?.report.note).toBe('Tubo roto');
    await failureReports.close();

    // Unsent reports belong to the account that wrote them: another one sees none, and they are
    // there again when the first signs in.
    await bench.signIn('gerencia@tarvelo.cr');
    expect(failureReports.unsent).toEqual([]);
    await bench.signIn();
    await failureReports.sendUnsent(1);
    // One entry is expected also for "lost", where the back end had stored the report before its
    // answer disappeared: sending the same text again must not file it twice.
    expect([filed(), failureReports.unsent]).toEqual([[[house(0).meter_number, 'Tubo roto']], []]);
  },
);

it.each([
  ['No enviar', ['Tubo roto']],
  ['Enviar otro', ['Tubo roto y calle inundada', 'Tubo roto']],
])(
  'a report that was corrected after a lost answer is no second one, unless that is wanted: %s',
  async (wish, notes) => {
    report(house(0), 'Tubo roto ');
    bench.trouble.push({ path: FILE, answer: 'lost', times: 1 });
    await failureReports.addFailure(1);
    report(house(0), 'Tubo roto y calle inundada');
    // Not awaited yet, because addFailure waits for the answer to its question. waitFor repeats
    // the press until the question is there.
    const sending = failureReports.addFailure(1);
    await vi.waitFor(() => press(wish));
    await sending;
    expect(bench.shop.water.failures.map(({ description }) => description?.trim())).toEqual(notes);
    expect([failureReports.unsent, lastToast()]).toEqual([[], '¡Avería reportada correctamente!']);
  },
);

it('shows a refused report again, and asks before it throws one away', async () => {
  // No subscriber has this nise, so the back end refuses the report. Unlike one without an answer,
  // it comes back on the screen at once.
  report({ ...house(0), nise: 'nobody' }, 'Fuga');
  await failureReports.addFailure(1);
  expect([lastToast(), failureReports.shown?.report.note]).toEqual([
    '¡Error al reportar la avería! / Intente nuevamente',
    'Fuga',
  ]);
  await failureReports.close();
  expect(failureReports.unsent).toHaveLength(1);
  await failureReports.sendUnsent(1);
  expect(failureReports.shown?.report.note).toBe('Fuga');
  await failureReports.close();

  // This report was never sent, so closing asks first. "Regresar" lets the closing go on and drops
  // it; the one draft left is the refused report of the other house.
  report(house(1), 'Fuga');
  const closing = failureReports.close();
  expect(dialogs.question?.message).toBe('Perderá las observaciones y las fotos');
  press('Regresar');
  await closing;
  expect([failureReports.shown, failureReports.drafts.length]).toEqual([undefined, 1]);
});
