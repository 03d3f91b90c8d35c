import { whole } from '../../api/answers';
import { getOfflineRows, type Scope } from '../../api/offline';
import { currentUser, storedCompanies } from '../../core/session';
import type { Step, Transfer } from '../transfer/Transfer';
import { makeStore } from './store';
import { MASTER_TABLES, type MasterName, tables } from './tables';

/** What people call the rows of a table. */
const NAMES: Record<MasterName, string> = {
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

/** Nobody says beforehand how long an answer is: its bar is half full after so many bytes. */
const HALF = 500_000;

/** The rows of a table as the back end has them now, of all companies of the person. */
export async function rowsOf(
  name: MasterName,
  tell: (share: number) => void = () => undefined,
): Promise<Record<string, unknown>[]> {
  const { source } = tables[name];
  if (!source) return storedCompanies().map((company) => ({ ...company }));
  const scopes: Record<typeof source.of, Scope> = {
    all: undefined,
    user: { user_id: whole(currentUser()?.id ?? 0) },
    companies: { companies: storedCompanies().map(({ id }) => whole(id)) },
  };
  return getOfflineRows(source.path, scopes[source.of], (bytes) => tell(bytes / (bytes + HALF)));
}

/** The device may be shared with somebody who works for other companies. */
export const isOwn = ({ company_id }: { company_id: unknown }): boolean =>
  storedCompanies().some(({ id }) => whole(id) === whole(company_id));

/** The same as a condition on a column. */
export const own = (): string =>
  `IN (${storedCompanies()
    .map(({ id }) => whole(id))
    .join(', ')})`;

/** The back end's rows by table. */
export type Answers = Map<MasterName, Record<string, unknown>[]>;

/**
 * Asks for the rows of each table, unless they are there already, one after another: a line that is cut costs only the
 * answer on its way.
 */
export const fetching = (names: readonly MasterName[], answers: Answers): Step[] =>
  names.map((name) => ({
    name: NAMES[name],
    work: async (tell) => void answers.set(name, answers.get(name) ?? (await rowsOf(name, tell))),
  }));

export const STORING = 'guardar los datos en el dispositivo';

/** Makes the store, as soon as everything that belongs into it is in hand. False when the person gave up. */
export async function downloadStore(transfer: Transfer): Promise<boolean> {
  const answers: Answers = new Map();
  const storing = { name: STORING, work: (tell: (share: number) => void) => makeStore(answers, tell) };
  return transfer.run('Obteniendo datos', [...fetching(MASTER_TABLES, answers), storing]);
}
