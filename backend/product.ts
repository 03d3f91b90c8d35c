/*
 * Reads products, services, combos and cabys codes out of the shop record, mostly as searches
 * within one company that are cut into pages. One helper settles which products count and another
 * makes the text filter; handlers chain them and page last. A single handler changes something: it
 * gives a product its cabys entry.
 */
import { isSet, whole } from '../src/api/answers';
import type { Shop, StoredProduct } from './records';
import type { Routes } from './route';
import { contains, page } from './search';
import { TAX_RATES, TAXES, UNITS } from './seeds/catalogue';

/**
 * The catalogue's own product list uses this length as well, so a change here reaches both
 * screens.
 */
export const PAGE = 50;

/** What a company can bill: its own products, or those of every company when its settings say so. */
export const sellable = (shop: Shop, company_id: unknown, others: unknown = 0): StoredProduct[] =>
  isSet(others) ? shop.products : shop.products.filter((product) => product.company_id === whole(company_id));

/**
 * Takes the search first and returns the test, so that one filter serves products and combos
 * alike.
 */
const matches = (search: unknown) => (product: Pick<StoredProduct, 'name' | 'code' | 'bar_code'>) =>
  contains(search, product.name, product.code, product.bar_code);

const taxes = { tax_list: TAXES, tax_rate_list: TAX_RATES };

export const product: Routes = {
  signedIn: {
    'product/getProductsPosIndex'({ company_id }, shop) {
      // A company may have no settings. Spreading undefined then adds nothing, and the undefined
      // flag falls back on the default 0, which means its own products only.
      const setting = shop.settings.get(whole(company_id));
      return {
        setting: { ...setting, allow_negative_products: setting?.allow_sale_negative_products },
        products: page(sellable(shop, company_id, setting?.allow_bill_product_other_company), 0, PAGE),
      };
    },
    'product/getProductsPos'({ search, company_id, page: number, items, allow_bill_product_other_company }, shop) {
      // Filtering comes before paging, so that a page is filled with matches and not with what is
      // left of fifty unfiltered rows.
      const found = sellable(shop, company_id, allow_bill_product_other_company).filter(matches(search));
      return {
        categories: shop.categories.filter((category) => category.company_id === whole(company_id)),
        products: page(found, number, whole(items)),
      };
    },
    'product/getProductByBarcodePos': ({ company_id, allow_bill_product_other_company, barcode }, shop) =>
      sellable(shop, company_id, allow_bill_product_other_company).find(
        ({ bar_code }) => bar_code !== '' && bar_code === barcode,
      ) ?? {},
    'product/getServicePos': ({ search, company_id, page: number, items }, shop) =>
      page(
        sellable(shop, company_id)
          .filter(({ is_service }) => isSet(is_service))
          .filter(matches(search)),
        number,
        whole(items),
      ),
    'product/getProductsByCategory': ({ search, company_id, sub_category_id }, shop) =>
      sellable(shop, company_id)
        .filter((item) => item.sub_category_id === whole(sub_category_id))
        .filter(matches(search)),
    'product/getQuickProductInfo': () => ({ unit_type: UNITS, taxes }),
    'combo/getCombos': ({ company_id, search, page: number, items }, shop) =>
      page(
        shop.combos.filter((combo) => combo.company_id === whole(company_id)).filter(matches(search)),
        number,
        whole(items),
      ),
    'cabys/getCabysCode': ({ search, page: number, items }, shop) =>
      page(
        shop.cabys.filter(({ code, name }) => contains(search, code, name)),
        number,
        whole(items),
      ),
    'cabys/addCabysCode'({ product_id, cabys_code }, shop) {
      const item = shop.products.find(({ id }) => id === whole(product_id));
      const cabys = shop.cabys.find(({ code }) => code === cabys_code);
      // Both the product and the code have to exist; otherwise the product stays as it was.
      if (!item || !cabys) return 0;
      // The product points to the catalogue's own entry, not to a copy of it.
      item.cabys = cabys;
      return 1;
    },
  },
};
