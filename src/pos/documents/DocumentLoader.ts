import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { decimal, isDone, UnexpectedAnswer, whole } from '../../api/answers';
import type { DocumentRow, SaleLine } from '../../api/pos';
import { askAndChange } from '../../core/change';
import { reportFailure } from '../../core/failure';
import { ask, toast, waiting } from '../../platform/dialogs';
import type { PaidDocument } from '../../sale/CheckoutRequest';
import { chosenSince, giveUp, loadDocument, makeRoom, mayLoseLines, tellClosed } from '../../sale/documentLines';
import type { Choice, Sale } from '../../sale/Sale';
import type { ItemEntry } from '../ItemEntry';
import { type DocumentKind, KINDS } from './kinds';

export type KindName = keyof typeof KINDS;

/** The list that a tab shows. */
interface ShownList {
  search: string;
  /** Takes the rows that the answer to a removal brought; null when it brought none. */
  replace: (rows: DocumentRow[] | null) => void;
}

interface Row {
  name: KindName;
  id: number;
}

interface Opened extends Row {
  /** As it was tapped. The list may still show that after a part was paid here. */
  row: DocumentRow;
  /**
   * What its row may say that it comes to: also what was sent from here without an answer. Nothing while only this cart
   * can have changed that.
   */
  worth: number[];
  /** What the latest look at its list has found: that holds until there is another. */
  found?: Found;
}

type AnyKind = DocumentKind<DocumentRow>;

const kindOf = (name: KindName): AnyKind => KINDS[name] as unknown as AnyKind;

type Found = 'gone' | 'changed';

const GONE = [
  '¡El documento ya no está en la lista!',
  'Puede que otra persona ya lo haya facturado o eliminado. ¿Desea facturarlo de todos modos?',
] as const;
/** Whoever hears of a change alone would charge again what a guest has paid of a split bill. */
const SINCE = 'Otra persona lo actualizó, o cobró una parte, después de que se abrió aquí.';
const CHANGED = ['¡El documento ha cambiado!', `${SINCE} ¿Desea facturarlo como está en pantalla?`] as const;
const LOSES = `${SINCE} Si lo guarda como está en pantalla, se pierde eso`;

/** The answered function brings back what the cart holds now. */
function holdCart(sale: Sale): () => void {
  const { arrived, cart, choice } = sale;
  const held = { ...choice, origin: cart.origin, lines: cart.lines.slice(), edited: cart.isUnsaved };
  return () => {
    makeRoom(sale);
    loadDocument(sale, held);
    sale.arrived = arrived;
  };
}

const hasAmount = ({ price, quantity }: SaleLine): boolean => Number.isFinite(decimal(price) * decimal(quantity));

function changeOf(opened: Opened, row: DocumentRow): 'changed' | undefined {
  const { name, worth } = opened;
  const now = kindOf(name).worth(row);
  if (worth.length > 0 && worth.every((amount) => Math.abs(now - amount) > 0.011)) return 'changed';
  opened.worth = [now];
  return undefined;
}

/** Puts a document that waits to be billed into the cart, and takes one off its list. */
export class DocumentLoader {
  /** The row whose lines are on their way. */
  private awaited: Row | null = null;
  /** Brings back what the cart held before that. */
  private goBack = (): void => undefined;
  /** What was chosen for it before it was asked for anew; nothing when the cart held something else. */
  private since: Partial<Choice> | undefined;
  /** The document that was loaded last, as it was then. */
  private opened: Opened | undefined;

  constructor(
    private readonly sale: Sale,
    private readonly list: ShownList,
    /** The document is in the cart. */
    private readonly loaded: () => void,
    private readonly entry: Pick<ItemEntry, 'lookingUp' | 'scansEnd'>,
  ) {
    makeAutoObservable<this, 'awaited' | 'goBack' | 'since' | 'opened' | 'sale' | 'list' | 'loaded' | 'entry'>(
      this,
      {
        awaited: observableRef,
        goBack: false,
        since: false,
        opened: false,
        sale: false,
        list: false,
        loaded: false,
        entry: false,
      },
      { autoBind: true },
    );
  }

  /** Whether a row is the one that the cart holds, or will hold in a moment. */
  isChosen(name: KindName, row: DocumentRow): boolean {
    const { cart } = this.sale;
    if (cart.loading && this.awaited) return this.awaited.name === name && this.awaited.id === row.id;
    return this.holds({ name, id: row.id });
  }

  private holds({ name, id }: Row): boolean {
    const { origin } = this.sale.cart;
    return origin?.sale_from === kindOf(name).sale_from && whole(origin.id) === whole(id);
  }

  private get held(): Opened | undefined {
    return this.opened && this.holds(this.opened) ? this.opened : undefined;
  }

