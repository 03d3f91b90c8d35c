import { observable, runInAction } from 'mobx';
import { preferences } from '../platform/preferences';

const refused = observable.box('');

export const currentToken = (): string => preferences.get<{ token?: string }>('user')?.token ?? '';

/** "token_expired", "token_invalid" and their like, or the framework's own word. */
export function refusesToken(answer: unknown): boolean {
  const { error, message } = (answer ?? {}) as { error?: unknown; message?: unknown };
  return /^token/i.test(String(error)) || message === 'Unauthenticated.';
}

export class TokenRefused extends Error {}

/** Keeps in mind which token the back end no longer takes. */
export const noteRefusal = (token: string): void => runInAction(() => refused.set(token));

/** Until the next answer says it again. */
export const forgetRefusal = (): void => runInAction(() => refused.set(''));

/** Nothing works until the signed-in person gets another token. */
export const tokenRefused = (): boolean => refused.get() !== '' && refused.get() === currentToken();
