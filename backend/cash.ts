import { whole } from '../src/api/answers';
import type { Routes } from './server';
import type { Shop } from './shop';

export const registerOf = (shop: Shop, company_id: unknown) =>
  shop.registers.find((register) => register.company_id === whole(company_id));

export const cash: Routes = {
  signedIn: { 'cash/getCashStatus': ({ company_id }, shop) => registerOf(shop, company_id) ?? {} },
};
