import { decimal } from '../api/answers';
import { isOnCredit } from '../api/codes';
import type { Value } from '../api/pos';
import type { SaleRow } from '../api/salesHistory';
import { currencyFormat } from '../core/money';
import { textOf } from '../core/shown';
import { choose, toast } from '../platform/dialogs';
import { changesSince, type Facts } from './facts';
import { type Goods, sameGoods, shareGoods, without } from './goods';

const describe = (sale: SaleRow): string => {
  const goods = (sale.sale_product_list ?? []).map(({ name, quantity }) => `${decimal(quantity)} × ${textOf(name)}`);
  const shown = goods.length > 4 ? [...goods.slice(0, 3), `${goods.length - 3} ítems más`] : goods;
  const customer = sale.client_name?.trim() || 'sin cliente';
  const terms = isOnCredit(sale.sale_payment_type_id) ? 'a crédito' : 'de contado';
  const total = `${sale.currency} ${currencyFormat(sale.sale_total)}`;
  const head = `Factura No. ${sale.sale_invoice_number}, ${sale.sale_date}, ${customer}`;
  return `${head}, ${terms}, por ${total}: ${shown.join(', ')}.`;
};

const AS_IT_IS = 'Sí, queda como se registró';

/** What the cart has of the registered sale, and what becomes of it: it may not be the one that was sent. */
function wordsFor(
  sold: readonly Goods[],
  cart: readonly Goods[],
  corrected: boolean,
): [now: string, no: string, yes: string] {
  if (sameGoods(sold, cart))
    return ['¿Es esta misma venta?', 'No, facturar otra', corrected ? AS_IT_IS : 'Sí, es la misma'];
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
    : ['El carrito tiene menos que esa factura. ¿Es esta misma venta?', 'No, facturar el carrito', AS_IT_IS];
}

export const STAYS_AS_SENT: [title: string, text: string] = [
  '¡La factura quedó como se envió!',
  'Para corregirla, anúlela en el histórico y hágala de nuevo',
];

/** A sale as it was sent, or as it is paid now. */
interface Version {
  goods: readonly Goods[];
  facts: Facts;
}

/** The cashier knows before he answers what the sale stays like: nothing of what was corrected since is in it. */
export async function isSameSale(
  sale: SaleRow,
  /** All tries that may be the registered one. */
  sent: readonly Version[],
  { goods: cart, facts }: Version,
  /** It may as well be another till's. */
  inDoubt: boolean,
): Promise<boolean> {
  const [{ goods }] = sent;
  // Other goods have another total.
  const { Total, ...others } = facts;
  const now = sameGoods(goods, cart) ? facts : others;
  const tries = shareGoods(goods, cart) ? sent.map((version) => version.facts) : [];
  const corrections = changesSince(tries, now);
  const corrected = corrections.length > 0;
  const [question, no, yes] = wordsFor(goods, cart, corrected);
  const asSent = corrected ? `Se envió con otros datos:\n${corrections.join('\n')}\n` : '';
  const [title, why] = inDoubt
    ? [
        '¡La venta anterior pudo quedar registrada!',
        'Se perdió la conexión al facturar. Otra caja pudo haber vendido lo mismo.',
      ]
    : ['¡La venta anterior sí quedó registrada!', 'Se perdió la conexión al facturarla.'];
  const answer = await choose(title, `${describe(sale)}\n\n${why} ${asSent}${question}`, [
    { label: no, kind: 'cancel' },
    { label: yes },
  ]);
  if (answer === 1 && corrected) toast.warning(...STAYS_AS_SENT, 8000);
  return answer === 1;
}

/** True when the cashier will void the first one. `billed` is the number of the second. */
export async function askForVoid(twin: SaleRow, billed: Value | undefined, wasLost: boolean): Promise<boolean> {
  const why = !wasLost
    ? `La No. ${billed} es igual y del mismo momento.`
    : `Se había perdido la conexión al facturarla.${billed ? ` Después se facturó la No. ${billed}.` : ''}`;
  const answer = await choose(
    '¡Una venta pudo quedar registrada dos veces!',
    `${describe(twin)}\n\n${why} Otra caja pudo haber vendido lo mismo: solo si es del mismo cliente y lo llevó una ` +
      `vez, anule la factura No. ${twin.sale_invoice_number}.`,
    [{ label: 'No, es otra venta' }, { label: 'Entendido, la anularé', kind: 'cancel' }],
  );
  return answer === 1;
}
