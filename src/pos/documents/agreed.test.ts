import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { Shop } from '../../../backend/records';
import { press, testBackend } from '../../../backend/testing';
import { decimal } from '../../api/answers';
import type { DocumentRow } from '../../api/pos';
import { getSalePrint } from '../../api/saleDocument';
import { Checkout } from '../../checkout/Checkout';
import { AppConfig } from '../../core/config';
import { cents } from '../../core/money';
import { Pos } from '../Pos';
import type { KindName } from './DocumentLoader';
import { KINDS } from './kinds';

interface Agreed {
  quantity: unknown;
  price: unknown;
}

/** What a customer was told that the work costs, by the records of who did it. */
const GARAGE = ({ garage }: Shop, id: number): Agreed[] => {
  const work = garage.orders.find((order) => order.id === id)?.work;
  return work ? [...work.jobs.filter(({ is_repair }) => is_repair), ...work.products] : [];
};
const KEPT = ({ documents }: Shop, id: number): Agreed[] =>
  documents.find((one) => one.id === id)?.lines.map(({ quantity, real_price: price }) => ({ quantity, price })) ?? [];
const TRADES: [string, edition: number, KindName, (shop: Shop, id: number) => Agreed[]][] = [
  ['a seller of orders', 0, 'orders', KEPT],
  ['a seller of proformas', 10, 'proforms', KEPT],
  ['a workshop', 1, 'repair_orders', GARAGE],
  ['a car wash', 16, 'repair_orders', GARAGE],
  [
    'a repair shop',
    5,
    'device_repair_orders',
    ({ repairs }, id) => repairs.find((one) => one.id === id)?.products ?? [],
  ],
  [
    'a practice',
    3,
    'consultations',
    ({ appointments }, id) => {
      const found = appointments.find((one) => one.id === id);
      return (found?.consultation?.diagnosis.procedures ?? found?.services ?? []) as Agreed[];
    },
  ],
];

describe.each(TRADES)('%s', (_name, edition, name, itemsOf) => {
  const bench = testBackend(edition);
  beforeAll(() => {
    AppConfig.COMPANY_TYPE_ID = edition;
    const { documents, price_lists } = bench.shop;
    const price_list = price_lists.map(({ id }) => ({ id, value: 1 }));
    // The catalogue's discount has been taken off its prices.
    for (const { lines } of documents) for (const line of lines) Object.assign(line, { discount: 10, price_list });
  });
  afterAll(() => {
    AppConfig.COMPANY_TYPE_ID = 0;
  });

  it('is paid what was agreed, whatever price list the last customer had, and the paper says so', async () => {
    await bench.signIn();
    const pos = new Pos(bench.shop.companies[0]);
    await pos.open();
    pos.close();
    const rows = (await KINDS[name].list(1, '')) as DocumentRow[];
    expect(rows.length).toBeGreaterThan(0);
    for (const row of rows) {
      pos.sale.selectPriceList(1);
      const agreed = itemsOf(bench.shop, row.id).reduce(
        (sum, { quantity, price }) => sum + (decimal(quantity) || 1) * decimal(price),
        0,
      );
      await pos.loader.open(name, row);
      await pos.payment.pay();
      if (!pos.payment.checkout) throw new Error('no checkout');
      const checkout = new Checkout(pos.payment.checkout);
      const paid = checkout.pay();
      await vi.waitFor(() => press('Finalizar'));
      await paid;
      const sale = bench.shop.sales.at(-1);
      const paper = await getSalePrint(Number(sale?.id), 1);
      expect([agreed > 0, checkout.due.total, sale?.total, decimal(paper.sale_total)]).toEqual([
        true,
        cents(agreed),
        cents(agreed),
        cents(agreed),
      ]);
      expect(pos.sale.priceListIndex).toBe(1);
    }
  });
});
