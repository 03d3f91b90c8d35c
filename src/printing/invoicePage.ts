/*
 * Builds the A4 page of a sale, or of a payment on a credit sale, as one HTML string. The exported
 * function joins the style, header, customer, items, totals and foot in page order, each made from
 * the same sale document, which none of them changes. The helpers hand over Markup and not
 * strings, because html escapes a plain string and would print its tags as text. A part written as
 * a condition and a piece disappears when the condition is false, since html writes false, null
 * and undefined as nothing. Sale or payment picks the totals and the box; cash or credit picks the
 * wording and the terms.
 */
import { isSet, whole } from '../api/answers';
import { isOnCredit } from '../api/codes';
import { UploadPaths } from '../api/paths';
import type { Flag, Value } from '../api/pos';
import type { SaleDocument, SoldLine } from '../api/saleDocument';
import { AppConfig, Edition } from '../core/config';
import { getQuantity, priceFormat } from '../core/money';
import { quantityText } from '../core/shown';
import { preferences } from '../platform/preferences';
import { money, numberOf } from './amounts';
import { STYLE } from './invoiceStyle';
import { html, type Markup } from './markup';

/**
 * Two decimals whatever the value, so 10 becomes 10.00% and the discount column lines up.
 */
const percent = (value: unknown): string => `${numberOf(value).toFixed(2)}%`;
const isCredit = ({ sale }: SaleDocument): boolean => isOnCredit(sale.payment_type_id);

/** A4 page of a sale (`pay_type` 1), or of the latest payment on a credit sale. */
export function get_A4_sale_invoice(document: SaleDocument, pay_type: Flag): string {
  // Decides twice below, for the totals and for the box in the foot. Both must follow the same
  // choice, or the page would mix the figures of a sale with those of a payment.
  const isSale = whole(pay_type) === 1;
  return html`<style>${STYLE}</style>
${header(document)}${customer(document)}${items(document)}
<div class="end"><hr><span>Ultima Línea</span><hr></div>
${isSale ? saleTotals(document) : paymentTotals(document)}
${foot(document, isSale ? saleBox(document) : paymentBox(document))}`.text;
}

function header(document: SaleDocument): Markup {
  const { sale, company, setting } = document;
  // Without a photo this stays empty, so the cell below is still there but holds no image, and the
  // other two cells keep their places.
  const logo = company.photo_url && preferences.get<string>('api_image') + UploadPaths.COMPANY_URL + company.photo_url;
  // The second and third numbers bring their own slash, so a company with one number gets no
  // separator left over. The join therefore adds nothing between them.
  const phones = [
    company.main_phone,
    company.second_phone && ` /${company.second_phone}`,
    company.cell_phone && ` /${company.cell_phone}`,
  ];
  const kind = isCredit(document) ? 'CREDITO' : 'CONTADO';
  return html`<table class="header"><tr>
<td>${logo && html`<img src="${logo}" alt="">`}</td>
<td class="company">
<h1>${company.name}</h1>
${setting.aditional_invoice_data_1 && html`<p>${setting.aditional_invoice_data_1}</p>`}
<p>${setting.lbl_ced_juridical}: ${setting.ced_juridical}</p>
<p>Tel: ${phones.filter(Boolean).join('')}</p>
<p>Dirección: ${company.address}</p>
<p class="legend">${company.invoice_legend}</p>
</td>
<td class="document">
<h2>${setting.lbl_invoice_number} ${isSet(setting.show_invioce_type) && kind}</h2>
<p class="number">N° ${company.invoice_prefix}${sale.invoice_number}</p>
${isSet(setting.show_auth_number) && html`<p><b>No. Autorización:</b><br>${setting.auth_number}</p>`}
<p>Fecha: ${whole(setting.show_invoice_hour) === 0 ? sale.date_v2 : sale.date}</p>
${isSet(setting.show_made_by) && html`<p>Hecho por: ${sale.cashier_name}</p>`}
${isSet(setting.show_seller) && sale.agent_name && html`<p>Vendedor: ${sale.agent_name}</p>`}
${sale.rest_table_name && html`<p>Mesa: ${sale.rest_table_name}</p>`}
</td>
</tr></table>`;
}

