import { observable, runInAction } from 'mobx';
import { writer } from '../../core/drafts';
import { keepReport, keptReports } from '../keptReports';
import { FieldJob } from './FieldJob';
import type { Kind, Work } from './kinds';

/** Those that somebody has begun to report on, by person and work. */
const begun = observable.map<string, FieldJob>({}, { deep: false });

const keyOf = (kind: Kind, { id }: Work) => `${writer()} ${kind} ${id}`;

export const begunJob = (kind: Kind, work: Work): FieldJob | undefined => begun.get(keyOf(kind, work));

/** Finished, but unknown to the back end, of whoever is signed in. */
export const unsentJobs = (): FieldJob[] =>
  [...begun].filter(([key, { waits }]) => waits && key.startsWith(`${writer()} `)).map(([, job]) => job);

/**
 * From now on the job outlives its screen, and what is reported on it the app. One that was kept before comes in its
 * place: the device may have been slow to bring it back.
 */
export function keepJob(job: FieldJob): FieldJob {
  const key = keyOf(job.kind, job.work);
  const known = begun.get(key);
  if (known) return known;
  runInAction(() => begun.set(key, job));
  keepReport(job.kind, job.work.id, job, () => job.about);
  return job;
}

/** Brings back what an earlier run of the app has left. */
export async function restoreJobs(): Promise<void> {
  const kept = await keptReports<Kind, FieldJob['about']>('failure', 'disconnection', 'reconnection');
  for (const { kind, report, waits, about } of kept) {
    if (begunJob(kind, about.work)) continue;
    const job = new FieldJob(kind, about.work, about.company_id);
    job.restore(report, waits, about.date);
    keepJob(job);
  }
}
