import { decimal, whole } from '../../api/answers';
import { type ProductUpload, updateOfflineProducts } from '../../api/offline';
import type { Value } from '../../api/pos';
import { namesIn } from '../../core/text';
import type { Statements } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import { Refused } from '../transfer/Transfer';
import { type Answers, isOwn, own, rowsOf } from './download';
import { returnStock, takeStock } from './stock';
import { store } from './store';
import type { MasterName, Row } from './tables';

export type EditedField = 'name' | 'quantity' | 'price';

/** A field that was changed on this device. */
interface Edit {
  product_id: number;
  company_id: number;
  field: EditedField;
  value: Value;
  /** The product's name here. */
  product: string;
  /** What the back end held when the change was sent; null as long as it wasn't, or was refused. */
  was: string | null;
}

type Answered = Record<string, unknown>;

/** The goods of sales that the back end doesn't have yet, company by company. */
async function moveWaiting(to: Statements, move: typeof takeStock): Promise<void> {
  const lines = await to.all<Row<'sales_item'>>(
    `SELECT i.* FROM sales_item i JOIN sales s ON s.id = i.sales_id
     WHERE s.is_active = 1 AND s.is_sync = 0 AND s.company_id ${own()} ORDER BY i.id`,
  );
  for (const company_id of new Set(lines.map((line) => whole(line.company_id)))) {
    await move(
      to,
      company_id,
      lines.filter((line) => whole(line.company_id) === company_id),
    );
  }
}

/** What others have on their shelves stays as it is. */
export const takeWaitingSales = (to: Statements): Promise<void> => moveWaiting(to, takeStock);

/**
 * The back end takes the stock as it is given, and takes the waiting sales off it when they arrive. So a counted stock
 * is what would be there without them.
 */
const readEdits = (): Promise<Edit[]> =>
  store.transaction(async (to) => {
    await to.run('SAVEPOINT as_sold');
    await moveWaiting(to, returnStock);
    const edits = await to.all<Edit>(
      `SELECT e.*, p.name AS product,
         CASE e.field WHEN 'name' THEN p.name WHEN 'price' THEN pc.price ELSE pc.quantity END AS value
       FROM edited_field e JOIN product p ON p.id = e.product_id
       JOIN product_company pc ON pc.product_id = e.product_id AND pc.company_id = e.company_id
       ORDER BY e.product_id, e.company_id`,
    );
    await to.run('ROLLBACK TO as_sold');
    return edits.filter(isOwn);
  });

/** The back end may have taken off the goods of a sale without an answer: any stock would be right only by chance. */
async function refuseWhileOpen(): Promise<void> {
  const open = await store.first<{ name: string }>(
    `SELECT c.name FROM sales_upload u JOIN sales s ON s.id = u.sales_id JOIN company c ON c.id = s.company_id
     WHERE u.registered_id IS NULL AND s.company_id ${own()}`,
  );
  if (open) throw new Refused('¡Hay facturas por confirmar!', `Sincronice primero las facturas de ${open.name}`);
}

const held = (value: unknown): string => String(value ?? '');

/** Whether a change that was sent without an answer has arrived: the back end then holds something else than before. */
function hasArrived({ field, value, was }: Edit, now: unknown): boolean {
  if (was === null) return false;
  if (field !== 'quantity') return held(now) !== was;
  // Others sell of it in the meantime.
  return Math.abs(decimal(now) - decimal(value)) < Math.abs(decimal(now) - decimal(was));
}

/** The back end's rows as they are now, by product, and by product and company. */
class Office {
  private readonly products: ReadonlyMap<number, Answered>;
  private readonly shelves: ReadonlyMap<string, Answered>;

  constructor(answers: Answers) {
    // Of several rows with one id the first is stored.
    const rows = (name: MasterName) => [...(answers.get(name) ?? [])].reverse();
    this.products = new Map(rows('product').map((row) => [whole(row.id), row]));
    this.shelves = new Map(
      rows('product_company').map((row) => [`${whole(row.product_id)} ${whole(row.company_id)}`, row]),
    );
  }

