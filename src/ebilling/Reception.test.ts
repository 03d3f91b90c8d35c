/*
 * Runs `Reception` against a test back end and checks what the user is told, what was requested
 * and what the list shows afterwards. Only the file picker is mocked. `bench.trouble` makes chosen
 * paths fail or lag, and `bench.requests` keeps what was sent. Many tests start an action without
 * awaiting it, because it halts at the question for an activity; they answer with `apply` and only
 * then await the end.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { supplierXml } from '../../backend/seeds/ebilling';
import { idle, lastToast, testBackend } from '../../backend/testing';
import { whole } from '../api/answers';
import type { UploadOption } from '../api/document';
import { addDays } from '../core/calendar';
import { getDate } from '../core/dates';
import { dialogs } from '../platform/dialogs';
import { type PickedFile, pickFile } from '../platform/pickFile';
import { Reception } from './Reception';

// Vitest lifts this above the imports, so `Reception` gets the mock as well.
vi.mock('../platform/pickFile', () => ({ pickFile: vi.fn() }));

const bench = testBackend();
beforeEach(async () => {
  // Forgets the calls of earlier tests; the check that no file was picked depends on it.
  vi.mocked(pickFile).mockClear();
  await bench.signIn('gerencia@tarvelo.cr');
});

const SENT = 'La confirmación se ha enviado correctamente.';
const RECEIVER = '3101456789';
/**
 * The bodies sent to exactly this path, in the order of the requests.
 */
const bodies = (path: string) => bench.requests.filter((request) => request.path === path).map(({ body }) => body);

/**
 * Waits for the first load, so that the tests find rows at once.
 */
async function open(): Promise<Reception> {
  const reception = new Reception();
  await reception.documents.list.start();
  return reception;
}

/**
 * Reads the rows anew at each call, since a reload may replace them.
 */
const rowsOf = ({ documents }: Reception) => documents.list.rows ?? [];

/** Answers the question for an activity with the first one. */
async function apply({ activity }: Reception): Promise<void> {
  await vi.waitFor(() => expect(activity.activities).toBeTruthy());
  activity.apply();
}

/**
 * Shared by the whole file, so each call of `xml` makes another key: the third one contains
 * 000000003. A repeated key would be refused as already uploaded.
 */
let number = 0;
/**
 * `more` comes last and overrides the defaults, the key included.
 */
const xml = (more: Partial<Parameters<typeof supplierXml>[0]> = {}) => {
  number += 1;
  return supplierXml({
    key: `50623122600310121034500100001010${String(number).padStart(9, '0')}112345678`,
    issuer: 'Almacén Ñandú & Cía',
    receiver_id: RECEIVER,
    lines: [{ quantity: 1, detail: 'Café', price: 1000 }],
    ...more,
  });
};

async function upload(reception: Reception, content: string | Uint8Array, option: UploadOption = 1): Promise<void> {
  const file = new File([content as BlobPart], 'documento.xml', { type: 'text/xml' }) as PickedFile;
  // Serves a single pick, so nothing is left over for the next upload.
  vi.mocked(pickFile).mockResolvedValueOnce(file);
  // Not awaited yet: with an option above 1 the upload waits for an activity, and awaiting it
  // before `apply` would never end.
  const done = reception.upload(option);
  if (option > 1) await apply(reception);
  await done;
}

