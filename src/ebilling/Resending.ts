import { makeAutoObservable, observable, observableRef, when } from 'mobx';
import { asList, asRecord, decimal, isSet } from '../api/answers';
import { getResendDocuments, type ResendDocument, resendDocuments } from '../api/document';
import { change } from '../core/change';
import { usualPeriod } from '../core/period';
import { type Question, SearchedList } from '../core/SearchedList';
import { storedCompanies } from '../core/session';
import { ask, toast, waiting } from '../platform/dialogs';

export const TYPES = [
  { id: 0, name: 'Todas' },
  { id: 1, name: 'Factura Electrónica' },
  { id: 4, name: 'Tiquetes Electrónicos' },
];

/** Hours that the tax authority may take for its answer. */
const ANSWER_TIME = 3;

/** Sent a short while ago: it must not be sent again yet. */
export const isSent = ({ time_last_sended }: ResendDocument): boolean => decimal(time_last_sended) < ANSWER_TIME;

export interface ResendFilter extends Question {
  document_type: number;
}

/** The company's own documents that can be sent to the tax authority again. */
export class Resending {
  readonly documents = new SearchedList<ResendDocument, ResendFilter>({
    filter: { company_index: 0, search: '', ...usualPeriod(), document_type: 0 },
    items: 30,
    dropsEdits: true,
    ask: ({ company_index, ...question }, page) =>
      getResendDocuments({ ...question, company_id: storedCompanies()[company_index].id, page }),
    rowsOf: asList<ResendDocument>,
  });
  /** By row: the rows of a new list are others, and none of them is selected. */
  private readonly selected = observable.set<ResendDocument>([], { deep: false });
  /** First row of the list that was selected as a whole. */
  private allSince: ResendDocument | undefined = undefined;
  /** From the tap until the documents were sent or not. */
  busy = false;
  /** What was sent last may stand there as if it were not: the list must tell first. */
  private inDoubt = false;

  constructor() {
    makeAutoObservable<this, 'selected' | 'allSince' | 'inDoubt'>(
      this,
      { documents: false, selected: false, allSince: observableRef, inDoubt: false },
      { autoBind: true },
    );
  }

  /** Those in sight: none while others are on their way. */
  private get rows(): ResendDocument[] {
    const { settled, list } = this.documents;
    return (settled && list.rows) || [];
  }

  get chosen(): ResendDocument[] {
    return this.rows.filter(this.isChosen);
  }

  /** The back end knows only the period: "all" of it, and the list that it answers with, hold more than is shown. */
  private get narrowed(): boolean {
    const { search, document_type } = this.documents.list.filter;
    return search !== '' || document_type !== 0;
  }

  get all(): boolean {
    return this.allSince !== undefined && this.rows[0] === this.allSince;
  }

  /** With "all" also the rows that "Ver más" brings: they are sent with the others. */
  isChosen(document: ResendDocument): boolean {
    return this.all ? !isSent(document) : this.selected.has(document);
  }

  toggle(document: ResendDocument): void {
    if (isSent(document)) return;
    if (this.all) {
      this.selected.replace(this.chosen);
      this.allSince = undefined;
    }
    if (!this.selected.delete(document)) this.selected.add(document);
  }

  toggleAll(): void {
    this.allSince = this.all ? undefined : this.rows[0];
    this.selected.clear();
  }

  async send(): Promise<void> {
    if (this.busy) return;
    this.setBusy(true);
    await this.sendChosen();
    this.setBusy(false);
  }

  private setBusy(busy: boolean): void {
    this.busy = busy;
  }

  /** False when a page did not come, which has been told. */
  private async loadAll(): Promise<boolean> {
    const { list } = this.documents;
    await when(() => !list.loading);
    while (list.more) if (!(await list.next())) return false;
    return true;
  }

  /** Nothing can be chosen until the list tells what was sent: it would go out once more. */
  private async renew(): Promise<boolean> {
    this.inDoubt = !(await waiting('Obteniendo facturas', this.documents.list.start));
    return !this.inDoubt;
  }

  private async sendChosen(): Promise<void> {
    const { list, company } = this.documents;
    if (this.inDoubt && !(await this.renew())) return;
    // The back end sends only a whole period at once: of a narrower list every row is named, the further pages' too.
    if (this.all && this.narrowed && !(await waiting('Obteniendo facturas', () => this.loadAll()))) return;
    // What stands there at the tap goes out, also where the list is renewed while the question is open.
    const { chosen, narrowed } = this;
    const { start_date, end_date } = list.filter;
    const send_all = this.all && !narrowed ? 1 : 0;
    if (chosen.length === 0) {
      toast.warning('¡Debe de seleccionar al menos una factura!');
      return;
    }
    const title = '¿Está seguro de enviar las facturas seleccionadas?';
    if (!(await ask(title, 'Este proceso podria tardar varios minutos', 'Aceptar'))) return;
    const answer = await change({
      wait: 'Enviando facturas',
      send: async () =>
        asRecord<Awaited<ReturnType<typeof resendDocuments>>>(
          await resendDocuments({ send_all, company_id: company.id, start_date, end_date }, chosen),
        ),
    });
    if (!answer) await this.renew();
    else if (isSet(answer.result)) {
      const done = '¡Facturas enviadas con éxito!';
      toast.success(done);
      if (!narrowed && !list.changing && Array.isArray(answer.documents)) list.show(answer.documents);
      else if (!(await this.renew())) toast.success(done, 'La lista no se pudo actualizar');
    } else toast.danger('¡Ocurrio un error al enviar las facturas!', 'Intenta nuevamente');
  }
}
