/*
 * Serves devices that sell without a connection: it hands them the shop's data as flat tables and
 * later takes back what they did. A download reshapes the shop's records into rows, with ids made
 * up where a table has no records of its own here. An uploaded sale goes the other way: its rows
 * become sale lines, and its amounts are counted again from those lines. Only when they agree does
 * the sale lower the stock and join the other sales. A refused upload answers 0.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { ClientUpload, ProductUpload } from '../src/api/offline';
import type { SaleLine, SelectedTax } from '../src/api/pos';
import type { SaleRequest } from '../src/api/registerSale';
import { cents } from '../src/core/money';
import type { Row } from '../src/offline/store/tables';
import { quickLine, withoutTaxes, withQuantity } from '../src/sale/lines';
import { amountsOf } from './amounts';
import { activitiesOf } from './billingSetup';
import { registerOf, takesMoney } from './cash';
import { saleCurrencies } from './currencies';
import { lineOf } from './lines';
import type { Setting, Shop, StoredProduct, User } from './records';
import type { Body, Route, Routes } from './route';
import { saleFrom } from './saleRecord';
import { TAX_RATES, TAXES } from './seeds/catalogue';
import { CATALOGUE } from './seeds/ebilling';
import { takeFromStock } from './stock';

/** The companies that a download asks for travel as a text within the body. */
const wanted = ({ companies }: Body): number[] => JSON.parse(String(companies)) as number[];

/** Numbers the rows of a table that here is only a part of other records. */
const numbered = <Fields extends object>(rows: Fields[]) => rows.map((row, position) => ({ id: position + 1, ...row }));

/**
 * Makes a route out of a function that knows one company. For companies [1, 2] the answer is one
 * flat list, first the rows of 1 and then those of 2.
 */
const ofCompanies =
  (rows: (shop: Shop, company_id: number) => object[]): Route =>
  (body, shop) =>
    wanted(body).flatMap((company_id) => rows(shop, company_id));

const productsOf = (shop: Shop, company_id: number): StoredProduct[] =>
  shop.products.filter((product) => product.company_id === company_id);

/**
 * A customer with a list belongs to the companies in it, even when it is empty; only without a
 * list does the single company_id count.
 */
const companiesOf = ({ company_id, company_list }: Shop['customers'][number]): number[] =>
  company_list?.map(whole) ?? [company_id];

/**
 * Goes by the companies of the user, not by those in the body. The first printer left after the
 * filter counts as the one in use. Name and in_use stand ahead of the spread, so a printer that
 * has its own keeps them.
 */
const printers: Route = (_body, shop, user) =>
  shop.printers
    .filter(({ id, company_id }) => id > 0 && user.companies.includes(company_id))
    .map(({ company_id, ...printer }, position) => ({ name: 'Caja', in_use: position === 0 ? 1 : 0, ...printer }));

/**
 * The keys are part of the protocol: each becomes a route under offline/ at the end, so renaming
 * one changes the address that devices call.
 */