describe('a supplier’s file', () => {
  // Latin-1 has the first 256 code points of Unicode as its bytes, so the letter's code is the
  // byte: é becomes 233. The declared encoding is changed too, to agree with the bytes.
  const latin = () => {
    const text = xml().replace('encoding="utf-8"', 'encoding="ISO-8859-1"');
    return Uint8Array.from(text, (letter) => letter.charCodeAt(0));
  };
  // The size comes from 20000 lines, built only when the case runs.
  const big = () =>
    xml({ lines: Array.from({ length: 20000 }, () => ({ quantity: 1, detail: 'Producto de la bodega', price: 1 })) });
  // Made once and used by two cases, which must stay in this order: the first uploads it, the
  // second finds its key taken.
  const known = xml();
  it.each<[string, () => string | Uint8Array, told: string]>([
    ['as it should be', () => known, '¡Archivo subido con éxito!'],
    ['once more', () => known, '¡El documento ya fue subido!'],
    ['of 5 MB', big, '¡Archivo subido con éxito!'],
    ['in Latin-1', latin, '¡Archivo subido con éxito!'],
    ['broken off', () => xml().slice(0, 900), '¡El archivo a subir no es del formato correspondiente!'],
    ['that is no invoice', () => '<rss><a/></rss>', '¡El archivo a subir no tiene el contenido correspondiente!'],
    [
      'for somebody else',
      () => xml({ receiver_id: '1' }),
      '¡El número de identificación del receptor no coincide con el del documento!',
    ],
    [
      'that is a ticket',
      () => xml({ root: 'TiqueteElectronico' }),
      '¡Este documento no puede tomarse en cuenta como gastos!',
    ],
  ])('%s', async (_case, content, told) => {
    const reception = await open();
    await upload(reception, content());
    expect(lastToast()).toBe(told);
    // Successes begin with "¡Archivo" and refusals with "¡El" or "¡Este", so only accepted files
    // are looked up. The name also shows that accents and the ampersand survived, in Latin-1 as
    // well.
    if (told.startsWith('¡Archivo')) expect(rowsOf(reception)[0].emisor_name).toBe('Almacén Ñandú & Cía');
  });

  it('goes out with the activity it is accepted under, and with none when it is only uploaded', async () => {
    const reception = await open();
    await upload(reception, xml(), 1);
    await upload(reception, xml(), 2);
    // Requests are in the order sent: the plain upload carries the text "null" as its activity,
    // the accepted one a code.
    expect(bodies('document/validateXmlReceptor')).toMatchObject([
      { file_type: 'text/xml', company_id: '1', option: '1', activity_code: 'null' },
      { option: '2', activity_code: '471101' },
    ]);
    // The list has the newest first, so the order is reversed: row 0 is the second upload,
    // accepted with 5, and row 1 the first, still pending.
    expect(rowsOf(reception).slice(0, 2)).toMatchObject([
      { callback_confirmation_type: 5 },
      { document_aceptation_pending: 1 },
    ]);
  });

  it('that the list does not show says how it is found', async () => {
    const reception = await open();
    // Forty days back is outside what the list shows at first, so the upload succeeds but no row
    // appears.
    await upload(reception, xml({ date: new Date(`${addDays(getDate(), -40)}T08:00`) }));
    expect(lastToast()).toBe('¡Archivo subido con éxito! / Para verlo, búsquelo con su tipo, estado y fecha');
  });

  it('is uploaded even when the list can not be loaded afterwards, or the code is an unknown one', async () => {
    const reception = await open();
    bench.trouble.push({ path: 'document/getDocuments', answer: 'drop' });
    await upload(reception, xml());
    expect(lastToast()).toBe('¡Archivo subido con éxito! / La lista no se pudo actualizar');
    // Takes the place of the first trouble: now the list answers again and the upload itself
    // fails. The undefined `wait` below shows that no waiting dialog is left open.
    bench.trouble.splice(0, 1, { path: 'document/validate', answer: 'error' });
    await upload(reception, xml());
    expect([lastToast(), dialogs.wait]).toEqual(['¡Error al subir el documento! / Intente nuevamente', undefined]);
  });

  it('waits until the list of the company shown is there', async () => {
    const reception = await open();
    // The delay keeps the change of company under way while the upload is tried; it has to return
    // without opening the picker.
    bench.trouble.push({ path: 'document/getDocuments', delay: 40 });
    const changed = reception.documents.list.choose({ company_index: 1 });
    await reception.upload(1);
    expect(pickFile).not.toHaveBeenCalled();
    // Lets the delayed load end here and not in the middle of the next test.
    await changed;
  });
});

