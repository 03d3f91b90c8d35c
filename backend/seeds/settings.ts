/*
 * Supplies currencies, exoneration types, billing settings and printers for a new shop. Edition 7
 * differs from the rest: settingOf turns on its service tax and printed commands, and addCounter
 * gives it kitchen and bar printers. The first company has electronic billing and a network
 * printer at the till, which the second lacks.
 */
import type { Currency } from '../../src/api/pos';
import type { Setting, Shop } from '../records';

/**
 * Both directions of the dollar rate derive from this number. CURRENCIES holds dollars per colón,
 * 1 / 510 = 0.001960784314, and WORLD_CURRENCIES turns it round to colones per dollar, where
 * rounding to four places restores 510. The twelve decimals matter: with four, 0.0020 would come
 * back as 500.
 */
const COLONES_PER_DOLLAR = 510;

export const CURRENCIES: Currency[] = [
  { id: 29, name: 'Colón costarricense', symbol: '₡', code_iso: 'CRC', exchange_rate: '1.00', is_selected: 1 },
  {
    id: 2,
    name: 'Dólar estadounidense',
    symbol: '$',
    code_iso: 'USD',
    exchange_rate: (1 / COLONES_PER_DOLLAR).toFixed(12),
    is_selected: 0,
  },
];

/** Every currency that a company may add, with the price of one unit in colones. */
export const WORLD_CURRENCIES = [
  ...CURRENCIES.map(({ id, name, symbol, code_iso, exchange_rate }) => ({
    id,
    name,
    symbol,
    code_iso,
    rate: Number((1 / Number(exchange_rate)).toFixed(4)),
  })),
  { id: 3, name: 'Euro', symbol: '€', code_iso: 'EUR', rate: 598.4 },
  { id: 4, name: 'Peso colombiano', symbol: 'COP$', code_iso: 'COP', rate: 0.1285 },
  { id: 5, name: 'Córdoba nicaragüense', symbol: 'C$', code_iso: 'NIO', rate: 13.87 },
  { id: 6, name: 'Quetzal guatemalteco', symbol: 'Q', code_iso: 'GTQ', rate: 66.3 },
  { id: 7, name: 'Balboa panameño', symbol: 'B/.', code_iso: 'PAB', rate: 510 },
  { id: 8, name: 'Peso mexicano', symbol: 'MX$', code_iso: 'MXN', rate: 27.6 },
];

/**
 * Ids follow the order of the names, from 1 to 5, so a new type belongs at the end if the present
 * ids are to stay.
 */
export const EXONERATION_TYPES = [
  'Compras autorizadas',
  'Ventas exentas a diplomáticos',
  'Autorizado por Ley especial',
  'Exenciones Dirección General de Hacienda',
  'Zona Franca',
].map((name, position) => ({ id: position + 1, name }));

/** The second company bills without electronic documents and lists its tables. */
export const settingOf = (edition: number, company_id: number): Setting => ({
  allow_sale_negative_products: 0,
  allow_bill_product_other_company: 0,
  billing_only_products_assigned: 1,
  allow_quick_product_pos: 1,
  show_pos_category: 1,
  show_table_grid: company_id === 1 ? 1 : 0,
  apply_service_tax: edition === 7 ? 1 : 0,
  percent_service_tax: '10.00',
  max_general_discount: '15.00',
  print_command: edition === 7 ? 1 : 0,
  is_electronic_billing_enabled: company_id === 1 ? 1 : 0,
  default_electronic_document_type: 4,
  change_sale_date: 1,
  iva: '13.00',
  aditional_invoice_data_1: 'Régimen tradicional',
  lbl_ced_juridical: 'Cédula jurídica',
  ced_juridical: '3-101-456789',
  lbl_invoice_number: 'Factura No. ',
  show_invioce_type: 1,
  show_auth_number: 0,
  auth_number: '',
  show_invoice_hour: 1,
  show_made_by: 1,
  show_seller: 1,
  show_client_identification: 1,
  show_invoice_client_phone: 1,
  show_client_address: 1,
  show_invoice_product_code: 1,
  is_letter_total: 0,
  print_discount_invoice: 1,
  show_total_dolar: 0,
  allow_print_service_description: 0,
  print_electronic_billing_data_on_invoice: company_id === 1 ? 1 : 0,
  show_current_balance: 1,
});

/**
 * Adds one till printer per call, and it reads the shop's categories, so these must be there
 * first.
 */
export function addCounter(shop: Shop, company_id: number): void {
  const network = { company_id, printer_type_id: 2, bluetooth_printer_address: '', printer_size_id: 2 };
  // A company other than the first gets an entry with id 0, no name and an empty network address.
  shop.printers.push(
    company_id === 1
      ? { ...network, name: 'Caja', id: 1, ethernet_printer_ip: '192.168.1.50', printer_length: 48 }
      : { ...network, id: 0, ethernet_printer_ip: '', printer_length: 0 },
  );
  if (shop.edition !== 7) return;
  const categories = shop.categories.filter((category) => category.company_id === company_id);
  // The offset of 10 per company keeps ids apart: company 1 has 2 and 3, company 2 has 12 and 13.
  // Comparing the name test with bar splits the categories in two, "Bebidas" to the bar and the
  // others to the kitchen, so none is printed twice or left out.
  const kitchen = (id: number, ethernet_printer_ip: string, bar: boolean) => ({
    ...network,
    name: bar ? 'Bar' : 'Cocina',
    id: id + 10 * (company_id - 1),
    ethernet_printer_ip,
    printer_length: 0,
    is_active: 1,
    categories: categories.filter(({ name }) => (name === 'Bebidas') === bar).map((category) => ({ id: category.id })),
  });
  shop.kitchen_printers.push(kitchen(2, '192.168.1.51', false), kitchen(3, '192.168.1.52', true));
}
