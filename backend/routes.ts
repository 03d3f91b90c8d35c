import type { Route, Routes } from './server';
import { session } from './session';

const domains: Routes[] = [session];

const joined = (part: keyof Routes): Record<string, Route> =>
  Object.assign({}, ...domains.map((domain) => domain[part] ?? {}));

export const routes = { open: joined('open'), signedIn: joined('signedIn') };
