import { reaction } from 'mobx';
import { whole } from '../api/answers';
import { store } from '../core/deviceStore';
import { currentUser } from '../core/session';
import type { PickedPhoto } from '../platform/photos';
import { FieldReport } from './FieldReport';

const TABLE = `CREATE TABLE IF NOT EXISTS field_report (
  user_id INTEGER, kind TEXT, about_id TEXT, waits INTEGER, content TEXT, PRIMARY KEY (user_id, kind, about_id)
)`;

/** A report that somebody is writing, or that is to be sent. */
interface Draft {
  report: FieldReport;
  /** Somebody wanted to send it, and the back end may not have it. */
  waits: boolean;
}

interface Content<About> {
  about: About;
  note: string;
  photos: PickedPhoto[];
}

interface Row<Kind> {
  kind: Kind;
  waits: number;
  content: string;
}

/** Whose reports are seen and sent: a device may pass from hand to hand. */
export const reporter = (): number => whole(currentUser()?.id);

/** From now on the device has what stands in the draft, through any end of the app, until it is empty and waits no more. */
export function keepReport(kind: string, id: string | number, draft: Draft, about: () => object): void {
  const key = [reporter(), kind, String(id)];
  // Without room on the device it serves until the app ends.
  const save = () => void write(key, draft, about()).catch(() => undefined);
  reaction(() => [draft.report.photos.photos, draft.waits, about()], save);
  reaction(() => draft.report.note, save, { delay: 1000 });
}

async function write(key: (string | number)[], { report, waits }: Draft, about: object): Promise<void> {
  const { note, photos, isEmpty } = report;
  await store.run(TABLE);
  if (isEmpty && !waits) {
    await store.run('DELETE FROM field_report WHERE user_id = ? AND kind = ? AND about_id = ?', key);
    return;
  }
  const content: Content<object> = { about, note, photos: [...photos.photos] };
  await store.run('REPLACE INTO field_report (user_id, kind, about_id, waits, content) VALUES (?, ?, ?, ?, ?)', [
    ...key,
    Number(waits),
    JSON.stringify(content),
  ]);
}

/** What earlier runs of the app have left of whoever is signed in. */
export async function keptReports<Kind extends string, About>(
  ...kinds: Kind[]
): Promise<(Draft & { kind: Kind; about: About })[]> {
  await store.run(TABLE);
  const rows = await store.all<Row<Kind>>('SELECT kind, waits, content FROM field_report WHERE user_id = ?', [
    reporter(),
  ]);
  return rows
    .filter(({ kind }) => kinds.includes(kind))
    .map(({ kind, waits, content }) => {
      const { about, note, photos } = JSON.parse(content) as Content<About>;
      const report = new FieldReport();
      report.write(note);
      for (const photo of photos) report.photos.put(photo);
      return { kind, waits: waits === 1, report, about };
    });
}
