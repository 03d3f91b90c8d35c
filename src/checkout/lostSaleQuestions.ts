import { decimal } from '../api/answers';
import type { SaleRow } from '../api/salesHistory';
import { currencyFormat } from '../core/money';
import { choose } from '../platform/dialogs';

const describe = (sale: SaleRow): string => {
  const goods = (sale.sale_product_list ?? []).map(({ name, quantity }) => `${decimal(quantity)} × ${name}`);
  const shown = goods.length > 4 ? [...goods.slice(0, 3), `${goods.length - 3} ítems más`] : goods;
  const customer = sale.client_name?.trim() ? `, ${sale.client_name.trim()}` : '';
  const total = `${sale.currency} ${currencyFormat(sale.sale_total)}`;
  return `Factura No. ${sale.sale_invoice_number}, ${sale.sale_date}${customer}, por ${total}: ${shown.join(', ')}.`;
};

/** Says what will happen to the cart that is there now: it may not be the one that was sent. */
export async function isSameSale(sale: SaleRow, changed: boolean, added: boolean): Promise<boolean> {
  const [now, no, yes] = !changed
    ? ['', 'No, facturar otra', 'Sí, es la misma']
    : added
      ? ['El carrito ha cambiado desde entonces. ', 'No, facturar todo el carrito', 'Sí, dejar solo lo agregado']
      : ['El carrito tiene menos que esa factura. ', 'No, facturar el carrito', 'Sí, queda como se registró'];
  const answer = await choose(
    '¡La venta anterior sí quedó registrada!',
    `${describe(sale)}\n\nSe perdió la conexión al facturarla. ${now}¿Es esta misma venta?`,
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
    `${describe(twin)}\n\n${why} Si el cliente llevó eso una sola vez, anule la factura No. ${twin.sale_invoice_number}.`,
    [{ label: 'No, es otra venta', kind: 'cancel' }, { label: 'Entendido, la anularé' }],
  );
  return answer === 1;
}
