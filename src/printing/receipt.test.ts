/*
 * Pins down the text of printed receipts, from whole papers compared letter by letter to single
 * rules checked by what must and must not appear. The tests start from the sample record, override
 * the fields that matter and lay it out through receiptLines, so templates, columns and sums are
 * tried together. The company type is shared global state that the restaurant test changes, so it
 * is put back after each test.
 */
import { afterEach, expect, it } from 'vitest';
import type { TicketPrintRecord } from '../api/print';
import { AppConfig } from '../core/config';
import { charactersPerLine } from './print';
import { receiptLines } from './receipt';
import { type Receipt, templateOf } from './template';
import { ticketLine, ticketRecord } from './testRecord';

/**
 * Drops the styles and choices and keeps the words, one printed line to a row.
 */
const textOf = (record: Receipt, columns: number) =>
  receiptLines(record, columns)
    .map(({ text }) => text)
    .join('\n');

afterEach(() => {
  // Without this a test that runs after the restaurant one would lay out its receipt as a
  // restaurant's.
  AppConfig.COMPANY_TYPE_ID = 0;
});

it('fills 58 mm paper', () => {
  // The figures hang together: the taxed lines are 1,250,000 + 2,400 = 1,252,400, and the discount
  // is 10% of the first one. Tax is 13% of the 1,127,400 that remain, so 146,562, and 1,253,900 -
  // 125,000 + 146,562 gives the total. Whoever changes the sample record has to work these out
  // again.
  expect(`\n${textOf(ticketRecord(), 32)}\n`).toBe(`
        Factura Contado
Ferretería El Ñandú de San José
Cédula jurídica: 3-101-123456
Telefono(s): 2222-3344 /
8888-7766
Email: ventas@elnandu.cr
Direccion: San José, Barrio
Luján, 200 m sur de la iglesia
Fecha: 22/12/2026 3:40 PM
No: 1042
Cliente: María Núñez Quirós
Cédula Física: 1-1234-0567
Telefono: 8765-4321
--------------------------------
DESCRIPCION
CAN PRECIO DES             TOTAL
--------------------------------
G- Compresor de aire industrial
de dos etapas 5 HP, tanque
vertical de 300 litros
1 1,250,000.00 10%  1,250,000.00
** Entregar el lunes
G- Clavo de acero 2"
1.50 Kl 1,600.00 0%     2,400.00
E- Semilla de culantro
3 500.00 0%             1,500.00
--------------------------------
Total Gravado:      1,252,400.00
Total Exento:           1,500.00
--------------------------------
SubTotal:           1,253,900.00
Descuento:            125,000.00
IVA:                  146,562.00
--------------------------------
Total:             ¢1,275,462.00
--------------------------------
Monto en letras: UN MILLÓN
DOSCIENTOS SETENTA Y CINCO MIL
CUATROCIENTOS SESENTA Y DOS

    ¡Gracias por su compra!
`);
});

it.each([
  ['0.455', '0.455 Kl'],
  [1 / 3, '0.333 Kl'],
  [2, '2 Kl'],
])('a weight of %s is printed to the gram, so that its price can be worked out again', (quantity, printed) => {
  const meat = ticketLine({ name: 'Pollo', unit_type: 'Kl', quantity });
  // The spaces around the quantity make sure that it is the whole figure and not a piece of a
  // longer one, such as 0.4550.
  expect(textOf(ticketRecord({ sale_product_list: [meat] }), 48)).toContain(` ${printed} `);
});

it('fills 80 mm paper, with the figures beside the names when they are short', () => {
  const lines = receiptLines(ticketRecord(), 48);
  expect(lines.map((line) => line.text).join('\n')).toContain(`
G- Clavo de acero 2"
           1.50 Kl     1,600.00  0%     2,400.00
`);
  // Just the company's name and the total are tall; a third tall line would fail here too.
  expect(lines.filter(({ tall }) => tall).map((line) => line.text.trim())).toEqual([
    'Ferretería El Ñandú de San José',
    'Total:                             ¢1,275,462.00',
  ]);
  // With a discount on no line its column is gone, which leaves room for the figures on the first
  // line of the name. The rest of the name goes on below them.
  const rice = ticketLine({ name: 'Arroz grano entero La Carreta 900 g', price: 1138.5, quantity: 2, total: 2277 });
  expect(textOf(ticketRecord({ sale_product_list: [rice] }), 48)).toContain(`
DESCRIPCION                CAN   PRECIO    TOTAL
------------------------------------------------
G- Arroz grano entero La     2 1,138.50 2,277.00
Carreta 900 g
`);
});

