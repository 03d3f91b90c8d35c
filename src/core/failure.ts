import { ConnectionError } from '../api/request';
import { toast } from '../platform/dialogs';

export type FailureText = readonly [title: string, text: string];

export const NO_CONNECTION: FailureText = ['¡Error de conexión!', 'Revisa tu conexión a internet'];
const UNEXPECTED: FailureText = ['¡Ha sucedido un error inesperado!', 'Intente nuevamente'];

/** What a person is told when a request fails. */
export const failureText = (error: unknown): FailureText =>
  error instanceof ConnectionError ? NO_CONNECTION : UNEXPECTED;

export function reportFailure(error: unknown): void {
  // Only the kind of error: its text may quote an answer, and answers hold tokens.
  if (!(error instanceof ConnectionError)) console.warn(error instanceof Error ? error.name : 'failure');
  toast.danger(...failureText(error));
}
