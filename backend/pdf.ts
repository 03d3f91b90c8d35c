/*
 * Writes simple PDF files by hand, without a library, and lays out invoices and payment receipts
 * with them. An invoice is first turned into lines of text with a size each; these are then spread
 * over pages and joined with the table of offsets that a PDF ends with. Columns rely on the fixed
 * width of Courier.
 */
import type { SaleDocument } from '../src/api/saleDocument';
import { currencyFormat } from '../src/core/money';
import { quantityText } from '../src/core/shown';

/**
 * Brackets delimit a text in PDF and the backslash escapes, so each gets a backslash: a (b)
 * becomes a \(b\).
 */
const written = (text: string): string => text.replace(/[\\()]/g, '\\$&');

const PAGE_HEIGHT = 740;

type Line = [size: number, text: string, bold?: boolean];

/** Lines of text, each with its size, as a PDF file in base64. */
export function pdfOf(lines: Line[]): string {
  const pages: string[] = [];
  // Starts as a full page, so the first line opens one.
  let used = PAGE_HEIGHT;
  for (const [size, text, bold] of lines) {
    // A line takes 1.5 times its size. At size 10 that is 15, so 49 lines fill 735 and the 50th
    // starts a new page.
    if (used + size * 1.5 > PAGE_HEIGHT) {
      pages.push('');
      used = 0;
    }
    used += size * 1.5;
    pages[pages.length - 1] += `BT /${bold ? 'F2' : 'F1'} ${size} Tf 50 ${800 - used} Td (${written(text)}) Tj ET\n`;
  }
  // Each page is an object with its text in the next one, after the four that all share.
  const numberOf = (page: number) => 5 + 2 * page;
  // The order fixes the object numbers: catalogue 1, page tree 2, fonts 3 and 4. The first page is
  // 5 with its text in 6, the second 7 and 8.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${pages.map((_, page) => `${numberOf(page)} 0 R`).join(' ')}] /Count ${pages.length} >>`,
    ...['Courier', 'Courier-Bold'].map(
      (font) => `<< /Type /Font /Subtype /Type1 /BaseFont /${font} /Encoding /WinAnsiEncoding >>`,
    ),
    ...pages.flatMap((content, page) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${numberOf(page) + 1} 0 R /Resources << /Font << /F1 3 0 R /F2 4 0 R >> >> >>`,
      `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ]),
  ];
  let file = '%PDF-1.4\n';
  // Each offset is taken just before its object is added. Characters count as bytes here, which
  // holds because the file is encoded as latin1. The entries must stay exactly 20 bytes long.
  const places = objects.map((object, position) => {
    const place = file.length;
    file += `${position + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const table = file.length;
  file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  file += `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${table}\n%%EOF`;
  return Buffer.from(file, 'latin1').toString('base64');
}

/** The standard fonts know Spanish letters but no colón sign. */
export const printable = (text: string): string => text.replaceAll('₡', 'C/');

/** An invoice, or the receipt of the payment given. */
export function invoicePdf(
  { sale, company }: SaleDocument,
  payment?: { payment: unknown; new_balance: unknown },
): string {
  const symbol = printable(sale.currency);
  // 54, a space and 16 make 71 characters, as wide as a product row, so the amounts end in the
  // same column.
  const money = (label: string, amount: unknown): [number, string] => [
    10,
    `${label.padStart(54)} ${(symbol + currencyFormat(amount)).padStart(16)}`,
  ];
  return pdfOf([
    [16, company.name],
    [10, `Tel: ${company.main_phone}   ${company.address}`],
    [14, `${payment ? 'Abono a la factura' : 'Factura'} ${company.invoice_prefix}${sale.invoice_number}`],
    [10, `Fecha: ${sale.date}   Cliente: ${sale.client_name || 'ESTIMADO CLIENTE'}`],
    [10, ''],
    ...sale.product_list.map(({ quantity, name, total }): [number, string] => {
      return [
        10,
        `${String(quantityText(quantity)).padStart(6)}  ${name.slice(0, 44).padEnd(46)} ${currencyFormat(total).padStart(16)}`,
      ];
    }),
    [10, ''],
    ...(payment
      ? [money('Total abonado:', payment.payment), money('Saldo actual:', payment.new_balance)]
      : [money('Subtotal:', sale.subtotal), money('Descuento:', sale.discount), money('Impuestos:', sale.total_tax)]),
    money('Total:', sale.total),
  ]);
}
