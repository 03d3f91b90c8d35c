/*
 * Carries a person's taps on the visit screen to a FieldJob and turns the outcome into a message,
 * a way back or a question. A visit takes up the job already begun on the same work, so a report
 * outlives its screen. Finishing marks the job as waiting first and sends it after that. What
 * doesn't arrive stays among the kept jobs, from where sendUnsent runs the same sending without a
 * screen.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { RecordGone, reportFailure } from '../../core/failure';
import { router, watchScene } from '../../core/router';
import { ask, tell, toast } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { FieldJob, type Outcome } from './FieldJob';
import { begunJob, keepJob, unsentJobs } from './jobs';
import { KINDS, type Kind, type Work } from './kinds';

const tellOffline = () => tell('No tiene conexión a internet');

const UNCORRECTED = 'Quedó el reporte que se envió primero, sin los cambios que le hizo después';

function tellFinished({ kind, work }: FieldJob, outcome: Outcome): void {
  if (outcome === 'done') toast.success(KINDS[kind].finished);
  else if (outcome === 'uncorrected') void tell(KINDS[kind].finished, `${work.client ?? ''}\n${UNCORRECTED}`.trim());
  else if (outcome === 'over') toast.warning('¡Ya estaba finalizada!', work.responsable ?? '');
  else if (outcome === 'failed') reportFailure(undefined);
}

/** No list leads to it any more: without this its report would wait for ever. */
async function offerToForget(job: FieldJob): Promise<void> {
  const text = `${job.work.client ?? ''}\nSe eliminó o lo atiende otra persona. ¿Desea eliminar su reporte?`;
  if (await ask('¡Este trabajo ya no está a su cargo!', text.trim(), 'Eliminar')) job.forget();
}

/** Somebody stands before the house: what is to be done there, and the report when it is. */
export class FieldVisit {
  job: FieldJob;
  /** The report is open. */
  reporting = false;

  constructor(kind: Kind, work: Work, company_id: number) {
    // A job begun earlier wins, with its report; update then gives it the row of the list, unless
    // it is busy.
    this.job = begunJob(kind, work) ?? new FieldJob(kind, work, company_id);
    this.job.update(work);
    makeAutoObservable(this, { job: observableRef }, { autoBind: true });
  }

  /** What can be done next, by this person. */
  get next(): 'start' | 'finish' | undefined {
    const { kind, state, isMine } = this.job;
    // An order of service has no step in between, so a pending one goes straight to its report.
    if (state === 'Pendiente') return kind === 'failure' ? 'start' : 'finish';
    return state === 'Trabajando' && isMine ? 'finish' : undefined;
  }

  async start(): Promise<void> {
    // keepJob may hand back another job that was restored meanwhile, so busy is read from that
    // one. The job turns busy before its first await, which stops a second tap.
    const job = keepJob(this.job);
    if (job.busy) return;
    this.job = job;
    const stillHere = watchScene();
    const outcome = await job.start();
    if (stillHere()) router.back();
    if (outcome === 'done') toast.success('¡Cambio de estado en la averia correctamente!');
    else if (outcome === 'over') toast.warning('¡Otra persona ya la atiende!', job.work.responsable ?? '');
    else reportFailure(outcome === 'gone' ? new RecordGone() : undefined);
  }

  open(): void {
    this.job = keepJob(this.job);
    this.reporting = !this.job.busy;
  }

  /** What somebody has tried to send stays for the next try; the rest goes, after a question. */
  async close(): Promise<void> {
    const { job } = this;
    const { isEmpty } = job.report;
    if (!job.waits && !isEmpty) {
      const sure = await ask('¿Está seguro de regresar?', 'Perderá las observaciones y las fotos', 'Regresar');
      if (!sure) return;
    }
    runInAction(() => (this.reporting = false));
    if (!job.waits || isEmpty) job.forget();
  }

  async finish(): Promise<void> {
    const { job } = this;
    if (job.busy) return;
    // Comes before the check of the signal: offline the job must count as unsent, with the time of
    // this tap as its date.
    job.end();
    if (!network.online) return tellOffline();
    const stillHere = watchScene();
    this.reporting = false;
    const outcome = await job.finish();
    if (stillHere()) {
      if (outcome === 'failed') runInAction(() => (this.reporting = true));
      else router.back();
    }
    tellFinished(job, outcome);
    if (outcome === 'gone') await offerToForget(job);
  }
}

/** One tap for all that waits, once the signal is back. */
export async function sendUnsent(): Promise<void> {
  const jobs = unsentJobs().filter(({ busy }) => !busy);
  if (!network.online) return tellOffline();
  let sent = 0;
  let last: [FieldJob, Outcome] | undefined;
  for (const job of jobs) {
    // Its own screen may have been faster.
    if (job.busy || !job.waits) continue;
    const outcome = await job.finish();
    if (outcome === 'gone') {
      await offerToForget(job);
      continue;
    }
    if (outcome === 'uncorrected') {
      tellFinished(job, outcome);
      continue;
    }
    // Work that somebody else has finished counts too, as its report needn't wait any longer.
    if (outcome !== 'failed') sent += 1;
    // The first failure stays: after done, failed, done, sent is 2 but last is still the failed
    // one, so the error is told and not the number.
    if (last?.[1] !== 'failed') last = [job, outcome];
  }
  if (sent > 1 && last?.[1] !== 'failed') toast.success(`¡${sent} trabajos enviados correctamente!`);
  else if (last) tellFinished(...last);
}
