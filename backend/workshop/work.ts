/*
 * Answers requests about the work on an order: its jobs, the mechanics on them, their prices and
 * the products used. An order holds work.jobs and work.products, and a product line points to its
 * job through order_service_item_id, with 0 for none. Three numbers must be kept apart: the id of
 * a catalogue item, the order_item_id of a job, and the id of a mechanic's assignment, and some
 * request fields carry a different one than their name suggests. Routes that change jobs, prices
 * or products call keepBill afterwards, while notes, assignments and hours are stored without it.
 */
import { decimal, whole } from '../../src/api/answers';
import type { Product } from '../../src/api/pos';
import { WorkshopConstants as Is } from '../../src/api/workshop/constants';
import type { OrderLineTax, OrderProduct, OrderServiceItem, SubService } from '../../src/api/workshop/records';
import type { Assignment, Shop, StoredJob, StoredOrder, StoredOrderProduct, StoredService } from '../records';
import type { Body, Route, Routes } from '../route';
import { contains, page } from '../search';
import { TAX_RATES, TAXES } from '../seeds/catalogue';
import { keepBill } from './bill';
import { inCents, jobAmounts, jobOf, jobStatus, jobsOf, netOf, newJob, orderOf, servicesOf } from './garage';

const STATES = [
  { id: Is.STATUS_PENDING, name: 'Pendiente' },
  { id: Is.STATUS_WORKING, name: 'Trabajando' },
  { id: Is.STATUS_FINALIZED, name: 'Finalizado' },
];

/**
 * Looks in the catalogue as it is now, so an item that was deleted there is not found even if an
 * order still has a job for it.
 */
const itemOf = ({ garage }: Shop, wanted: unknown): SubService | undefined =>
  garage.services.flatMap(({ items }) => items).find(({ id }) => id === whole(wanted));

const mechanicOf = ({ garage }: Shop, wanted: unknown) => garage.mechanics.find(({ id }) => id === whole(wanted));

const pictureOf = (shop: Shop, folder: string, file?: string | null) =>
  file ? `${shop.address}/upload/${folder}/${file}` : '';

/**
 * Builds the row for one item, with or without a job. Without one, the numbers of the job are 0,
 * the status is pending and the lists of the job are empty, so an order_item_id of 0 tells the
 * client that the item is offered but not on the order.
 */
function jobRow(shop: Shop, order: StoredOrder, offered: SubService, job?: StoredJob): OrderServiceItem {
  // The job's own item goes before the catalogue's, so name and taxes are shown as they were
  // agreed even if the company has changed them since.
  const item = job?.item ?? offered;
  const mechanics = job?.mechanics ?? [];
  return {
    id: item.id,
    name: item.name,
    order_item_id: job?.order_item_id ?? 0,
    is_repair: job?.is_repair ?? 0,
    is_observation: job?.is_observation ?? 0,
    is_review: job?.is_review ?? 0,
    status: job ? jobStatus(job) : Is.STATUS_PENDING,
    mechanics: mechanics.map(({ mechanic_id, status_id, hours, minutes }) => {
      // An assignment may outlive its mechanic's entry in the list, and then gives an empty name
      // and picture instead of failing.
      const { name = '', photo_url = null } = mechanicOf(shop, mechanic_id) ?? {};
      return { name, photo_url: pictureOf(shop, 'user', photo_url), status_id, hours, minutes };
    }),
    total_mechanics: mechanics.length,
    total_products: job
      ? order.work.products.filter(({ order_service_item_id }) => order_service_item_id === job.order_item_id).length
      : 0,
    notes: job?.notes ?? '',
    price_id: job?.price_id ?? 0,
    quantity: job?.quantity ?? 0,
    ...(job ? jobAmounts(job) : { price: 0, price_iva: 0, total: 0 }),
    apply_iva: item.apply_iva,
    tax_list: item.tax_list ?? [],
    service_aux_id: item.service_id,
    service_id: item.service_id,
    service_item_id: item.id,
  };
}

/** The mechanics of a job share a third of what it earns. */
const labourOf = ({ price, quantity, mechanics }: StoredJob): string =>
  inCents((price * quantity) / 3 / mechanics.length);

/**
 * Sums up a service on an order from its jobs. The price counts repairs alone: with repairs of 2
 * at 100 and 1 at 50, and an observation of 80 that is no repair, total_price is 250. Reviews and
 * observations are counted over all jobs, so one job can add to several totals.
 */
