/*
 * Answers requests on a company's categories and their sub-categories, working directly on the
 * lists held by the shop. One save and one remove serve both levels, since a handler passes either
 * shop.categories or the sub-category list of a parent. Changes end in answer, which reads the
 * company's list after the change has been made.
 */
import { whole } from '../src/api/answers';
import type { Category, SubCategory } from '../src/api/pos';
import { keepPicture } from './pictures';
import type { Shop } from './records';
import type { Body, Routes } from './route';
import { contains } from './search';

/** The company's own; "Combos" is no category that anybody keeps. */
const ofCompany = (shop: Shop, company_id: unknown): Category[] =>
  shop.categories.filter((category) => category.company_id === whole(company_id) && category.id > 0);

const answer = (state: boolean, { company_id }: Body, shop: Shop) => ({
  state,
  categories: ofCompany(shop, company_id),
});

/** Corrects the entry of a list, or adds one. */
function save<Item extends SubCategory>(list: SubCategory[], body: Body, shop: Shop, more?: Partial<Item>): boolean {
  const name = String(body.name ?? '').trim();
  const isNew = whole(body.id) === 0;
  // "Combos" has the number 0, which asks for a new one here.
  const known = isNew ? undefined : list.find(({ id }) => id === whole(body.id));
  // A blank name, or a number other than 0 that matches nothing, is refused before keepPicture is
  // called.
  if (!name || (!known && !isNew)) return false;
  const fields = { name, photo_url: keepPicture(shop, 'categoria', body.photo_url, body.old_photo) };
  // Changed in place, so a renamed category keeps its sub_categories and company_id; those come in
  // through more, and only for a new entry.
  if (known) Object.assign(known, fields);
  else list.push({ id: shop.nextId(), ...fields, ...more } as Item);
  return true;
}

function remove(list: SubCategory[], wanted: unknown): boolean {
  const position = list.findIndex(({ id }) => id === whole(wanted));
  if (position >= 0) list.splice(position, 1);
  return position >= 0;
}

/**
 * When a sub-category is deleted, some tries the company's categories in turn and stops at the
 * first one from which remove took an entry.
 */
export const category: Routes = {
  signedIn: {
    'category/getCategories': ({ company_id, search }, shop) =>
      ofCompany(shop, company_id).filter(({ name, sub_categories = [] }) =>
        contains(search, name, ...sub_categories.map((sub) => sub.name)),
      ),
    'category/addCategory': (body, shop) =>
      answer(
        save<Category>(shop.categories, body, shop, { company_id: whole(body.company_id), sub_categories: [] }),
        body,
        shop,
      ),
    'category/addSubCategory'(body, shop) {
      const parent = ofCompany(shop, body.company_id).find(({ id }) => id === whole(body.category_id));
      if (!parent) return answer(false, body, shop);
      // The list must hang on the parent before save pushes to it, or the added entry would be
      // lost.
      parent.sub_categories ??= [];
      return answer(save(parent.sub_categories, body, shop), body, shop);
    },
    'category/deleteCategory': (body, shop) => answer(remove(shop.categories, body.category_id), body, shop),
    'category/deleteSubCategory': (body, shop) =>
      answer(
        ofCompany(shop, body.company_id).some(({ sub_categories = [] }) =>
          remove(sub_categories, body.sub_category_id),
        ),
        body,
        shop,
      ),
  },
};
