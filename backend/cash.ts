import { decimal, whole } from '../src/api/answers';
import type { Routes } from './server';
import type { Shop } from './shop';

export const registerOf = (shop: Shop, company_id: unknown) =>
  shop.registers.find((register) => register.company_id === whole(company_id));

export const cash: Routes = {
  signedIn: {
    'cash/getCashStatus': ({ company_id }, shop) => registerOf(shop, company_id) ?? {},
    'cash/openCash'({ company_id, open_balance }, shop, user) {
      const register = registerOf(shop, company_id);
      if (!register || whole(register.state) !== 1 || Number.isNaN(decimal(open_balance))) return 0;
      Object.assign(register, { state: 0, last_cashier: user.name });
      return 1;
    },
    'cash/closePosCash'({ company_id, next_balance }, shop, user) {
      const register = registerOf(shop, company_id);
      if (!register || whole(register.state) === 1) return 0;
      Object.assign(register, { state: 1, last_cashier: user.name, closure_balance: next_balance });
      return 1;
    },
  },
};
