/*
 * Builds the two catalogues that a picker can page through: services alone, or products together
 * with services. Each is a set of texts and functions closed over the selling company. The first
 * asks for every page in the same way, while the second must have the company's settings before it
 * can ask for a page, and keeps them for its later calls and for the question about codes.
 */
import { asList, asRecord, whole } from '../../api/answers';
import type { Product } from '../../api/pos';
import { getProductsPos, getProductsPosIndex, getServicePos, type RepairSetting } from '../../api/product';
import type { Company } from '../../api/session';
import { AppConfig, COSTA_RICA } from '../../core/config';
import { reportsToHacienda } from '../../core/hacienda';

export type Seller = Pick<Company, 'id' | 'country_id'>;

/** What a picker offers of a company's catalogue, and its words for that. */
export interface Offer {
  title: string;
  empty: string;
  lastPage: string;
  /** Asked about an item that lacks the CABYS code it needs. */
  noCode: string;
  needsCode: () => boolean;
  load: (search: string, page: number) => Promise<Product[]>;
}

export const services = (company: Seller): Offer => ({
  title: 'Servicios',
  empty: 'No hay Servicios que mostrar',
  lastPage: '¡No hay mas services que mostrar!',
  noCode: '¡Este servicio no posee código cabys!',
  needsCode: () => whole(company.country_id) === COSTA_RICA,
  load: async (search, page) => asList<Product>(await getServicePos(search, company.id, page)),
});

/** The first page comes with the settings that the others are asked for with. */
export function productsAndServices(company: Seller): Offer {
  let setting: RepairSetting | undefined;
  return {
    title: 'Productos y Servicios',
    empty: 'No hay productos que mostrar',
    lastPage: '¡No hay mas productos que mostrar!',
    noCode: '¡Este ítem no posee código cabys!',
    // Reads the settings at the moment of the call, so before the first successful load it judges
    // without them.
    needsCode: () => reportsToHacienda(company, setting),
    async load(search, page) {
      if (!setting) {
        const first = asRecord<{ setting: RepairSetting; products: Product[] }>(
          await getProductsPosIndex(company.id),
          'setting',
        );
        // Set only once the answer is there: when the request rejects, the next load asks for the
        // settings again.
        setting = first.setting;
        // With a search or a later page, the products that came along are dropped and the proper
        // page is requested below.
        if (!search && page === 0) return asList<Product>(first.products);
      }
      const { allow_negative_products, allow_bill_product_other_company } = setting;
      const { products } = asRecord<{ products: Product[] | null }>(
        await getProductsPos({
          company_type_id: AppConfig.COMPANY_TYPE_ID,
          search,
          company_id: company.id,
          page,
          items: 50,
          allow_negative_products,
          allow_bill_product_other_company,
        }),
      );
      return asList<Product>(products);
    },
  };
}
