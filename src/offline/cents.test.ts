/*
 * Sells the same cart online and offline and compares subtotal, discount, tax and total to the
 * cent. The body of the online sale sets the expected numbers; the offline sale on screen, its
 * ticket and the uploaded sale must repeat them. The steps build on one another: paying stores the
 * sale, the ticket is read from the store, and the upload sends what was stored.
 */
import { expect, it } from 'vitest';
import { testBackend } from '../../backend/testing';
import type { Product, SaleLine } from '../api/pos';
import { saleBody } from '../checkout/bodies';
import { Checkout } from '../checkout/Checkout';
import { saleRequest } from '../checkout/testRequest';
import { catalogueLine, fractionLine, withQuantity } from '../sale/lines';
import { customerOf } from './sale/Clients';
import { readGoods } from './sale/Goods';
import { OfflineSale } from './sale/OfflineSale';
import { SalesOffline } from './sales/SalesOffline';
import { store } from './store/store';
import type { Row } from './store/tables';
import { answer, testStore } from './testStore';
import { ticketOf } from './ticket/ticket';

const bench = testBackend();
testStore(bench);

interface Cart {
  /**
   * A pair, because the test takes exactly two products.
   */
  quantities: [number, number];
  /** Of the first line. */
  discount?: number;
  /**
   * Percent for the whole sale; left out, it is passed on as null and not as 0.
   */
  general?: number;
  currency?: number;
  exempt?: boolean;
  /**
   * Concerns the first line; the second is sold whole either way.
   */
  inFractions?: boolean;
}

it.each<Cart>([
  { quantities: [1, 1] },
  { quantities: [3, 7], discount: 7.5 },
  { quantities: [0.375, 12.5], general: 12.5 },
  { quantities: [7, 1], currency: 1, discount: 3 },
  { quantities: [2, 3], currency: 1, general: 5 },
  { quantities: [5, 2], exempt: true },
  { quantities: [11, 1], inFractions: true },
])('gives the same cents online, here, on the ticket and after the upload: %j', async (cart) => {
  const { quantities, discount = 0, general = null, currency = 0, exempt = false, inFractions = false } = cart;
  const found = await store.first<Row<'client'>>('SELECT * FROM client WHERE is_exempt = ?', [exempt ? 1 : 0]);
  const client = customerOf(found as Row<'client'>);
  // Used for the server's products and again for those on the device, so that a difference in the
  // totals can't come from lines built differently.
  const linesOf = (items: Product[]): SaleLine[] =>
    items.map((item, position) => {
      // The fraction's price is set here for both sides. The discount goes to position 0 alone, so
      // one line with and one without are added up together.
      const place = { count: position + 1, currency: '' };
      const line =
        inFractions && position === 0
          ? fractionLine({ ...item, price_fragment: 37.35 }, place, 1, '')
          : catalogueLine(item, place);
      return { ...withQuantity(line, quantities[position]), discount_percent: position ? 0 : discount };
    });

  // The ids are read from the device and then looked up in the shop, which makes sure both sides
  // sell the same two products.
  const ids = (await readGoods({ company_id: 1, search: '', page: 0, withoutStock: true }))
    .slice(3, 5)
    .map(({ id }) => id);
  const items = ids.map((id) => bench.shop.products.find((item) => item.id === id) as Product);
  const terms = { price_list: null, general_discount: general, service_charge: null };
  const request = saleRequest(bench, {
    product_list: linesOf(items),
    terms: { ...terms, exoneration_percent: 0, country_id: 47 },
    currency_index: currency,
    customer: { ...client },
  });
  const online = saleBody(new Checkout(request), request, '');
  const expected = [online.subtotal, online.discount, online.total_tax, online.total].map(Number);

  const offline = new OfflineSale(bench.shop.companies[0]);
  // Has to be awaited, since the rows read on the next line are there only after loading.
  await offline.goods.start();
  const goods = ids.map((id) => offline.goods.rows?.find((item) => item.id === id) as Product);
  for (const line of linesOf(goods)) offline.sale.cart.add(line);
  offline.sale.cart.selectCustomer(client);
  offline.sale.discount.percent = general;
  offline.sale.money.select(currency);
  const shown = offline.sale.charged;
  expect([shown.subtotal, shown.discount, shown.taxes, shown.total]).toEqual(expected);

  offline.pay();
  offline.payment?.details.selectType(1);
  offline.payment?.payInvoice();
  // Not awaited, so the test can go on to give the answer 'Finalizar' while the payment is still
  // under way.
  void offline.payment?.pay();
  await answer('Finalizar');
  // There is no WHERE, so the store must hold no sale but the one of this case.
  const { id } = (await store.first<Row<'sales'>>('SELECT * FROM sales')) as Row<'sales'>;
  const ticket = await ticketOf('sale', id);
  const printed = [ticket?.sale_subtotal, ticket?.sale_discount, ticket?.sale_total_tax, ticket?.sale_total];
  expect(printed).toEqual(expected);

  const { company, setting } = offline;
  await new SalesOffline({ company, currencies: [], setting: setting as never }).uploadAll('all');
  const uploaded = bench.requests.find(({ path }) => path === 'offline/addOfflineSale')?.body;
  const { sale } = (uploaded as { data: { sale: Row<'sales'> } }).data;
  expect([sale.subtotal, sale.discount, sale.total_tax, sale.total]).toEqual(expected);
  // The upload must also mark the stored sale as sent.
  expect(await store.first('SELECT is_sync FROM sales')).toEqual({ is_sync: 1 });
});