// Goes from very narrow to wide paper with a long name, large amounts and a key of 50 digits,
// which is wider than the paper at each size here but 64.
it.each([24, 32, 40, 42, 48, 64])('cuts nothing at %i characters', (columns) => {
  const name = 'Servicio de reparación y mantenimiento preventivo trimestral';
  const line = ticketLine({ name, price: 9876543.21, quantity: 2, total: 19753086.42 });
  const record = ticketRecord({ sale_key_number_hacienda: '5'.repeat(50), sale_product_list: [line] });
  record.setting_print_electronic_billing_data_on_invoice = 1;
  const text = textOf(record, columns);
  // No line may be longer than the paper, or the printer would break it where it likes.
  expect(Math.max(...text.split('\n').map(({ length }) => length))).toBeLessThanOrEqual(columns);
  // Long figures may run over a line end, so they are looked for with the white space taken out.
  // The words of the name are looked for in the text as printed, because those must stay in one
  // piece.
  const whole = text.replace(/\s+/g, '');
  for (const part of ['5'.repeat(50), '19,753,086.42', '9,876,543.21', '¢1,275,462.00']) expect(whole).toContain(part);
  for (const word of name.split(' ')) expect(text).toContain(word);
});

it.each<[what: string, fields: Partial<TicketPrintRecord>, shown: string[], hidden: string[]]>([
  [
    'a credit sale says what is left to pay and takes a signature',
    { sale_payment_type_id: 2, sale_initial_payment: 275462, sale_total_current_credit_balance: 1500000 },
    ['Factura Crédito', 'Abono inicial: 275,462.00', 'Saldo: 1,000,000.00', 'Crédito pendiente: 1,500,000.00', 'Firma'],
    ['Contado'],
  ],
  [
    'a payment shows what was paid, not the parts of the sale',
    { sale_pay_type: 2, sale_payment_type_id: 2, sale_total: 5000, sale_total_current_credit_balance: 20000 },
    ['Abono a Factura', 'No: 1042', 'Total abonado: ¢5,000.00', 'Crédito pendiente: 20,000.00'],
    ['SubTotal', 'Saldo', 'Firma'],
  ],
  [
    'a general discount hides those that the lines still carry',
    { sale_discount: 62695 },
    ['Descuento: 62,695.00'],
    ['10%'],
  ],
  [
    'settings hide what they name',
    {
      setting_show_invoice_hour: 0,
      setting_show_invioce_type: 0,
      setting_show_client_identification: 0,
      setting_show_invoice_client_phone: 0,
      setting_is_letter_total: 0,
      setting_allow_print_service_description: 0,
      sale_date_v2: '2026-12-22 15:40:05',
    },
    ['Fecha: 22/12/2026', 'Cliente: María'],
    ['3:40', 'Contado', '1-1234-0567', '8765-4321', 'letras', 'lunes'],
  ],
  [
    'an empty record of an unknown customer in dollars',
    { client_name: '', client_identification_type: 0, sale_currency: '', sale_currency_code: 'USD' },
    ['Identificacion: 1-1234-0567', 'Total: USD 1,275,462.00'],
    ['Cliente'],
  ],
  [
    'what printers lack is spelled out, or left out',
    { sale_currency: '€', client_name: 'Kovács Győző ❤️ • Café → 1⅛ 3″' },
    ['Total: EUR 1,275,462.00', 'Cliente: Kovács Gyozo - Café -> 1 1/8 3"'],
    ['?'],
  ],
  [
    'lines that are not all there give no sums of their own',
    { sale_product_list: [ticketLine({})] },
    ['SubTotal: 1,253,900.00'],
    ['Gravado', 'Exento'],
  ],
  [
    'lines that were rounded one by one still do',
    { sale_subtotal: 1.01, sale_product_list: Array(3).fill(ticketLine({ total: 0.33 })) },
    ['Total Gravado: 0.99'],
    [],
  ],
  [
    'half a cent of a line counts as one, as it does in the subtotal',
    { sale_subtotal: 1.01, sale_product_list: [ticketLine({ price: 1.005, total: 1.005 })] },
    ['Café 1 1.01 1.01', 'SubTotal: 1.01'],
    [],
  ],
  [
    'add-ons count for each unit of their line',
    {
      sale_subtotal: 3600,
      sale_product_list: [
        ticketLine({
          quantity: 2,
          total: 2000,
          modifiers: [
            { quantity: 2, name: 'Huevo', price: 400 },
            { quantity: 1, name: 'Sin sal', price: 0 },
          ],
        }),
      ],
    },
    ['Café 2 1,000.00 2,000.00', '+ 2 Huevo 1,600.00', '+ 1 Sin sal', 'Total Gravado: 3,600.00'],
    [],
  ],
])('%s', (_, fields, shown, hidden) => {
  // Runs of spaces and line ends become one space, so that the cases speak of content and not of
  // where the columns fall.
  const text = textOf(ticketRecord(fields), 48).replace(/\s+/g, ' ');
  for (const part of shown) expect(text).toContain(part);
  for (const part of hidden) expect(text).not.toContain(part);
});