describe('a document is confirmed once', () => {
  // The first row that can still be confirmed. It throws when there is none, so a test can't pass
  // without a document.
  const pending = (reception: Reception) => {
    const row = rowsOf(reception).find(reception.canConfirm);
    if (!row) throw new Error('nothing pending');
    return row;
  };
  // Counts the confirmations that went out; 1 after two attempts means that the second sent
  // nothing.
  const sent = () => bodies('document/ElectronicBillingReceptorAceptation').length;
  // The same document in the current rows, found by id because a reload may bring new objects;
  // undefined once it has left the list.
  const now = (reception: Reception, { id }: { id: unknown }) =>
    rowsOf(reception).find((row) => whole(row.id) === whole(id));

  it('also when its list was renewed while the activity was being chosen', async () => {
    const reception = await open();
    const row = pending(reception);
    const done = reception.confirm(row, 5);
    // From here on `row` may be an object that the list no longer holds, while the question about
    // it is still open.
    await reception.documents.list.start();
    // Holds back the reload that follows the confirmation, so the check below sees the rows from
    // before it: still loading, yet no longer open to confirming.
    bench.trouble.push({ path: 'document/getDocuments', delay: 60 });
    await apply(reception);
    await vi.waitFor(() => expect(lastToast()).toBe(SENT));
    const listed = now(reception, row);
    expect([reception.documents.list.loading, listed && reception.canConfirm(listed)]).toEqual([true, false]);
    await done;
  });

  it('and shows it', async () => {
    const reception = await open();
    const row = pending(reception);
    const done = reception.confirm(row, 7);
    // A function, since the question appears only after `confirm` has begun. The pattern wants a
    // currency and two decimals, such as "Total: CRC 1,000.00".
    const about = () => reception.activity.question?.about ?? '';
    await vi.waitFor(() => expect(about()).toMatch(/\nTotal: (CRC|USD) [\d,]+\.\d\d$/));
    await apply(reception);
    await done;
    expect([lastToast(), now(reception, row)?.callback_confirmation_type, sent()]).toEqual([SENT, 7, 1]);
  });

  it('by whoever is first: the other sees how', async () => {
    // Both lists are loaded before either confirms, so `mine` still shows the document as pending
    // after `theirs` has sent 7.
    const [mine, theirs] = [await open(), await open()];
    const row = pending(mine);
    for (const [reception, verdict] of [
      [theirs, 7],
      [mine, 5],
    ] as const) {
      const done = reception.confirm(now(reception, row) as typeof row, verdict);
      await apply(reception);
      await done;
    }
    expect(lastToast()).toBe('¡Error al enviar la confirmación! / Intente nuevamente');
    await idle();
    // The row takes the verdict that came first, 7, and not the 5 that was refused.
    expect(now(mine, row)?.callback_confirmation_type).toBe(7);
  });

  it('when the list does not come afterwards: the old row offers it no more', async () => {
    const reception = await open();
    const row = pending(reception);
    bench.trouble.push({ path: 'document/getDocuments', answer: 'drop' });
    const done = reception.confirm(row, 5);
    await apply(reception);
    await done;
    // With the reload dropped, `row` is all there is; it must refuse a second confirmation without
    // news from the list.
    expect([lastToast(), reception.canConfirm(row)]).toEqual([`${SENT} / La lista no se pudo actualizar`, false]);
  });

  it('when the answer gets lost: the list tells that it arrived, and at once or later', async () => {
    const reception = await open();
    const row = pending(reception);
    // Each trouble strikes once: the answer to the confirmation is lost, and so is the list that
    // could have told of its arrival. The second attempt gets its list.
    bench.trouble.push(
      { path: 'document/ElectronicBilling', answer: 'lost', times: 1 },
      { path: 'document/getDocuments', answer: 'drop', times: 1 },
    );
    const first = reception.confirm(row, 5);
    await apply(reception);
    await first;
    expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');
    // No `apply` here: the list shows that the document was confirmed, so no question is asked and
    // the count stays at 1.
    await reception.confirm(row, 5);
    expect([lastToast(), sent(), reception.activity.question]).toEqual([SENT, 1, null]);
  });

  it('when the answer gets lost in a list of the pending ones: what is gone from it has arrived', async () => {
    const reception = await open();
    // State 1 lists the pending ones, so a confirmed document drops out; its absence is the proof
    // that the confirmation arrived.
    await reception.documents.choose({ state: 1 });
    const row = pending(reception);
    bench.trouble.push({ path: 'document/ElectronicBilling', answer: 'lost', times: 1 });
    const confirming = reception.confirm(row, 5);
    await apply(reception);
    await confirming;
    expect([lastToast(), rowsOf(reception).some(({ id }) => id === row.id)]).toEqual([SENT, false]);
  });

  it.each([0, 1])(
    'when it was accepted without an answer, nobody is told that it was rejected (list %i)',
    async (state) => {
      const reception = await open();
      await reception.documents.choose({ state });
      // The first attempt accepts with 5 but gets an unreadable answer and no list. The second
      // wants to reject with 7: it must send nothing and name the verdict that holds. In list 1
      // the document is simply gone, in list 0 its row can tell.
      const row = pending(reception);
      bench.trouble.push(
        { path: 'document/ElectronicBilling', answer: 'garbled', times: 1 },
        { path: 'document/getDocuments', answer: 'drop', times: 1 },
      );
      const first = reception.confirm(row, 5);
      await apply(reception);
      await first;
      await reception.confirm(row, 7);
      expect([lastToast(), sent()]).toEqual(['¡El documento ya fue aceptado!', 1]);
    },
  );
});

it('shows only what it can read, and nothing that a document wants to load', async () => {
  const reception = await open();
  const [row] = rowsOf(reception);
  const evil =
    '<!DOCTYPE a [<!ENTITY x SYSTEM "file:///etc/passwd">]><FacturaElectronica><Clave>&x;</Clave></FacturaElectronica>';
  const results: unknown[] = [];
  // Five contents give five results in the same order: a good invoice, one with an external
  // entity, a ticket, plain text and null. Only the first may open the detail.
  for (const xml_content of [xml(), evil, xml({ root: 'TiqueteElectronico' }), 'no es XML', null]) {
    dialogs.hideAll();
    // Moves and dialogs are cleared each round, so a result can't come from the one before.
    bench.moves.length = 0;
    await reception.seeDetail({ ...row, xml_content });
    // The name of the first move if the detail opened, otherwise the message shown instead.
    results.push(bench.moves[0]?.[0] ?? lastToast());
  }
  await idle();
  const failed = '¡Error al mostrar los detalles del documento!';
  expect(results).toEqual([
    'open documentDetail',
    failed,
    '¡Este documento no puede mostrar detalles!',
    failed,
    failed,
  ]);
});
