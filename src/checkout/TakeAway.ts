import { compareStructural, makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asRecord, decimal, isNone, isSet } from '../api/answers';
import { SaleOrigin } from '../api/codes';
import { getTakeAwayOrder, type RestaurantOrder } from '../api/table';
import { reportFailure } from '../core/failure';
import { toast, waiting } from '../platform/dialogs';
import type { PaidDocument, SaleCheckout } from '../sale/CheckoutRequest';
import { customerOfOrder, lineOfOrder, tellClosed, termsOf } from '../sale/documentLines';

/** What the sale screen hands over to bill a take-away order that it has just created. */
export interface TakeAwayRequest
  extends Pick<
    SaleCheckout,
    | 'company'
    | 'setting'
    | 'cash'
    | 'printer'
    | 'economic_activity'
    | 'currencies'
    | 'currency_index'
    | 'rates'
    | 'exoneration'
    | 'close'
    | 'closePayInvoice'
  > {
  order_id: number;
  /** What doesn't come with the order. */
  terms: Pick<SaleCheckout['terms'], 'price_list' | 'exoneration_percent' | 'country_id'>;
}

/** The order comes from the back end: the cart was emptied when it was created. */
export class TakeAway {
  /** Null until the order is here. */
  checkout: SaleCheckout | null = null;
  /** The order did not come, and nothing is on its way. */
  failed = false;

  constructor(readonly request: TakeAwayRequest) {
    makeAutoObservable(this, { request: false, checkout: observableRef }, { autoBind: true });
  }

  async load(): Promise<void> {
    const { order_id, company } = this.request;
    this.failed = false;
    try {
      const order = asRecord<RestaurantOrder>(await getTakeAwayOrder(order_id, company.id));
      if (isNone(order)) toast.danger('¡Error al cargar la ordern!', 'Intente nuevamente');
      else {
        runInAction(() => {
          this.checkout = checkoutOf(this.request, order);
        });
      }
    } catch (error) {
      reportFailure(error);
    }
    runInAction(() => {
      this.failed = this.checkout === null;
    });
  }
}

const unitsOf = ({ products = [] }: Partial<RestaurantOrder>): string =>
  products.map(({ id, quick_product_id, quantity }) => [id, quick_product_id, decimal(quantity)].join()).join(' ');

/**
 * Tells right before the payment whether the order still is what is being paid: others may add to it, or bill it. One
 * that is gone after a first try may have been billed by that.
 */
function watch(company_id: number, order: RestaurantOrder): PaidDocument {
  const isCurrent = async (again = false) => {
    const now = asRecord<Partial<RestaurantOrder>>(
      await waiting('Revisando la orden', () => getTakeAwayOrder(order.order_id, company_id)),
    );
    const isSame = unitsOf(now) === unitsOf(order) && compareStructural(termsOf(now), termsOf(order));
    if (isNone(now) ? again : isSame) return true;
    if (isNone(now)) tellClosed();
    else toast.warning('¡La orden ha cambiado!', 'Vuelva atrás y búsquela en "Llevar"', 6000);
    return false;
  };
  return { isCurrent, isStillOpen: isCurrent };
}

function checkoutOf(
  { order_id: _id, terms, exoneration, ...shared }: TakeAwayRequest,
  order: RestaurantOrder,
): SaleCheckout {
  const symbol = shared.currencies[shared.currency_index]?.symbol ?? '';
  const discount = decimal(order.discount_percent) || 0;
  return {
    ...shared,
    pay_type: 1,
    customer: customerOfOrder(order),
    product_list: order.products.map((line) => lineOfOrder(line, symbol)),
    terms: {
      ...terms,
      general_discount: discount > 0 ? discount : null,
      service_charge: isSet(order.apply_service_tax) ? shared.setting.percent_service_tax : null,
    },
    exoneration: { ...exoneration, apply_exoneration: isSet(exoneration.apply_exoneration) },
    document_currency: null,
    is_order: 1,
    sale_from_id: SaleOrigin.RESTAURANT_ORDER,
    sale_from_order_id: order.order_id,
    separated: false,
    ...watch(shared.company.id, order),
    // The checkout keeps what is chosen in it: the next order starts afresh.
    selectCustomer: () => undefined,
    setCurrency: () => undefined,
  };
}