function customer({ sale, setting }: SaleDocument): Markup {
  // An empty value hides the whole line, label included. The default of 1 is for fields without a
  // setting of their own, such as the email.
  const field = (label: string, value: string, shown: Flag = 1) =>
    isSet(shown) && value && html`<p>${label}: ${value}</p>`;
  return html`<div class="customer">
<h2>Cliente: ${sale.client_name || 'ESTIMADO CLIENTE'}</h2>
${field('NIT', sale.client_identification, setting.show_client_identification)}
${field('Email', sale.client_email)}
${field('Teléfono', sale.client_phone_list, setting.show_invoice_client_phone)}
${field('Dirección', sale.client_address, setting.show_client_address)}
</div>`;
}

function items({ sale, setting }: SaleDocument): Markup {
  // The code column must be added or left out in three places together: the head, the rows and the
  // span of the add-ons.
  const withCode = isSet(setting.show_invoice_product_code);
  const row = (line: SoldLine, position: number) => {
    // Restaurants get each row shaded; others get rows 0, 2, 4 and so on, counted by product and
    // not by add-on.
    const shaded = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT || position % 2 === 0;
    // Kept as a number because the unit price is worked out from it: a total of 3,000 for 2 units
    // gives 1,500. A quantity of zero prints 0.00, since the division would give no usable number.
    const quantity = numberOf(line.quantity);
    // A general discount belongs to the sale, so its percentage is repeated on the rows and what a
    // line carries itself is ignored.
    const discount = isSet(sale.is_general_discount) ? sale.discount_percent : line.discount;
    return html`<tr class="${shaded && 'shaded'}">
<td> ${quantityText(quantity)}</td>${withCode && html`<td>${line.code}</td>`}
<td class="name">${line.name?.toUpperCase()}</td>
<td class="right">${isSet(line.apply_iva) ? 'Grav' : 'Exe'}</td>
<td class="right">${percent(discount)}</td>
<td class="right">${quantity === 0 ? '0.00' : priceFormat(numberOf(line.total) / quantity, quantity)}</td>
<td class="right">${money(line.total)}</td>
</tr>${(line.modifiers ?? []).map(addOn)}`;
  };
  // The span covers the columns before the last one: 6 of 7 with the code, 5 of 6 without, so that
  // the price falls under TOTAL. An add-on without a price leaves that cell empty. Being declared
  // after row does no harm, because row first runs in the template below.
  const addOn = ({ quantity, name, price }: SoldLine['modifiers'][number]) => html`<tr>
<td class="add-on" colspan="${withCode ? 6 : 5}">* ${quantityText(quantity)} ${name?.toUpperCase()}</td>
<td class="right">${numberOf(price) > 0 && `${sale.currency ?? ''}${money(price)}`}</td>
</tr>`;
  return html`<div class="items"><table>
<thead><tr><th>CANTIDAD</th>${withCode && html`<th>CODIGO</th>`}<th class="name">DESCRIPCION</th>
<th class="right">IMP</th><th class="right">DESC</th><th class="right">UNITARIO</th><th class="right">TOTAL</th></tr></thead>
${(sale.product_list ?? []).map(row)}
</table></div>`;
}

/** The band of totals: where the customer signs, and two columns of amounts. */
const totals = (document: SaleDocument, ...columns: Markup[]): Markup => html`<table class="totals"><tr>
<td class="sign"><hr>${isCredit(document) ? 'Firma y número de cédula del cliente' : 'Recibe conforme (Cliente)'}</td>
${columns.map((column) => html`<td class="sums"><table>${column}</table></td>`)}
</tr></table>`;

const sum = (label: string, currency: string, amount: Value | undefined): Markup =>
  html`<tr><th>${label}</th><td>${currency}${money(amount)}</td></tr>`;

/** What the parts of an old sale may be off by, each rounded for itself. */
const CENTS_OFF = 0.035;

/**
 * Sums the lines into taxed and exempt itself, while the subtotal, discount and tax come from the
 * sale as they are. The restaurant check rules both the service row and the sum that finds the
 * exoneration.
 */
