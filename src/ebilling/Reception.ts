import { makeAutoObservable, observable, observableRef } from 'mobx';
import { asList, isSet, whole } from '../api/answers';
import {
  electronicBillingAceptation,
  getDocuments,
  type ReceivedDocument,
  senEmail,
  type UploadOption,
  uploadDocument,
} from '../api/document';
import { change } from '../core/change';
import { sleep } from '../core/dates';
import { reportFailure } from '../core/failure';
import { usualPeriod } from '../core/period';
import { router } from '../core/router';
import { type Question, SearchedList } from '../core/SearchedList';
import { storedCompanies } from '../core/session';
import { moneyText, textOf } from '../core/shown';
import { toast, waiting } from '../platform/dialogs';
import { pickFile } from '../platform/pickFile';
import { readXml, type XmlDocumentTree } from '../platform/xml';
import { ActivityChoice } from './ActivityChoice';

/** By the code that each is asked for. */
export const STATES = ['Todos', 'Pendientes', 'Aceptados', 'Rechazados'].map((name, id) => ({ id, name }));
const PENDING = 1;
export const TYPES = [
  'Factura Electrónica',
  'Nota Débito Electrónica',
  'Nota Crédito Electrónica',
  'Tiquetes Electrónicos',
].map((name, position) => ({ id: position + 1, name }));

/** Documents whose parts can be shown; a ticket has no receiver who would want to read it. */
const READABLE = ['FacturaElectronica', 'NotaDebitoElectronica', 'NotaCreditoElectronica'];

const REJECTED = 7;
export type Verdict = 5 | typeof REJECTED;
const VERDICTS: Record<Verdict, string> = { 5: 'Aceptar documento', 7: 'Rechazar documento' };
const UPLOADS: Record<UploadOption, string> = {
  1: 'Subir XML',
  2: 'Subir y aceptar XML',
  3: 'Subir y rechazar XML',
};

/** What the back end says of an upload, by its code. Every other code is a failure. */
const REFUSALS: Record<number, string> = {
  [-2]: '¡El documento ya fue subido!',
  [-1]: '¡El número de identificación del receptor no coincide con el del documento!',
  2: '¡Este documento no puede tomarse en cuenta como gastos!',
  3: '¡El archivo a subir no tiene el contenido correspondiente!',
  4: '¡El archivo a subir no es del formato correspondiente!',
};

/** A document so long that reading it is felt. */
const LONG = 200_000;

const isPending = ({ document_aceptation_pending }: ReceivedDocument) => isSet(document_aceptation_pending);

export interface ReceptionFilter extends Question {
  state: number;
  document_type: number;
}

/** The documents that a company's suppliers issued to it, and its answer to each. */
export class Reception {
  readonly documents = new SearchedList<ReceivedDocument, ReceptionFilter>({
    filter: {
      company_index: 0,
      search: '',
      ...usualPeriod(),
      state: 0,
      document_type: 1,
    },
    items: 30,
    dropsEdits: true,
    ask: ({ company_index, ...question }, page) =>
      getDocuments({ ...question, company_id: storedCompanies()[company_index].id, page }),
    rowsOf: asList<ReceivedDocument>,
  });
  readonly activity = new ActivityChoice();
  /** The document whose confirmation is being e-mailed. */
  mailing: ReceivedDocument | null = null;
  /** Rows that were confirmed since they were listed. */
  private readonly confirmed = observable.set<ReceivedDocument>([], { deep: false });
  /** Rows whose confirmation got no clear answer, with what was sent: it may have arrived all the same. */
  private readonly doubts = new Map<ReceivedDocument, Verdict>();

  constructor() {
    makeAutoObservable<this, 'confirmed' | 'doubts'>(
      this,
      { documents: false, activity: false, mailing: observableRef, confirmed: false, doubts: false },
      { autoBind: true },
    );
  }

  private get list() {
    return this.documents.list;
  }

  /** Only what the tax authority has accepted can be confirmed, and only once. */
  canConfirm(document: ReceivedDocument): boolean {
    return isPending(document) && document.document_state === 'aceptado' && !this.confirmed.has(document);
  }

  async upload(option: UploadOption): Promise<void> {
    // Until the list is there, nobody sees which company the document would go to.
    if (!this.documents.settled) return;
    const { company } = this.documents;
    const file = await pickFile();
    if (!file) return;
    const activity_code =
      option === 1 ? null : await this.activity.ask({ title: UPLOADS[option], about: file.name }, company.id);
    if (activity_code === undefined) return;
    const code = await change({
      wait: 'Subiendo documento',
      send: () => uploadDocument(file, company.id, option, activity_code),
    });
    // Without an answer the list shows what became of it; a second upload is refused as a known document.
    if (code === undefined) void this.list.start();
    else if (whole(code) === 1) await this.showUpload();
    else if (REFUSALS[whole(code)]) toast.warning(REFUSALS[whole(code)], '', 4000);
    else toast.danger('¡Error al subir el documento!', 'Intente nuevamente', 4000);
  }

