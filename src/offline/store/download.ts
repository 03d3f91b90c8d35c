import { getOfflineRows, type Scope } from '../../api/offline';
import { currentUser, storedCompanies } from '../../core/session';
import type { Transfer } from '../transfer/Transfer';
import { beginStore, endStore, openStore, refill, store } from './store';
import { MASTER_TABLES, type MasterName, tables } from './tables';

/** What people call the rows of a table. */
export const NAMES: Record<MasterName, string> = {
  company: 'compañías',
  printer: 'impresoras',
  currency: 'monedas',
  company_currency: 'tipos de cambio',
  economic_activity_code: 'actividades económicas',
  company_economic_activity_code: 'actividades de las compañías',
  client: 'clientes',
  client_company: 'clientes de las compañías',
  product: 'productos',
  tax: 'impuestos',
  tax_rate: 'tarifas de impuestos',
  product_company: 'precios y existencias',
  product_company_tax: 'impuestos de los productos',
  setting: 'configuración',
};

/** The rows of a table as the back end has them now, of all companies of the person. */
export async function rowsOf(name: MasterName): Promise<Record<string, unknown>[]> {
  const { source } = tables[name];
  if (!source) return storedCompanies().map((company) => ({ ...company }));
  const scopes: Record<typeof source.of, Scope> = {
    all: undefined,
    user: { user_id: currentUser()?.id ?? 0 },
    companies: { companies: storedCompanies().map(({ id }) => id) },
  };
  return getOfflineRows(source.path, scopes[source.of]);
}

/**
 * Makes the store, table by table: each is asked for first and then made and filled at once, so a download that was
 * broken off leaves whole tables. False when the person gave up.
 */
export async function downloadStore(transfer: Transfer): Promise<boolean> {
  const steps = MASTER_TABLES.map((name) => ({
    name: NAMES[name],
    work: async (tell: (share: number) => void) => {
      const rows = await rowsOf(name);
      await store.transaction((to) => refill(to, new Map([[name, rows]]), tell));
    },
  }));
  const first = { name: 'la base de datos del dispositivo', work: beginStore };
  const last = {
    name: 'las tablas de ventas',
    work: async () => {
      await endStore();
      await openStore();
    },
  };
  return transfer.run('Obteniendo datos', [first, ...steps, last]);
}