function serviceRow(shop: Shop, order: StoredOrder, { id, name }: StoredService) {
  const jobs = jobsOf(order, id);
  const repairs = jobs.filter(({ is_repair }) => is_repair);
  // The set lists a mechanic once, however many jobs of the service he has.
  const mechanics = new Set(jobs.flatMap((job) => job.mechanics.map(({ mechanic_id }) => mechanic_id)));
  return {
    id,
    name,
    total_to_repair: repairs.length,
    total_end: repairs.filter((job) => jobStatus(job) === Is.STATUS_FINALIZED).length,
    total_review: jobs.filter(({ is_review }) => is_review).length,
    total_observations: jobs.filter(({ is_observation }) => is_observation).length,
    list_mechanic: [...mechanics].map((wanted) => {
      const { name: person = '', photo_url = null } = mechanicOf(shop, wanted) ?? {};
      return { name: person, photo_url: pictureOf(shop, 'user', photo_url), is_selected: 1 };
    }),
    total_price: inCents(repairs.reduce((sum, { price, quantity }) => sum + price * quantity, 0)),
  };
}

const taxList = ({ selected_taxes }: Product): OrderLineTax[] =>
  selected_taxes.map(({ tax, tax_rate }) => ({
    tax_name: tax.name,
    tax_rate_name: tax_rate.name,
    percent: tax_rate.percent,
    tax_id: tax.id,
    tax_rate_id: tax_rate.id,
  }));

/**
 * Gives a product that is not on the order the shape of an order line, with quantity 0 and
 * order_product_id 0. The search shows it as it is, and add_product uses it as the base that the
 * request's values overwrite.
 */
const free = (shop: Shop, product: Product): StoredOrderProduct => ({
  id: product.id,
  name: product.name,
  code: product.code,
  price: product.price,
  quantity: 0,
  total: 0,
  apply_iva: whole(product.apply_iva),
  tax_list: taxList(product),
  company_id: product.company_id,
  order_product_id: 0,
  order_service_item_id: 0,
  responsible_mechanic: '',
  responsible_mechanic_id: 0,
  photo_url: pictureOf(shop, 'product', product.photo_url),
  photo_url_large: pictureOf(shop, 'product', product.photo_url),
  cost: '0.00',
  inventory: product.quantity,
  external_product_id: 0,
  type: 0,
});

/**
 * The total is worked out anew at each reading and, standing after the spread, replaces the stored
 * one, so changes of price or quantity need not update it. A price of 2.5 and a quantity of 3 give
 * 7.5, and a product that is not a number counts as 0.
 */
const withTotal = (line: StoredOrderProduct): OrderProduct => ({
  ...line,
  description: line.name,
  total: inCents(decimal(line.price) * decimal(line.quantity) || 0),
});

/**
 * Requests name a line by its order_product_id without the order, so the orders are searched in
 * turn. The order comes back with the line because callers need it for the bill.
 */
function lineOf({ garage }: Shop, wanted: unknown) {
  for (const order of garage.orders) {
    const line = order.work.products.find(({ order_product_id }) => order_product_id === whole(wanted));
    if (line) return { order, line };
  }
  return undefined;
}

const responsible = (shop: Shop, wanted: unknown) => ({
  responsible_mechanic_id: whole(wanted) || 0,
  responsible_mechanic: mechanicOf(shop, wanted)?.name ?? '',
});

/** A change of a job on an order that may be waiting for its bill already. */
const ofJob =
  (key: string, change: (job: StoredJob, body: Body, shop: Shop, order: StoredOrder) => unknown): Route =>
  (body, shop) => {
    // The order is taken along with the job before the change runs, so the bill can still be kept
    // when the change removes the job from it.
    const found = jobOf(shop, body[key]);
    if (!found) return 0;
    const answer = change(found.job, body, shop, found.order);
    keepBill(shop, found.order);
    // A change that returns nothing counts as done and answers 1. Because of ?? instead of ||, a 0
    // returned by the change still reaches the client as a 0.
    return answer ?? 1;
  };

/**
 * A flag is set by the boolean true alone. A 1 or the text 'true' gives 0, and so does a flag that
 * was not sent, so a request must send the full set of flags it wants.
 */
const flags = ({ is_repair, is_observation, is_review }: Body) => ({
  is_repair: Number(is_repair === true),
  is_observation: Number(is_observation === true),
  is_review: Number(is_review === true),
});

/**
 * The wanted number is the id of the assignment, not the mechanic's, since a mechanic can be on
 * several jobs.
 */
const assignmentOf = (shop: Shop, wanted: unknown): Assignment | undefined =>
  shop.garage.orders
    .flatMap(({ work }) => work.jobs.flatMap(({ mechanics }) => mechanics))
    .find(({ id }) => id === whole(wanted));

