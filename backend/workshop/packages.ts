/*
 * Answers requests about a company's catalogue of services, and puts a whole service on an order
 * or takes it off again. The catalogue routes work on shop.garage.services, where items, prices,
 * taxes and style numbers are nested arrays. Adding a service to an order turns its items into
 * jobs through newJob, and from then on the order's package is read from those jobs instead of the
 * catalogue. Routes that change something answer with a number, and 0 means that what they needed
 * was not found.
 */
import { isSet, whole } from '../../src/api/answers';
import type { PackageStyle, SubService, SubServiceTax } from '../../src/api/workshop/records';
import type { Shop, StoredService } from '../records';
import type { Body, Routes } from '../route';
import { page } from '../search';
import { keepBill } from './bill';
import { inCents, jobsOf, newJob, orderOf, servicesOf } from './garage';

const serviceOf = ({ garage }: Shop, wanted: unknown): StoredService | undefined =>
  garage.services.find(({ id }) => id === whole(wanted));

/**
 * The outer array is new at each call but holds the stored items themselves, so a change to an
 * item or to its prices reaches the shop, while a push or splice on the outer array would not.
 */
const itemsOf = ({ garage }: Shop): SubService[] => garage.services.flatMap(({ items }) => items);

const styleRows = ({ garage, address }: Shop, service: StoredService): (PackageStyle & { service_id: number })[] =>
  garage.styles.map((style) => ({
    ...style,
    service_id: service.id,
    photo_url: `${address}/upload/style/${style.photo_url}`,
    is_select: service.styles.includes(style.id) ? 1 : 0,
  }));

/** New taxes and prices get their numbers when the item is saved. */
const stored = <Row extends { id: number }>(shop: Shop, rows: unknown): Row[] =>
  ((rows as Row[] | undefined) ?? []).map((row) => ({ ...row, id: whole(row.id) || shop.nextId() }));

/**
 * An id of 0 adds an item to the service, and a known id updates that item. An unknown service, or
 * an id that is neither 0 nor known, gives 0 before nextId is called for anything.
 */
function saveItem(body: Body, shop: Shop): number {
  const service = serviceOf(shop, body.service_id);
  const known = itemsOf(shop).find(({ id }) => id === whole(body.id));
  if (!service || (!known && whole(body.id) !== 0)) return 0;
  const fields = {
    name: String(body.name ?? ''),
    apply_iva: whole(body.apply_iva) || 0,
    service_type_id: whole(body.service_type_id),
    prices: stored<SubService['prices'][number]>(shop, body.prices),
    tax_list: stored<SubServiceTax>(shop, body.tax_list),
  };
  // Prices and taxes are replaced as whole lists, so a row left out of the body is gone after the
  // save. The item's id and service_id are not among the fields and stay as they were.
  if (known) return Object.assign(known, fields).id;
  const item = { id: shop.nextId(), service_id: service.id, ...fields };
  service.items.push(item);
  return item.id;
}

/**
 * Removes one row, from the first list that has the wanted id, and answers 1, or 0 if no list has
 * it. It splices the list itself, so callers must pass the stored arrays and not filtered copies.
 */
function removeFrom<Row extends { id: number }>(lists: (Row[] | undefined)[], wanted: unknown): number {
  for (const list of lists) {
    // An undefined list gives -1, the same as a list without the row, so the search moves on to
    // the next one.
    const position = list?.findIndex(({ id }) => id === whole(wanted)) ?? -1;
    if (position >= 0) return list?.splice(position, 1).length ?? 0;
  }
  return 0;
}