const downloads: Record<string, Route> = {
  getOfflinePrinters: printers,
  getOfflineCurrency: (_body, shop) =>
    shop.currencies.map(({ id, name, symbol, code_iso }) => ({ id, name, money: name, symbol, code_iso })),
  // Numbered after the companies are joined, so ids don't repeat within the table: two companies
  // with two currencies each give 1 to 4.
  getOfflineCompanyCurrency: (body, shop) =>
    numbered(
      wanted(body).flatMap((company_id) =>
        saleCurrencies(shop, company_id).map(({ id, exchange_rate, is_selected }) => ({
          company_id,
          currency_id: id,
          exchange_rate,
          is_selected,
        })),
      ),
    ),
  getOfflineEconomicActivity: () => CATALOGUE.map((activity) => ({ ...activity, sector_id: 1, is_active: 1 })),
  // The position starts again for each company, so each one that has activities gets exactly one
  // principal, the first. The ids run on across companies.
  getOfflineCompanyEconomicActivity: (body, shop) =>
    numbered(
      wanted(body).flatMap((company_id) =>
        activitiesOf(shop, company_id).map(({ id }, position) => ({
          company_id,
          activity_id: id,
          is_principal: position === 0 ? 1 : 0,
        })),
      ),
    ),
  // A customer of several wanted companies comes once here; the link table below has a row for
  // each of them. The phone leaves as whatsapp_number, and addOfflineClients turns that name back.
  getOfflineClients: (body, shop) =>
    shop.customers
      .filter((client) => companiesOf(client).some((id) => wanted(body).includes(id)))
      .map(({ phone, ...client }) => ({ ...client, whatsapp_number: phone, is_active: 1, credit_limit: '0.00' })),
  // Keeps only the wanted companies of a customer. One who belongs to 1, 2 and 3 gives two rows
  // when a device asks for 1 and 3.
  getOfflineClientCompany: (body, shop) =>
    numbered(
      shop.customers.flatMap((client) =>
        companiesOf(client)
          .filter((company_id) => wanted(body).includes(company_id))
          .map((company_id) => ({ client_id: client.id, company_id, created_by: 1 })),
      ),
    ),
  getOfflineProducts: ofCompanies((shop, company_id) =>
    productsOf(shop, company_id).map((product) => ({
      id: product.id,
      created_by: 1,
      category_id: product.category_id,
      sub_category_id: product.sub_category_id,
      code: product.code,
      name: product.name,
      brand: product.brand,
      description: product.description,
      is_active: 1,
      product_unit_type_id: product.unit_type_id,
    })),
  ),
  // These are the lists in which taxOf looks up the ids of an uploaded sale, so both sides have to
  // go on using the same ones.
  getOfflineTaxes: () => TAXES.map((tax) => ({ ...tax, country_id: 47, is_active: 1 })),
  getOfflineTaxeRate: () => TAX_RATES.map((rate) => ({ ...rate, country_id: 47, is_active: 1 })),
  getOfflineProductCompany: ofCompanies((shop, company_id) =>
    productsOf(shop, company_id).map((product) => ({
      id: product.id,
      company_id,
      product_id: product.id,
      quantity: product.quantity,
      stock_min: 0,
      cost: '0.00',
      utility: product.utility,
      apply_iva: product.apply_iva,
      discount: product.discount,
      price: product.price,
      max_discount: product.max_discount,
      is_active: 1,
      is_fragmented: product.is_fragmented,
      discount_fragment: product.discount_fragment,
      utility_fragment: 0,
      price_fragment: product.price_fragment,
      current_fragment_quantity: product.current_fragment_quantity,
      fragments_per_unit: product.fragments_per_unit,
      is_service: product.is_service,
    })),
  ),
  getOfflineProductCompanyTax: ofCompanies((shop, company_id) =>
    productsOf(shop, company_id).flatMap((product) =>
      product.selected_taxes.map(({ tax, tax_rate }, position) => ({
        id: product.id * 10 + position,
        company_id,
        product_id: product.id,
        tax_id: tax.id,
        tax_rate_id: tax_rate.id,
      })),
    ),
  ),
  getOfflineSetting: ofCompanies((shop, company_id) => {
    const setting = shop.settings.get(company_id) as Setting;
    // The ids come after the spread so that they win over any in the setting: the row's id is that
    // of the company.
    return [{ ...setting, id: company_id, company_id, country_id: 47 }];
  }),
};

/**
 * The rows as the device stored them. Their ids are the device's own and serve only to join tax
 * rows to their items.
 */
interface UploadedSale {
  sale: Row<'sales'>;
  sales_item: Row<'sales_item'>[];
  sales_item_tax_detail: Row<'sales_item_tax_detail'>[];
}

/**
 * Turns a stored tax row back into the pair that a sale line holds. An id that isn't in the lists
 * falls back to the first entry.
 */
const taxOf = ({ tax_id, tax_rate_id, percent }: Row<'sales_item_tax_detail'>): SelectedTax => {
  const tax = TAXES.find(({ id }) => id === tax_id) ?? TAXES[0];
  const rate = TAX_RATES.find(({ id }) => id === tax_rate_id) ?? TAX_RATES[0];
  // The percent that the device charged wins over the one in the list, even when it is 0; only a
  // missing one is filled in. The amounts could otherwise differ from those on the customer's
  // receipt.
  return { tax, tax_rate: { ...rate, percent: percent ?? rate.percent } };
};

