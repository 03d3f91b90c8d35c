import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { decimal, UnexpectedAnswer, whole } from '../../api/answers';
import type { DocumentRow, SaleLine } from '../../api/pos';
import { askAndChange } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { ask, dialogs, toast, waiting } from '../../platform/dialogs';
import type { StillCurrent } from '../../sale/CheckoutRequest';
import { loadDocument, tellClosed } from '../../sale/documentLines';
import type { Sale } from '../../sale/Sale';
import { type DocumentKind, KINDS } from './kinds';

export type KindName = keyof typeof KINDS;

/** The list that a tab shows. */
interface ShownList {
  search: string;
  /** Takes the rows that the answer to a removal brought; null when it brought none. */
  replace: (rows: DocumentRow[] | null) => void;
}

interface Opened {
  name: KindName;
  row: DocumentRow;
}

type AnyKind = DocumentKind<DocumentRow>;

const kindOf = (name: KindName): AnyKind => KINDS[name] as unknown as AnyKind;

/** Title and text of a question. */
type Doubt = [title: string, text: string];

const GONE: Doubt = [
  '¡El documento ya no está en la lista!',
  'Puede que otra persona ya lo haya facturado o eliminado. ¿Desea facturarlo de todos modos?',
];
const CHANGED: Doubt = [
  '¡El documento ha cambiado!',
  'Otra persona lo actualizó después de que se abrió aquí. ¿Desea facturarlo como está en pantalla?',
];

/** Whether lines that are nowhere else may go. The second tap of a double tap asks nothing again. */
export const mayLoseLines = async (way: string): Promise<boolean> =>
  !dialogs.question && ask('¿Desea borrar la factura?', `Los ítems agregados se borran al ${way}`, 'Borrar');

const hasAmount = ({ price, quantity }: SaleLine): boolean => Number.isFinite(decimal(price) * decimal(quantity));

/** Puts a document that waits to be billed into the cart, and takes one off its list. */
export class DocumentLoader {
  /** The row whose lines are on their way. */
  private awaited: { name: KindName; id: number } | null = null;
  /** The row that was loaded last, as it was then. */
  private opened: Opened | undefined;

  constructor(
    private readonly sale: Sale,
    private readonly list: ShownList,
    /** The document is in the cart. */
    private readonly loaded: () => void,
  ) {
    makeAutoObservable<this, 'awaited' | 'opened' | 'sale' | 'list' | 'loaded'>(
      this,
      { awaited: observableRef, opened: false, sale: false, list: false, loaded: false },
      { autoBind: true },
    );
  }

  /** Whether a row is the one that the cart holds, or will hold in a moment. */
  isChosen(name: KindName, row: DocumentRow): boolean {
    const { cart } = this.sale;
    if (cart.loading && this.awaited) return this.awaited.name === name && this.awaited.id === row.id;
    return this.holds(name, row);
  }

  private holds(name: KindName, row: DocumentRow): boolean {
    const { origin } = this.sale.cart;
    return origin?.sale_from === kindOf(name).sale_from && whole(origin.id) === whole(row.id);
  }

  /** The lines and the document that they belong to change together, and only for the row that was tapped last. */
  async open(name: KindName, row: DocumentRow): Promise<void> {
    const { cart, money } = this.sale;
    if (cart.isUnsaved && !(await mayLoseLines('abrir otro documento'))) return;
    const kind = kindOf(name);
    const isWanted = cart.wait();
    this.awaited = { name, id: row.id };
    let advice: string | undefined;
    try {
      const document = await kind.read(row, money.symbol);
      if (!isWanted()) return;
      const incomplete = document.lines.find((line) => !hasAmount(line));
      if (incomplete) {
        advice = `Revise el precio y la cantidad de ${incomplete.name} en el documento`;
        throw new UnexpectedAnswer('incomplete line');
      }
      loadDocument(this.sale, document);
      this.opened = { name, row };
      this.loaded();
    } catch (error) {
      if (!isWanted()) return;
      if (kind.keepsCart) cart.stopWaiting();
      else this.sale.clear();
      reportFailure(error, advice);
    }
  }

  /**
   * For a payment of a document: tells right before it whether to go on. Another cashier may have billed it meanwhile,
   * and it would be sold twice. Nothing for a cart that is no such document.
   */
  watch(): StillCurrent | undefined {
    const { opened } = this;
    if (!opened || !this.holds(opened.name, opened.row)) return undefined;
    // Once it was sent, the sale itself can be what took it off the list.
    let sent = false;
    return async (refused) => {
      if (refused) sent = false;
      const doubt = sent ? undefined : await this.doubtOf(opened);
      if (refused) {
        if (doubt === GONE) tellClosed();
        return doubt !== GONE;
      }
      sent = !doubt || (await ask(...doubt, 'Facturar'));
      return sent;
    };
  }

  /** Without an answer nobody knows, and the sale goes on. */
  private async doubtOf({ name, row }: Opened): Promise<Doubt | undefined> {
    try {
      const rows = await waiting('Revisando el documento', () => kindOf(name).list(this.sale.company.id, ''));
      const now = rows.find(({ id }) => whole(id) === whole(row.id));
      if (!now) return GONE;
      return Math.abs(kindOf(name).worth(now) - kindOf(name).worth(row)) > 0.011 ? CHANGED : undefined;
    } catch {
      return undefined;
    }
  }

  /** What the cart holds of it stays there, as lines of no document. */
  async remove(name: KindName, row: DocumentRow): Promise<void> {
    const { question, action, wait, done, refused, send } = kindOf(name).removal;
    const answer = await askAndChange(
      { title: question, action },
      { wait, send: () => send(row.id, this.sale.company.id, this.list.search) },
    );
    if (!answer) return;
    if (answer.done) toast.success(done);
    else toast.danger(refused, 'Intente nuevamente');
    runInAction(() => {
      if (answer.done && this.holds(name, row)) this.sale.cart.forgetDocument();
      if (answer.done || answer.rows) this.list.replace(answer.rows);
    });
  }
}