/**
 * Pads both parts to two digits, so 1 hour and 5 minutes become 01:05.
 */
const duration = ({ hours, minutes }: Assignment) =>
  `${String(hours).padStart(2, '0')}:${String(minutes).padStart(2, '0')}`;

/**
 * The map leads from the id of a chosen mechanic to the number of his assignment. Selection goes
 * by the presence of the key and not by the value, so an entry with the value 0 still marks a
 * mechanic as selected.
 */
function mechanicPage(
  shop: Shop,
  { company_id, keyword, page: number, items_per_page }: Body,
  chosen: Map<number, number>,
) {
  const found = shop.garage.mechanics
    .filter((mechanic) => mechanic.company_id === whole(company_id) && contains(keyword, mechanic.name))
    .map(({ id, name, email, photo_url }) => ({
      id,
      name,
      email,
      photo_url: pictureOf(shop, 'user', photo_url),
      is_selected: chosen.has(id) ? 1 : 0,
      order_mechanic_id: chosen.get(id) ?? 0,
    }));
  return { result: page(found, number, whole(items_per_page)) };
}

/** The work on an order: jobs, mechanics, prices and products. */
export const workshopWork: Routes = {
  signedIn: {
    'service/get_order_services'({ company_id, order_id, service_type }, shop) {
      const order = orderOf(shop, order_id);
      const wanted = whole(service_type);
      // Car washes ask with the number of reviews, and have packages alone.
      const type = wanted === Is.SERVICE_TYPE_REVIEW ? 0 : wanted;
      // A type of 0 switches the filter off, so services of each type that servicesOf gives are
      // listed. An unknown order gives an empty list.
      return order
        ? servicesOf(shop, order, company_id)
            .filter((service) => !type || service.service_type === type)
            .map((service) => serviceRow(shop, order, service))
        : [];
    },
    'service/get_service_items_by_service_and_order'({ order_id, service_id, search }, shop) {
      const order = orderOf(shop, order_id);
      if (!order) return [];
      // Without a service number the answer is the order's jobs in their stored sequence, and the
      // search text is not applied.
      if (!whole(service_id)) return order.work.jobs.map((job) => jobRow(shop, order, job.item, job));
      const jobs = jobsOf(order, service_id);
      const offered = shop.garage.services.find(({ id }) => id === whole(service_id))?.items ?? [];
      // Jobs whose item has left the catalogue would vanish from the list if it went by the offer
      // alone. With items 1 and 3 offered and jobs for 1 and 2, the rows are 1, 3 and 2, where 3
      // has no job. If the service itself is deleted, the offer is empty and the jobs make up the
      // whole list.
      const gone = jobs.map(({ item }) => item).filter((item) => !offered.some(({ id }) => id === item.id));
      return [...offered, ...gone]
        .filter(({ name }) => contains(search, name))
        .map((item) =>
          jobRow(
            shop,
            order,
            item,
            jobs.find((job) => job.item.id === item.id),
          ),
        );
    },
    'order/add_order_service_item'(body, shop) {
      const order = orderOf(shop, body.order_id);
      const item = itemOf(shop, body.service_item_id);
      const service = shop.garage.services.find(({ id }) => id === item?.service_id);
      if (!order || !item || !service) return { order_item_id: 0, total_mechanics: 0 };
      // The flags of the request decide what kind of job this is, unlike a package, whose jobs are
      // made without any being passed. A new job has no mechanics yet, hence the 0 in the answer.
      const job = newJob(shop, service, item, flags(body));
      order.work.jobs.push(job);
      keepBill(shop, order);
      return { order_item_id: job.order_item_id, total_mechanics: 0 };
    },
    'order/update_order_service_item_job_type': ofJob('order_service_item_id', (job, body, _shop, order) => {
      Object.assign(job, flags(body));
      // Mechanics and products belong to a repair. A job that is no longer one loses both, and
      // turning it back into a repair does not bring them back.
      if (job.is_repair) return;
      job.mechanics = [];
      order.work.products = order.work.products.filter((line) => line.order_service_item_id !== job.order_item_id);
    }),
    'order/delete_order_service_item_job': ofJob('order_service_item_id', (job, _body, _shop, { work }) => {
      work.jobs.splice(work.jobs.indexOf(job), 1);
      // The product lines go with their job, as their order_service_item_id would otherwise point
      // to a job that no longer exists.
      work.products = work.products.filter((line) => line.order_service_item_id !== job.order_item_id);
    }),
    'serviceController/update_notes'({ order_id, service_item_id, notes }, shop) {
      // Here the job is found by the id of its catalogue item and not by its order_item_id. If an
      // order had two jobs for the same item, the first would get the notes.
      const job = orderOf(shop, order_id)?.work.jobs.find(({ item }) => item.id === whole(service_item_id));
      if (job) job.notes = String(notes ?? '');
      return job ? 1 : 0;
    },

    'order/search_mechanics'(body, shop) {
      const jobs = orderOf(shop, body.order_id)?.work.jobs ?? [];
      const job = jobs.find(({ item }) => item.id === whole(body.service_item_id));
      // If the order or the job is unknown, the map is made from undefined and is empty, so the
      // mechanics are listed with none selected.
      return mechanicPage(shop, body, new Map(job?.mechanics.map(({ id, mechanic_id }) => [mechanic_id, id])));
    },
    'order/search_mechanics_by_repair_order_product'(body, shop) {
      // The product_id of the request is compared with order_product_id, the number of a line on
      // an order. The responsible mechanic has no assignment, so he is entered with 0 and appears
      // as selected with an order_mechanic_id of 0.
      const { responsible_mechanic_id } = lineOf(shop, body.product_id)?.line ?? {};
      return mechanicPage(shop, body, new Map(responsible_mechanic_id ? [[responsible_mechanic_id, 0]] : []));
    },
    'mechanic/add_mechanic_to_service_item'({ order_id, service_item_id, mechanic_id }, shop) {
      const job = orderOf(shop, order_id)?.work.jobs.find(({ item }) => item.id === whole(service_item_id));
      if (!job || !mechanicOf(shop, mechanic_id)) return 0;
      const known = job.mechanics.find((assignment) => assignment.mechanic_id === whole(mechanic_id));
      // Adding a mechanic who is on the job already answers with his existing assignment, so his
      // status and hours are kept and labour is not shared with him twice.
      if (known) return known.id;
      const id = shop.nextId();
      job.mechanics.push({ id, mechanic_id: whole(mechanic_id), status_id: Is.STATUS_PENDING, hours: 0, minutes: 0 });
      return id;
    },
    'mechanic/remove_mechanic_from_service_item'({ service_item_id }, shop) {
      for (const job of shop.garage.orders.flatMap(({ work }) => work.jobs)) {
        // The service_item_id of the request is matched against the ids of assignments, so the
        // mechanic leaves this one job and keeps his others. Jobs without that assignment get an
        // equal list back.
        job.mechanics = job.mechanics.filter(({ id }) => id !== whole(service_item_id));
      }
      return 1;
    },
    'status/get_status_by_service_item'({ id }, shop) {
      const job = jobOf(shop, id)?.job;
      // Gives a row for each mechanic on the job, with the states and a mark on his own. The row's
      // quantity is not the job's but his share from labourOf: a job of 2 at 90 with 2 mechanics
      // gives 180 / 3 / 2 = 30. The division by the number of mechanics cannot be by zero, as a
      // job without any produces no rows.
      return (job?.mechanics ?? []).map((assignment) => {
        const { name = '', photo_url = null } = mechanicOf(shop, assignment.mechanic_id) ?? {};
        return {
          user_id: assignment.mechanic_id,
          repair_order_service_item_id: job?.order_item_id,
          repair_order_mechanic_id: assignment.id,
          name,
          photo_url: pictureOf(shop, 'user', photo_url),
          array_status: STATES.map((state) => ({ ...state, is_select: state.id === assignment.status_id ? 1 : 0 })),
          hours: assignment.hours,
          minutes: assignment.minutes,
          duration: duration(assignment),
          quantity: job && labourOf(job),
        };
      });
    },
    'order/update_order_service_item_status': ofJob(
      'order_service_item_id',
      ({ mechanics }, { mechanic_id, status_id }) => {
        // This mechanic_id is the mechanic's own, searched for within the one job. On success the
        // answer is the time spent, such as 01:05, and not a 1.
        const assignment = mechanics.find((candidate) => candidate.mechanic_id === whole(mechanic_id));
        if (!assignment) return 0;
        assignment.status_id = whole(status_id);
        return duration(assignment);
      },
    ),
    'mechanic/update_repair_order_mechanic_time'({ mechanic_id, hours, minutes }, shop) {
      // This mechanic_id, in contrast, is the id of an assignment. The hours and minutes sent
      // replace the stored ones and are not added to them.
      const assignment = assignmentOf(shop, mechanic_id);
      if (assignment) Object.assign(assignment, { hours: whole(hours) || 0, minutes: whole(minutes) || 0 });
      return assignment ? 1 : 0;
    },

    'service/get_cost_by_service'({ service_item_id }, shop) {
      const { name = '', prices = [] } = itemOf(shop, service_item_id) ?? {};
      // The prices are numbered from 1 for display, so the second price of Aspirado is named
      // 'Aspirado, precio 2'.
      return prices.map(({ price }, position) => ({ name: `${name}, precio ${position + 1}`, cost: price }));
    },
    'service/get_prices_by_service'({ service_item_id, order_service_item_id }, shop) {
      // The prices come from the catalogue and the choice from the job. An unknown job leaves the
      // choice undefined, and no price is checked.
      const chosen = jobOf(shop, order_service_item_id)?.job.price_id;
      const { prices = [], apply_iva = 0, tax_list = [] } = itemOf(shop, service_item_id) ?? {};
      return prices.map(({ id, price }) => ({
        id,
        price: decimal(price),
        price_iva: netOf(decimal(price), tax_list, apply_iva),
        checked: id === chosen ? 1 : 0,
      }));
    },
    'order/update_order_service_item_price': ofJob('order_item_id', (job, { price_id, price, quantity }) => {
      // The amount is stored on the job next to the number of the price, so a later change of that
      // price in the catalogue does not alter the order.
      Object.assign(job, { price_id: whole(price_id) || 0, price: decimal(price), quantity: decimal(quantity) });
    }),

    'order/search_products'({ company_id, order_id, service_item_id, page: number, items_per_page, keyword }, shop) {
      const work = orderOf(shop, order_id)?.work;
      const job = work?.jobs.find(({ item }) => item.id === whole(service_item_id));
      // An item without a job falls back to 0, which picks the lines that belong to no job.
      const lines = work?.products.filter((line) => line.order_service_item_id === (job?.order_item_id ?? 0)) ?? [];
      const found = shop.products
        .filter((product) => product.company_id === whole(company_id) && contains(keyword, product.name, product.code))
        .map((product) => lines.find(({ id }) => id === product.id) ?? free(shop, product));
      return { result: page(found, number, whole(items_per_page)).map(withTotal) };
    },
    'order/get_order_product_ios': ({ order_id }, shop) => orderOf(shop, order_id)?.work.products.map(withTotal) ?? [],
    'order/add_product'(body, shop) {
      const order = orderOf(shop, body.order_id);
      if (!order) return 0;
      const product = shop.products.find(({ id }) => id === whole(body.id));
      // The sequence of the spreads matters: the catalogue gives the defaults, and the fields of
      // the request that follow overwrite them, so the line keeps the name and price typed for
      // this order. A product that is not in the catalogue starts from an empty object and has
      // just the fields listed here. The line's own number is order_product_id, while id stays the
      // product's.
      const line: StoredOrderProduct = {
        ...(product ? free(shop, product) : ({} as StoredOrderProduct)),
        ...responsible(shop, body.responsible_mechanic_id),
        id: whole(body.id) || 0,
        name: String(body.name ?? ''),
        price: decimal(body.price),
        quantity: decimal(body.quantity),
        apply_iva: whole(body.apply_iva) || 0,
        tax_list: (body.tax_list as OrderLineTax[] | undefined) ?? [],
        company_id: whole(body.company_id),
        order_service_item_id: whole(body.order_service_item_id) || 0,
        order_product_id: shop.nextId(),
      };
      order.work.products.push(line);
      keepBill(shop, order);
      return line.order_product_id;
    },
    'order/update_product'({ order_product_id, quantity, price, apply_iva, responsible_mechanic_id }, shop) {
      const found = lineOf(shop, order_product_id);
      if (!found) return 0;
      // The name, the taxes and the job of the line are not part of an update and stay as they
      // were. The mechanic's number and name are set together, so a request without a known
      // mechanic clears the name.
      Object.assign(found.line, {
        quantity: decimal(quantity),
        price: decimal(price),
        apply_iva: whole(apply_iva) || 0,
        ...responsible(shop, responsible_mechanic_id),
      });
      keepBill(shop, found.order);
      return 1;
    },
    'order/remove_product'({ order_product_id }, shop) {
      const found = lineOf(shop, order_product_id);
      if (!found) return 0;
      const { products } = found.order.work;
      // The line was found in this very array, so indexOf finds it by identity and the splice
      // changes the order itself.
      products.splice(products.indexOf(found.line), 1);
      keepBill(shop, found.order);
      return 1;
    },
    'tax/get_tax_by_company': () => TAXES.map(({ id, name }) => ({ id, name })),
    'tax/get_tax_rate_by_company': () => TAX_RATES.map(({ id, name, percent }) => ({ id, name, percent })),
  },
};
