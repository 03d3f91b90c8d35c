import { isSet, whole } from '../../api/answers';
import { storedCompanies } from '../../core/session';
import type { Statements } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import { Refused, type Step, type Transfer } from '../transfer/Transfer';
import { type Answers, fetching, own, STORING } from './download';
import { followClients, uploadClients } from './newClients';
import { takeWaitingSales, uploadProducts } from './productEdits';
import { refill, store } from './store';
import type { MasterName } from './tables';

interface Group {
  /** Follows "Sincronizando". */
  title: string;
  tables: MasterName[];
  /** What was changed on the device goes up before it is replaced. What it asks for need not be asked for again. */
  upload?: { name: string; work: (answers: Answers, tell: (share: number) => void) => Promise<void> };
  /** Runs around the replacing, in the same transaction. */
  replacing?: (to: Statements, replace: () => Promise<void>, answers: Answers) => Promise<void>;
}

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

async function keepStock(to: Statements, replace: () => Promise<void>): Promise<void> {
  await replace();
  await takeWaitingSales(to);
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
    replacing: keepStock,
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
  const answers: Answers = new Map();
  const storing = {
    name: STORING,
    work: async (tell: (share: number) => void) => {
      await store.transaction(async (to) => {
        const replace = () => refill(to, answers, tell, ofOthers());
        await (replacing ? replacing(to, replace, answers) : replace());
      }, 'large');
    },
  };
  const first: Step[] = upload ? [{ name: upload.name, work: (tell) => upload.work(answers, tell) }] : [];
  return transfer.run(title, [...first, ...fetching(tables, answers), storing]);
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
