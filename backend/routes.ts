/*
 * Merges the route tables of all the domains into two lookups from path to handler: one for paths
 * answered without a token, one for those that want a signed-in user. Both are built once, when
 * the module loads. A new domain has to be imported and added to the list before its paths are
 * found.
 */
import { afterSales } from './afterSales';
import { billingSetup } from './billingSetup';
import { brand } from './brand';
import { cash } from './cash';
import { category } from './category';
import { appointments } from './clinic/appointments';
import { consultations } from './clinic/consultations';
import { collection } from './collection';
import { companies } from './companies';
import { currencies } from './currencies';
import { customer } from './customer';
import { deviceRepair } from './deviceRepair';
import { ebilling } from './ebilling';
import { home } from './home';
import { installation } from './installation';
import { modifier } from './modifier';
import { offline } from './offline';
import { order } from './order';
import { pos } from './pos';
import { priceList } from './priceList';
import { printers } from './printers';
import { product } from './product';
import { productForm } from './productForm';
import { provider } from './provider';
import { reception } from './reception';
import { reports } from './reports';
import { restaurant } from './restaurant';
import type { Route, Routes } from './route';
import { sales } from './sales';
import { session } from './session';
import { table } from './table';
import { users } from './users';
import { water } from './water';
import { workOrder } from './workOrder';
import { workshopOrders } from './workshop/orders';
import { workshopPackages } from './workshop/packages';
import { workshopWork } from './workshop/work';

/**
 * Order matters only where two domains name the same path: the later one replaces the earlier
 * without any warning.
 */
const domains: Routes[] = [
  restaurant,
  category,
  session,
  home,
  pos,
  product,
  productForm,
  brand,
  modifier,
  priceList,
  provider,
  customer,
  cash,
  sales,
  afterSales,
  collection,
  table,
  order,
  workOrder,
  deviceRepair,
  appointments,
  consultations,
  workshopOrders,
  workshopWork,
  workshopPackages,
  printers,
  offline,
  companies,
  currencies,
  users,
  reports,
  billingSetup,
  ebilling,
  reception,
  water,
  installation,
];

/**
 * Copies into a fresh object, so the domains' own tables stay as they are. A domain without the
 * part asked for adds nothing.
 */
const joined = (part: keyof Routes): Record<string, Route> =>
  Object.assign({}, ...domains.map((domain) => domain[part] ?? {}));

export const routes = { open: joined('open'), signedIn: joined('signedIn') };
