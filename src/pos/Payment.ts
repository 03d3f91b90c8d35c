import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { type CashRegisterStatus, getCashStatus, registerState } from '../api/cash';
import type { CompanySetting, EconomicActivity, Printer, SaleLine } from '../api/pos';
import { goodsOf } from '../checkout/goods';
import { stillWaits } from '../checkout/sentSales';
import type { TakeAwayRequest } from '../checkout/TakeAway';
import { checkRegister } from '../core/registerCheck';
import { watchScene } from '../core/router';
import { ask, toast, waiting } from '../platform/dialogs';
import type { CheckoutRequest, PaidDocument, Rates, SaleCheckout } from '../sale/CheckoutRequest';
import { loadDocument } from '../sale/documentLines';
import { canBeBilled } from '../sale/item';
import { inBaseCurrency, withQuantity } from '../sale/lines';
import type { Sale } from '../sale/Sale';
import type { BillPart } from './documents/SplitBill';

interface Surroundings {
  /** The sale of the cart, or of a take-away order, is registered and its checkout closed. */
  finished: (sold: 'cart' | 'takeAway') => void;
  /** Begins to watch the document of the cart, which others may change while it is paid. */
  watch: (part?: readonly SaleLine[]) => PaidDocument;
  /** Sees to it that the cart, and an open table's order with it, is complete; false when it isn't. */
  ready: () => Promise<boolean>;
  /** Brings the rates up to date, where they may be old. */
  renewRates: Rates['renew'];
}

/** From the cart to the checkout: an open register first, then everything that the payment needs. */
export class Payment {
  checkingRegister = false;
  /** The latest check had no answer that says anything of a register. */
  private unreachable = false;
  printer: Printer | null = null;
  activities: EconomicActivity[] = [];
  /** What is being paid, while the checkout is open. */
  checkout: CheckoutRequest | null = null;
  /** A take-away order that is being billed right after it was made. */
  takeAway: TakeAwayRequest | null = null;

  constructor(
    private readonly sale: Sale,
    private readonly around: Surroundings,
  ) {
    makeAutoObservable<this, 'sale' | 'around'>(
      this,
      {
        printer: observableRef,
        activities: observableRef,
        checkout: observableRef,
        takeAway: observableRef,
        sale: false,
        around: false,
      },
      { autoBind: true },
    );
  }

  /** The open register; without one the cashier was offered to open it. */
  async register(): Promise<CashRegisterStatus | undefined> {
    const { company } = this.sale;
    toast.clear();
    this.checkingRegister = true;
    this.unreachable = false;
    const status = waiting('Obteniendo caja', () => getCashStatus(company.id));
    const end = (answer?: CashRegisterStatus) => this.checked(registerState(answer) === 'unknown');
    status.then(end, () => end());
    return checkRegister(status, company);
  }

  private checked(unreachable: boolean): void {
    this.checkingRegister = false;
    this.unreachable = unreachable;
  }

  /** Bills the cart, or a part of it: that is chosen once more when it can't be paid now. */
  async pay(part?: BillPart): Promise<void> {
    if (!(await this.open(part))) part?.back(true);
  }

  private async open(part?: BillPart): Promise<boolean> {
    // The lines of another document may come at any moment.
    if (this.sale.cart.loading) return false;
    const cash = await this.register();
    if (this.unreachable) stillWaits(this.sale.company.id, goodsOf(this.sale.cart.lines));
    if (!cash || !(part || (await this.around.ready())) || this.sale.cart.loading) return false;
    const { cart, money, setting, terms, exoneration } = this.sale;
    if (cart.lines.length === 0) {
      toast.warning('¡Advertencia!', '¡No hay ítems agregados para facturar!');
      return false;
    }
    if (!setting || !canBeBilled(cart.lines)) return false;
    // Whoever is charged wasn't only looked at.
    this.sale.freed = null;
    runInAction(() => {
      this.checkout = {
        ...this.shared(setting, cash),
        pay_type: 1,
        customer: cart.customer,
        product_list: cart.lines,
        terms,
        exoneration: exoneration.document,
        document_currency: cart.origin?.currency ?? null,
        is_order: 0,
        sale_from_id: cart.origin?.sale_from ?? 0,
        sale_from_order_id: cart.origin?.id ?? 0,
        separated: false,
        selectCustomer: cart.selectCustomer,
        setCurrency: money.select,
        sellRest: this.sellRest,
        ...this.around.watch(),
        ...(part && this.partOf(part)),
      };
    });
    return true;
  }

  /** What is different for a part of a split bill. */
  private partOf({ lines, rest, customer, selectCustomer, back, paid }: BillPart): Partial<SaleCheckout> {
    // Only what is paid comes off the order.
    const { isCurrent, isStillOpen } = this.around.watch(lines);
    let current = true;
    const noted = async (answer: Promise<boolean>) => (current = await answer);
    const end = (left?: readonly SaleLine[]) => {
      this.close();
      paid(left);
    };
    return {
      separated: true,
      product_list: lines,
      rest,
      customer,
      selectCustomer,
      close: () => {
        this.close();
        back(current);
      },
      closePayInvoice: () => end(),
      sellRest: end,
      isCurrent: (again) => noted(isCurrent(again)),
      isStillOpen: () => noted(isStillOpen()),
    };
  }

  /** The order is made, and its cart empty: a check that fails is repeated from here, or nobody gets to it again. */
  async payTakeAway(bill: Pick<TakeAwayRequest, 'order_id' | 'terms' | 'exoneration'>): Promise<void> {
    const stays = watchScene();
    let cash = await this.register();
    while (!cash && this.unreachable && stays()) {
      const question = `La orden No. ${bill.order_id} está guardada. ¿Desea intentar facturarla de nuevo?`;
      if (!(await ask('¡No se pudo revisar la caja!', question, 'Reintentar'))) return;
      cash = await this.register();
    }
    const { setting } = this.sale;
    if (!cash || !setting) return;
    runInAction(() => {
      this.takeAway = { ...this.shared(setting, cash), ...bill };
    });
  }

  /** What every payment begins with. */
  private shared(setting: CompanySetting, cash: CashRegisterStatus) {
    const { company, money } = this.sale;
    const rates: Rates = {
      get currencies() {
        return money.currencies;
      },
      renew: this.around.renewRates,
    };
    return {
      company,
      setting,
      cash,
      printer: this.printer,
      economic_activity: this.activities,
      currencies: money.currencies,
      currency_index: money.index,
      rates,
      close: this.close,
      closePayInvoice: this.finish,
    };
  }

  get isOpen(): boolean {
    return !!(this.checkout || this.takeAway);
  }

  private close(): void {
    this.checkout = null;
    this.takeAway = null;
  }

  private finish(): void {
    const sold = this.takeAway ? 'takeAway' : 'cart';
    this.close();
    this.around.finished(sold);
  }

  /** What was added after a sale that turned out to be registered is the whole cart now, on the same terms. */
  private sellRest(lines: SaleLine[]): void {
    const { sale } = this;
    const { cart, choice } = sale;
    const { rate } = cart;
    this.finish();
    loadDocument(sale, { ...choice, origin: null, lines: [] });
    for (const line of lines) cart.add(inBaseCurrency(withQuantity(line, line.quantity), rate));
    toast.warning('¡Falta facturar lo que sigue en el carrito!', 'La factura anterior no lo incluía', 6000);
  }
}
