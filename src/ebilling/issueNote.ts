import { asList, asRecord, isSet, whole } from '../api/answers';
import {
  addCreditNote,
  getElectronicBilling,
  type InvoiceNote,
  type IssuedDocument,
  type IssuedDocumentDetail,
  type IssuedNote,
} from '../api/electronicInvoice';
import { change } from '../core/change';
import { reportFailure } from '../core/failure';
import { currentUser } from '../core/session';
import { moneyText } from '../core/shown';
import { choose, toast } from '../platform/dialogs';

type Note = Pick<InvoiceNote, 'note_type' | 'note_reference' | 'observation' | 'total' | 'item_list' | 'company_id'>;

/** By document, the latest note without a clear answer: it may have been issued all the same. */
const doubts = new Map<number, Note>();

/** Issues a note about a document, once. False when it was not; what went wrong has been told. */
export async function issueNote(wait: string, document: IssuedDocument, note: Note): Promise<boolean> {
  const doubt = doubts.get(document.id);
  if (doubt) {
    const detail = await change({
      wait,
      send: async () => asRecord<IssuedDocumentDetail>(await getElectronicBilling(document.id)),
    });
    const known = detail && (await isThere(detail, note, doubt));
    // It could not be found out, or the person wants to think about it.
    if (known === undefined) return false;
    if (known) {
      doubts.delete(document.id);
      return true;
    }
  }
  const answer = await change({
    wait,
    send: () =>
      addCreditNote({
        ...note,
        sales_id: document.sales_id,
        user_id: currentUser()?.id,
        sales_total: document.sale_total,
        payment_type_id: document.payment_type_id,
      }),
    failed: (error) => {
      doubts.set(document.id, note);
      reportFailure(error);
    },
  });
  if (answer === undefined) return false;
  // Only a code is an answer: a server that broke down may have issued the note before it did.
  if (Number.isNaN(whole(answer))) doubts.set(document.id, note);
  else doubts.delete(document.id);
  if (isSet(answer)) return true;
  toast.danger('¡Error al realizar la nota!', 'Intente nuevamente');
  return false;
}

const isLike =
  ({ note_type, note_reference }: Note) =>
  ({ is_credit, sub_type_id }: IssuedNote): boolean =>
    isSet(is_credit) === (note_type === 3) && whole(sub_type_id) === whole(note_reference);

/**
 * A document is annulled only once, and by nothing else than such a note. Whether one that corrects it is that of the
 * earlier try, the person knows, who may have written another since, or wants to annul the document now; undefined when
 * that stays open.
 */
async function isThere(
  { sale, note_detail }: IssuedDocumentDetail,
  note: Note,
  doubt: Note,
): Promise<boolean | undefined> {
  const notes = asList<IssuedNote>(note_detail ?? []);
  const annuls = note.note_reference === 1;
  if (annuls && notes.some(isLike(note))) return true;
  const same = notes.filter((other) => isLike(note)(other) || isLike(doubt)(other));
  if (same.length === 0) return false;
  const issued = same.map(
    ({ is_credit, note_date, total }) =>
      `nota de ${isSet(is_credit) ? 'crédito' : 'débito'} por ${moneyText(sale?.local_currency, total)}, ${note_date}`,
  );
  const ways = [
    { label: 'Cancelar', kind: 'cancel' as const },
    ...(annuls ? [] : [{ label: 'Es la misma', known: true }]),
    { label: 'Crear otra', known: false },
  ];
  const answer = await choose('¿Crear otra nota?', `El documento ya tiene:\n${issued.join('\n')}`, ways);
  return ways[answer].known;
}
