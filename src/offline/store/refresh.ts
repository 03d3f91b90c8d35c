import { isSet, whole } from '../../api/answers';
import { addOfflineClients, type ClientUpload, type ProductUpload, updateOfflineProducts } from '../../api/offline';
import { storedCompanies } from '../../core/session';
import type { Statements } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import { Refused, SETTLED, type Step, type Transfer } from '../transfer/Transfer';
import { fetching, rowsOf, STORING } from './download';
import { returnStock, takeStock } from './stock';
import { insert, refill, store } from './store';
import type { MasterName, Row } from './tables';

interface Group {
  /** Follows "Sincronizando". */
  title: string;
  tables: MasterName[];
  /** What was changed on the device goes up before it is replaced. */
  upload?: Step;
  /** Runs around the replacing, in the same transaction. */
  replacing?: (to: Statements, replace: () => Promise<void>) => Promise<void>;
}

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
 * would be there without them.
 */
const editedProducts = (): Promise<ProductUpload[]> =>
  store.transaction(async (to) => {
    await to.run('SAVEPOINT as_sold');
    await eachCompany(await waitingLines(to), (company_id, lines) => returnStock(to, company_id, lines));
    const products = await to.all<ProductUpload>(
      `SELECT p.id, pc.company_id, p.name, pc.quantity, pc.price
       FROM product_edit e JOIN product p ON p.id = e.product_id
       JOIN product_company pc ON pc.product_id = e.product_id AND pc.company_id = e.company_id
       ORDER BY p.id, pc.company_id`,
    );
    await to.run('ROLLBACK TO as_sold');
    return products;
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

const identity = (client: { identification_type?: unknown; identification?: unknown; name?: unknown }): string =>
  `${whole(client.identification_type)} ${String(client.identification ?? '').trim() || client.name}`;

/** By company: what one knows of a customer, another may not. */
async function knownClients(): Promise<Set<string>> {
  const clients = new Map((await rowsOf('client')).map((client) => [whole(client.id), identity(client)]));
  const links = await rowsOf('client_company');
  return new Set(links.map(({ company_id, client_id }) => `${whole(company_id)} ${clients.get(whole(client_id))}`));
}

/** When new clients were sent, until it is known what became of them. */
const SENT = 'clients_sent_at';

/** The device may be shared with somebody who works for other companies. */
const isOwn = ({ company_id }: { company_id: unknown }): boolean =>
  storedCompanies().some(({ id }) => whole(id) === whole(company_id));

/** The rows of companies that only another person of this device works for: no answer to this one holds them. */
function ofOthers(): Partial<Record<MasterName, string>> {
  const own = storedCompanies().map(({ id }) => whole(id));
  const notOwn = `NOT IN (${own.join(', ')})`;
  const other = `company_id ${notOwn}`;
  return {
    company: `id ${notOwn}`,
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

/** An earlier try may have brought them up already, or may still be on its way. */
async function uploadClients(): Promise<void> {
  const all = await store.all<ClientUpload>(
    `SELECT DISTINCT c.id, c.name, c.identification_type, c.identification, c.email, c.created_by, c.created_at,
       c.whatsapp_number, c.agent_id, c.type_id, cc.company_id
     FROM client c JOIN client_company cc ON cc.client_id = c.id WHERE c.is_new = 1 ORDER BY c.id, cc.company_id`,
  );
  const made = all.filter(isOwn);
  if (made.length === 0) return;
  const known = await knownClients();
  const clients = made.filter((client) => {
    const key = `${client.company_id} ${identity(client)}`;
    const isNew = !known.has(key);
    // Who was typed in twice goes up once.
    known.add(key);
    return isNew;
  });
  if (clients.length === 0) {
    preferences.remove(SENT);
    return;
  }
  if (Math.abs(Date.now() - (preferences.get<number>(SENT) ?? 0)) < SETTLED) {
    throw new Refused('¡Los clientes nuevos están por confirmar!', 'Intente de nuevo en dos minutos');
  }
  preferences.set({ [SENT]: Date.now() });
  const answer = whole(await addOfflineClients(clients));
  // Only a plain answer says what became of them.
  if (!Number.isNaN(answer)) preferences.remove(SENT);
  if (answer !== 1) throw new Refused('¡Error al sincronizar los clientes!');
}

/** Documents for clients that were made on the device follow them to their new ids, or keep only the name. */
async function followClients(to: Statements, replace: () => Promise<void>): Promise<void> {
  const made = await to.all<Row<'client'>>('SELECT * FROM client WHERE is_new = 1');
  const links = await to.all<Row<'client_company'>>(
    'SELECT * FROM client_company WHERE client_id IN (SELECT id FROM client WHERE is_new = 1)',
  );
  // Set apart first: a new id may be the one that the device gave to somebody else.
  for (const { id } of made) {
    for (const table of ['sales', 'proform']) {
      await to.run(`UPDATE ${table} SET client_id = ? WHERE client_id = ?`, [-id, id]);
    }
  }
  await replace();
  for (const client of made) {
    const { id, identification_type, identification } = client;
    const link = links.find(({ client_id }) => client_id === id);
    if (link && !isOwn(link)) {
      // Stays until somebody of that company brings him up.
      const client_id = await insert(to, 'client', client);
      await insert(to, 'client_company', { ...link, client_id });
      for (const table of ['sales', 'proform']) {
        await to.run(`UPDATE ${table} SET client_id = ? WHERE client_id = ?`, [client_id, -id]);
      }
      continue;
    }
    for (const table of ['sales', 'proform']) {
      await to.run(
        `UPDATE ${table} SET client_id =
           (SELECT c.id FROM client c JOIN client_company cc ON cc.client_id = c.id
            WHERE cc.company_id = ${table}.company_id AND c.identification_type = ? AND trim(c.identification) = ?
            ORDER BY c.id DESC LIMIT 1)
         WHERE client_id = ?`,
        [identification_type, identification?.trim() || null, -id],
      );
    }
  }
}

async function takeWaitingSales(to: Statements, replace: () => Promise<void>): Promise<void> {
  await replace();
  await to.run('DELETE FROM product_edit');
  // What others have on their shelves is as it was.
  const lines = (await waitingLines(to)).filter(isOwn);
  await eachCompany(lines, (company_id, own) => takeStock(to, company_id, own));
}

const groups = {
  products: {
    title: 'Sincronizando productos',
    tables: ['tax', 'tax_rate', 'product', 'product_company', 'product_company_tax'],
    upload: { name: 'los productos modificados', work: uploadProducts },
    replacing: takeWaitingSales,
  },
  printers: { title: 'Sincronizando impresoras', tables: ['printer'] },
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
 * at once: whatever fails, the register goes on with the rows that it had. False when it did.
 */
export async function refreshStore(name: GroupName, transfer: Transfer): Promise<boolean> {
  const { title, tables, upload, replacing }: Group = groups[name];
  const answers = new Map<MasterName, Record<string, unknown>[]>();
  const storing = {
    name: STORING,
    work: async (tell: (share: number) => void) => {
      await store.transaction(async (to) => {
        const replace = () => refill(to, answers, tell, ofOthers());
        await (replacing ? replacing(to, replace) : replace());
      });
    },
  };
  try {
    return await transfer.run(title, [...(upload ? [upload] : []), ...fetching(tables, answers), storing]);
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    toast.danger(error.title, error.text);
    return false;
  }
}
