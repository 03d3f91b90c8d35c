import type { SaleDocument } from '../src/api/sales';
import { currencyFormat, getQuantity } from '../src/core/money';

const written = (text: string): string => text.replace(/[\\()]/g, '\\$&');

/** One page of text, each line with its size, as a PDF file in base64. */
function onePage(lines: [size: number, text: string][]): string {
  let top = 800;
  const content = lines
    .map(([size, text]) => {
      top -= size * 1.5;
      return `BT /F1 ${size} Tf 50 ${top} Td (${written(text)}) Tj ET`;
    })
    .join('\n');
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Courier /Encoding /WinAnsiEncoding >>',
  ];
  let file = '%PDF-1.4\n';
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

/** An invoice, or the receipt of the payment given. */
export function invoicePdf(
  { sale, company }: SaleDocument,
  payment?: { payment: unknown; new_balance: unknown },
): string {
  // The standard fonts know Spanish letters but no colón sign.
  const symbol = sale.currency.replace('₡', 'C/');
  const money = (label: string, amount: unknown): [number, string] => [
    10,
    `${label.padStart(54)} ${(symbol + currencyFormat(amount)).padStart(16)}`,
  ];
  return onePage([
    [16, company.name],
    [10, `Tel: ${company.main_phone}   ${company.address}`],
    [14, `${payment ? 'Abono a la factura' : 'Factura'} ${company.invoice_prefix}${sale.invoice_number}`],
    [10, `Fecha: ${sale.date}   Cliente: ${sale.client_name || 'ESTIMADO CLIENTE'}`],
    [10, ''],
    ...sale.product_list.slice(0, 36).map(({ quantity, name, total }): [number, string] => {
      return [
        10,
        `${String(getQuantity(quantity)).padStart(6)}  ${name.slice(0, 44).padEnd(46)} ${currencyFormat(total).padStart(16)}`,
      ];
    }),
    [10, ''],
    ...(payment
      ? [money('Total abonado:', payment.payment), money('Saldo actual:', payment.new_balance)]
      : [money('Subtotal:', sale.subtotal), money('Descuento:', sale.discount), money('Impuestos:', sale.total_tax)]),
    money('Total:', sale.total),
  ]);
}