/** The line as a sale made with a connection would hold it. */
function lineFrom(shop: Shop, item: Row<'sales_item'>, taxes: SelectedTax[], count: number): SaleLine {
  const apply_iva = item.apply_iva ? 1 : 0;
  // The price goes through withoutTaxes with the taxes of this very line, while real_price below
  // keeps the amount as it was uploaded.
  const price = withoutTaxes(item.price ?? 0, { apply_iva, selected_taxes: taxes });
  // What the device recorded at the moment of sale. It is spread over the product's line below, so
  // a product that was renamed or priced anew since then doesn't change a sale already made.
  const own = {
    name: item.name ?? '',
    observation: item.observation ?? '',
    apply_iva,
    selected_taxes: taxes,
    price,
    real_price: item.price ?? 0,
  } as const;
  // An item without a product, or whose product is gone, still becomes a line: quickLine builds
  // one from the uploaded fields alone.
  const product = shop.products.find(({ id }) => id === item.product_id);
  const line = {
    ...(product
      ? lineOf(product, 1, count)
      : quickLine({ ...own, quantity: 1, cabys_code: '' }, 0, { count, currency: '' })),
    ...own,
    price_fragment: price,
    frag: item.is_fragment ?? 0,
    discount_percent: item.discount ?? 0,
  };
  // Comes last because the line was built for a quantity of 1. Anything worked out from the
  // quantity has to see the uploaded price, fraction flag and discount.
  return withQuantity(line, item.quantity ?? 0);
}

/** The same sale as the checkout would have sent it. */
const requestOf = (sale: Row<'sales'>, cash_id: number): SaleRequest => ({
  electronic_document_type: sale.electronic_billing_document_type ?? 0,
  observations: sale.observation ?? '',
  company_id: sale.company_id ?? 0,
  economic_activity_id: sale.economic_activity_code_id,
  cash_id,
  client_id: sale.client_id,
  client_name: sale.client_name,
  client_email: sale.sended_email,
  payment_type: sale.payment_type_id ?? 1,
  end_date_payment_credit: sale.end_date_payment_credit,
  is_paid_with_cash: sale.payed_with_cash ?? 0,
  paid_with_cash: sale.amount_cash ?? 0,
  is_paid_with_credit_card: sale.payed_with_card ?? 0,
  paid_with_credit_card: sale.amount_card ?? 0,
  card_reference: sale.credit_card ?? '',
  payed_with_transaction: sale.payed_with_transaction ?? 0,
  paid_with_transaction: sale.amount_transaction ?? 0,
  transaction_reference: sale.transaction_reference ?? '',
  payed_with_check: sale.payed_with_check ?? 0,
  paid_with_check: sale.amount_check ?? 0,
  check_reference: sale.check_reference ?? '',
  subtotal: sale.subtotal ?? 0,
  discount: sale.discount ?? 0,
  total_tax: sale.total_tax ?? 0,
  total: sale.total ?? 0,
  payment: sale.payment ?? 0,
  initial_payment: sale.initial_payment ?? 0,
  amount_change: sale.amount_change ?? 0,
  is_general_discount: sale.is_general_discount ?? 0,
  discount_percent: sale.discount_percent ?? 0,
  change_sale_date: 1,
  date_invoice_manually: String(sale.date).slice(0, 10),
  sale_from_id: 0,
  separated: 0,
  sale_from_order_id: 0,
  apply_service_tax: 0,
  percent_service_tax: 0,
  total_service_tax: 0,
  is_contingency_invoice: sale.is_contingency_invoice ?? 0,
  contingency_invoice_number: sale.contingency_invoice_number ?? '',
  contingency_invoice_date: sale.contingency_invoice_date,
  contingency_invoice_reason: sale.contingency_invoice_reason,
  currency_id: sale.currency_id ?? 0,
  product_list: '',
  price_list_id: 0,
  credit_date_type: 0,
  weekly_day_id: 0,
  biweekly_day_1: 0,
  biweekly_day_2: 0,
  monthly_day: 0,
  balance_payment: 0,
  currency_exchange: sale.currency_exchange ?? 1,
  apply_exoneration: 0,
  exoneration_institution_name: '',
  exoneration_type_id: 0,
  exoneration_number: '',
  exoneration_percent: 0,
  exoneration_date: '',
  exoneration_order: '',
  exoneration_total: 0,
  third_client_name: sale.third_client_name ?? '',
  receptor_sign: '',
});

