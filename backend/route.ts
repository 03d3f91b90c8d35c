import type { Shop, User } from './records';

export type Body = Record<string, unknown>;

/** A file that came in a form. */
export interface FormFile {
  name: string;
  type: string;
  content: Uint8Array;
}

/** Answers one request. `user` is the signed-in user, present on every route that wants a token. */
export type Route = (body: Body, shop: Shop, user: User, token?: string) => unknown;

export interface Routes {
  /** Answered without a token. */
  open?: Record<string, Route>;
  signedIn?: Record<string, Route>;
}