  /** What was uploaded may be of another type or an older date than the documents listed: it would be missed there. */
  private async showUpload(): Promise<void> {
    const done = '¡Archivo subido con éxito!';
    const known = new Set(this.list.rows?.map(({ id }) => id));
    const loaded = await this.tellAndReload(done);
    if (loaded && this.list.rows?.every(({ id }) => known.has(id))) {
      toast.success(done, 'Para verlo, búsquelo con su tipo, estado y fecha', 4000);
    }
  }

  async confirm(row: ReceivedDocument, status: Verdict): Promise<void> {
    const chosen = await this.current(row, status);
    if (!chosen || !this.documents.settled) return;
    const { company } = this.documents;
    const about = `${textOf(chosen.emisor_name)}\nTotal: ${moneyText(chosen.currency_code, chosen.total_invoice)}`;
    const activity_code = await this.activity.ask({ title: VERDICTS[status], about }, company.id);
    const document = this.list.now(chosen);
    if (activity_code === undefined || !this.canConfirm(document)) return;
    const answer = await change({
      wait: 'Procesando petición',
      send: () =>
        electronicBillingAceptation({
          company_id: company.id,
          status,
          activity_code,
          xml_content: document.xml_content,
        }),
      failed: (error) => {
        this.doubts.set(document, status);
        reportFailure(error);
      },
    });
    if (answer === undefined) await this.lookUp(document, status);
    else if (isSet(answer)) {
      this.confirmed.add(this.list.now(document));
      await this.tellAndReload(SENT);
    } else {
      // Only a code is an answer: a server that broke down may have sent the confirmation before it did.
      if (Number.isNaN(whole(answer))) this.doubts.set(document, status);
      toast.danger('¡Error al enviar la confirmación!', 'Intente nuevamente', 4000);
      // Somebody else may have answered the document already: the row then says how.
      void this.list.start();
    }
  }

  /** The row as it is now. One whose confirmation got no answer is asked for again before anything is sent. */
  private async current(row: ReceivedDocument, status: Verdict): Promise<ReceivedDocument | undefined> {
    if (!this.doubts.has(row)) return row;
    const listed = await waiting('Consultando el documento', () => this.lookUp(row, status));
    return listed && this.canConfirm(listed) ? listed : undefined;
  }

  /** Loads the list again, and tells when the confirmation turns out to have arrived, or another one than is wanted now. */
  private async lookUp(row: ReceivedDocument, status: Verdict): Promise<ReceivedDocument | undefined> {
    if (!(await this.list.start())) return undefined;
    const { rows, more, filter } = this.list;
    const listed = rows?.find(({ id }) => whole(id) === whole(row.id));
    // A list of all that is pending lacks what is not any more.
    const confirmed = listed ? !isPending(listed) : filter.state === PENDING && !more;
    const rejected = (whole(listed?.callback_confirmation_type) || this.doubts.get(row)) === REJECTED;
    if (confirmed && rejected !== (status === REJECTED)) {
      toast.warning(`¡El documento ya fue ${rejected ? 'rechazado' : 'aceptado'}!`, '', 4000);
    } else if (confirmed) toast.success(SENT, '', 4000);
    return listed;
  }

  /** What was done is told first: a list that can't be loaded afterwards takes nothing back. */
  private async tellAndReload(done: string): Promise<boolean> {
    toast.success(done, '', 4000);
    const loaded = await this.list.start();
    if (!loaded && !this.list.loading) toast.success(done, 'La lista no se pudo actualizar', 4000);
    return loaded;
  }

  async seeDetail({ xml_content }: ReceivedDocument): Promise<void> {
    const json = await read(xml_content ?? '');
    if (!json) toast.danger('¡Error al mostrar los detalles del documento!', '', 4000);
    else if (READABLE.some((root) => root in json)) router.open('documentDetail', { json });
    else toast.danger('¡Este documento no puede mostrar detalles!', '', 4000);
  }

  seeXml({ xml_content }: ReceivedDocument): void {
    router.open('xmlcontent', { xml: xml_content ?? '' });
  }

  mail(document: ReceivedDocument | null): void {
    this.mailing = document;
  }

  async sendEmail(email: string): Promise<void> {
    const document = this.mailing;
    if (!document) return;
    this.mailing = null;
    toast.success('¡Enviando correo!');
    const sent = await senEmail(document.document_key, email).then(isSet, () => false);
    if (sent) toast.success('¡Correo enviado correctamente!');
    else toast.danger('¡Error al enviar el correo!', 'Intente nuevamente');
  }
}

const SENT = 'La confirmación se ha enviado correctamente.';

/** Nothing for a text that is no XML document. */
async function read(xml: string): Promise<XmlDocumentTree | undefined> {
  const parse = () => {
    try {
      return readXml(xml);
    } catch {
      return undefined;
    }
  };
  if (xml.length < LONG) return parse();
  return waiting('Abriendo documento', async () => {
    // The wait dialog must be in sight before the work begins.
    await sleep(60);
    return parse();
  });
}