/** Why a sale can't be taken as it is; nothing when it can. */
function faultOf(shop: Shop, sale: Row<'sales'>, lines: SaleLine[]): string | undefined {
  // A client_id of null is a sale without a registered customer and passes. Any other id has to be
  // known here. The first fault found is the one reported.
  const client = shop.customers.find(({ id }) => id === sale.client_id);
  if (sale.client_id !== null && !client) return 'the customer is unknown';
  if (lines.length === 0) return 'nothing was sold';
  // The amounts counted from the lines are multiplied by this before they are compared. With a
  // rate of 0.002, lines that come to 5000 need a subtotal of 10.
  const rate = decimal(sale.currency_exchange);
  const { subtotal, discount, tax } = amountsOf(lines, {
    general_discount: isSet(sale.is_general_discount) ? sale.discount_percent : null,
    // It counts what the customer was when he bought: he may have changed since, or be gone.
    exempt: !decimal(sale.total_tax) && !!sale.client_name,
  });
  // Leaves room for rounding: against an expected 1000.00 a part of 1000.03 passes and 1000.04
  // doesn't. The total gets a narrower margin, so one cent off passes and two are refused.
  const same = (amount: unknown, expected: number, off = 0.0351) => Math.abs(decimal(amount) - expected) < off;
  if (!same(sale.subtotal, subtotal * rate)) return 'subtotal does not follow from the lines';
  if (!same(sale.discount, discount * rate)) return 'discount does not follow from the lines';
  if (!same(sale.total_tax, tax * rate)) return 'total_tax does not follow from the lines';
  // One of the parts carries the odd cent; the total is exact.
  return same(sale.total, (subtotal - discount + tax) * rate, 0.0101) ? undefined : 'total is not the sum of its parts';
}

/**
 * Registers a sale that a device made without a connection. It asks for no open register, but its money is in the one
 * of whoever brings it, if that is open.
 */
function addOfflineSale({ data }: Body, shop: Shop, user: User): number {
  const { sale, sales_item, sales_item_tax_detail } = data as UploadedSale;
  // Lines are counted from 1 here, in the order of the upload. Each takes the tax rows that name
  // its item; an item without any gets an empty list.
  const lines = sales_item.map((item, position) => {
    const taxes = sales_item_tax_detail.filter(({ sales_item_id }) => sales_item_id === item.id);
    return lineFrom(shop, item, taxes.map(taxOf), position + 1);
  });
  // Has to come before the stock and the list of sales are touched, so that a refused sale leaves
  // both as they were.
  const fault = faultOf(shop, sale, lines);
  if (fault) {
    // The device only gets a 0, so the reason is to be found in the log alone.
    console.log(`offline/addOfflineSale refused: ${fault}`);
    return 0;
  }
  const register = registerOf(shop, sale.company_id, user);
  // Without an open register that takes money the id is 0, and the sale is registered all the
  // same.
  const cash_id = register && takesMoney(shop, sale.company_id, register.id) ? register.id : 0;
  // The date is the device's, when the customer bought, not the time of the upload. The user is
  // whoever brings the sale.
  const registered = saleFrom(shop, requestOf(sale, cash_id), lines, String(sale.date), user.id);
  // Replaces the balance that the new record came with by what the device says is still owed on
  // credit.
  registered.balance = cents(decimal(sale.current_credit_balance));
  for (const line of lines) takeFromStock(shop, line);
  shop.sales.push(registered);
  return registered.id;
}

/**
 * Adds each uploaded customer as a new one; nothing is matched with customers already known, so
 * the same upload sent twice adds them twice.
 */
function addOfflineClients({ clients }: Body, shop: Shop): number {
  // The device's id is dropped. The new one is the highest so far plus 1, worked out again for
  // each customer: after 7, two uploads get 8 and 9. Fields that the upload lacks come from the
  // first customer, except those set after the two spreads.
  for (const { id: _device, whatsapp_number, company_id, ...client } of clients as ClientUpload[]) {
    shop.customers.push({
      ...shop.customers[0],
      ...client,
      id: Math.max(0, ...shop.customers.map(({ id }) => id)) + 1,
      company_id,
      company_list: [company_id],
      phone: whatsapp_number ?? '',
      photo_url: null,
      is_exempt: 0,
    } as Shop['customers'][number]);
  }
  return 1;
}

function updateOfflineProducts({ products }: Body, shop: Shop): number {
  // The quantity replaces the stored one and is no difference to add. A product has to belong to
  // the company named beside it. The first that isn't found ends the run with 0, and those before
  // it keep their new values.
  for (const { id, company_id, name, quantity, price } of products as ProductUpload[]) {
    const product = productsOf(shop, company_id).find((candidate) => candidate.id === id);
    if (!product) return 0;
    Object.assign(product, { name, price, quantity: decimal(quantity) });
  }
  return 1;
}

export const offline: Routes = {
  signedIn: {
    ...Object.fromEntries(Object.entries(downloads).map(([name, route]) => [`offline/${name}`, route])),
    'offline/addOfflineSale': addOfflineSale,
    'offline/addOfflineClients': addOfflineClients,
    'offline/updateOfflineProducts': updateOfflineProducts,
  },
};
