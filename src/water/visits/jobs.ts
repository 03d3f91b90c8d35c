import { observable, reaction, runInAction } from 'mobx';
import { whole } from '../../api/answers';
import { store } from '../../core/deviceStore';
import { currentUser } from '../../core/session';
import type { PickedPhoto } from '../../platform/photos';
import { FieldReport } from '../FieldReport';
import { FieldJob } from './FieldJob';
import type { Kind, Work } from './kinds';

const TABLE = `CREATE TABLE IF NOT EXISTS field_report (
  user_id INTEGER, kind TEXT, work_id INTEGER, waits INTEGER, content TEXT, PRIMARY KEY (user_id, kind, work_id)
)`;

interface Content {
  work: Work;
  company_id: number;
  date: string;
  note: string;
  photos: PickedPhoto[];
}

interface Row {
  kind: Kind;
  waits: number;
  content: string;
}

/** Those that somebody has begun to report on, by person and work. */
const begun = observable.map<string, FieldJob>({}, { deep: false });

const person = () => whole(currentUser()?.id);
const keyOf = (kind: Kind, { id }: Work) => `${person()} ${kind} ${id}`;

export const begunJob = (kind: Kind, work: Work): FieldJob | undefined => begun.get(keyOf(kind, work));

/** Finished, but unknown to the back end, of whoever is signed in. */
export const unsentJobs = (): FieldJob[] =>
  [...begun].filter(([key, { waits }]) => waits && key.startsWith(`${person()} `)).map(([, job]) => job);

/**
 * From now on the job outlives its screen, and what is reported on it the app. One that was kept before comes in its
 * place: the device may have been slow to bring it back.
 */
export function keepJob(job: FieldJob): FieldJob {
  const key = keyOf(job.kind, job.work);
  const known = begun.get(key);
  if (known) return known;
  runInAction(() => begun.set(key, job));
  const user_id = person();
  // Without room on the device it serves until the app ends.
  const save = () => void write(user_id, job).catch(() => undefined);
  reaction(() => [job.report.photos.photos, job.waits, job.date], save);
  reaction(() => job.report.note, save, { delay: 1000 });
  return job;
}

async function write(user_id: number, { kind, work, company_id, date, waits, report }: FieldJob): Promise<void> {
  const { note, photos, isEmpty } = report;
  const key = [user_id, kind, work.id];
  await store.run(TABLE);
  if (isEmpty && !waits) {
    await store.run('DELETE FROM field_report WHERE user_id = ? AND kind = ? AND work_id = ?', key);
    return;
  }
  const content: Content = { work, company_id, date, note, photos: [...photos.photos] };
  await store.run('REPLACE INTO field_report (user_id, kind, work_id, waits, content) VALUES (?, ?, ?, ?, ?)', [
    ...key,
    Number(waits),
    JSON.stringify(content),
  ]);
}

/** Brings back what an earlier run of the app has left. */
export async function restoreJobs(): Promise<void> {
  await store.run(TABLE);
  const rows = await store.all<Row>('SELECT kind, waits, content FROM field_report WHERE user_id = ?', [person()]);
  for (const { kind, waits, content } of rows) {
    const { work, company_id, date, note, photos } = JSON.parse(content) as Content;
    if (begunJob(kind, work)) continue;
    const report = new FieldReport();
    report.write(note);
    for (const photo of photos) report.photos.put(photo);
    const job = new FieldJob(kind, work, company_id);
    job.restore(report, waits === 1, date);
    keepJob(job);
  }
}
