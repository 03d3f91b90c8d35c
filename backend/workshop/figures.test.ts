/*
 * Puts random prices, quantities and taxes through the workshop's forms and checks that form,
 * summary, register and checkout show the same cents. The reference is worked out in bigint
 * hundredths, so its sums and roundings are exact. For each order the test fills expected with
 * exact lines and shown with the totals the forms gave, then compares the later stages with these.
 * Taxes have to be set on the service before its jobs are loaded, and forms saved before the
 * summary is read.
 */
import { expect, test } from 'vitest';
import { decimal } from '../../src/api/answers';
import { getRepairOrder, getRepairOrders } from '../../src/api/repairOrder';
import { addOrder, updatedOrderBasicData } from '../../src/api/workshop/orders';
import type { SubServiceTax } from '../../src/api/workshop/records';
import { cents, currencyFormat } from '../../src/core/money';
import { lineOfDocument } from '../../src/sale/documentLines';
import { plainTerms } from '../../src/sale/testing';
import { inCents, totalsOf } from '../../src/sale/totals';
import { JobPrice } from '../../src/workshop/jobs/JobPrice';
import { Jobs } from '../../src/workshop/jobs/Jobs';
import { OrderProducts } from '../../src/workshop/jobs/OrderProducts';
import { ProductLine } from '../../src/workshop/jobs/ProductLine';
import { Summary } from '../../src/workshop/jobs/Summary';
import { WORKSHOP } from '../../src/workshop/jobs/trade';
import { openOrder } from '../../src/workshop/order';
import type { PricePair } from '../../src/workshop/PricePair';
import { dice } from '../dice';
import { testBackend } from '../testing';

const bench = testBackend(1);

/** ORDERS=3000 asks for more. */
const ORDERS = Number(process.env.ORDERS ?? 40);
const PERCENTS = ['13.00', 1, '2.00', 4, 8, '0.50'];

const random = dice(20_261_223);

/** An amount as people type it, and in hundredths. */
function typed(below: number, least = 0): [text: string, hundredths: bigint] {
  const hundredths = least + random(below);
  const [whole, rest] = [Math.floor(hundredths / 100), hundredths % 100];
  // 1205 gives 12.05 or 12,05 and 1200 gives 12; without the padding 5 hundredths would read as 5
  // tenths.
  const text = rest ? `${whole}${random.pick(['.', ','])}${String(rest).padStart(2, '0')}` : String(whole);
  return [text, BigInt(hundredths)];
}

/** Whole numbers only: of a fraction of a cent, a half counts as one. */
const rounded = (above: bigint, below: bigint): bigint => (2n * above + below) / (2n * below);

interface Line {
  /** In cents, of one with taxes, and how many hundredths of it. */
  price: bigint;
  /**
   * In hundredths as well: 150n is a quantity of 1.5.
   */
  quantity: bigint;
  percents: readonly unknown[];
}

/**
 * Taxes compound: 13 and 1 percent give 11300 × 10100 over 10000 × 10000, which is 1.1413. The
 * fraction is left undivided so that nothing is rounded here, and an empty list gives 1 over 1.
 * Math.round is needed because BigInt throws on a fraction.
 */
const factor = (percents: readonly unknown[]): [above: bigint, below: bigint] =>
  percents.reduce<[bigint, bigint]>(
    ([above, below], percent) => [above * BigInt(10_000 + Math.round(Number(percent) * 100)), below * 10_000n],
    [1n, 1n],
  );

const totalOf = ({ price, quantity }: Line): bigint => rounded(price * quantity, 100n);
/**
 * With 13 percent, 113000 cents times 200 hundredths is 2260.00 with taxes and 2000.00 without.
 * Rounding happens once, at the end.
 */
function subtotalOf({ price, quantity, percents }: Line): bigint {
  const [above, below] = factor(percents);
  return rounded(price * quantity * below, 100n * above);
}
const inText = (hundredths: bigint): string => currencyFormat(Number(hundredths) / 100);

/** Types one of the two prices; the other must be it with or without the taxes, to the cent. */
function typePrice(pair: PricePair, percents: readonly unknown[]): bigint {
  const [text, hundredths] = typed(random.pick([10_000, 10_000_000, 900_000_000]));
  const [above, below] = factor(percents);
  if (random(2)) {
    pair.typeGross(text);
    // Half a cent is the most that rounding to cents can move a price; the rest of the tolerance
    // is for floating point.
    expect(Math.abs(decimal(pair.net) - Number(hundredths * below) / Number(above) / 100)).toBeLessThan(0.00501);
    return hundredths;
  }
  pair.typeNet(text);
  expect(Math.abs(decimal(pair.gross) - Number(hundredths * above) / Number(below) / 100)).toBeLessThan(0.00501);
  // A line's price includes taxes, so the gross that the form derived is what counts from here on,
  // its rounding included.
  return BigInt(Math.round(decimal(pair.gross) * 100));
}