  /** The row that holds a field; nothing when the product was deleted. */
  rowOf({ product_id, company_id, field }: Edit): Answered | undefined {
    const product = this.products.get(product_id);
    const shelf = this.shelves.get(`${product_id} ${company_id}`);
    return field === 'name' ? shelf && product : product && shelf;
  }

  /** All of a product: what wasn't changed here goes back as it came. */
  recordOf({ product_id, company_id }: Edit): ProductUpload {
    const shelf = this.shelves.get(`${product_id} ${company_id}`);
    return {
      id: product_id,
      company_id,
      name: held(this.products.get(product_id)?.name),
      quantity: shelf?.quantity as Value,
      price: shelf?.price as Value,
    };
  }
}

/** Those that the back end refuses, told apart from the others by halves. The others are no longer edited. */
async function sendProducts(products: readonly ProductUpload[]): Promise<readonly ProductUpload[]> {
  const answer = whole(await updateOfflineProducts(products));
  if (Number.isNaN(answer)) throw new Refused(REFUSED);
  if (answer === 1) {
    await eachMark(products, 'DELETE FROM edited_field');
    return [];
  }
  if (products.length === 1) return products;
  const half = Math.ceil(products.length / 2);
  return [...(await sendProducts(products.slice(0, half))), ...(await sendProducts(products.slice(half)))];
}

const REFUSED = '¡Error al sincronizar los productos!';

const eachMark = (products: readonly ProductUpload[], change: string): Promise<void> =>
  store.transaction(async (to) => {
    for (const { id, company_id } of products) {
      await to.run(`${change} WHERE product_id = ? AND company_id = ?`, [id, company_id]);
    }
  });

/** What is still to be sent, written down before it goes out; the other changes have arrived, or their product is gone. */
async function openEdits(edits: readonly Edit[], office: Office): Promise<Edit[]> {
  const open: Edit[] = [];
  await store.transaction(async (to) => {
    for (const edit of edits) {
      const { product_id, company_id, field } = edit;
      const place = [product_id, company_id, field];
      const row = office.rowOf(edit);
      if (row && !hasArrived(edit, row[field])) {
        open.push(edit);
        await to.run('UPDATE edited_field SET was = ? WHERE product_id = ? AND company_id = ? AND field = ?', [
          held(row[field]),
          ...place,
        ]);
      } else await to.run('DELETE FROM edited_field WHERE product_id = ? AND company_id = ? AND field = ?', place);
    }
  });
  return open;
}

/**
 * Brings what was changed here to the back end, laid over the products as they are there now. Those rows, with the
 * changes in them, are answers already.
 */
export async function uploadProducts(answers: Answers, tell: (share: number) => void): Promise<void> {
  await refuseWhileOpen();
  const edits = await readEdits();
  if (edits.length === 0) return;
  for (const [position, name] of (['product', 'product_company'] as const).entries()) {
    answers.set(name, await rowsOf(name, (share) => tell((position + share) / 2)));
  }
  const office = new Office(answers);
  const open = await openEdits(edits, office);
  for (const edit of open) Object.assign(office.rowOf(edit) ?? {}, { [edit.field]: edit.value });
  const products = new Map(open.map((edit) => [`${edit.product_id} ${edit.company_id}`, office.recordOf(edit)]));
  const refused = products.size > 0 ? await sendProducts([...products.values()]) : [];
  // They stay as they were changed, for the next time.
  await eachMark(refused, 'UPDATE edited_field SET was = NULL');
  const gone = new Set(edits.filter((edit) => !office.rowOf(edit)).map(({ product }) => product));
  const told = [
    refused.length > 0 && `Falta: ${namesIn(refused.map(({ name }) => name))}`,
    gone.size > 0 && `Ya no está en el sistema: ${namesIn([...gone])}`,
  ];
  if (told.some(Boolean)) toast.danger(REFUSED, told.filter(Boolean).join('\n'), 6000);
}
