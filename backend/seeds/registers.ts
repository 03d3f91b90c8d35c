import { getDate } from '../../src/core/dates';
import { newRegister } from '../cash';
import type { Shop } from '../records';

/** The first company has begun its day, with today's sales; the second one is still closed. */
export function addRegister(shop: Shop, company_id: number): void {
  const today = shop.sales.find((sale) => sale.company_id === company_id && sale.date >= getDate());
  shop.registers.push({
    ...newRegister(shop, company_id, 'Caja principal'),
    // As the history has it.
    id: company_id,
    state: company_id === 1 ? 2 : 1,
    date: `${getDate()} 00:00:00`,
    since: (today?.id ?? shop.nextId()) - 1,
    open_balance: 75000,
    closure_balance: '75000.00',
    last_cashier: 'Luis Vargas Solís',
    user_id: company_id === 1 ? 2 : null,
  });
}
