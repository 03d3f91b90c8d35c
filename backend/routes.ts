import { cash } from './cash';
import { category } from './category';
import { customer } from './customer';
import { home } from './home';
import { offline } from './offline';
import { pos } from './pos';
import { product } from './product';
import { sales } from './sales';
import type { Route, Routes } from './server';
import { session } from './session';
import { table } from './table';

const domains: Routes[] = [category, session, home, pos, product, customer, cash, sales, table, offline];

const joined = (part: keyof Routes): Record<string, Route> =>
  Object.assign({}, ...domains.map((domain) => domain[part] ?? {}));

export const routes = { open: joined('open'), signedIn: joined('signedIn') };