  /** Whether the cart has it already, as its row says: what somebody else has changed since is tapped to be seen. */
  private isThere(name: KindName, row: DocumentRow): boolean {
    const { held } = this;
    const { loading, lines } = this.sale.cart;
    if (loading || lines.length === 0 || !this.holds({ name, id: row.id })) return false;
    if (!held) return true;
    const { worth } = kindOf(name);
    const isSame = worth(held.row) === worth(row) || !changeOf(held, row);
    return held.found !== 'changed' && isSame && held.row.client_name === row.client_name;
  }

  /** The lines and the document that they belong to change together, and only for the row that was tapped last. */
  async open(name: KindName, row: DocumentRow): Promise<void> {
    const { sale, entry } = this;
    const { cart, money } = sale;
    if (this.isThere(name, row)) return this.loaded();
    // A second tap on the one that is awaited only asks again: what was chosen and scanned for it since stays.
    const again = cart.loading && this.isChosen(name, row);
    if (!again && entry.lookingUp && !(await entry.scansEnd())) return;
    if (cart.isUnsaved && !(await mayLoseLines('abrir otro documento'))) return;
    const kind = kindOf(name);
    if (!cart.loading) this.goBack = holdCart(sale);
    if (!again) {
      this.since = this.holds({ name, id: row.id }) ? chosenSince(sale) : undefined;
      makeRoom(sale, this.since !== undefined);
    }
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
      loadDocument(sale, document, this.since);
      this.opened = { name, id: row.id, row, worth: [kind.worth(row)] };
      if (whole(document.price_list_id) > 0) this.tellTotal(row);
      this.loaded();
    } catch (error) {
      if (!isWanted()) return;
      if (kind.keepsCart || this.since) this.goBack();
      else giveUp(sale);
      reportFailure(error, advice);
    }
  }

  /** Its price list values it as that is today: the office may have changed or deleted what somebody was promised. */
  private tellTotal({ subtotal, total }: DocumentRow): void {
    const { charged, money, toPay } = this.sale;
    if (!(Math.abs(charged.subtotal - decimal(subtotal)) > 0.011)) return;
    toast.warning('¡El total ha cambiado!', `Era ${money.showCharged(decimal(total))} y ahora es ${toPay}`, 8000);
  }

  /**
   * For a payment of a document: tells right before it whether to go on. Another cashier may have billed it meanwhile,
   * and it would be sold twice. Nothing for a cart that is no such document.
   */
  watch(): PaidDocument | undefined {
    const { held } = this;
    if (!held) return undefined;
    return {
      isCurrent: async (again) => {
        // The sale itself can be what took it off the list.
        if (again) return true;
        const found = await this.lookUp(held);
        const [title, text] = found === 'gone' ? GONE : CHANGED;
        return !found || ask(title, text, 'Facturar');
      },
      isStillOpen: async () => {
        const found = await this.lookUp(held);
        if (found === 'gone') tellClosed();
        return found !== 'gone';
      },
    };
  }

  /** Before the cart is saved as its document again: what somebody else has added to that would never be billed. */
  async mayReplace(): Promise<boolean> {
    const { held } = this;
    const found = held && (await this.lookUp(held));
    const may = found !== 'changed' || (await ask(CHANGED[0], LOSES, 'Guardar'));
    if (may) held?.worth.push(this.sale.charged.total);
    return may;
  }

  /** A part of the document was paid here: what is left of it is what it comes to now. */
  async partPaid(): Promise<void> {
    const { held } = this;
    if (!held) return;
    held.worth = [];
    held.found = undefined;
    const row = await this.rowOf(held).catch(() => undefined);
    if (row) held.worth = [kindOf(held.name).worth(row)];
  }

  private async rowOf({ name, id }: Row): Promise<DocumentRow | undefined> {
    const rows = await kindOf(name).list(this.sale.company.id, '');
    return rows.find((row) => whole(row.id) === whole(id));
  }

  /** Without an answer nobody knows more than before. */
  private async lookUp(opened: Opened): Promise<Found | undefined> {
    try {
      const row = await waiting('Revisando el documento', () => this.rowOf(opened));
      opened.found = row ? changeOf(opened, row) : 'gone';
    } catch {
      // The sale goes on if that was nothing.
    }
    return opened.found;
  }

  /** What the cart holds of it stays there, as lines of no document. */
  async remove(name: KindName, row: DocumentRow): Promise<void> {
    const { question, action, wait, done, refused, send } = kindOf(name).removal;
    const document = { name, id: row.id };
    const answer = await askAndChange(
      { title: question, action },
      {
        wait,
        send: async () => {
          const { state, rows } = await send(row.id, this.sale.company.id, this.list.search);
          const deleted = isDone(state);
          return { deleted, rows, isOpen: !deleted && (await this.rowOf(document)) !== undefined };
        },
      },
    );
    if (!answer) return;
    const { deleted, isOpen, rows } = answer;
    if (deleted) toast.success(done);
    else if (isOpen) toast.danger(refused, 'Intente nuevamente');
    else tellClosed();
    runInAction(() => {
      if (deleted && this.holds(document)) this.sale.cart.forgetDocument();
      if (!isOpen || rows) this.list.replace(rows);
    });
  }
}
