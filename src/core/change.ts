import { ask, waiting } from '../platform/dialogs';
import { reportFailure } from './failure';

interface Change<Answer> {
  /** What the wait dialog says. */
  wait: string;
  send: () => Promise<Answer>;
  failed?: (error: unknown) => void;
}

interface Question {
  title: string;
  message?: string;
  action?: string;
}

const running = new Set<string>();

/** Sends a change once, under the wait dialog. Nothing when it failed, which has been told, or when it is on its way. */
export async function change<Answer>({ wait, send, failed = reportFailure }: Change<Answer>) {
  if (running.has(wait)) return undefined;
  running.add(wait);
  try {
    return await waiting(wait, send);
  } catch (error) {
    failed(error);
    return undefined;
  } finally {
    running.delete(wait);
  }
}

/** The same after a question, for what can't be taken back. */
export async function askAndChange<Answer>(
  { title, message = '', action = 'Eliminar' }: Question,
  work: Change<Answer>,
): Promise<Answer | undefined> {
  return (await ask(title, message, action)) ? change(work) : undefined;
}
