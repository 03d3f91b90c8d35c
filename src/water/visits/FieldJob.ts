import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { asRecord, isDone, isSet, whole } from '../../api/answers';
import { getServices, type PendingServices, startWorkFailure } from '../../api/water';
import { getDate, getTime } from '../../core/dates';
import { quoted } from '../../core/Photo';
import { currentUser } from '../../core/session';
import { FieldReport } from '../FieldReport';
import { isOpen, KINDS, type Kind, stateOf, type Work } from './kinds';

const now = () => `${getDate()} ${getTime()}`;

/** Whatever isn't 0, false or nothing says that it was done, unless it reports an error. */
const isYes = (answer: unknown): boolean =>
  !!answer && whole(answer) !== 0 && (typeof answer !== 'object' || isDone(answer));

/** Grows with each piece of work that was told to the back end: the lists are out of date then. */
export const reports = observable({ sent: 0 });

/**
 * "over" when somebody else was faster, "gone" when the office has deleted the work or given it to somebody else,
 * "uncorrected" when an earlier try has arrived, and what was changed in its report since can't.
 */
export type Outcome = 'done' | 'uncorrected' | 'over' | 'gone' | 'failed';

/** A failure or an order of service with the report about it, which stays here until the back end has it. */
export class FieldJob {
  work: Work;
  report = new FieldReport();
  /** Something is on its way to the back end. */
  busy = false;
  /** The work has ended, but the back end doesn't know it yet. */
  waits = false;
  /** When it ended. */
  date = '';
  /** What was sent before, and may have arrived without our hearing of it. */
  private doubt?: 'start' | 'finish' = undefined;

  constructor(
    readonly kind: Kind,
    work: Work,
    readonly company_id: number,
  ) {
    this.work = work;
    makeAutoObservable<this, 'doubt'>(
      this,
      { work: observableRef, report: observableRef, kind: false, company_id: false, doubt: false },
      { autoBind: true },
    );
  }

  get state(): string {
    return stateOf(this.work);
  }

  /** What the report can't be sent without. */
  get about(): { work: Work; company_id: number; date: string } {
    return { work: this.work, company_id: this.company_id, date: this.date };
  }

  get isMine(): boolean {
    return whole(this.work.responsable_id) === whole(currentUser()?.id);
  }

  /** What the list has now. A request on its way knows better. */
  update(work: Work): void {
    if (!this.busy) this.work = work;
  }

  /** From now on the report waits for the back end. */
  end(): void {
    this.date = now();
    this.waits = true;
  }

  /** The next report on it may come too late: the list still offers what was done a moment ago. */
  forget(): void {
    this.report = new FieldReport(this.report.sent);
    this.waits = false;
  }

  /** As it was kept on the device. */
  restore(report: FieldReport, waits: boolean, date: string): void {
    Object.assign(this, { report, waits, date, doubt: waits ? 'finish' : undefined });
  }

  start(): Promise<Outcome> {
    return this.deliver(
      'start',
      async () => isSet(await startWorkFailure(this.work.id, now())),
      () => this.state !== 'Pendiente',
    );
  }

  async finish(): Promise<Outcome> {
    const { work, date, report } = this;
    const photos = report.photos.photos.map((photo) => ({ image: { uri: photo.uri }, photo_url: quoted(photo) }));
    const outcome = await this.deliver(
      'finish',
      async () => {
        report.noteSending();
        return isYes(await KINDS[this.kind].finish(work, date, report.note, photos));
      },
      () => !isOpen(this.work),
    );
    if (outcome === 'done' || outcome === 'over') this.forget();
    return outcome === 'done' && report.isCorrected ? 'uncorrected' : outcome;
  }

  /** Nothing is sent twice: where an answer was missing or bad, the back end's list tells what has become of it. */
  private async deliver(step: 'start' | 'finish', send: () => Promise<boolean>, isOver: () => boolean) {
    const look = async (): Promise<Outcome> => {
      const isListed = await this.look();
      if (isListed && isOver()) return this.isMine ? 'done' : 'over';
      return isListed && (this.state === 'Pendiente' || this.isMine) ? 'failed' : 'gone';
    };
    this.busy = true;
    try {
      const before = this.doubt === step ? await look() : 'failed';
      if (before === 'done' || before === 'over') return before;
      this.doubt = step;
      return (await send()) ? 'done' : await look();
    } catch {
      return 'failed';
    } finally {
      runInAction(() => {
        this.busy = false;
        reports.sent += 1;
      });
    }
  }

  /** False when the back end has no such work any more. */
  private async look(): Promise<boolean> {
    const { list } = KINDS[this.kind];
    const services = asRecord<PendingServices>(await getServices(now(), this.company_id, 0), list);
    const found = services[list].find(({ id }) => whole(id) === whole(this.work.id));
    if (found) runInAction(() => (this.work = found));
    return found !== undefined;
  }
}
