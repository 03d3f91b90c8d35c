/*
 * Checks that annulling a document and issuing notes about it send what they should, and send it
 * once, even when answers fail or get lost. The tests drive the real IssuedDocuments store against
 * a test back end, answer its dialogs with `press`, and read back the requests, the last toast and
 * the reloaded rows. Faults are queued in `bench.trouble` by path just before the call that should
 * meet them. Most tests follow the same path: open a list, pick a document that takes notes, act,
 * then compare.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../backend/testing';
import type { IssuedDocument } from '../api/electronicInvoice';
import { dialogs } from '../platform/dialogs';
import { consecutiveOf, IssuedDocuments } from './IssuedDocuments';
import type { NoteComposer } from './NoteComposer';

const bench = testBackend();
// Signs in before each test, as the store reads the stored companies as soon as it asks for a
// list.
beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

const DONE = '¡Nota Realizada con éxito';
/**
 * The bodies of the note requests in the order they were made, including those that were answered
 * with a fault. Its length therefore counts attempts, not notes that were issued.
 */
const sent = () =>
  bench.requests
    .filter(({ path }) => path === 'report/addInvoiceNote')
    .map(({ body }) => body as Record<string, unknown>);

/**
 * Waits for the load, so the rows are there when the store is returned.
 */
async function open(document_type = 1): Promise<IssuedDocuments> {
  const issued = new IssuedDocuments();
  await issued.documents.list.choose({ document_type });
  return issued;
}

/** A document that nobody has annulled yet, and its row after the next load. */
function subject(issued: IssuedDocuments) {
  // `takesNotes` can be handed over bare because the store binds its methods.
  const document = issued.documents.list.rows?.find(issued.takesNotes) as IssuedDocument;
  // Looks the row up by id on each call, since a reload may have put another object in the place
  // of `document`.
  const now = () => issued.documents.list.rows?.find(({ id }) => id === document.id) as IssuedDocument;
  return { document, now };
}

/**
 * Fills in lines the way the form does. The reference is a position from 0, so 0 goes out as
 * `note_reference` 1. A line that is refused stays open in `composer.line`, where a test can read
 * its marks.
 */
function write(composer: NoteComposer | null, reference: number, ...lines: [string, string, string][]): NoteComposer {
  if (!composer) throw new Error('no composer');
  composer.setReference(reference);
  for (const [quantity, description, price] of lines) {
    composer.openLine();
    Object.assign(composer.line?.values ?? {}, { quantity, description, price });
    composer.addLine();
  }
  return composer;
}

/**
 * `issue` waits for the answer to its question, so awaiting it before pressing would hang.
 * `waitFor` retries until the button is there. The final `idle` is for the reload, which the store
 * starts without awaiting it.
 */
async function confirm(composer: NoteComposer): Promise<void> {
  const done = composer.issue();
  await vi.waitFor(() => press('Crear nota'));
  await done;
  await idle();
}

describe('a document is annulled once', () => {
  it('with its own reason, and offers nothing more', async () => {
    const issued = await open();
    const { document, now } = subject(issued);
    // Cancelling keeps 'Otro motivo', and reopening the dialog clears it. The appended text must
    // then be the whole reason, 'Duplicada'.
    issued.askToAnnul(document);
    issued.setObservation('Otro motivo');
    issued.askToAnnul(null);
    issued.askToAnnul(document);
    issued.setObservation(`${issued.observation}Duplicada`);
    // The first call empties `annulling` before it awaits anything, so the second returns at once
    // and a single request goes out.
    await Promise.all([issued.annul(), issued.annul()]);
    expect(sent()).toEqual([
      {
        note_type: 3,
        note_reference: 1,
        sales_id: document.sales_id,
        observation: 'Duplicada',
        user_id: 4,
        total: 0,
        sales_total: document.sale_total,
        payment_type_id: document.payment_type_id,
        company_id: 1,
        item_list: '[]',
      },
    ]);
    expect([lastToast(), issued.isAnnulled(now()), issued.takesNotes(now())]).toEqual([DONE, true, false]);
  });

  it('also by two people', async () => {
    const issued = await open();
    const { document, now } = subject(issued);
    const other = await open();
    // The order matters: the other store annuls first, so the last toast belongs to the attempt
    // that is refused. That attempt reloads the list, and this is how its row learns that it was
    // annulled.
    for (const { askToAnnul, annul } of [other, issued]) {
      askToAnnul(document);
      await annul();
    }
    expect([lastToast(), issued.takesNotes(now())]).toEqual([
      '¡Error al realizar la nota! / Intente nuevamente',
      false,
    ]);
  });

  it('also when its list was renewed while the reason was being written', async () => {
    const issued = await open();
    const { document, now } = subject(issued);
    issued.askToAnnul(document);
    // The dialog now holds a row from before the reload. The store has to mark both that row and
    // its current counterpart, or the listed one would still offer notes.
    await issued.documents.list.start();
    // The delay keeps the reload running long enough to look at the row between the success toast
    // and the new list.
    bench.trouble.push({ path: 'report/electronicBilling', delay: 60 });
    const done = issued.annul();
    await vi.waitFor(() => expect(lastToast()).toBe(DONE));
    expect([issued.documents.list.loading, issued.takesNotes(now())]).toEqual([true, false]);
    await done;
  });

  it('also when the answer gets lost and the list does not come', async () => {
    const issued = await open();
    const { document, now } = subject(issued);
    // The note is issued but its answer is lost, and the reload fails as well, so neither tells
    // the store what happened. The second attempt must report success with still one note request.
    bench.trouble.push(
      { path: 'report/addInvoiceNote', answer: 'lost', times: 1 },
      { path: 'report/electronicBilling', answer: 'drop', times: 1 },
    );
    issued.askToAnnul(document);
    await issued.annul();
    expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');
    issued.askToAnnul(document);
    await issued.annul();
    expect([lastToast(), sent().length, issued.isAnnulled(now())]).toEqual([DONE, 1, true]);
  });
});

