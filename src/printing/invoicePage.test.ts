/*
 * Checks the A4 page as a reader would see it. Each test builds a complete sale document, changes
 * a few fields, has get_A4_sale_invoice make the page as kind 1 (the sale) or kind 2 (a payment on
 * it), and mostly compares its text without tags. The page also depends on settings outside the
 * document, an image address and the company type, so these are set before a test or put back
 * after it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { SaleDocument, SoldLine } from '../api/saleDocument';
import { AppConfig } from '../core/config';
import { preferences } from '../platform/preferences';
import { get_A4_sale_invoice } from './invoicePage';

beforeEach(() => preferences.set({ api_image: 'https://shop.test/' }));
// One test below sets this shared value, which would otherwise carry over into the next test.
afterEach(() => {
  AppConfig.COMPANY_TYPE_ID = 0;
});

/**
 * A line with apply_iva 1 reads "Grav" on the page and counts as taxed; with 0 it reads "Exe" and
 * counts as exempt.
 */
const line = (changes: Partial<SoldLine>): SoldLine => ({
  quantity: 1,
  code: 'P1',
  name: 'Café',
  apply_iva: 1,
  discount: '',
  total: 1000,
  modifiers: [],
  ...changes,
});

/**
 * A case names only the fields that differ. A list is replaced whole, not merged.
 */
type Changes = { [Part in keyof SaleDocument]?: Partial<SaleDocument[Part]> };

/**
 * The default amounts agree with each other: 30000 + 500.5 is the subtotal 30500.5, and 3900 of
 * tax makes the total 34400.5. A case that changes only one of them opens a gap that the page may
 * have to explain. Some amounts are strings on purpose of the checks, as the page has to take both
 * forms.
 */
const documentOf = ({ sale, company, setting }: Changes = {}): SaleDocument => ({
  sale: {
    product_list: [line({ quantity: '3', total: 30000 }), line({ name: 'Pan', apply_iva: 0, total: '500.5' })],
    currency: '₡',
    invoice_number: 77,
    payment_type_id: 1,
    date: '2026-12-22 15:40',
    date_v2: '22/12/2026',
    cashier_name: 'Luis',
    agent_name: 'Marta',
    client_name: 'Ana Mora',
    client_identification: '1-111',
    client_email: 'ana@mora.cr',
    client_phone_list: '8888-1111',
    client_address: 'Heredia',
    is_general_discount: 0,
    discount_percent: '',
    subtotal: 30500.5,
    discount: 0,
    total_tax: 3900,
    total: 34400.5,
    total_service_tax: 0,
    payment: 0,
    total_current_credit_balance: 0,
    balance_list: [{ payment: 4000, last_balance: 34000, new_balance: 30000 }],
    ...sale,
  },
  company: {
    photo_url: 'logo.png',
    name: 'Soda Tapia',
    address: 'San José',
    main_phone: '',
    second_phone: '2222-0000',
    cell_phone: '8888-0000',
    invoice_legend: '¡Pura vida!',
    invoice_prefix: 'A-',
    trade_number: 'Patente 5',
    local_currency: 'CRC ',
    ...company,
  },
  setting: {
    aditional_invoice_data_1: '',
    lbl_ced_juridical: 'Cédula',
    ced_juridical: '3-101',
    lbl_invoice_number: 'Factura',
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
    ...setting,
  },
});

/** What a reader sees, cells parted by a blank. */
const read = (page: string) =>
  page
    .replace(/<style>.*<\/style>/s, '')
    .replace(/<\/?b>/g, '')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

// The unit price is worked out from the line: 30000 for 3 gives 10,000.00. The order of the text
// counts here, since the whole page is compared.
it('shows a sale from top to bottom', () => {
  expect(read(get_A4_sale_invoice(documentOf(), 1))).toBe(
    'Soda Tapia Cédula: 3-101 Tel: /2222-0000 /8888-0000 Dirección: San José ¡Pura vida! ' +
      'Factura CONTADO N° A-77 Fecha: 2026-12-22 15:40 Hecho por: Luis Vendedor: Marta ' +
      'Cliente: Ana Mora NIT: 1-111 Email: ana@mora.cr Teléfono: 8888-1111 Dirección: Heredia ' +
      'CANTIDAD CODIGO DESCRIPCION IMP DESC UNITARIO TOTAL ' +
      '3 P1 CAFÉ Grav 0.00% 10,000.00 30,000.00 1 P1 PAN Exe 0.00% 500.50 500.50 Ultima Línea ' +
      'Recibe conforme (Cliente) Otros Cargos: ₡0.00 Total Gravado: ₡30,000.00 Total Exento: ₡500.50 ' +
      'SubTotal: ₡30,500.50 Descuento: ₡0.00 Impuestos: ₡3,900.00 Patente 5 Total: ₡34,400.50',
  );
});

// The sale is in "$" while the company's local currency is "CRC ", so a page using the wrong one
// fails. The amounts come from balance_list: 34000 less 4000 leaves 30000.
it('shows the latest payment in the currency that was paid', () => {
  const text = read(get_A4_sale_invoice(documentOf({ sale: { payment_type_id: 2, currency: '$' } }), 2));
  expect(text).toContain('Factura CREDITO');
  expect(text).toContain(
    'Firma y número de cédula del cliente Total abonado: $4,000.00 Saldo anterior: $34,000.00 Patente 5 Renuncio',
  );
  // The end anchor requires the new balance to be the last text on the page.
  expect(text).toMatch(/vencimiento\. Saldo actual: \$30,000\.00$/);
});

