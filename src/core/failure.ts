import { TokenRefused, tokenRefused } from '../api/refusedToken';
import { ConnectionError, LateAnswer, latestPath } from '../api/request';
import { toast } from '../platform/dialogs';

export type FailureText = readonly [title: string, text: string];

export const NO_CONNECTION: FailureText = ['¡Error de conexión!', 'Revisa tu conexión a internet'];
const TOO_LATE: FailureText = ['¡La respuesta está tardando más de lo normal!', 'Intente nuevamente'];
export const UNEXPECTED: FailureText = ['¡Ha sucedido un error inesperado!', 'Intente nuevamente'];
export const SESSION_OVER: FailureText = ['¡Su sesión ha vencido!', 'Intente nuevamente o vuelva a iniciar sesión'];

/** Somebody has deleted the record that is being changed: another try can't succeed. A message says it more exactly. */
export class RecordGone extends Error {
  override name = 'RecordGone';
}
const GONE: FailureText = ['¡Este registro ya no existe!', 'Otra persona lo eliminó. Sus cambios no se guardaron'];

/** Nothing that can be asked tells whether the record was deleted, or only can't be found as it was. */
export class RecordUnfound extends RecordGone {
  override name = 'RecordUnfound';
}
const UNFOUND: FailureText = [
  '¡No se encontró este registro!',
  'Otra persona lo cambió o lo eliminó. Sus cambios no se guardaron',
];

/** What a person is told when a request fails. */
export function failureText(error: unknown): FailureText {
  if (error instanceof RecordUnfound) return UNFOUND;
  if (error instanceof RecordGone) return [GONE[0], error.message || GONE[1]];
  if (error instanceof LateAnswer) return TOO_LATE;
  if (error instanceof ConnectionError) return NO_CONNECTION;
  return error instanceof TokenRefused ? SESSION_OVER : UNEXPECTED;
}

/** Where it happened. The error's own text stays out: it may quote an answer, and answers hold tokens. */
function traceOf(error: unknown): string {
  if (!(error instanceof Error)) return 'failure';
  const { name, message, stack = '' } = error;
  const place = message ? stack.indexOf(message) : -1;
  return `${name} after ${latestPath()}\n${stack.slice(place < 0 ? 0 : place + message.length).trim()}`;
}

/** `advice` takes the place of the second line, where the screen knows better what to do next. */
export function reportFailure(error: unknown, advice?: string): void {
  if (!(error instanceof ConnectionError || error instanceof RecordGone)) console.warn(traceOf(error));
  // The panel over every scene tells that the session is over.
  if (tokenRefused()) return;
  const [title, text] = failureText(error);
  toast.danger(title, advice ?? text, advice ? 6000 : undefined);
}
