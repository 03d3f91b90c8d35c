/*
 * Takes one credit sale from a tap to an open checkout. `start` lets one attempt run at a time,
 * and `open` fetches the sale and the cash status side by side, then checks balance and currency
 * before it fills `checkout`. The owner's view shows the checkout while that field is set.
 * `recorded` tells the owner to reload, after a payment or when nothing was owed any more.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { getCashStatus } from '../api/cash';
import type { CompanySetting, Currency, EconomicActivity, Printer } from '../api/pos';
import type { SaleRow } from '../api/salesHistory';
import type { Company } from '../api/session';
import { currentSale } from '../checkout/currentSale';
import { reportFailure } from '../core/failure';
import { positionOf } from '../core/positions';
import { checkRegister } from '../core/registerCheck';
import { textOf } from '../core/shown';
import { toast, waiting } from '../platform/dialogs';
import type { CreditCheckout } from '../sale/CheckoutRequest';
import { balanceOf, isActive } from './saleState';

/** What a list of sales knows of its company. */
export interface CompanyData {
  setting: CompanySetting;
  economic_activity: readonly EconomicActivity[];
  currencies: readonly Currency[];
}

/** A payment on a credit sale: an open register first, then the checkout over the list. */
export class CreditPayment {
  checkout: CreditCheckout | null = null;
  private starting = false;

  constructor(private readonly recorded: () => void) {
    makeAutoObservable<this, 'recorded' | 'starting'>(
      this,
      { checkout: observableRef, recorded: false, starting: false },
      { autoBind: true },
    );
  }

  async start(sale: SaleRow, company: Company, data: CompanyData, printer: Printer | null): Promise<void> {
    // A second tap is dropped while the checks run or a checkout is open.
    if (this.starting || this.checkout) return;
    this.starting = true;
    try {
      await this.open(sale, company, data, printer);
    } catch (error) {
      reportFailure(error);
    } finally {
      this.starting = false;
    }
  }

  private async open(listed: SaleRow, company: Company, data: CompanyData, printer: Printer | null): Promise<void> {
    // The balance on the screen may be an old one: the payment begins at what is owed now.
    const now = currentSale(listed);
    // `now` may fail while the cash status is still awaited; this handler keeps that from being an
    // unhandled rejection. The later awaits of `now` still throw, and `start` reports it.
    now.catch(() => undefined);
    const cash = await checkRegister(
      waiting('Obteniendo caja', async () => {
        const status = await getCashStatus(listed.company_id);
        await now;
        return status;
      }),
      { ...company, id: listed.company_id },
    );
    if (!cash) return;
    const sale = (await now) ?? listed;
    if (!isActive(sale) || balanceOf(sale) <= 0) {
      toast.warning('¡Esta factura ya no tiene saldo pendiente!');
      this.recorded();
      return;
    }
    const currency_index = positionOf(data.currencies, sale.currency_id);
    // Compared with null because position 0 is a valid currency.
    if (currency_index === null) {
      const missing = `¡La moneda ${textOf(sale.currency)} no está activa!`;
      toast.warning(missing, 'Actívela en "Administración Monedas" para aplicar el abono', 6000);
      return;
    }
    // After an await the code is outside the action, so the change needs one of its own.
    runInAction(() => {
      this.checkout = {
        ...data,
        pay_type: 2,
        invoice: sale,
        cash,
        company,
        printer,
        customer: null,
        currency_index,
        close: this.close,
        closePayInvoice: this.finish,
      };
    });
  }

  private close(): void {
    this.checkout = null;
  }

  private finish(): void {
    this.close();
    this.recorded();
  }
}
