import { decimal, whole } from '../../src/api/answers';
import { WorkshopConstants } from '../../src/api/workshop/constants';
import type { OrderLineTax, SubService } from '../../src/api/workshop/records';
import { cents } from '../../src/core/money';
import { removeTaxesList } from '../../src/workshop/prices';
import type { Garage, Shop, StoredJob, StoredOrder, StoredService } from '../records';

export const emptyGarage = (): Garage => ({ orders: [], vehicles: [], styles: [], services: [], mechanics: [] });

export const orderOf = ({ garage }: Shop, wanted: unknown): StoredOrder | undefined =>
  garage.orders.find(({ id }) => id === whole(wanted));

/** The order that holds a job, with the job. */
export function jobOf({ garage }: Shop, wanted: unknown) {
  for (const order of garage.orders) {
    const job = order.work.jobs.find(({ order_item_id }) => order_item_id === whole(wanted));
    if (job) return { order, job };
  }
  return undefined;
}

export const isCarwash = (shop: Shop): boolean => shop.edition === 16;

export const newWork = (): StoredOrder['work'] => ({ parts: [], photos: [], jobs: [], products: [] });

/** What an order can have: all that the company offers, and what it has from before. */
export const servicesOf = ({ garage }: Shop, order: StoredOrder | undefined, company_id: unknown): StoredService[] => {
  const offered = garage.services.filter((service) => service.company_id === whole(company_id));
  return [...new Set([...offered, ...(order?.work.jobs ?? []).map(({ service }) => service)])];
};

/** The jobs of a service on an order. */
export const jobsOf = (order: StoredOrder | undefined, wanted: unknown): StoredJob[] =>
  (order?.work.jobs ?? []).filter(({ service }) => service.id === whole(wanted));

/** A job as it goes onto an order: with the first price of its list. */
export const newJob = (
  shop: Shop,
  service: StoredService,
  item: SubService,
  flags: Partial<StoredJob> = {},
): StoredJob => ({
  order_item_id: shop.nextId(),
  item: structuredClone(item),
  service,
  is_repair: 1,
  is_observation: 0,
  is_review: 0,
  notes: '',
  price_id: item.prices[0]?.id ?? 0,
  price: decimal(item.prices[0]?.price ?? 0),
  quantity: 1,
  mechanics: [],
  ...flags,
});

/** What a price holds without its taxes. */
export const netOf = (price: number, taxes: readonly OrderLineTax[], apply: unknown): number =>
  Number(removeTaxesList(price, taxes, whole(apply)));

/** An amount to the cent, as a text. */
export const inCents = (amount: number): string => cents(amount).toFixed(2);

export function jobAmounts({ price, quantity, item }: StoredJob) {
  const total = price * quantity;
  return {
    price: inCents(price),
    price_iva: inCents(netOf(total, item.tax_list ?? [], item.apply_iva)),
    total: inCents(total),
  };
}

/** The job's own state follows from its mechanics'. */
export function jobStatus({ mechanics }: StoredJob): number {
  const { STATUS_PENDING, STATUS_WORKING, STATUS_FINALIZED } = WorkshopConstants;
  if (mechanics.length && mechanics.every(({ status_id }) => status_id === STATUS_FINALIZED)) return STATUS_FINALIZED;
  return mechanics.some(({ status_id }) => status_id !== STATUS_PENDING) ? STATUS_WORKING : STATUS_PENDING;
}
