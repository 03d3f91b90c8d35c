import { makeAutoObservable, observable, observableRef } from 'mobx';
import { asList, asRecord, isSet, whole } from '../api/answers';
import {
  getElectronicBilling,
  getElectronicBillings,
  type IssuedDocument,
  type IssuedDocumentDetail,
  sendCallbackMail,
} from '../api/electronicInvoice';
import { change } from '../core/change';
import { Load } from '../core/Load';
import { dayAt } from '../core/period';
import { type Question, SearchedList } from '../core/SearchedList';
import { storedCompanies } from '../core/session';
import { textOf } from '../core/shown';
import { toast } from '../platform/dialogs';
import { issueNote } from './issueNote';
import { NoteComposer } from './NoteComposer';

export const TYPES = ['Factura electrónica', 'Notas de débito', 'Notas de crédito', 'Tiquetes electrónicos'].map(
  (name, position) => ({ id: position + 1, name }),
);
export const VERDICTS = [
  { name: 'Todas', state: '' },
  { name: 'Aceptadas', state: 'success' },
  { name: 'Rechazadas', state: 'error' },
];

export interface IssuedFilter extends Question {
  document_type: number;
  /** Position in `VERDICTS`. */
  verdict: number;
  /** 0 for all of them. */
  currency_id: number;
}

type IssuedPage = Awaited<ReturnType<typeof getElectronicBillings>>;

/** The number within the key, which the tax authority counts documents by. */
export const consecutiveOf = ({ key_number }: Pick<IssuedDocument, 'key_number'>): string =>
  (key_number ?? '').slice(21, 41);

/** The electronic documents that a company has issued, and what can still be done about each. */
export class IssuedDocuments {
  readonly documents = new SearchedList<IssuedDocument, IssuedFilter, IssuedPage>({
    filter: {
      company_index: 0,
      search: '',
      start_date: '2019-01-01',
      end_date: dayAt(),
      document_type: 1,
      verdict: 0,
      currency_id: 0,
    },
    items: 30,
    dropsEdits: true,
    ask: async ({ company_index, verdict, ...question }, page) =>
      asRecord<IssuedPage>(
        await getElectronicBillings({
          ...question,
          company_id: storedCompanies()[company_index].id,
          state: VERDICTS[verdict].state,
          page,
          items: 30,
        }),
        'data',
      ),
    rowsOf: ({ data }) => asList(data),
  });
  detail: Load<IssuedDocumentDetail> | null = null;
  /** The document whose dialog is open. */
  mailing: IssuedDocument | null = null;
  annulling: IssuedDocument | null = null;
  observation = '';
  composer: NoteComposer | null = null;
  /** Rows that were annulled since they were listed. */
  private readonly annulled = observable.set<IssuedDocument>([], { deep: false });

  constructor() {
    makeAutoObservable<this, 'annulled'>(
      this,
      {
        documents: false,
        detail: observableRef,
        mailing: observableRef,
        annulling: observableRef,
        composer: observableRef,
        annulled: false,
      },
      { autoBind: true },
    );
  }

  get currencies(): { id: number; name: string }[] {
    const known = (this.documents.answer?.currencies ?? []).map(({ id, symbol, name }) => ({
      id,
      name: `${textOf(symbol)} ${textOf(name)}`,
    }));
    return [{ id: 0, name: 'Todas' }, ...known];
  }

  async selectCompany(company_index: number): Promise<void> {
    if (!(await this.documents.choose({ company_index }))) return;
    // The other company may not know the currency that was chosen.
    const { currency_id } = this.documents.list.filter;
    if (!this.currencies.some(({ id }) => whole(id) === whole(currency_id)))
      await this.documents.choose({ currency_id: 0 });
  }

  isAnnulled(document: IssuedDocument): boolean {
    return isSet(document.is_canceled_sale) || this.annulled.has(document);
  }

  /** Notes are made about what holds, and not while the back end says that none can be. */
  takesNotes(document: IssuedDocument): boolean {
    return !this.isAnnulled(document) && !isSet(this.documents.answer?.cash_state);
  }

  show(document: IssuedDocument): void {
    this.detail = new Load(async () => asRecord<IssuedDocumentDetail>(await getElectronicBilling(document.id)));
    void this.detail.start();
  }

  closeDetail(): void {
    this.detail = null;
  }

  mail(document: IssuedDocument | null): void {
    this.mailing = document;
  }

  async sendEmail(email: string): Promise<void> {
    const document = this.mailing;
    if (!document) return;
    this.mailing = null;
    const { key_number, document_type_id, sub_type } = document;
    const answer = await change({
      wait: 'Enviando email',
      send: () => sendCallbackMail(key_number, document_type_id, sub_type, email),
    });
    if (answer === undefined) return;
    if (isSet(answer)) toast.success('¡Correo enviado con éxito!');
    else toast.danger('¡Error al enviar el correo!', 'Intente de nuevo mas tarde');
  }

  askToAnnul(document: IssuedDocument | null): void {
    this.annulling = document;
    // The reason given for another document must not go with this one.
    if (document) this.observation = '';
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  async annul(): Promise<void> {
    const { annulling: document, observation } = this;
    if (!document) return;
    this.annulling = null;
    const company_id = this.documents.company.id;
    const note = { note_type: 3, note_reference: 1, observation, total: 0, item_list: '[]', company_id } as const;
    if (await issueNote('Anulando documento', document, note)) await this.noteIssued(document, true);
    // It may be annulled all the same: here without an answer, or by somebody else.
    else await this.documents.list.start();
  }

  compose(document: IssuedDocument, credit: boolean): void {
    const company_id = this.documents.company.id;
    this.composer = new NoteComposer(document, company_id, credit, (annuls) => {
      this.closeComposer();
      void this.noteIssued(document, annuls);
    });
  }

  async leaveComposer(): Promise<void> {
    if (await this.composer?.mayClose()) this.closeComposer();
  }

  private closeComposer(): void {
    this.composer = null;
  }

  /** Until the list has come again, the row must not offer what was just done. */
  private async noteIssued(document: IssuedDocument, annuls: boolean): Promise<void> {
    const done = '¡Nota Realizada con éxito';
    const { list } = this.documents;
    if (annuls) this.annulled.add(document).add(list.now(document));
    toast.success(done);
    if (!(await list.start()) && !list.loading) toast.success(done, 'La lista no se pudo actualizar');
  }
}
