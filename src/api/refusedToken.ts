import { observable, runInAction } from 'mobx';
import { preferences } from '../platform/preferences';

const refused = observable.box('');

interface Person {
  id?: unknown;
  token?: string;
}

export const currentPerson = (): Person => preferences.get<Person>('user') ?? {};
export const currentToken = (): string => currentPerson().token ?? '';

let replacement: Promise<unknown> = Promise.resolve();

/** Work that ends with another token for the same person: from its first moment the old one may be refused. */
export function replacingToken(work: Promise<void>): Promise<void> {
  replacement = work.catch(() => undefined);
  return work;
}

/** Whether somebody has another token by now than the one he sent something with. */
export async function hasOtherToken({ id, token }: Person): Promise<boolean> {
  await replacement;
  const now = currentPerson();
  return !!now.token && now.id === id && now.token !== token;
}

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
