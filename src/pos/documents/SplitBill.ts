import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { decimal, isSet } from '../../api/answers';
import type { Customer, SaleLine } from '../../api/pos';
import { reportFailure } from '../../core/failure';
import { exact } from '../../core/money';
import { toast, waiting } from '../../platform/dialogs';
import { withQuantity } from '../../sale/lines';
import type { Sale } from '../../sale/Sale';
import { inCents, partInCents, type Totals, totalsOf } from '../../sale/totals';

/** A part of the bill on its way to the checkout. */
export interface BillPart {
  lines: readonly SaleLine[];
  /** What stays on the bill. */
  rest: readonly SaleLine[];
  /** Who pays it: whoever is chosen for it has nothing to do with the next guest. */
  customer: Customer | null;
  selectCustomer: (customer: Customer | null) => void;
  /** "Atras" in the checkout: nothing was paid. Not `current`: others have changed the order, or paid some of it. */
  back: (current: boolean) => void;
  /** An earlier try may have registered something else than was chosen since: then it hands over what is left. */
  paid: (left?: readonly SaleLine[]) => void;
}

/** A line of the bill, with how much of it is paid now. */
interface Share {
  readonly position: number;
  readonly whole: SaleLine;
  taken: number;
}

/** A share as one of the two lists shows it: so much of its line. */
export interface Row {
  share: Share;
  line: SaleLine;
}

const left = ({ whole, taken }: Share): number => exact(decimal(whole.quantity) - taken);
const linesOf = (rows: Row[]): SaleLine[] => rows.map(({ line }) => line);

/** So much of a line. Units that the kitchen has received are the first to be paid. */
const portion = (line: SaleLine, quantity: number, printed: number): SaleLine => ({
  ...withQuantity(line, quantity),
  print_quantity: exact(Math.min(Math.max(printed, 0), quantity)),
});

const sharesOf = (lines: readonly SaleLine[]): Share[] =>
  lines.map((line, position) => observable({ position, whole: { ...line }, taken: 0 }, {}, { deep: false }));

const isSameLine = ({ whole }: Share, line: SaleLine): boolean =>
  whole.id === line.id && whole.count === line.count && whole.name === line.name;

interface Surroundings {
  pay: (part: BillPart) => unknown;
  /** Takes over what others did to the order. */
  follow: () => Promise<unknown>;
  /** Takes what is left of each line of the bill, if only 0. */
  settled: (lines: SaleLine[]) => void;
}

/**
 * A bill that several people pay, each what he had. It works on copies: the cart, and with it the table, changes only
 * when a part has been paid.
 */
export class SplitBill {
  private shares: Share[];
  /** Who pays the part that is chosen now. */
  private customer: Customer | null;
  /** Hidden while a part is being paid. */
  visible = true;

  constructor(
    readonly sale: Sale,
    private readonly around: Surroundings,
    /** The dialog is over; with `billed` nothing is left to be paid. */
    private readonly end: (how: 'open' | 'billed') => void,
  ) {
    this.shares = sharesOf(sale.cart.lines);
    this.customer = sale.cart.customer;
    makeAutoObservable<this, 'shares' | 'customer' | 'around' | 'end'>(
      this,
      { sale: false, shares: observableRef, customer: observableRef, around: false, end: false },
      { autoBind: true },
    );
  }

  /** What is paid now, in the order of the bill. */
  get selected(): Row[] {
    return this.shares
      .filter(({ taken }) => taken > 0)
      .map((share) => ({ share, line: portion(share.whole, share.taken, decimal(share.whole.print_quantity)) }));
  }

  /** What stays on the bill. */
  get remaining(): Row[] {
    return this.shares
      .filter((share) => left(share) > 0)
      .map((share) => ({
        share,
        line: portion(share.whole, left(share), decimal(share.whole.print_quantity) - share.taken),
      }));
  }

  /** In the currency shown, like the checkout and the cart will have them. */
  get selectedTotals(): Totals {
    const { money } = this.sale;
    const terms = { ...this.sale.terms, exempt: isSet(this.customer?.is_exempt) };
    return partInCents(
      totalsOf(linesOf(this.selected), terms),
      totalsOf(linesOf(this.remaining), terms),
      money.cartRate,
    );
  }

  get remainingTotals(): Totals {
    return inCents(totalsOf(linesOf(this.remaining), this.sale.terms), this.sale.money.cartRate);
  }

  /** Moves one unit, or what there is below one, to what is paid now. */
  take(share: Share): void {
    share.taken = exact(share.taken + Math.min(1, left(share)));
  }

  /** Moves one unit back. */
  putBack(share: Share): void {
    share.taken = exact(share.taken - Math.min(1, share.taken));
  }

  /** "Facturar". */
  charge(): void {
    const lines = linesOf(this.selected);
    const rest = linesOf(this.remaining);
    if (lines.length === 0) {
      toast.warning('¡Advertencia!', '¡No hay ítems agregados para facturar!');
      return;
    }
    const { customer, selectCustomer } = this;
    this.around.pay({ lines, rest, customer, selectCustomer, back: this.goOn, paid: this.settle });
    this.visible = false;
  }

  private selectCustomer(customer: Customer | null): void {
    this.customer = customer;
  }

  private async goOn(current: boolean): Promise<void> {
    if (!current) await this.renew();
    this.visible = true;
  }

  /** What others have paid is no longer there; what was chosen of the rest still is. */
  private async renew(): Promise<void> {
    toast.clear();
    try {
      await waiting('Revisando la mesa', this.around.follow);
    } catch (error) {
      reportFailure(error);
    }
    const { lines } = this.sale.cart;
    if (lines.length === 0) {
      this.end('open');
      return;
    }
    const before = this.shares.slice();
    const shares = sharesOf(lines);
    for (const share of shares) {
      const position = before.findIndex((other) => isSameLine(other, share.whole));
      const [same] = position < 0 ? [] : before.splice(position, 1);
      share.taken = Math.min(same?.taken ?? 0, decimal(share.whole.quantity));
    }
    runInAction(() => {
      this.shares = shares;
    });
  }

  /** What is left becomes the cart. The back end took off what was paid: only the order's head goes there. */
  private settle(unpaid?: readonly SaleLine[]): void {
    if (unpaid) {
      for (const share of this.shares) {
        const units = unpaid.reduce((sum, line) => sum + (isSameLine(share, line) ? decimal(line.quantity) : 0), 0);
        share.taken = exact(Math.max(0, decimal(share.whole.quantity) - units));
      }
    }
    const rest = linesOf(this.remaining);
    this.around.settled(this.shares.map((share) => withQuantity(share.whole, left(share))));
    if (rest.length === 0) {
      this.end('billed');
      return;
    }
    runInAction(() => this.sale.cart.keep(rest));
    // It freed whoever has paid, not the next guest.
    this.sale.exoneration.end();
    this.sale.termsChanged();
    this.end('open');
  }

  /** "Atras": the cart is as it was. */
  leave(): void {
    this.end('open');
  }
}