function saleTotals(document: SaleDocument): Markup {
  const { sale } = document;
  const { currency } = sale;
  let taxed = 0;
  let exempt = 0;
  for (const line of sale.product_list ?? []) {
    if (isSet(line.apply_iva) && numberOf(line.quantity) !== 0) taxed += numberOf(line.total);
    else exempt += numberOf(line.total);
  }
  const served = AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT;
  // The document doesn't name what a customer is freed from: it is what the total lacks.
  const charged = numberOf(sale.total_tax) + (served ? numberOf(sale.total_service_tax) : 0);
  // What the parts come to, less the total. A subtotal of 1,000 with no discount, 130 of tax and a
  // total of 1,050 leaves 80 exonerated. Differences up to CENTS_OFF count as rounding and give no
  // row.
  const exonerated = numberOf(sale.subtotal) - numberOf(sale.discount) + charged - numberOf(sale.total);
  const service = `Servicio ${getQuantity(numberOf(sale.percent_service_tax))}%:`;
  return totals(
    document,
    html`${sum('Otros Cargos:', currency, 0)}${sum('Total Gravado:', currency, taxed)}
${sum('Total Exento:', currency, exempt)}`,
    html`${sum('SubTotal:', currency, sale.subtotal)}${sum('Descuento:', currency, sale.discount)}
${sum('Impuestos:', currency, sale.total_tax)}
${served && sum(service, currency, sale.total_service_tax)}
${exonerated > CENTS_OFF && sum('Exoneración:', currency, exonerated)}`,
  );
}

function saleBox(document: SaleDocument): Markup {
  // The credit rows appear just for a credit sale with a first payment above zero: a total of
  // 1,000 with 250 paid shows a balance of 750. What the customer owes is part of that block, so
  // it goes when the block does.
  const { total, payment, currency, total_current_credit_balance: owed } = document.sale;
  const credit = html`<tr><td colspan="2"><hr></td></tr>
${sum('*Abono Ini:', currency, payment)}${sum('*Saldo:', currency, numberOf(total) - numberOf(payment))}
<tr><td colspan="2"><hr></td></tr>
${numberOf(owed) > 0 && html`<tr class="owed"><th>Crédito pendiente:</th><td>${currency}${money(owed)}</td></tr>`}`;
  return html`<tr class="grand"><th>Total:</th><td>${currency}${money(total)}</td></tr>
${numberOf(payment) > 0 && isCredit(document) && credit}`;
}

/** A sale is paid in the currency that it was made in. */
const paymentTotals = (document: SaleDocument): Markup => {
  const { currency, balance_list } = document.sale;
  // The empty first column holds its place, so that the amounts stand in the right-hand part of
  // the band, where a sale has its subtotal.
  return totals(
    document,
    html``,
    html`${sum('Total abonado:', currency, balance_list?.[0]?.payment)}
${sum('Saldo anterior:', currency, balance_list?.[0]?.last_balance)}`,
  );
};

/**
 * Reads the same first entry of balance_list as paymentTotals, so the previous balance, the
 * payment and the new balance belong together.
 */
const paymentBox = ({ sale }: SaleDocument): Markup => html`<tr class="grand">
<th>Saldo actual:</th><td>${sale.currency}${money(sale.balance_list?.[0]?.new_balance)}</td></tr>`;

const TERMS =
  'Renuncio a mi domicilio y trámite de juicio ejecutivo al mismo tiempo doy por aceptadas todas las condiciones del ' +
  'artículo 460 del Código de Comercio. No aceptamos reclamos sin este documento. Esta factura devengará intereses ' +
  'moratorios del 4% mensual después de su vencimiento.';

/**
 * The box arrives as bare table rows, so whatever is passed here must be made of rows and not of a
 * table.
 */
const foot = (document: SaleDocument, box: Markup): Markup => html`<table class="foot"><tr>
<td class="terms"><p>${document.company.trade_number}</p>${isCredit(document) && html`<p>${TERMS}</p>`}</td>
<td class="box"><table>${box}</table></td>
</tr></table>`;
