/*
 * Turns the repairs and products on a workshop order into a document that waits at the register,
 * and closes the order once that document is gone. keepBill builds the document from linesOf and
 * lineOf and stores it under the order's own id. The flag work.atRegister ties the two together:
 * set while the document is missing, it means that the order was paid. Whoever removes a document
 * for another reason has to clear the flag too, as keepBill and cancelOrder do.
 */
import { decimal, whole } from '../../src/api/answers';
import type { SaleLine, SelectedTax } from '../../src/api/pos';
import { WorkshopConstants } from '../../src/api/workshop/constants';
import type { OrderLineTax } from '../../src/api/workshop/records';
import { catalogueLine, quickLine, withQuantity } from '../../src/sale/lines';
import type { Shop, StoredOrder } from '../records';
import { TAX_RATES, TAXES } from '../seeds/catalogue';
import { netOf, orderOf } from './garage';

/**
 * The first seeded tax and rate fill in the fields when an id is unknown; the names and the
 * percent come from the order's line, even where the catalogue says otherwise.
 */
const selected = ({ tax_id, tax_rate_id, percent, tax_name, tax_rate_name }: OrderLineTax): SelectedTax => ({
  tax: { ...TAXES[0], ...TAXES.find(({ id }) => id === whole(tax_id)), name: tax_name },
  tax_rate: { ...TAX_RATES[0], ...TAX_RATES.find(({ id }) => id === whole(tax_rate_id)), name: tax_rate_name, percent },
});

interface Sold {
  name: string;
  quantity: unknown;
  /** Of one, with the taxes where they apply. */
  price: unknown;
  apply_iva: unknown;
  taxes: OrderLineTax[];
}

function lineOf(shop: Shop, order: StoredOrder, sold: Sold, count: number, product_id = 0): SaleLine {
  const place = { count, currency: '₡' };
  const product = shop.products.find(({ id }) => id === product_id);
  // A line with an empty tax list counts as untaxed, whatever its flag says.
  const applies = whole(sold.apply_iva) === 1 && sold.taxes.length > 0;
  const real_price = decimal(sold.price) || 0;
  const values = {
    name: sold.name,
    price: netOf(real_price, sold.taxes, sold.apply_iva),
    real_price,
    apply_iva: applies ? (1 as const) : (0 as const),
    selected_taxes: applies ? sold.taxes.map(selected) : [],
  };
  const cabys_code = product?.cabys?.code ?? shop.cabys.find(({ code }) => code.startsWith('8'))?.code ?? '';
  const item = { ...values, quantity: 1, observation: '', cabys_code };
  const line = product ? catalogueLine(product, place) : quickLine(item, order.company_id, place);
  // The values go in last so that the order's price, name and taxes win over the catalogue's; the
  // quantity follows, since withQuantity works on the finished line.
  return withQuantity({ ...line, ...values, cabys_code }, decimal(sold.quantity) || 0);
}

/** What the customer pays for: the repairs, not what was only observed, and all that was used. */
function linesOf(shop: Shop, order: StoredOrder): SaleLine[] {
  const { jobs, products } = order.work;
  const repairs = jobs.filter(({ is_repair }) => is_repair);
  return [
    ...repairs.map(({ item, price, quantity }, position) => ({
      ...lineOf(
        shop,
        order,
        { name: item.name, quantity, price, apply_iva: item.apply_iva, taxes: item.tax_list ?? [] },
        position + 1,
      ),
      is_service: 1,
    })),
    ...products.map((product, position) =>
      lineOf(shop, order, { ...product, taxes: product.tax_list ?? [] }, repairs.length + position + 1, product.id),
    ),
  ];
}

/** An order that is ready waits at the register with what stands on it now; after it was billed it is over. */
export function keepBill(shop: Shop, order: StoredOrder): void {
  const { STEP_GENERATE_INVOICE } = WorkshopConstants;
  const known = shop.documents.find(({ kind, id }) => kind === 'repair_orders' && id === order.id);
  // Off the billing step the document is withdrawn and the flag cleared; a flag left set would
  // make the order look paid when it comes back to this step.
  if (order.current_step !== STEP_GENERATE_INVOICE) {
    if (known) shop.documents.splice(shop.documents.indexOf(known), 1);
    order.work.atRegister = false;
    return;
  }
  // Paid already: what comes later brings no second bill.
  if (!known && order.work.atRegister) return void closeBilled(shop);
  order.work.atRegister = true;
  const { client, vehicle } = order;
  const document = {
    id: order.id,
    company_id: order.company_id,
    kind: 'repair_orders' as const,
    date: order.created_at,
    user_id: order.user_id,
    client_id: client.id ?? null,
    client_name: client.name ?? null,
    discount_percent: 0,
    apply_service_tax: 0,
    currency_id: 29,
    lines: linesOf(shop, order),
    about: {
      order_number: String(order.order_number),
      brand: vehicle.brand_name ?? '',
      model: vehicle.model_name ?? '',
      style: vehicle.style_name ?? '',
      year: String(vehicle.year || ''),
      plaque: vehicle.plaque ?? '',
      color: vehicle.code_color ?? '#eceff1',
    },
  };
  // Overwriting in place refreshes a waiting bill without adding a second one for the same order.
  if (known) Object.assign(known, document);
  else shop.documents.push(document);
}

/** Orders whose bill is no longer waiting have been paid. */
export function closeBilled(shop: Shop): void {
  const { STEP_FINALIZED, ORDER_STATUS_FINISHED } = WorkshopConstants;
  for (const order of shop.garage.orders) {
    if (!order.work.atRegister) continue;
    if (shop.documents.some(({ kind, id }) => kind === 'repair_orders' && id === order.id)) continue;
    Object.assign(order, { current_step: STEP_FINALIZED, status_id: ORDER_STATUS_FINISHED });
    order.work.atRegister = false;
  }
}

/** The register will not bill it. */
export function cancelOrder(shop: Shop, wanted: unknown): void {
  const order = orderOf(shop, wanted);
  if (!order) return;
  order.status_id = WorkshopConstants.ORDER_STATUS_CANCELLED;
  // Without this the next closeBilled would find the flag but no document and mark the order as
  // finished.
  order.work.atRegister = false;
}
