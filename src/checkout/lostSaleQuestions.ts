import { decimal } from '../api/answers';
import type { SaleRow } from '../api/salesHistory';
import { currencyFormat } from '../core/money';
import { choose } from '../platform/dialogs';
import { type Goods, sameGoods, shareGoods, without } from './goods';

const describe = (sale: SaleRow): string => {
  const goods = (sale.sale_product_list ?? []).map(({ name, quantity }) => `${decimal(quantity)} × ${name}`);
  const shown = goods.length > 4 ? [...goods.slice(0, 3), `${goods.length - 3} ítems más`] : goods;
  const customer = sale.client_name?.trim() ? `, ${sale.client_name.trim()}` : '';
  const total = `${sale.currency} ${currencyFormat(sale.sale_total)}`;
  return `Factura No. ${sale.sale_invoice_number}, ${sale.sale_date}${customer}, por ${total}: ${shown.join(', ')}.`;
};

/** What the cart has of the registered sale, and what becomes of it: it may not be the one that was sent. */
function wordsFor(sold: readonly Goods[], cart: readonly Goods[]): [now: string, no: string, yes: string] {
  if (sameGoods(sold, cart)) return ['¿Es esta misma venta?', 'No, facturar otra', 'Sí, es la misma'];
  if (!shareGoods(sold, cart)) {
    return [
      'El carrito no tiene nada de esa factura. ¿Es del mismo cliente?',
      'No, facturar el carrito',
      'Sí, terminarla primero',
    ];
  }
  return without(cart, sold).length > 0
    ? [
        'El carrito ha cambiado desde entonces. ¿Es esta misma venta?',
        'No, facturar todo el carrito',
        'Sí, dejar solo lo agregado',
      ]
    : [
        'El carrito tiene menos que esa factura. ¿Es esta misma venta?',
        'No, facturar el carrito',
        'Sí, queda como se registró',
      ];
}

export async function isSameSale(sale: SaleRow, sold: readonly Goods[], cart: readonly Goods[]): Promise<boolean> {
  const [now, no, yes] = wordsFor(sold, cart);
  const answer = await choose(
    '¡La venta anterior sí quedó registrada!',
    `${describe(sale)}\n\nSe perdió la conexión al facturarla. ${now}`,
    [{ label: no, kind: 'cancel' }, { label: yes }],
  );
  return answer === 1;
}

/** True when the cashier will void the first one. */
export async function askForVoid(twin: SaleRow, billed: SaleRow | undefined, wasLost: boolean): Promise<boolean> {
  const number = billed?.sale_invoice_number;
  const why = !wasLost
    ? `La No. ${number} es igual y del mismo momento.`
    : `Se había perdido la conexión al facturarla.${billed ? ` Después se facturó la No. ${number}.` : ''}`;
  const answer = await choose(
    '¡Una venta pudo quedar registrada dos veces!',
    `${describe(twin)}\n\n${why} Otra caja pudo haber vendido lo mismo: solo si es del mismo cliente y lo llevó una ` +
      `vez, anule la factura No. ${twin.sale_invoice_number}.`,
    [{ label: 'No, es otra venta' }, { label: 'Entendido, la anularé', kind: 'cancel' }],
  );
  return answer === 1;
}
