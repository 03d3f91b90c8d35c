import { isSet, whole } from '../../api/answers';
import { type ProductUpload, updateOfflineProducts } from '../../api/offline';
import { storedCompanies } from '../../core/session';
import type { Statements } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import { Refused, type Step, type Transfer } from '../transfer/Transfer';
import { fetching, isOwn, STORING } from './download';
import { followClients, uploadClients } from './newClients';
import { returnStock, takeStock } from './stock';
import { refill, store } from './store';
import type { MasterName, Row } from './tables';

interface Group {
  /** Follows "Sincronizando". */
  title: string;
  tables: MasterName[];
  /** What was changed on the device goes up before it is replaced. */
  upload?: Step;
  /** Runs around the replacing, in the same transaction. */
  replacing?: (to: Statements, replace: () => Promise<void>, answers: Answers) => Promise<void>;
}

type Answers = ReadonlyMap<MasterName, readonly Record<string, unknown>[]>;

/** The goods of sales that the back end does not have yet. */
const waitingLines = (from: Statements): Promise<Row<'sales_item'>[]> =>
  from.all(
    `SELECT i.* FROM sales_item i JOIN sales s ON s.id = i.sales_id
     WHERE s.is_active = 1 AND s.is_sync = 0 ORDER BY i.id`,
  );

async function eachCompany(
  lines: Row<'sales_item'>[],
  work: (company_id: number, lines: Row<'sales_item'>[]) => Promise<void>,
) {
  for (const company_id of new Set(lines.map((line) => whole(line.company_id)))) {
    await work(
      company_id,
      lines.filter((line) => whole(line.company_id) === company_id),
    );
  }
}

/**
 * The back end takes the stock as it is given, and takes the waiting sales off it when they arrive. So it is told what
 * would be there without them, and nothing where nobody counted: others have sold of it since.
 */
const editedProducts = (): Promise<ProductUpload[]> =>
  store.transaction(async (to) => {
    await to.run('SAVEPOINT as_sold');
    await eachCompany(await waitingLines(to), (company_id, lines) => returnStock(to, company_id, lines));
    const products = await to.all<ProductUpload & { counted: number | null }>(
      `SELECT p.id, pc.company_id, p.name, pc.quantity, pc.price, s.product_id AS counted
       FROM product_edit e JOIN product p ON p.id = e.product_id
       JOIN product_company pc ON pc.product_id = e.product_id AND pc.company_id = e.company_id
       LEFT JOIN stock_edit s ON s.product_id = e.product_id AND s.company_id = e.company_id
       ORDER BY p.id, pc.company_id`,
    );
    await to.run('ROLLBACK TO as_sold');
    return products
      .filter(isOwn)
      .map(({ counted, quantity, ...product }) => (counted === null ? product : { ...product, quantity }));
  });

/** The back end may have taken off the goods of a sale without an answer: any stock would be right only by chance. */
async function refuseWhileOpen(): Promise<void> {
  const open = await store.first<{ name: string }>(
    `SELECT c.name FROM sales_upload u JOIN sales s ON s.id = u.sales_id JOIN company c ON c.id = s.company_id
     WHERE u.registered_id IS NULL`,
  );
  if (open) throw new Refused('¡Hay facturas por confirmar!', `Sincronice primero las facturas de ${open.name}`);
}

async function uploadProducts(): Promise<void> {
  await refuseWhileOpen();
  const products = await editedProducts();
  if (products.length && !isSet(await updateOfflineProducts(products))) {
    throw new Refused('¡Error al sincronizar los productos!');
  }
}

const own = (): string =>
  `IN (${storedCompanies()
    .map(({ id }) => whole(id))
    .join(', ')})`;

/** No back end says whose a printer is, but for whom it was downloaded last. */
const printersOfOthers = () => `id IN (SELECT printer_id FROM printer_company WHERE company_id NOT ${own()})`;

