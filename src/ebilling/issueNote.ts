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
import { choose, toast } from '../platform/dialogs';

type Note = Pick<InvoiceNote, 'note_type' | 'note_reference' | 'observation' | 'total' | 'item_list' | 'company_id'>;

/** Documents whose latest note got no clear answer: it may have been issued all the same. */
const unsure = new Set<number>();

/** Issues a note about a document, once. False when it was not; what went wrong has been told. */
export async function issueNote(wait: string, document: IssuedDocument, note: Note): Promise<boolean> {
  if (unsure.has(document.id)) {
    const notes = await change({ wait, send: () => notesOf(document) });
    const known = notes && (await isThere(notes, note));
    // It could not be found out, or the person wants to think about it.
    if (known === undefined) return false;
    if (known) {
      unsure.delete(document.id);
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
      unsure.add(document.id);
      reportFailure(error);
    },
  });
  if (answer === undefined) return false;
  // Only a code is an answer: a server that broke down may have issued the note before it did.
  if (Number.isNaN(whole(answer))) unsure.add(document.id);
  else unsure.delete(document.id);
  if (isSet(answer)) return true;
  toast.danger('¡Error al realizar la nota!', 'Intente nuevamente');
  return false;
}

async function notesOf({ id }: IssuedDocument): Promise<IssuedNote[]> {
  const { note_detail } = asRecord<IssuedDocumentDetail>(await getElectronicBilling(id));
  return asList<IssuedNote>(note_detail ?? []);
}

/**
 * A document is annulled only once, and by nothing else than such a note. Whether one that corrects it is that of the
 * earlier try, the person knows; undefined when that stays open.
 */
async function isThere(notes: IssuedNote[], { note_type, note_reference }: Note): Promise<boolean | undefined> {
  const same = notes.filter(
    ({ is_credit, sub_type_id }) =>
      isSet(is_credit) === (note_type === 3) && whole(sub_type_id) === whole(note_reference),
  );
  if (same.length === 0 || note_reference === 1) return same.length > 0;
  const kind = note_type === 3 ? 'crédito' : 'débito';
  const dates = same.map(({ note_date }) => note_date).join(', ');
  const answer = await choose('¿Crear otra nota?', `El documento ya tiene una nota de ${kind}: ${dates}`, [
    { label: 'Cancelar', kind: 'cancel' },
    { label: 'Es la misma' },
    { label: 'Crear otra' },
  ]);
  return [undefined, true, false][answer];
}
