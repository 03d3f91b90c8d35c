import { isDone } from '../api/answers';
import { ask, dialogs, toast, waiting } from '../platform/dialogs';
import { reportFailure } from './failure';
import type { Named, PagedList } from './PagedList';

interface Change<Answer> {
  /** What the wait dialog says. A change doesn't begin while anything says the same, a plain `waiting` included. */
  wait: string;
  note?: string;
  send: () => Promise<Answer>;
  failed?: (error: unknown) => void;
}

interface Question {
  title: string;
  message?: string;
  action?: string;
}

/** Sends a change once, under the wait dialog. Nothing when it failed, which has been told, or when it is on its way. */
export async function change<Answer>({ wait, note, send, failed = reportFailure }: Change<Answer>) {
  if (dialogs.waits.some(({ title }) => title === wait)) return undefined;
  toast.clear();
  try {
    return await waiting(wait, send, note);
  } catch (error) {
    failed(error);
    return undefined;
  }
}

/** The same after a question, for what can't be taken back. */
export async function askAndChange<Answer>(
  { title, message = '', action = 'Eliminar' }: Question,
  work: Change<Answer>,
): Promise<Answer | undefined> {
  return (await ask(title, message, action)) ? change(work) : undefined;
}

/** Deletes a record of a list. One that somebody else, or an earlier try, has deleted already is as gone. */
export async function deletion<Answer extends { state?: unknown }>(
  list: { has: (record: Named) => Promise<boolean> },
  record: Named,
  send: () => Promise<Answer>,
): Promise<Answer> {
  const answer = await send();
  return isDone(answer?.state) || (await list.has(record)) ? answer : { ...answer, state: 1 };
}

interface Told {
  done: string;
  refused: string;
  duration?: number;
}

/**
 * Tells how a change of a list went, and shows the rows that came with the answer; where they are missing the list is
 * loaded again. Whatever does not say that it was done counts as a refusal: then the list may be an old one, in which
 * stands what somebody else, or an earlier try, has deleted already. True when it was done.
 */
export function showChange<Row>(
  list: Pick<PagedList<Row>, 'replace' | 'start'>,
  answer: { state?: unknown } | null | undefined,
  rows: Row[] | undefined,
  { done, refused, duration }: Told,
): boolean {
  // Nothing was sent, or its failure has been told.
  if (answer === undefined) return false;
  if (!isDone(answer?.state)) {
    toast.danger(refused, 'Intente nuevamente', duration);
    void list.start();
    return false;
  }
  if (Array.isArray(rows)) list.replace(rows);
  else void list.start();
  toast.success(done, '', duration);
  return true;
}