/** The services that a company offers, and a car wash's packages on its orders. */
export const workshopPackages: Routes = {
  signedIn: {
    'setting/get_service'({ company_id, service_type, page: number, items_per_page }, shop) {
      const services = shop.garage.services
        .filter((service) => service.company_id === whole(company_id) && service.service_type === whole(service_type))
        .map(({ items: _items, styles: _styles, ...service }) => service);
      return { result: page(services, number, whole(items_per_page)) };
    },
    'setting/get_service_item': ({ service_id, page: number, items_per_page }, shop) => ({
      result: page(serviceOf(shop, service_id)?.items ?? [], number, whole(items_per_page)).map(
        ({ tax_list: _taxes, ...item }) => item,
      ),
    }),
    'setting/get_service_item_tax': ({ service_item_id }, shop) =>
      itemsOf(shop).find(({ id }) => id === whole(service_item_id))?.tax_list ?? [],
    'setting/add_update_service_item': saveItem,
    'setting/add_service'(body, shop) {
      const company_id = whole((body.company_items as { id: number }[] | undefined)?.[0]?.id);
      const service_type = whole(body.service_type);
      const service: StoredService = {
        id: shop.nextId(),
        name: String(body.name ?? ''),
        company_id,
        service_type,
        service_type_id: service_type,
        photo_url: null,
        styles: [],
        items: [],
      };
      shop.garage.services.push(service);
      return service.id;
    },
    'setting/update_service'({ id, name }, shop) {
      const service = serviceOf(shop, id);
      if (service) service.name = String(name ?? '');
      return service ? 1 : 0;
    },
    'setting/delete_service': ({ id }, shop) => removeFrom([shop.garage.services], id),
    'setting/delete_service_item': ({ id }, shop) =>
      removeFrom(
        shop.garage.services.map(({ items }) => items),
        id,
      ),
    'service/delete_service_item_tax': ({ id }, shop) =>
      removeFrom(
        itemsOf(shop).map(({ tax_list }) => tax_list as SubServiceTax[] | undefined),
        id,
      ),
    'setting/delete_service_item_price': ({ id }, shop) =>
      removeFrom(
        itemsOf(shop).map(({ prices }) => prices),
        id,
      ),
    'setting/get_service_style'({ service_id, page: number, items_per_page }, shop) {
      const service = serviceOf(shop, service_id);
      return service ? page(styleRows(shop, service), number, whole(items_per_page)) : [];
    },
    'setting/add_service_style'({ items }, shop) {
      const rows = items as ReturnType<typeof styleRows>;
      const service = serviceOf(shop, rows[0]?.service_id);
      if (!service) return 0;
      // The client sends rows with their selection, perhaps just one page of them, so styles that
      // were not sent must keep their state. With styles 1, 2 and 5 stored, and rows 1, 2 and 3
      // sent with 2 and 3 selected, the result is 5, 2, 3.
      const sent = new Set(rows.map(({ id }) => id));
      const chosen = rows.filter(({ is_select }) => isSet(is_select)).map(({ id }) => id);
      service.styles = [...service.styles.filter((id) => !sent.has(id)), ...chosen];
      return 1;
    },

    'service/get_order_services_by_style'({ company_id, order_id, service_type, style_id }, shop) {
      const order = orderOf(shop, order_id);
      return servicesOf(shop, order, company_id)
        .filter((service) => service.service_type === whole(service_type) && service.styles.includes(whole(style_id)))
        .map(({ id, name, photo_url, items }) => {
          // A job's price is per unit: 2 at 50 are shown as 100. Once the order has a job of this
          // service, the agreed list replaces the offered one completely, so later catalogue items
          // do not show.
          const agreed = jobsOf(order, id).map(({ item, price, quantity }) => ({
            name: item.name,
            price: inCents(price * quantity),
          }));
          const offered = items.map((item) => ({ name: item.name, price: item.prices[0]?.price ?? 0 }));
          const is_select = agreed.length ? 1 : 0;
          return { id, name, photo_url, is_select, service_item_list: is_select ? agreed : offered };
        });
    },
    'service/add_order_service'({ order_id, service_id }, shop) {
      const order = orderOf(shop, order_id);
      const service = serviceOf(shop, service_id);
      if (!order || !service) return 0;
      // Adding a service twice must not double its jobs. If items 1 and 2 are on the order and the
      // service now has 1, 2 and 3, a job is made for 3 alone.
      const known = new Set(jobsOf(order, service_id).map(({ item }) => item.id));
      const missing = service.items.filter(({ id }) => !known.has(id));
      order.work.jobs.push(...missing.map((item) => newJob(shop, service, item)));
      keepBill(shop, order);
      return 1;
    },
    'service/delete_order_service'({ order_id, service_id }, shop) {
      const order = orderOf(shop, order_id);
      if (!order) return 0;
      const left = jobsOf(order, service_id);
      order.work.jobs = order.work.jobs.filter((job) => !left.includes(job));
      // The bill is kept after the jobs are replaced, so that it is worked out with the list as it
      // now stands.
      keepBill(shop, order);
      return 1;
    },
  },
};
