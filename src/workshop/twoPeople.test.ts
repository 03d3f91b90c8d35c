/*
 * Runs four kinds of record on one repair order through `twoPeople`, each described by the same
 * set of callbacks. `open` builds a page on the stored data, `mine` and `theirs` type into
 * different fields of it, `back` types the starting values over those of `mine`, and `both` lists
 * the values of the two edits side by side. `stored` reads the backend's own row, so a result is
 * judged by what was kept there and not by what a page shows. The forms share one bench, which is
 * why an `open` first puts in place what its form needs.
 */
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { WorkshopConstants as Is } from '../api/workshop/constants';
import type { OrderProduct, RepairOrder } from '../api/workshop/records';
import { getProductByOrder, getServiceItemsByServiceAndOrder } from '../api/workshop/work';
import { JobPrice } from './jobs/JobPrice';
import { Mechanics } from './jobs/Mechanics';
import { OrderProducts } from './jobs/OrderProducts';
import { ProductLine } from './jobs/ProductLine';
import { WorkStatus } from './jobs/WorkStatus';
import { openOrder, ownJob } from './order';
import { savePage } from './reception/Reception';
import { VehicleDetails } from './reception/VehicleDetails';

const bench = testBackend(1);

/**
 * Looks the order up anew on each call, so a reading shows the row as it stands now. The order
 * must belong to company 1 and have a job, since two of the forms work on its first job.
 */
const stored = () => {
  const order = bench.shop.garage.orders.find(({ work, company_id }) => company_id === 1 && work.jobs.length);
  if (!order) throw new Error('no order');
  return order;
};

/**
 * `change` goes straight into the stored row before the order is opened, so the page starts from
 * it.
 */
async function open(change = {}) {
  Object.assign(stored(), change);
  return openOrder(1, stored().id);
}

/**
 * The list has to be started first, as its rows are read right after.
 */
async function offered(order: RepairOrder): Promise<OrderProduct> {
  const { list } = new OrderProducts(order, ownJob(order));
  await list.start();
  return (list.rows ?? [])[0];
}

twoPeople(bench, {
  'vehicle, with its order': form({
    // Fuel is set to 0 because `back` types 0 again, and the chassis is kept as it was at opening
    // for the same reason.
    async open() {
      const order = await open({ fuel: 0 });
      return { order, page: new VehicleDetails(order), chassis: order.vehicle.chassis };
    },
    save: ({ order, page }) => savePage(order, page),
    mine({ page }) {
      page.set({ chassis: 'JT-1' });
      page.setOrder({ fuel: 40 });
    },
    back({ page, chassis }) {
      page.set({ chassis });
      page.setOrder({ fuel: 0 });
    },
    theirs({ page }) {
      page.set({ brand_id: 2, brand_name: 'Hyundai', model_id: 201, model_name: 'Accent' });
      page.setKilometers('81000');
    },
    stored() {
      // A picture is answered with its address, and the jobs are no part of it.
      const { work: _work, ...order } = stored();
      return { ...order, vehicle: { ...order.vehicle, style_photo_url: '' } };
    },
    both: { fuel: 40, kilometers: 81_000, vehicle: { chassis: 'JT-1', brand_name: 'Hyundai', model_name: 'Accent' } },
    // A cancelled order is still found by `stored`, which looks only at the company and the jobs.
    remove: () => Object.assign(stored(), { status_id: Is.ORDER_STATUS_CANCELLED }),
  }),
  'product of an order': form({
    // A product is stepped in only when the order has none, so opening again works on the line
    // that is already there.
    async open() {
      const order = await open();
      if (!stored().work.products.length) await new OrderProducts(order, ownJob(order)).step(await offered(order), 1);
      const [line] = await getProductByOrder(order.id);
      return new ProductLine(order, line, ownJob(order));
    },
    save: (line) => line.save(),
    mine: (line) => line.setQuantity('3'),
    back: (line) => line.setQuantity('1'),
    theirs: (line) => line.pair.typeGross('2500'),
    // An emptied list reads as null, not undefined, after `remove` has taken its only line.
    stored: () => stored().work.products[0] ?? null,
    both: { quantity: 3, price: 2500 },
    remove: () => stored().work.products.pop(),
  }),
  'price of a job': form({
    async open() {
      const order = await open();
      const [job] = await getServiceItemsByServiceAndOrder(1, order.id, 0, '');
      return new JobPrice(job, order);
    },
    save: (price) => price.save(),
    mine: (price) => price.typeQuantity('2'),
    back: (price) => price.typeQuantity('1'),
    // The toggle comes before the price is typed. `both` expects a `price_id` of -1 beside the
    // 9900, though no callback here types it.
    theirs(price) {
      price.toggleOther();
      price.pair.typeGross('9900');
    },
    stored: () => stored().work.jobs[0],
    both: { quantity: 2, price: 9900, price_id: -1 },
  }),
  'time of a mechanic': form({
    // A mechanic is selected only if the job has none yet. `mechanics.start` must finish before
    // its value is read, and the hours are kept as text because `setTime` is given text.
    async open() {
      const order = await open();
      const [job] = await getServiceItemsByServiceAndOrder(1, order.id, 0, '');
      if (!stored().work.jobs[0].mechanics.length) {
        const { list, select } = new Mechanics({ action: Is.ACTION_SERVICE_ITEM, service_item: job, order });
        await list.start();
        await select((list.rows ?? [])[0]);
      }
      const work = new WorkStatus(job, order);
      await work.mechanics.start();
      const [mechanic] = work.mechanics.value ?? [];
      return { work, mechanic, hours: String(mechanic.hours) };
    },
    // This is the `back` of the work screen, not the one of the form: here leaving is what saves.
    save: ({ work }) => work.back(),
    mine: ({ work, mechanic }) => work.setTime(mechanic, 'hours', '3'),
    back: ({ work, mechanic, hours }) => work.setTime(mechanic, 'hours', hours),
    // Hours and minutes are edited apart, so 3 from one and 45 from the other must both remain.
    theirs: ({ work, mechanic }) => work.setTime(mechanic, 'minutes', '45'),
    stored: () => stored().work.jobs[0].mechanics[0] ?? null,
    both: { hours: 3, minutes: 45 },
    remove: () => stored().work.jobs[0].mechanics.pop(),
  }),
});