// One line of 1,000 with three kinds of customer. The exonerated one still shows the full 130 on
// his line, and the 80 he is freed from comes after the tax.
it.each<[customer: string, fields: Partial<TicketPrintRecord>, tax: string, iva: string]>([
  ['everybody', { sale_total_tax: 130 }, '130.00', '130.00'],
  ['an exempt customer', { sale_total_tax: '0.00' }, '0.00', '0.00'],
  // What he is freed from has a line of its own.
  ['an exonerated one', { sale_total_tax: 130, sale_exoneration_total: 80 }, '130.00', '130.00 Exoneración 0%: 80.00'],
])('the taxes of the lines are those of the total for %s', (_, fields, tax, iva) => {
  // The discount of the sample record is cleared, since it belongs to lines that this record no
  // longer has. The overrides come last so that a case can replace both.
  const record = ticketRecord({ sale_product_list: [ticketLine({})], sale_discount: 0, ...fields });
  // Starts from the template that the record would get anyway and switches on just the tax column,
  // which the other tests do without.
  const template = { ...templateOf(record), show_product_tax: 1 };
  const text = textOf({ ...record, template }, 48).replace(/\s+/g, ' ');
  expect(text).toContain(`Café 1 1,000.00 ${tax} 1,000.00`);
  expect(text).toContain(`IVA: ${iva} `);
});

it('charges for service in restaurants only, and calls take-away orders by their number', () => {
  const record = ticketRecord({ sale_total_service_tax: 500, sale_percent_service_tax: '10.00', sale_is_order: 1 });
  record.sale_order_id = 88;
  // The record carries 500 for service, but outside a restaurant no line may mention it.
  expect(textOf(record, 32)).not.toContain('Servicio');
  // Same record, other company type: now the service has its line. The field is global, and the
  // hook at the top resets it.
  AppConfig.COMPANY_TYPE_ID = 7;
  expect(textOf(record, 32)).toContain('Servicio 10%:             500.00');
  // Anchored at the start of the text, so the order number must be the very first line, and
  // centred.
  expect(textOf(record, 32)).toMatch(/^ +Orden 88\n/);
});

// A count above zero wins, as a number or as text. Zero, an empty text, null or no value falls
// back to the paper size: 32 for size 1, 48 for the others here.
it.each([
  [1, undefined, 32],
  [1, 0, 32],
  [1, '0', 32],
  [2, '', 48],
  [0, null, 48],
  [1, '40', 40],
  [2, 42, 42],
])('paper %s with a count of %s takes %i characters', (printer_size_id, printer_length, expected) => {
  expect(charactersPerLine({ printer_size_id, printer_length })).toBe(expected);
});
