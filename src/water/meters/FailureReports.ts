import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asRecord, whole } from '../../api/answers';
import { addFailure, getServices, type PendingServices } from '../../api/water';
import { getDate, getTime } from '../../core/dates';
import { writer } from '../../core/drafts';
import { reportFailure } from '../../core/failure';
import { quoted } from '../../core/Photo';
import { ask, toast, waiting } from '../../platform/dialogs';
import { FieldReport } from '../FieldReport';
import { keepReport, keptReports } from '../keptReports';
import type { CustomerRow } from './store';

/** The back end's number for a subscriber. */
const SUBSCRIBER = 3;

/** A failure that somebody saw at a subscriber's. */
class Draft {
  readonly user_id = writer();

  constructor(
    readonly client: CustomerRow,
    public report = new FieldReport(),
    /** It was sent, and the back end may not have it. */
    public waits = false,
    /** Where the device keeps it. */
    id = keyOf(client),
  ) {
    makeAutoObservable(this, { client: false, user_id: false, report: observableRef });
    keepReport('subscriber', id, this, () => client);
  }
}

/** The rows of the device get other ids with every download, and not every subscriber has a number of his own. */
const keyOf = ({ nise, meter_number, name, address }: CustomerRow): string =>
  nise || meter_number ? `${nise ?? ''} ${meter_number ?? ''}` : `${name} ${address}`;

/** Failures reported on the way from meter to meter. Each belongs to its subscriber until the back end has it. */
class FailureReports {
  drafts: readonly Draft[] = [];
  /** The one in sight. */
  shown?: Draft = undefined;
  /** It was to be sent without a description. */
  private refused = false;

  constructor() {
    makeAutoObservable(this, { drafts: observableRef, shown: observableRef }, { autoBind: true });
  }

  /** Those of whoever is signed in that are to be sent again. */
  get unsent(): Draft[] {
    return this.drafts.filter(({ waits, user_id }) => waits && user_id === writer());
  }

  get failure_description_error(): boolean {
    return this.refused && this.shown?.report.note.trim() === '';
  }

  addFailureModal(client: CustomerRow): void {
    if (!client.id) {
      toast.warning('¡Advertencia!', '¡Debe de seleccionar un abonado!');
      return;
    }
    this.show(this.draftOf(client) ?? this.add(new Draft(client)));
  }

  private draftOf(client: CustomerRow): Draft | undefined {
    return this.drafts.find((draft) => keyOf(draft.client) === keyOf(client) && draft.user_id === writer());
  }

  private add(draft: Draft): Draft {
    this.drafts = [...this.drafts, draft];
    return draft;
  }

  /** Brings back what an earlier run of the app has left. */
  async restore(): Promise<void> {
    for (const { id, about, report, waits } of await keptReports<'subscriber', CustomerRow>('subscriber')) {
      if (!this.draftOf(about)) this.add(new Draft(about, report, waits, id));
    }
  }

  private show(draft: Draft): void {
    this.refused = false;
    this.shown = draft;
  }

  /** What could not be sent stays for another try; the rest goes, after a question. */
  async close(): Promise<void> {
    const draft = this.shown;
    if (!draft) return;
    if (!draft.waits && !draft.report.isEmpty) {
      const sure = await ask('¿Está seguro de regresar?', 'Perderá las observaciones y las fotos', 'Regresar');
      if (!sure) return;
    }
    if (!draft.waits || draft.report.isEmpty) this.forget(draft);
    runInAction(() => (this.shown = undefined));
  }

  private forget(draft: Draft): void {
    this.drafts = this.drafts.filter((other) => other !== draft);
    draft.report = new FieldReport();
    draft.waits = false;
  }

  async addFailure(company_id: number): Promise<void> {
    const draft = this.shown;
    if (!draft) return;
    this.refused = true;
    if (this.failure_description_error) return;
    this.shown = undefined;
    if ((await this.send(draft, company_id)) === 'refused') this.show(draft);
  }

  /** One tap for all of them, once the signal is back. One that is refused opens: its subscriber may be in no list. */
  async sendUnsent(company_id: number): Promise<void> {
    let refused: Draft | undefined;
    for (const draft of this.unsent) {
      const outcome = await this.send(draft, company_id);
      if (outcome === 'failed') return;
      if (outcome === 'refused') refused ??= draft;
    }
    if (refused) this.show(refused);
  }

  private async send(draft: Draft, company_id: number): Promise<'sent' | 'refused' | 'failed'> {
    toast.clear();
    try {
      const filed = await waiting('Reportando avería', () => file(draft, company_id));
      runInAction(() => (draft.waits = !filed));
      if (!filed) {
        toast.danger('¡Error al reportar la avería!', 'Intente nuevamente');
        return 'refused';
      }
      this.forget(draft);
      toast.success('¡Avería reportada correctamente!');
      return 'sent';
    } catch (error) {
      runInAction(() => (draft.waits = true));
      reportFailure(error);
      return 'failed';
    }
  }
}

async function file({ client, report, waits, user_id }: Draft, company_id: number): Promise<boolean> {
  if (waits && (await hasArrived(client, report, company_id)) && !(await wantsAnother(report))) return true;
  const photos = report.photos.photos.map(quoted);
  report.noteSending();
  const answer = await addFailure(client.nise ?? '', report.note, client.address ?? '', SUBSCRIBER, user_id, photos);
  return whole(answer) > 0;
}

/** The answer to the last try may have been lost on its way. */
async function hasArrived({ meter_number, address }: CustomerRow, { sent, note }: FieldReport, company_id: number) {
  const services = asRecord<PendingServices>(await getServices(`${getDate()} ${getTime()}`, company_id, 0), 'failure');
  const description = sent?.note ?? note.trim();
  return services.failure.some(
    (one) =>
      one.meter_number === meter_number &&
      // Only their addresses tell houses without a meter apart.
      (meter_number || (one.address ?? '') === (address ?? '')) &&
      one.description?.trim() === description &&
      one.state_failure !== 'Finalizado',
  );
}

/** Nothing can correct a report that has arrived. */
const wantsAnother = async ({ isCorrected, sent }: FieldReport): Promise<boolean> =>
  isCorrected &&
  ask(
    '¡La avería ya estaba reportada!',
    `Quedó como la envió primero: “${sent?.note}”. ¿Desea enviar otro reporte con los cambios?`,
    'Enviar otro',
    'No enviar',
  );

export const failureReports = new FailureReports();
