/*
 * Follows one amount through the whole business with invented prices and taxes. Each pass prices
 * the services anew, opens an order, chooses packages, and takes the sum of their prices as the
 * agreed figure. The job list, the register's order list, the totals of the sale and the printed
 * receipt must then show the same. Amounts are compared as formatted text, so a difference too
 * small to be displayed does not count.
 */
import { expect, test } from 'vitest';
import { dice } from '../../backend/dice';
import { saleOf } from '../../backend/seeds/business';
import { testBackend } from '../../backend/testing';
import { decimal } from '../api/answers';
import { addSale } from '../api/registerSale';
import { getRepairOrder, getRepairOrders } from '../api/repairOrder';
import { getSalePrint } from '../api/saleDocument';
import { addOrder, updatedOrderBasicData } from '../api/workshop/orders';
import type { SubServiceTax } from '../api/workshop/records';
import { cents, currencyFormat } from '../core/money';
import { storedCompanies } from '../core/session';
import { receiptLines } from '../printing/receipt';
import { lineOfDocument } from '../sale/documentLines';
import { plainTerms } from '../sale/testing';
import { inCents, totalsOf } from '../sale/totals';
import { Summary } from '../workshop/jobs/Summary';
import { openOrder, saveVehicle } from '../workshop/order';
import { PricePair } from '../workshop/PricePair';
import { PackageChoice } from './PackageChoice';
import { CAR_WASH } from './work';

const bench = testBackend(16);

/** ORDERS=3000 asks for more. */
const ORDERS = Number(process.env.ORDERS ?? 40);
/**
 * Strings and numbers are mixed on purpose of coverage: both forms must give the same sums.
 */
const PERCENTS = ['13.00', 1, '2.00', 4, 8, '0.50'];

const random = dice(20_261_216);

/** The owner thinks of other taxes, and of prices typed with or without them. */
function priceAnew(tax: SubServiceTax): void {
  for (const item of bench.shop.garage.services.flatMap(({ items }) => items)) {
    // Gives an item no tax, one or two, and the same percentage may come twice.
    item.tax_list = Array.from({ length: random(3) }, () => ({ ...tax, percent: PERCENTS[random(PERCENTS.length)] }));
    // An item without taxes gets 0; one with taxes gets 1 in three cases of four.
    item.apply_iva = item.tax_list.length && random(4) ? 1 : 0;
    const pair = new PricePair(item, 0, 0);
    // Draws whole cents below one of three limits, so 123456 is typed as "1234.56".
    const typed = String(random([1000, 1_000_000, 900_000_000][random(3)]) / 100);
    if (random(2)) pair.typeNet(typed);
    else pair.typeGross(typed);
    Object.assign(item.prices[0], { price: pair.gross, sut_total: pair.net });
  }
}

test('what the packages cost is what the order says, the register bills and the paper shows', async () => {
  await bench.signIn();
  const [tax] = bench.shop.garage.services[0].items[0].tax_list ?? [];
  for (let count = 0; count < ORDERS; count++) {
    // Must come before the packages are loaded, as a WashPackage works out its price when it is
    // made.
    priceAnew(tax);
    const id = Number(await addOrder(1, 0, 1));
    const order = await openOrder(1, id);
    await saveVehicle(order, { style_id: 1 + random(9) });
    const choice = new PackageChoice(order, storedCompanies()[0], () => undefined);
    choice.shown();
    const offered = (await choice.packages?.start()) ?? [];
    // The first package is always taken, so an order with offers is never left empty.
    const wanted = offered.filter((_, position) => position === 0 || random(2));
    for (const washed of wanted) washed.toggle();
    // The toggles are not awaited; save waits until each package is settled, and is true only if
    // all succeeded.
    expect(await choice.save()).toBe(true);
    const agreed = currencyFormat(cents(wanted.reduce((sum, { price }) => sum + price, 0)));

    const summary = new Summary(order, CAR_WASH);
    const jobs = (await summary.jobs.start()) ?? [];
    expect(currencyFormat(cents(jobs.reduce((sum, { total }) => sum + decimal(total), 0)))).toBe(agreed);

    await updatedOrderBasicData({ ...order, current_step: 8 });
    const bill = (await getRepairOrders(1, '', '2099-01-01')).find((row) => Number(row.id) === id);
    expect(currencyFormat(cents(decimal(bill?.total_service)))).toBe(agreed);
    const lines = (await getRepairOrder(id)).map((line, position) => lineOfDocument(line, position, '₡'));
    expect(currencyFormat(inCents(totalsOf(lines, plainTerms), 1).total)).toBe(agreed);

    const sale = Number(await addSale(saleOf(bench.shop, 1, lines)));
    const paper = receiptLines(await getSalePrint(sale, 1, 0), 48).map(({ text }) => text);
    // Cuts the label and everything up to the first digit, which leaves the bare amount.
    expect(paper.find((text) => /^Total:/.test(text))?.replace(/^Total:\D*/, '')).toBe(agreed);
    // Removes this pass's document, so that they do not pile up over the passes.
    bench.shop.documents = bench.shop.documents.filter((document) => document.id !== id);
  }
}, 600_000);