// The expected figures follow from the defaults. A first payment of 4400.50 leaves 30,000.00 of
// 34,400.50. A total of 32060.50 is 2,340.00 less than subtotal and tax, which shows as the
// exoneration; the restaurant's total includes its 3000 of service, so none appears there. 555 for
// 0.185 gives 3,000.00, and 7522.10 for 10000 needs the price 0.75221, because 0.75 would give
// 7,500.00. The general 10% replaces the line's own 5%, and a quantity of 0 must not break the
// unit price.
it.each<[what: string, changes: Changes, shown: string[], hidden: string[], edition?: number]>([
  [
    'credit with a first payment',
    { sale: { payment_type_id: 2, payment: '4400.5', total_current_credit_balance: 90000 } },
    ['Total: ₡34,400.50 *Abono Ini: ₡4,400.50 *Saldo: ₡30,000.00 Crédito pendiente: ₡90,000.00'],
    [],
  ],
  ['credit without a first payment', { sale: { payment_type_id: 2 } }, ['Total: ₡34,400.50'], ['Abono', 'Saldo:']],
  [
    'hidden fields',
    {
      setting: {
        show_invioce_type: 0,
        show_invoice_hour: 0,
        show_made_by: 0,
        show_seller: 0,
        show_client_identification: 0,
        show_invoice_client_phone: 0,
        show_client_address: 0,
        show_invoice_product_code: 0,
      },
    },
    ['Factura N° A-77 Fecha: 22/12/2026 Cliente: Ana Mora Email: ana@mora.cr CANTIDAD DESCRIPCION'],
    ['P1'],
  ],
  [
    'a general discount on every line, and the number of the authorisation',
    {
      sale: { is_general_discount: 1, discount_percent: 10, product_list: [line({ discount: 5, quantity: 0 })] },
      setting: { show_auth_number: 1, auth_number: 'DGT-1' },
    },
    ['10.00% 0.00 1,000.00', 'Total Exento: ₡1,000.00', 'No. Autorización: DGT-1'],
    ['5.00%'],
  ],
  [
    'what an exoneration takes off, so that the parts make the total',
    { sale: { total: '32060.50' } },
    ['Impuestos: ₡3,900.00 Exoneración: ₡2,340.00'],
    [],
  ],
  [
    'a weight to the gram, and the price of many as exactly as their line needs it',
    { sale: { product_list: [line({ quantity: '0.185', total: 555 }), line({ quantity: 10000, total: 7522.1 })] } },
    ['0.185 P1 CAFÉ Grav 0.00% 3,000.00 555.00 10000 P1 CAFÉ Grav 0.00% 0.75221 7,522.10'],
    [],
  ],
  [
    'a restaurant',
    {
      sale: {
        total: 37400.5,
        rest_table_name: 'Mesa 4',
        percent_service_tax: '10.00',
        total_service_tax: 3000,
        product_list: [
          line({
            modifiers: [
              { quantity: 2, name: 'huevo', price: 800 },
              { quantity: 1, name: 'sin sal', price: 0 },
            ],
          }),
        ],
      },
    },
    ['Mesa: Mesa 4', '* 2 HUEVO ₡800.00 * 1 SIN SAL Ultima', 'Servicio 10%: ₡3,000.00'],
    ['Exoneración'],
    7,
  ],
])('%s', (_, changes, shown, hidden, edition = 0) => {
  // Set before the page is made; cases that name no edition run with 0.
  AppConfig.COMPANY_TYPE_ID = edition;
  const text = read(get_A4_sale_invoice(documentOf(changes), 1));
  for (const part of shown) expect(text).toContain(part);
  for (const part of hidden) expect(text).not.toContain(part);
});

it('escapes every text, and takes null for empty', () => {
  const evil = '"><script>alert(1)</script>';
  // Only strings with content are replaced. Numbers, lists and empty strings stay as they are, so
  // switches and amounts keep working.
  const evilTexts = <Fields extends object>(fields: Fields) =>
    Object.fromEntries(
      Object.entries(fields).map(([key, value]) => [key, typeof value === 'string' && value ? evil : value]),
    );
  // Both fields are empty by default and would be passed over by evilTexts, so they get a letter
  // first.
  const { sale, company, setting } = documentOf({ setting: { aditional_invoice_data_1: 'x', auth_number: 'x' } });
  setting.show_auth_number = 1;
  // evilTexts does not reach into lists, so the line and its modifier get the markup by hand.
  sale.product_list = [line({ name: evil, code: evil, modifiers: [{ quantity: 1, name: evil, price: 1 }] })];
  const attacked = { sale: evilTexts(sale), company: evilTexts(company), setting: evilTexts(setting) } as SaleDocument;
  // Compared in lower case because the page prints product names in capitals, where "<SCRIPT"
  // would go unnoticed.
  for (const kind of [1, 2]) expect(get_A4_sale_invoice(attacked, kind).toLowerCase()).not.toContain('<script');

  // Every field becomes null, lists and switches included, while the three parts themselves
  // remain.
  const empty = <Fields extends object>(fields: Fields) =>
    Object.fromEntries(Object.keys(fields).map((key) => [key, null])) as unknown as Fields;
  const nothing = { sale: empty(sale), company: empty(company), setting: empty(setting) };
  // No trace of a missing value may be printed, and without a photo there must be no image tag.
  for (const kind of [1, 2]) expect(get_A4_sale_invoice(nothing, kind)).not.toMatch(/null|undefined|NaN|<img/);
  expect(get_A4_sale_invoice(nothing, 1)).toContain('ESTIMADO CLIENTE');
});