test('job, product, summary, register and checkout come to the same cents', async () => {
  await bench.signIn();
  const [service] = bench.shop.garage.services;
  const [vat] = service.items[0].tax_list ?? [];
  for (let count = 0; count < ORDERS; count++) {
    const id = Number(await addOrder(1, 0, 0));
    const order = await openOrder(1, id);
    const expected: Line[] = [];
    const shown: string[] = [];

    // This changes the shop's own service; newJob clones the item, so jobs of earlier orders keep
    // the taxes they had.
    for (const item of service.items) {
      const percents = Array.from({ length: random(4) }, () => random.pick(PERCENTS));
      Object.assign(item, {
        tax_list: percents.map((percent): SubServiceTax => ({ ...(vat as SubServiceTax), percent })),
        apply_iva: percents.length ? 1 : 0,
      });
    }
    const jobs = new Jobs(order, service);
    await jobs.list.start();
    for (const job of jobs.list.rows?.slice(0, 1 + random(4)) ?? []) {
      await jobs.switch(job, 'is_repair', true);
      const percents = (job.tax_list ?? []).map(({ percent }) => percent);
      const price = new JobPrice(job, order);
      price.toggleOther();
      const [text, quantity] = typed(2000, 1);
      price.typeQuantity(text);
      const line = { price: typePrice(price.pair, percents), quantity, percents };
      const { total, subtotal, tax } = price.figures;
      // The tax is expected as the difference of two rounded amounts, so that subtotal and tax add
      // up to the total shown.
      expect([total, subtotal, tax].map(currencyFormat)).toEqual(
        [totalOf(line), subtotalOf(line), totalOf(line) - subtotalOf(line)].map(inText),
      );
      await price.save();
      expected.push(line);
      shown.push(currencyFormat(total));
    }

    const products = new OrderProducts(order, { id: 0, order_item_id: 0, name: '' });
    await products.list.start();
    for (const product of products.list.rows?.slice(0, random(4)) ?? []) {
      const form = new ProductLine(order, product, products.owner);
      // The loop runs over a copy because removeTax shortens the list itself.
      for (const { percent } of form.taxed.tax_list.slice()) if (percent) form.removeTax(0);
      const percents = Array.from({ length: random(3) }, () => random.pick(PERCENTS));
      if (form.taxed.apply_iva === 0) form.toggleTaxes();
      for (const percent of percents) form.addTax({ id: 1, name: 'IVA' }, { id: 1, name: 'Tarifa', percent });
      const [text, quantity] = typed(2000, 1);
      form.setQuantity(text);
      const line = { price: typePrice(form.pair, percents), quantity, percents };
      const { total, subtotal } = form.figures;
      expect([total, subtotal].map(currencyFormat)).toEqual([totalOf(line), subtotalOf(line)].map(inText));
      await form.save();
      expected.push(line);
      shown.push(currencyFormat(total));
    }

    const summary = new Summary(order, WORKSHOP);
    await Promise.all([summary.jobs.start(), summary.products.start()]);
    const totals = [...summary.services, ...(summary.products.value ?? [])].map(({ total }) => currencyFormat(total));
    expect(totals).toEqual(shown);

    // Storing this step makes the backend write the bill that the next two requests read.
    await updatedOrderBasicData({ ...order, current_step: 8 });
    const bill = (await getRepairOrders(1, '', '2099-01-01')).find((row) => Number(row.id) === id);
    const lines = (await getRepairOrder(id)).map((line, position) => lineOfDocument(line, position, '₡'));
    expect(lines.map((line) => currencyFormat(inCents(totalsOf([line], plainTerms), 1).total))).toEqual(shown);
    // The whole bill is rounded once, not line by line: two lines of 13 cents times 0.80 are 10.4
    // cents each and show as 10, but together they make 20.8 and so 21.
    const exact = rounded(
      expected.reduce((sum, { price, quantity }) => sum + price * quantity, 0n),
      100n,
    );
    const register = decimal(bill?.total_service) + decimal(bill?.total_product);
    expect([currencyFormat(cents(register)), currencyFormat(inCents(totalsOf(lines, plainTerms), 1).total)]).toEqual([
      inText(exact),
      inText(exact),
    ]);
    // With its bill gone and its flag still set, the order counts as paid for closeBilled.
    bench.shop.documents = bench.shop.documents.filter((document) => document.id !== id);
  }
}, 600_000);
