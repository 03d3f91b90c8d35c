/*
 * Builds the requests that checkout tests start from: a sale with two lines, or a payment on a
 * credit sale that the test back end already has. Both are filled from the shop's own records, and
 * a test names only what differs, since its changes are spread last. `creditRequest` takes the
 * fields that both kinds share from `saleRequest`.
 */
import { lineOf } from '../../backend/lines';
import type { Backend } from '../../backend/server';
import type { SaleLine } from '../api/pos';
import type { CreditCheckout, SaleCheckout } from '../sale/CheckoutRequest';

/** A cart of the local back end's first company, with what the sale screen would hand over. */
export function saleRequest({ shop }: Backend, changes: Partial<SaleCheckout> = {}): SaleCheckout {
  // Changes replace whole fields and nothing is derived again: another `company` still comes with
  // this `setting`.
  return {
    pay_type: 1,
    company: shop.companies[0],
    setting: shop.settings.get(1) as SaleCheckout['setting'],
    cash: { id: 1, state: 0 },
    customer: null,
    printer: null,
    economic_activity: [
      { id: 7, name: 'Abarrotes' },
      { id: 8, name: 'Licores' },
    ],
    currencies: shop.currencies,
    currency_index: 0,
    product_list: [taxedLine(shop, 1, 2), taxedLine(shop, 2, 1, { discount_percent: 10 })],
    terms: { price_list: null, general_discount: null, service_charge: null, exoneration_percent: 0, country_id: 47 },
    exoneration: {
      apply_exoneration: 0,
      exoneration_institution_name: '',
      exoneration_type_id: 1,
      exoneration_number: '',
      exoneration_percent: 0,
      exoneration_date: '2026-12-22 10:15:00',
      exoneration_order: '',
    },
    document_currency: null,
    is_order: 0,
    sale_from_id: 0,
    sale_from_order_id: 0,
    separated: false,
    selectCustomer: () => undefined,
    setCurrency: () => undefined,
    close: () => undefined,
    closePayInvoice: () => undefined,
    ...changes,
  };
}

/** A line of ₡1000 and 13 % of taxes on each unit. */
export function taxedLine(shop: Backend['shop'], count: number, quantity: number, changes: Partial<SaleLine> = {}) {
  // Products with 13 % as their single tax are kept, and `count` picks among them from 0, so
  // different counts give different products.
  const product = shop.products.filter(
    ({ selected_taxes: [tax, second] }) => tax?.tax_rate.percent === '13.00' && !second,
  )[count];
  const line = lineOf(product, quantity, count);
  // The price with taxes is 1000 × 1.13 = 1130, and 2 units have a total of 2000. The total
  // follows the `quantity` argument alone: a discount or a quantity in `changes` leaves it as it
  // is.
  return { ...line, price: 1000, real_price: '1130.00', total: 1000 * quantity, price_list: [], ...changes };
}

type CreditChanges = Partial<Omit<CreditCheckout, 'invoice'>> & { invoice?: Partial<CreditCheckout['invoice']> };

/**
 * `invoice` is taken out of the changes, because the last spread would otherwise put the partial
 * one in place of the complete one.
 */
export function creditRequest(backend: Backend, { invoice = {}, ...changes }: CreditChanges = {}): CreditCheckout {
  const { company, setting, cash, economic_activity, currencies, close, closePayInvoice } = saleRequest(backend);
  // For a `sale_id` that the shop doesn't have, number and date come from the first sale, while
  // the given id still ends up in the invoice. The shop needs at least one sale.
  const { id, company_id, invoice_number, date } =
    backend.shop.sales.find((sale) => sale.id === invoice.sale_id) ?? backend.shop.sales[0];
  return {
    ...{ company, setting, cash, economic_activity, currencies, close, closePayInvoice },
    invoice: {
      sale_id: id,
      company_id,
      sale_invoice_number: invoice_number,
      sale_date: date,
      sale_current_credit_balance: '1114.61',
      sale_balance_payment: 0,
      ...invoice,
    },
    ...{ pay_type: 2, customer: null, printer: null, currency_index: 0 },
    ...changes,
  };
}
