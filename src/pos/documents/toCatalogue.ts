import { runInAction } from 'mobx';
import { positionOf } from '../../core/positions';
import { isIOS } from '../../platform/device';
import { type Choice, choose } from '../../platform/dialogs';
import type { Sale } from '../../sale/Sale';
import { KINDS } from './kinds';

const ADD: Choice = { label: 'Agregar Productos' };
const BILL: Choice = { label: 'Continuar Facturando', kind: 'cancel' };
const STAY: Choice = { label: 'Cancelar', kind: 'cancel' };

/**
 * From the documents to the catalogue, whose prices are in base currency: so are the lines of the cart from then on.
 * Goods are added to a proforma, or it is sold without it. False when the cashier stays.
 */
export async function toCatalogue({ cart, money }: Sale): Promise<boolean> {
  const { origin } = cart;
  if (origin?.sale_from !== KINDS.proforms.sale_from) {
    cart.toBaseCurrency();
    return true;
  }
  const choices = isIOS ? [ADD, BILL, STAY] : [STAY, BILL, ADD];
  const chosen =
    choices[
      await choose(
        '¿Desea agregar productos a la proforma?',
        'Si desea agregar productos la proforma se actualizará de acuerdo al tipo de cambio actual',
        choices,
      )
    ];
  // Meanwhile another document can have come.
  if (chosen === STAY || cart.origin !== origin) return false;
  runInAction(() => {
    cart.toBaseCurrency(chosen === ADD ? origin.currency?.exchange_rate : undefined);
    const position = positionOf(money.currencies, origin.currency?.id);
    if (chosen === BILL) cart.forgetDocument();
    else if (position !== null) money.selectForCart(position);
  });
  return true;
}
