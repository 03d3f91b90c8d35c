import { makeAutoObservable, observableRef } from 'mobx';
import type { CashRegisterStatus } from '../../api/cash';
import type { SaleLine } from '../../api/pos';
import { reportFailure } from '../../core/failure';
import { toast, waiting } from '../../platform/dialogs';
import type { Sale } from '../../sale/Sale';
import { KeepCart } from './KeepCart';
import { type KeptAs, ORDER, PROFORMA } from './keptAs';
import { KINDS } from './kinds';
import { findSent, type SentCart, sentOf } from './lostCarts';
import { type BillPart, SplitBill } from './SplitBill';

const ORDERS = 2;
const TABLES = 3;

const warn = (text: string) => toast.warning('¡Advertencia!', text);

interface Surroundings {
  /** The open register; without one the cashier was offered to open it. */
  register: () => Promise<CashRegisterStatus | undefined>;
  pay: (part: BillPart) => unknown;
  /** Whether the cart, and an open table's order with it, is complete; what is wrong has been told. */
  ready: () => Promise<boolean>;
  /** Takes over what others did to an open table's order. */
  follow: () => Promise<unknown>;
  /** A part of a split bill is paid: what is left of each line, if only 0. */
  settled: (lines: SaleLine[]) => void;
  /** Whether a loaded document may be written over; what speaks against it has been asked. */
  mayReplace: () => Promise<boolean>;
  /** The cart is an order now, or a proforma. */
  saved: (as: KeptAs) => void;
  /** The last part of a split bill is paid. */
  billed: () => void;
}

/** What a cart can become besides one sale: an order for the register, a proforma, or a bill that several people pay. */
export class CartKeeping {
  dialog: KeepCart | SplitBill | null = null;

  constructor(
    private readonly sale: Sale,
    private readonly around: Surroundings,
  ) {
    makeAutoObservable<this, 'sale' | 'around'>(
      this,
      { dialog: observableRef, doubt: false, sale: false, around: false },
      { autoBind: true },
    );
  }

  private close(): void {
    this.dialog = null;
  }

  /** Whether there is something to make a document of; a cart that is still loading holds nothing yet. */
  private holds(nothing: string): boolean {
    const { cart } = this.sale;
    if (cart.loading) return false;
    if (cart.lines.length === 0) warn(nothing);
    return cart.lines.length > 0;
  }

  sendToCash(): void {
    if (this.holds('¡No hay ítems agregados para crear la orden!')) this.keep(ORDER);
  }

  saveProform(tab: number): void {
    if (tab === ORDERS) warn('¡No puede crear una proforma mientras este seleccionando una orden!');
    else if (tab === TABLES) warn('¡No puede crear una proforma mientras este seleccionando una mesa!');
    else if (this.holds('¡No hay ítems agregados para crear la proforma!')) this.keep(PROFORMA);
  }

  private keep(keptAs: KeptAs): void {
    const { saved, mayReplace } = this.around;
    this.dialog = new KeepCart(this.sale, keptAs, this.close, () => saved(keptAs), mayReplace);
  }

  /** As what a cart of no document may wait already, since the answer to an earlier try got lost. */
  get doubt(): SentCart | undefined {
    const { cart } = this.sale;
    return cart.origin?.id ? undefined : sentOf(cart);
  }

  /** Before it is paid: if it does wait, it is billed as that document. False when nobody can tell. */
  async settle(doubt: SentCart): Promise<boolean> {
    const { cart } = this.sale;
    try {
      const id = await waiting(`Revisando la ${doubt.name}`, () => findSent(this.sale, doubt));
      cart.doubts.delete(doubt);
      if (id) cart.become(KINDS[doubt.keptAs.list].sale_from, id);
      return true;
    } catch (error) {
      reportFailure(error);
      return false;
    }
  }

  async split(): Promise<void> {
    const { doubt } = this;
    if (doubt && !(await this.settle(doubt))) return;
    if (this.sale.cart.loading || !(await this.around.register()) || !(await this.around.ready())) return;
    if (this.holds('¡No hay ítems agregados para facturar!')) this.showSplit();
  }

  private showSplit(): void {
    const { billed } = this.around;
    this.dialog = new SplitBill(this.sale, this.around, (end) => {
      this.close();
      if (end === 'billed') billed();
    });
  }
}
