import { makeAutoObservable, observable, runInAction } from 'mobx';
import { decimal } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import { ask, toast } from '../../platform/dialogs';
import { withQuantity } from '../../sale/lines';
import type { Sale } from '../../sale/Sale';
import { inCents, partInCents, type Totals, totalsOf } from '../../sale/totals';

/** A part of the bill on its way to the checkout. */
export interface BillPart {
  lines: readonly SaleLine[];
  /** What stays on the bill. */
  rest: readonly SaleLine[];
  /** "Atras" in the checkout: nothing was paid. */
  back: () => void;
  /** An earlier try may have registered less than was chosen since: those lines are still to be paid. */
  paid: (unsold: readonly SaleLine[]) => void;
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

/** Quantities may have thousandths; what is left of them must not have more. */
const exact = (quantity: number): number => Number(quantity.toFixed(6));

const left = ({ whole, taken }: Share): number => exact(decimal(whole.quantity) - taken);
const linesOf = (rows: Row[]): SaleLine[] => rows.map(({ line }) => line);

/** So much of a line. Units that the kitchen has received are the first to be paid. */
const portion = (line: SaleLine, quantity: number, printed: number): SaleLine => ({
  ...withQuantity(line, quantity),
  print_quantity: exact(Math.min(Math.max(printed, 0), quantity)),
});

/** It frees one customer from taxes, and the next guest may be another: he would be charged too little. */
async function confirmExoneration({ exoneration, termsChanged }: Sale): Promise<void> {
  if (!exoneration.applies) return;
  const { number } = exoneration.values;
  const question = `La parte pagada se exoneró${number && ` con el documento No. ${number}`}. ¿También lo que falta?`;
  if (await ask('¿Mantener la exoneración?', question, 'Mantener', 'Quitar')) return;
  exoneration.end();
  termsChanged();
}

/**
 * A bill that several people pay, each what he had. It works on copies: the cart, and with it the table, changes only
 * when a part has been paid.
 */
export class SplitBill {
  private readonly shares: Share[];
  /** Hidden while a part is being paid. */
  visible = true;

  constructor(
    readonly sale: Sale,
    private readonly pay: (part: BillPart) => void,
    /** Takes what is left of each line of the bill, if only 0. */
    private readonly settled: (lines: SaleLine[]) => void,
    /** The dialog is over; with `billed` nothing is left to be paid. */
    private readonly end: (how: 'open' | 'billed') => void,
  ) {
    this.shares = sale.cart.lines.map((line, position) =>
      observable({ position, whole: { ...line }, taken: 0 }, {}, { deep: false }),
    );
    makeAutoObservable<this, 'shares' | 'pay' | 'settled' | 'end'>(
      this,
      { sale: false, shares: false, pay: false, settled: false, end: false },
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
    const { terms, money } = this.sale;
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
    this.pay({ lines, rest, back: this.show, paid: this.settle });
    this.visible = false;
  }

  private show(): void {
    this.visible = true;
  }

  /** What is left becomes the cart. The back end took off what was paid: only the order's head goes there. */
  private settle(unsold: readonly SaleLine[]): void {
    for (const line of unsold) {
      const share = this.shares.find(
        ({ whole, taken }) =>
          taken > 0 && whole.id === line.id && whole.count === line.count && whole.name === line.name,
      );
      if (share) share.taken = exact(Math.max(share.taken - decimal(line.quantity), 0));
    }
    const rest = linesOf(this.remaining);
    this.settled(this.shares.map((share) => withQuantity(share.whole, left(share))));
    if (rest.length === 0) {
      this.end('billed');
      return;
    }
    runInAction(() => this.sale.cart.keep(rest));
    this.sale.termsChanged();
    this.end('open');
    void confirmExoneration(this.sale);
  }

  /** "Atras": the cart is as it was. */
  leave(): void {
    this.end('open');
  }
}
