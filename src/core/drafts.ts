import { whole } from '../api/answers';
import { store } from './deviceStore';
import { currentUser } from './session';

/** The drafts of every form, not only of reports from the field: devices have the table under this name. */
const TABLE = `CREATE TABLE IF NOT EXISTS field_report (
  user_id INTEGER, kind TEXT, about_id TEXT, waits INTEGER, content TEXT, PRIMARY KEY (user_id, kind, about_id)
)`;

/** What somebody is writing, or what is to be sent: a phone may end the app at any moment, most of all behind its camera. */
export interface Draft<Kind extends string, Content> {
  kind: Kind;
  /** What it is about. */
  id: string;
  /** Somebody wanted to send it, and the back end may not have it. */
  waits: boolean;
  content: Content;
}

/** Whose drafts are seen and sent: a device may pass from hand to hand. */
export const writer = (): number => whole(currentUser()?.id);

/** Answers what puts a draft of this person on the device, and takes it away again when there is nothing to keep. */
export function draftPlace(kind: string, id: string | number) {
  const key = [writer(), kind, String(id)];
  return async (content: object | undefined, waits = false): Promise<void> => {
    await store.run(TABLE);
    if (!content) {
      await store.run('DELETE FROM field_report WHERE user_id = ? AND kind = ? AND about_id = ?', key);
      return;
    }
    await store.run('REPLACE INTO field_report (user_id, kind, about_id, waits, content) VALUES (?, ?, ?, ?, ?)', [
      ...key,
      Number(waits),
      JSON.stringify(content),
    ]);
  };
}

/** Takes away all drafts whose names begin so. */
export async function dropDrafts(kind: string, beginning: string): Promise<void> {
  await store.run(TABLE);
  await store.run('DELETE FROM field_report WHERE user_id = ? AND kind = ? AND substr(about_id, 1, ?) = ?', [
    writer(),
    kind,
    beginning.length,
    beginning,
  ]);
}

/** What earlier runs of the app have left of whoever is signed in. */
export async function keptDrafts<Kind extends string, Content>(...kinds: Kind[]): Promise<Draft<Kind, Content>[]> {
  await store.run(TABLE);
  const rows = await store.all<{ kind: Kind; about_id: string; waits: number; content: string }>(
    `SELECT kind, about_id, waits, content FROM field_report WHERE user_id = ? AND kind IN (${kinds.map(() => '?')})`,
    [writer(), ...kinds],
  );
  return rows.map(({ kind, about_id, waits, content }) => ({
    kind,
    id: about_id,
    waits: waits === 1,
    content: JSON.parse(content) as Content,
  }));
}
