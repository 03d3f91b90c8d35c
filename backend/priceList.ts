/*
 * Answers the app's requests about a company's price lists, working directly on the arrays in the
 * shop record. Activating and deleting find a list through its company, while saving goes by the
 * id alone. Each change replies with a state flag and the company's lists as they stand
 * afterwards.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { PriceListForm, PriceListRow } from '../src/api/priceList';
import type { Shop } from './records';
import type { Body, Routes } from './route';

export const companyLists = (shop: Shop, company_id: unknown): PriceListRow[] =>
  shop.price_lists.filter((list) => list.company_id === whole(company_id));

const answer = (done: boolean, { company_id }: Body, shop: Shop) => ({
  state: done ? 1 : 0,
  list: companyLists(shop, company_id),
});

/**
 * The list has to belong to the company named in the same request; otherwise nothing is found and
 * the answer's state is 0.
 */
const wanted = ({ id, company_id }: Body, shop: Shop): PriceListRow | undefined =>
  companyLists(shop, company_id).find((list) => list.id === whole(id));

function save(form: PriceListForm, shop: Shop): boolean {
  const known = shop.price_lists.find(({ id }) => id === form.id);
  // An empty percent becomes NaN and is refused below; a list that doesn't go by percent gets 0
  // whatever was sent.
  const percent = form.apply_percent ? Number(form.percent || Number.NaN) : 0;
  // Exactly one of value and percent has to be chosen, so two equal flags are refused.
  if (!form.name || Number.isNaN(percent) || form.apply_value === form.apply_percent) return false;
  if (!known && form.id !== 0) return false;
  const fields = { ...form, percent: percent.toFixed(2) };
  if (known) Object.assign(known, fields);
  else shop.price_lists.push({ ...fields, id: shop.nextId(), is_enable: 1 });
  return true;
}

export const priceList: Routes = {
  signedIn: {
    'priceList/index'(_body, shop, user) {
      const companies = shop.companies.filter(({ id }) => user.companies.includes(id));
      return { companies, list: companyLists(shop, companies[0]?.id) };
    },
    'priceList/getPriceList': ({ company_id }, shop) => companyLists(shop, company_id),
    'priceList/addPriceList': (body, shop) => answer(save(body as unknown as PriceListForm, shop), body, shop),
    'priceList/activatePriceList'(body, shop) {
      const list = wanted(body, shop);
      if (list) list.is_enable = isSet(list.is_enable) ? 0 : 1;
      return answer(!!list, body, shop);
    },
    'priceList/deletePriceList'(body, shop) {
      const list = wanted(body, shop);
      if (list) shop.price_lists.splice(shop.price_lists.indexOf(list), 1);
      // When no list was found, list?.id is undefined and every product keeps its prices.
      for (const product of shop.products) {
        product.price_list = product.price_list.filter(({ id }) => decimal(id) !== list?.id);
      }
      return answer(!!list, body, shop);
    },
  },
};
