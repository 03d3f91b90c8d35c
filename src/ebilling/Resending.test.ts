/*
 * Runs Resending against a test back end and checks which rows really go out. Tests open a list,
 * select rows, answer the question by pressing its button and then read the recorded requests. The
 * recurring concern is that nothing is sent twice, be it after a double tap, a lost answer or a
 * reload, and that "all" covers the right rows. Some tests add sales to the shop and take them out
 * again at their end.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import type { ResendDocument } from '../api/document';
import { dialogs } from '../platform/dialogs';
import { isSent, Resending } from './Resending';

const bench = testBackend();
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * The rows travel as a JSON string inside the body, so they are parsed before they are compared.
 */
const sent = () =>
  bench.requests
    .filter(({ path }) => path === 'document/resendDocuments')
    .map(({ body }) => {
      const { send_all, documents } = body as { send_all: number; documents: string };
      return { send_all, rows: JSON.parse(documents) as ResendDocument[] };
    });

async function open() {
  const resending = new Resending();
  await resending.documents.list.start();
  // A function, since every reload brings new row objects: an array kept from before would hold
  // the old ones.
  return { resending, list: resending.documents.list, rows: () => resending.documents.list.rows ?? [] };
}

async function send(resending: Resending): Promise<void> {
  // Two taps at once: the second must return at the busy flag, or a second question would still be
  // open below.
  const done = Promise.all([resending.send(), resending.send()]);
  await vi.waitFor(() => press('Aceptar'));
  await done;
  expect(dialogs.question).toBeUndefined();
}

it('sends what is selected, once, with all that came', async () => {
  const { resending, rows } = await open();
  await resending.send();
  expect(lastToast()).toBe('¡Debe de seleccionar al menos una factura!');
  const [first, second] = rows();
  // The second row is toggled on and off again, which leaves the first one alone.
  for (const row of [first, second, second]) resending.toggle(row);
  await send(resending);
  expect(lastToast()).toBe('¡Facturas enviadas con éxito!');
  expect(sent()).toEqual([{ send_all: 0, rows: [{ ...first, apply_resend: 1 }] }]);
  expect(Object.keys(sent()[0].rows[0]).length).toBe(38);
  // Looked up by id because the list was replaced after sending. The row now counts as sent, so
  // the toggle has no effect.
  const now = rows().find(({ id }) => id === first.id) as ResendDocument;
  resending.toggle(now);
  expect([isSent(now), resending.chosen]).toEqual([true, []]);
});

it('a lost answer sends nothing twice', async () => {
  const { resending, rows } = await open();
  const [row] = rows().filter((document) => !isSent(document));
  resending.toggle(row);
  // The request arrives but its answer is lost, and the reload that follows fails too. The old row
  // therefore stays selected, with the list in doubt.
  bench.trouble.push(
    { path: 'document/resendDocuments', answer: 'lost', times: 1 },
    { path: 'document/getResend', answer: 'drop', times: 1 },
  );
  await send(resending);
  expect([lastToast(), resending.chosen]).toEqual(['¡Error de conexión! / Revisa tu conexión a internet', [row]]);
  // No button is pressed here: the doubt makes send reload first, the new rows are unselected, and
  // it ends with the warning before any question.
  await resending.send();
  expect([sent().length, resending.chosen]).toEqual([1, []]);
});

it('"all" means the rows that can be sent, also those of the next page, and holds for this list only', async () => {
  const waiting = bench.shop.sales.find((sale) => sale.company_id === 1 && !sale.number_hacienda);
  // Twenty more unsent sales push the list past its page of 30.
  if (waiting) bench.shop.sales.push(...Array.from({ length: 20 }, () => ({ ...waiting, id: bench.shop.nextId() })));
  const { resending, list, rows } = await open();
  resending.toggleAll();
  const free = rows().filter((document) => !isSent(document));
  expect([resending.chosen, resending.all, free.length < rows().length]).toEqual([free, true, true]);
  await list.next();
  expect([resending.chosen.length, rows().length > 30]).toEqual([rows().filter((row) => !isSent(row)).length, true]);
  const all = resending.chosen;
  resending.toggle(free[0]);
  // Unticking one row turns "all" into a selection by hand of the remaining ones.
  expect([resending.all, resending.chosen]).toEqual([false, all.slice(1)]);
  resending.toggleAll();
  // "All" hangs on the first row of its list, so another list ends it.
  await list.choose({ document_type: 4 });
  expect([resending.chosen, resending.all]).toEqual([[], false]);
  bench.shop.sales.splice(-20);
});

it('"all" of a search is what it found, and the search stays in force', async () => {
  const { resending, list, rows } = await open();
  const wanted = rows().find((document) => !isSent(document)) as ResendDocument;
  resending.documents.set({ search: String(wanted.invoice_number) });
  await resending.documents.search();
  resending.toggleAll();
  await send(resending);
  // A search narrows the list, hence send_all 0 and the row named.
  expect(sent().at(-1)).toMatchObject({ send_all: 0, rows: [{ id: wanted.id }] });
  await vi.waitFor(() => expect([list.loading, rows().map(({ id }) => id)]).toEqual([false, [wanted.id]]));
});

it('offers nothing to send before the list of a search says what was sent', async () => {
  const { resending, list, rows } = await open();
  await resending.documents.choose({ document_type: 4 });
  const [one, two] = rows().filter((document) => !isSent(document));
  const tick = ({ id }: ResendDocument) => resending.toggle(rows().find((row) => row.id === id) as ResendDocument);
  tick(one);
  // The delay holds the reload after the first sending open long enough to observe it.
  bench.trouble.push({ path: 'document/getResendDocuments', delay: 60, times: 1 });
  const first = send(resending);
  await vi.waitFor(() => expect([list.loading, dialogs.wait]).toEqual([true, 'Obteniendo facturas']));
  await first;
  tick(two);
  await send(resending);
  // The first document is missing from the second request: its selection went with the old list.
  expect(sent().map((request) => request.rows.map(({ id }) => id))).toEqual([[one.id], [two.id]]);
});

it('sends what was selected at the tap, also where the list is renewed before the question is answered', async () => {
  const { resending, list, rows } = await open();
  const [row] = rows().filter((document) => !isSent(document));
  resending.toggle(row);
  const done = resending.send();
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  // Reloading drops the selection, but send took its copy before asking.
  await list.start();
  press('Aceptar');
  await done;
  expect(sent()).toMatchObject([{ rows: [{ id: row.id }] }]);
});

it('"all" of a long search are all of them, also those that were never on the screen', async () => {
  const waiting = bench.shop.sales.find((sale) => sale.company_id === 1);
  const more = Array.from({ length: 40 }, () => ({
    ...(waiting as (typeof bench.shop.sales)[0]),
    number_hacienda: '',
    id: bench.shop.nextId(),
    client_name: 'Pulpería Sol',
  }));
  bench.shop.sales.push(...more);
  const { resending, list } = await open();
  resending.documents.set({ search: 'pulper' });
  await resending.documents.search();
  resending.toggleAll();
  // "Ver más", right before.
  void list.next();
  // Sending waits for the page under way and loads the rest, since 40 matches don't fit into one
  // page of 30.
  await send(resending);
  expect(new Set(sent()[0].rows.map(({ id }) => id))).toEqual(new Set(more.map(({ id }) => id)));
  bench.shop.sales.splice(-40);
});