it('after a server error looks for the note before it sends another one', async () => {
  const issued = await open();
  const { document } = subject(issued);
  bench.trouble.push({ path: 'report/addInvoiceNote', answer: 'error', times: 1 });
  // The first round meets the error. The second looks for the note, does not find it, and only
  // then sends again.
  for (let time = 0; time < 2; time++) {
    issued.askToAnnul(document);
    await issued.annul();
  }
  // 'yId' picks out the request for a single document and leaves out the list loads, which would
  // blur the order.
  const paths = bench.requests.map(({ path }) => path).filter((path) => /addInvoiceNote|yId/.test(path));
  expect(paths).toEqual(['report/addInvoiceNote', 'report/electronicBillingyId', 'report/addInvoiceNote']);
});

describe('a note', () => {
  it('goes out with its lines, and is listed', async () => {
    const issued = await open();
    const { document } = subject(issued);
    issued.compose(document, true);
    const composer = write(issued.composer, 2, ['2', 'Pronto pago', '1500.5'], ['1', 'Otro', '0'], ['1', 'Más', '1']);
    // Not awaited yet, because leaving asks a question first. 'Cancelar' must keep the same
    // composer with its lines.
    const left = issued.leaveComposer();
    press('Cancelar');
    await left;
    expect(issued.composer).toBe(composer);
    // Takes a line id, not a position: the lines left are 2 and 3, and the next one gets 4, so an
    // id is not used again.
    composer.deleteLine(1);
    write(composer, 2, ['3', 'Descuento', '0,1']);
    await confirm(composer);
    // '0,1' is read as 0.1, and 3 times 0.1 must come out as 0.3 although floating point gives
    // 0.30000000000000004. The three totals, 0, 1 and 0.3, make the 1.3 expected below.
    expect(JSON.parse(String(sent()[0].item_list))).toEqual([
      { id: 2, quantity: 1, description: 'Otro', price: 0, total: 0 },
      { id: 3, quantity: 1, description: 'Más', price: 1, total: 1 },
      { id: 4, quantity: 3, description: 'Descuento', price: 0.1, total: 0.3 },
    ]);
    expect([lastToast(), issued.composer]).toEqual([DONE, null]);
    const notes = await open(3);
    expect(notes.documents.list.rows?.[0]).toMatchObject({ sales_id: document.sales_id, sale_total: 1.3 });
  });

  // A quantity must be above zero and a price must not be negative, while a price of 0 is accepted
  // in the test above. '10.000' is refused instead of being read as some number.
  it.each([
    ['1,5,2', '10'],
    ['0', '10'],
    ['-1', '10'],
    ['1', '-10'],
    ['1', '10.000'],
    ['', ''],
  ])('has no line of %s for %s', async (quantity, price) => {
    const issued = await open();
    issued.compose(subject(issued).document, true);
    const composer = write(issued.composer, 2, [quantity, 'Descuento', price]);
    expect([composer.lines, Object.keys(composer.line?.marks ?? {}).length > 0]).toEqual([[], true]);
    // With no lines, issuing ends without asking anything, which is why it can be awaited directly
    // here.
    await composer.issue();
    expect([composer.lines_missing, dialogs.question]).toEqual([true, undefined]);
  });

  it('that annuls its document takes no lines with it, and they are still there for another reference', async () => {
    const issued = await open();
    issued.compose(subject(issued).document, false);
    const composer = write(issued.composer, 2, ['1', 'Cargo', '100']);
    // Switching to the annulling reference sends a total of 0 and no lines, yet the composer keeps
    // its line and its total of 100. The failed request leaves it open for the second attempt.
    composer.setReference(0);
    bench.trouble.push({ path: 'report/addInvoiceNote', answer: 'error', times: 1 });
    await confirm(composer);
    expect(sent()).toMatchObject([{ note_type: 2, note_reference: 1, total: 0, item_list: '[]' }]);
    expect([lastToast(), composer.total, issued.composer]).toEqual([
      '¡Error al realizar la nota! / Intente nuevamente',
      100,
      composer,
    ]);
    await confirm(composer);
    expect([sent().length, issued.composer]).toEqual([2, null]);
  });

  it('whose answer got lost is sent again only when the person says that it is another one', async () => {
    const issued = await open();
    issued.compose(subject(issued).document, true);
    const composer = write(issued.composer, 2, ['1', 'Descuento', '100']);
    bench.trouble.push({ path: 'report/addInvoiceNote', answer: 'lost', times: 1 });
    await confirm(composer);
    expect(issued.composer).toBe(composer);
    // Whatever is corrected, the one that was issued holds.
    composer.setCredit(false);
    // Just this line is counted afterwards, so the 'Descuento' line of the credit note is not
    // among those of the debit note.
    write(composer, 2, ['1', 'Cargo', '70']);
    // Two questions come in a row: the usual confirmation, then the one about the note already
    // issued. The latter must name the credit note of 100.00, not the debit note of 70 now being
    // written.
    const again = async (choice: string) => {
      const done = composer.issue();
      await vi.waitFor(() => press('Crear nota'));
      await vi.waitFor(() => expect(dialogs.question?.title).toBe('¿Crear otra nota?'));
      expect(dialogs.question?.message).toMatch(/nota de crédito por \S+ 100\.00/);
      press(choice);
      await done;
      await idle();
    };
    // Cancelling sends nothing and keeps the composer. 'Es la misma' closes it as done, and the
    // count of requests stays at 1.
    await again('Cancelar');
    expect([sent().length, issued.composer, composer.lines.length, lastToast()]).toEqual([1, composer, 1, '']);
    await again('Es la misma');
    expect([sent().length, issued.composer, lastToast()]).toEqual([1, null, DONE]);
  });

  it('whose answer got lost is named before its document is annulled', async () => {
    const issued = await open();
    const { document } = subject(issued);
    issued.compose(document, true);
    bench.trouble.push({ path: 'report/addInvoiceNote', answer: 'lost', times: 1 });
    await confirm(write(issued.composer, 2, ['1', 'Descuento', '100']));
    // There is no 'Es la misma' here, as a note that corrects an amount cannot be the one that
    // annuls. Only the second choice leaves the document annulled.
    for (const choice of ['Cancelar', 'Crear otra']) {
      issued.askToAnnul(document);
      const done = issued.annul();
      await vi.waitFor(() => expect(dialogs.question?.message).toMatch(/nota de crédito por \S+ 100\.00/));
      expect(dialogs.question?.choices.map(({ label }) => label)).toEqual(['Cancelar', 'Crear otra']);
      press(choice);
      await done;
      await idle();
      expect(issued.isAnnulled(document)).toBe(choice === 'Crear otra');
    }
  });

  it('that annuls is never taken for one that corrects the same document', async () => {
    const issued = await open();
    const { document } = subject(issued);
    issued.compose(document, true);
    await confirm(write(issued.composer, 2, ['1', 'Descuento', '100']));
    const before = sent().length;
    // The first attempt is dropped and the second meets no fault. Both must send without a
    // question, since the earlier credit note is no sign that the annulment went through.
    for (const answer of ['drop', 'none']) {
      if (answer === 'drop') bench.trouble.push({ path: 'report/addInvoiceNote', answer, times: 1 });
      issued.askToAnnul(document);
      await issued.annul();
      await idle();
      expect([issued.isAnnulled(document), dialogs.question]).toEqual([answer === 'none', undefined]);
    }
    expect(sent().length - before).toBe(2);
  });
});

// Choosing the company keeps the rest of the filter, so 99 survives the first load and is set back
// to 0 once the new currencies are known.
it('a currency that the next company does not know is forgotten', async () => {
  const issued = await open();
  await issued.documents.choose({ currency_id: 99 });
  await issued.selectCompany(1);
  expect(issued.documents.list.filter).toMatchObject({ company_index: 1, currency_id: 0 });
});

// The number starts at position 21. After 21 ones, the four characters left are '2345', and a null
// key gives an empty text.
it('a short or missing key has what there is of its number', () => {
  expect([`${'1'.repeat(21)}2345`, null].map((key_number) => consecutiveOf({ key_number }))).toEqual(['2345', '']);
});
