import { beforeEach } from 'vitest';
import type { CompanySetting, Product, SaleLine, SelectedTax } from '../api/pos';
import type { Company } from '../api/session';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { Sale } from './Sale';
import type { Terms } from './totals';

export const taxes = (...percents: number[]) => percents.map((percent) => ({ tax_rate: { percent } }) as SelectedTax);

/** A taxed product of which there are 3; its price without taxes is 1000. */
export const product = (values: Partial<Product> = {}): Product =>
  ({
    id: 7,
    company_id: 1,
    item_type: 1,
    is_service: 0,
    name: 'Arroz',
    category_id: 4,
    price: 1130,
    apply_iva: 1,
    selected_taxes: taxes(13),
    quantity: 3,
    max_discount: 10,
    modifiers: [],
    price_list: [],
    cabys: { code: '0111', name: '', tax: 1 },
    ...values,
  }) as Product;

/** Nothing lowers or raises what the lines cost. */
export const plainTerms: Terms = {
  price_list: null,
  general_discount: null,
  service_charge: null,
  exempt: false,
  exoneration_percent: 0,
  country_id: 47,
};

/** A sale in colones; the second currency is the dollar. */
export function saleWith(setting: Partial<CompanySetting> = {}): Sale {
  const sale = new Sale({ id: 1, country_id: 47 } as Company);
  sale.setSetting({ is_electronic_billing_enabled: 1, ...setting } as CompanySetting);
  sale.money.currencies = [
    { id: 29, name: 'Colón', symbol: '₡', code_iso: 'CRC', exchange_rate: 1, is_selected: 1 },
    { id: 1, name: 'Dólar', symbol: '$', code_iso: 'USD', exchange_rate: '0.002', is_selected: 0 },
  ];
  return sale;
}

/** A seller who may be held to the stock that was assigned to him, with every right of the dialogs. */
export const asSeller = (): void => preferences.set({ user: { type_id: 'vendedor' } });

export const resetPerson = (): void =>
  beforeEach(() => {
    preferences.set({
      user: { type_id: 'admin' },
      permission: [{ slug: 'changeproductsaleprice' }, { slug: 'editnamefromproducttosale' }],
    });
    dialogs.toasts = [];
  });

/** The amounts of a line that cost money when they are wrong, to a millionth. */
export const amounts = ({ quantity, price, real_price, total }: SaleLine): number[] =>
  [quantity, price, real_price, total].map((value) => Number(Number(value).toFixed(6)));
