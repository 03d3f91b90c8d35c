/*
 * Keeps the brands and their models for every company of a shop, and answers each change with the
 * company's full list and whether the change was made. The lists are filled from the seeds at
 * first use and then edited in place, so `save` and `remove` must be given the stored arrays, not
 * filtered copies.
 */
import { whole } from '../src/api/answers';
import type { Brand, BrandModel } from '../src/api/brand';
import type { Shop } from './records';
import type { Body, Routes } from './route';
import { contains } from './search';
import { BRANDS } from './seeds/brands';

/**
 * All companies share one list, and this field tells their brands apart.
 */
type Stored = Brand & { company_id: number };

const shops = new WeakMap<Shop, Stored[]>();

/** The brands of all companies; each begins with the same ones. */
export function brandsOf(shop: Shop): Stored[] {
  const known = shops.get(shop);
  if (known) return known;
  // Called anew for each company, so equal names get ids of their own and renaming one leaves the
  // others alone.
  const row = (name: string) => ({ id: shop.nextId(), name });
  const brands = shop.companies.flatMap(({ id }) =>
    BRANDS.map(([name, models]) => ({ ...row(name), company_id: id, models: models.map(row) })),
  );
  shops.set(shop, brands);
  return brands;
}

/**
 * The array is new but its brands are the stored ones: a model pushed into `models` lasts, a brand
 * pushed here would not.
 */
const ofCompany = (shop: Shop, company_id: unknown): Stored[] =>
  brandsOf(shop).filter((brand) => brand.company_id === whole(company_id));

const answer = (state: boolean, { company_id }: Body, shop: Shop) => ({ state, brands: ofCompany(shop, company_id) });

/** Renames the entry, or adds one. */
function save<Row extends BrandModel>(list: Row[], body: Body, make: (row: BrandModel) => Row, shop: Shop): boolean {
  const name = String(body.name ?? '').trim();
  const known = list.find(({ id }) => id === whole(body.id));
  // Id 0 asks for a new entry. Any other id must exist, so an entry deleted meanwhile isn't added
  // again by renaming it.
  if (!name || (!known && whole(body.id) !== 0)) return false;
  if (known) known.name = name;
  else list.push(make({ id: shop.nextId(), name }));
  return true;
}

function remove(list: BrandModel[], wanted: unknown): boolean {
  const position = list.findIndex(({ id }) => id === whole(wanted));
  if (position >= 0) list.splice(position, 1);
  return position >= 0;
}

export const brand: Routes = {
  signedIn: {
    'brand/getBrands': ({ company_id, search }, shop) =>
      ofCompany(shop, company_id).filter(({ name, models }) =>
        contains(search, name, ...models.map((model) => model.name)),
      ),
    'brand/addBrand': (body, shop) =>
      answer(
        save(brandsOf(shop), body, (row) => ({ ...row, company_id: whole(body.company_id), models: [] }), shop),
        body,
        shop,
      ),
    'brand/addModel'(body, shop) {
      const parent = ofCompany(shop, body.company_id).find(({ id }) => id === whole(body.brand_id));
      return answer(!!parent && save(parent.models, body, (row) => row, shop), body, shop);
    },
    'brand/deleteBrand': (body, shop) => answer(remove(brandsOf(shop), body.brand_id), body, shop),
    'brand/deleteModel': (body, shop) =>
      answer(
        ofCompany(shop, body.company_id).some(({ models }) => remove(models, body.model_id)),
        body,
        shop,
      ),
  },
};