/** The rows of companies that only another person of this device works for: no answer to this one holds them. */
function ofOthers(): Partial<Record<MasterName, string>> {
  const other = `company_id NOT ${own()}`;
  return {
    company: `id NOT ${own()}`,
    printer: printersOfOthers(),
    company_currency: other,
    company_economic_activity_code: other,
    setting: other,
    product: `id IN (SELECT product_id FROM product_company WHERE ${other})`,
    product_company: other,
    product_company_tax: other,
    // Those made on the device get new numbers.
    client: `is_new = 0 AND id IN (SELECT client_id FROM client_company WHERE ${other})`,
    client_company: `${other} AND client_id IN (SELECT id FROM client WHERE is_new = 0)`,
  };
}

async function takeWaitingSales(to: Statements, replace: () => Promise<void>): Promise<void> {
  await replace();
  for (const table of ['product_edit', 'stock_edit']) {
    await to.run(`DELETE FROM ${table} WHERE company_id ${own()}`);
  }
  // What others have on their shelves is as it was.
  const lines = (await waitingLines(to)).filter(isOwn);
  await eachCompany(lines, (company_id, own) => takeStock(to, company_id, own));
}

/** One printer of the device is in use, and the back end's choice counts. */
async function noteCompanies(to: Statements, replace: () => Promise<void>, answers: Answers): Promise<void> {
  await replace();
  const answered = answers.get('printer') ?? [];
  for (const printer of answered) {
    await to.run('DELETE FROM printer_company WHERE printer_id = ?', [whole(printer.id)]);
    for (const { id } of storedCompanies()) {
      await to.run('INSERT INTO printer_company (printer_id, company_id) VALUES (?, ?)', [whole(printer.id), id]);
    }
  }
  if (answered.some(({ in_use }) => isSet(in_use))) {
    await to.run(`UPDATE printer SET in_use = 0 WHERE ${printersOfOthers()}`);
  }
}

const groups = {
  products: {
    title: 'Sincronizando productos',
    tables: ['tax', 'tax_rate', 'product', 'product_company', 'product_company_tax'],
    upload: { name: 'los productos modificados', work: uploadProducts },
    replacing: takeWaitingSales,
  },
  printers: { title: 'Sincronizando impresoras', tables: ['printer'], replacing: noteCompanies },
  clients: {
    title: 'Sincronizando',
    tables: ['client', 'client_company'],
    upload: { name: 'los clientes nuevos', work: uploadClients },
    replacing: followClients,
  },
  currencies: { title: 'Sincronizando monedas', tables: ['currency', 'company_currency'] },
  settings: {
    title: 'Sincronizando configuraciones',
    tables: ['company', 'economic_activity_code', 'company_economic_activity_code', 'setting'],
  },
} satisfies Record<string, Group>;

export type GroupName = keyof typeof groups;

/**
 * Brings one group of tables up to date. All answers are in hand before a row is replaced, and the group is replaced
 * at once: whatever fails, the register goes on with the rows that it had. False when the person gave up; throws what
 * the back end has refused.
 */
export function refreshGroup(name: GroupName, transfer: Transfer): Promise<boolean> {
  const { title, tables, upload, replacing }: Group = groups[name];
  const answers = new Map<MasterName, Record<string, unknown>[]>();
  const storing = {
    name: STORING,
    work: async (tell: (share: number) => void) => {
      await store.transaction(async (to) => {
        const replace = () => refill(to, answers, tell, ofOthers());
        await (replacing ? replacing(to, replace, answers) : replace());
      });
    },
  };
  return transfer.run(title, [...(upload ? [upload] : []), ...fetching(tables, answers), storing]);
}

/** The same, told when it is refused. True when the group is up to date. */
export async function refreshStore(name: GroupName, transfer: Transfer): Promise<boolean> {
  try {
    return await refreshGroup(name, transfer);
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    toast.danger(error.title, error.text);
    return false;
  }
}
