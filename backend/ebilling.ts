/*
 * Answers the requests about electronic documents: listing them, showing one, adding notes to a
 * sale and sending again what was not accepted. The handlers share a state per shop, reached
 * through keptOf, which on its first call also issues documents for sales of earlier days. Number
 * and key live on the sale itself, and a sale without a number counts as never issued. addNote
 * extends the notes that issued and detail read, while resend renews the times by which waiting
 * decides what to list.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import { INVOICE, TICKET } from '../src/api/codes';
import type { ResendDocument } from '../src/api/document';
import type {
  InvoiceNote,
  IssuedDocument,
  IssuedDocumentDetail,
  IssuedNote,
  NoteLine,
} from '../src/api/electronicInvoice';
import type { Value } from '../src/api/pos';
import { dateText } from '../src/core/dates';
import { cents } from '../src/core/money';
import { validateEmails } from '../src/core/text';
import { afterSales } from './afterSales';
import { setupOf } from './billingSetup';
import { tradedCurrencies } from './currencies';
import { nameOfUser } from './documents';
import { saleDocument, saleRow } from './receipts';
import type { Sale, Shop, User } from './records';
import type { Body, Routes } from './route';
import { isVoided, stamp } from './saleRecord';
import { issueElectronicDocument } from './sales';
import { contains, page, within } from './search';

interface Note extends IssuedNote {
  company_id: number;
  sale: Sale;
  observation: string;
}

interface Kept {
  notes: Note[];
  /** When a sale's document was last sent to the tax authority, and whether that accepted it. */
  sent: Map<Sale, { time: number; accepted: boolean }>;
}

/**
 * Keyed by the shop object itself, so a new shop starts empty and an entry can go when its shop
 * does.
 */
const memory = new WeakMap<Shop, Kept>();
const HOUR = 60 * 60 * 1000;

function keptOf(shop: Shop): Kept {
  const known = memory.get(shop);
  if (known) return known;
  const kept: Kept = { notes: [], sent: new Map() };
  memory.set(shop, kept);
  // Sales of earlier days have their documents; a few of them were refused, and some never arrived.
  for (const sale of shop.sales) {
    const { is_active } = setupOf(shop, sale.company_id) ?? {};
    if (!isSet(is_active) || sale.number_hacienda || sale.date.startsWith(dateText(new Date()))) continue;
    // Ids divisible by 29, such as 58, get no number here and so turn up in waiting. Of the
    // others, those divisible by 19, such as 38, are issued but marked as refused.
    if (sale.id % 29 === 0) continue;
    issueElectronicDocument(shop, sale, sale.client_id === null ? TICKET : INVOICE);
    kept.sent.set(sale, { time: Date.parse(sale.date), accepted: sale.id % 19 !== 0 });
  }
  return kept;
}

/**
 * Characters 8 and 9 hold the kind: 00100001030000000001 gives 03, so 3. Without a number the
 * slice is empty, and kindOf relies on that giving a falsy value.
 */
const typeOf = (sale: Sale): number => whole(sale.number_hacienda.slice(8, 10));

const symbolOf = (shop: Shop, sale: Sale): string =>
  shop.currencies.find(({ id }) => id === whole(sale.currency_id))?.symbol ?? '';

/**
 * The billing state merely follows from the id and runs from 1 to 4: sale 6 gives 3.
 */
const issuedRow = (sale: Sale, accepted: boolean): IssuedDocument => ({
  id: sale.id,
  invoice_number: sale.invoice_number,
  is_canceled_sale: isVoided(sale) ? 1 : 0,
  date: sale.date,
  client_name: sale.client_name,
  document_type_id: typeOf(sale),
  key_number: sale.key_hacienda,
  state_id: accepted ? 1 : 2,
  electronic_billing_state: 1 + (sale.id % 4),
  sended_email: sale.client_email ?? '',
  sub_type: 0,
  sales_id: sale.id,
  sale_total: sale.total,
  payment_type_id: sale.payment_type,
});

/** A note is a document of its own, about the same sale. */
const noteRow = (note: Note): IssuedDocument => ({
  ...issuedRow(note.sale, isSet(note.state_id)),
  id: note.id,
  date: note.note_date,
  document_type_id: isSet(note.is_credit) ? 3 : 2,
  key_number: note.key_number,
  sub_type: note.sub_type_id,
  sale_total: note.total,
});

function issued(body: Body, shop: Shop) {
  const { notes, sent } = keptOf(shop);
  const type = whole(body.document_type);
  const documents: { sale: Sale; row: IssuedDocument }[] =
    type === 2 || type === 3
      ? notes.map((note) => ({ sale: note.sale, row: noteRow(note) }))
      : shop.sales
          .filter(({ number_hacienda }) => number_hacienda)
          .map((sale) => ({ sale, row: issuedRow(sale, sent.get(sale)?.accepted ?? true) }));
  // An empty state lets both outcomes through, 'success' wants state_id 1 and anything else wants
  // 2. Company and currency are those of the sale, for notes too.
  const found = documents.filter(
    ({ sale, row }) =>
      sale.company_id === whole(body.company_id) &&
      row.document_type_id === type &&
      within(body, row.date) &&
      (body.state === '' || (body.state === 'success') === (row.state_id === 1)) &&
      (!whole(body.currency_id) || whole(sale.currency_id) === whole(body.currency_id)) &&
      contains(body.search, row.invoice_number, row.client_name, row.key_number),
  );
  // The filter made a new array, so reversing it leaves the shop's own order alone. Reversal has
  // to come before paging, or the first page would hold the entries that were added first.
  return {
    data: page(found.reverse(), body.page, whole(body.items)).map(({ row }) => row),
    currencies: tradedCurrencies(shop, body.company_id),
    cash_state: 0,
  };
}

function detail({ id }: Body, shop: Shop): IssuedDocumentDetail | { error: string } {
  const { notes, sent } = keptOf(shop);
  // The id may be a sale's or a note's. A note leads to its sale, and the answer then describes
  // that sale with all its notes.
  const sale =
    shop.sales.find((candidate) => candidate.id === whole(id)) ?? notes.find((note) => note.id === whole(id))?.sale;
  if (!sale) return { error: 'not_found' };
  const company = shop.companies.find((candidate) => candidate.id === sale.company_id);
  const row = saleRow(shop, sale);
  // A sale that neither keptOf nor resend has recorded counts as accepted.
  const accepted = sent.get(sale)?.accepted ?? true;
  // The product list has to come in the order of the sale's lines, because the position finds the
  // product whose code is shown. The price is worked back from the line's total: 3 units for 4500
  // show 1500.
  return {
    sale: {
      photo_url: company?.photo_url ?? null,
      company_name: company?.name ?? '',
      company_email: company?.email ?? null,
      invoice_number: sale.invoice_number,
      date: sale.date,
      client_name: sale.client_name ?? '',
      product_list: saleDocument(shop, sale).sale.product_list.map(({ quantity, name, total }, position) => ({
        quantity,
        name,
        cabys_code: shop.products.find((product) => product.id === sale.lines[position].id)?.cabys?.code ?? null,
        price: decimal(total) / decimal(quantity),
      })),
      local_currency: symbolOf(shop, sale),
      subtotal: row.sale_subtotal,
      discount: row.sale_discount,
      total_tax: row.sale_total_tax,
      total: row.sale_total,
      apply_service_tax: sale.apply_service_tax,
      total_service_tax: sale.total_service_tax,
    },
    note_detail: notes.filter((note) => note.sale === sale),
    response: [
      '<?xml version="1.0"?>',
      '<MensajeHacienda>',
      `  <Clave>${sale.key_hacienda}</Clave>`,
      `  <Mensaje>${accepted ? 1 : 3}</Mensaje>`,
      `  <DetalleMensaje>${accepted ? 'Aceptado' : 'El código CABYS de la línea 1 no existe.'}</DetalleMensaje>`,
      '</MensajeHacienda>',
    ].join('\n'),
  };
}

/** Only a note that makes sense is issued; one that annuls its document voids the sale as well. */
function addNote(body: Body, shop: Shop, user: User): number {
  const { note_type, note_reference, sales_id, company_id, total, item_list, observation } =
    body as unknown as InvoiceNote;
  const sale = shop.sales.find(({ id, ...other }) => id === whole(sales_id) && other.company_id === whole(company_id));
  const lines = JSON.parse(item_list) as NoteLine[];
  const sum = lines.reduce((all, line) => all + line.quantity * line.price, 0);
  const annuls = whole(note_reference) === 1;
  // An annulling note brings no lines and a total of 0, as a number, since '0' fails the strict
  // comparison. For other notes, 2 at 1500 and 1 at 500 need a total of 3500; both sides go
  // through cents so that floating-point remainders don't refuse a matching sum.
  const sound = annuls
    ? lines.length === 0 && total === 0
    : lines.length > 0 &&
      lines.every(({ quantity, price }) => quantity > 0 && price >= 0) &&
      cents(sum) === cents(total);
  // The sale and the notes are unchanged up to here, so a refused note leaves no trace on them.
  // The check on voided sales also keeps further notes from following one that annulled.
  if (!sale || isVoided(sale) || !sound) return 0;
  if (annuls) afterSales.signedIn?.['sales/deleteSale']({ sale_id: sale.id, company_id }, shop, user);
  // A sale of an earlier day may get its number and key only in this call, so it must come before
  // the key is read below.
  const { notes } = keptOf(shop);
  const kind = String(note_type).padStart(2, '0');
  // The serial runs over all notes of the shop, whatever their company or kind, and rests on none
  // being removed. With four notes present, type 3 gives 00100001, 03 and 0000000005, which make
  // 20 digits.
  const invoice_number = `00100001${kind}${String(notes.length + 1).padStart(10, '0')}`;
  // The 20 digits replace characters 21 to 40 of the sale's key, so the key keeps its length. An
  // annulling note arrives with total 0 and is recorded with the sale's total instead.
  notes.push({
    id: shop.nextId(),
    company_id,
    sale,
    observation,
    is_credit: whole(note_type) === 3 ? 1 : 0,
    sub_type_id: note_reference,
    note_date: stamp(new Date()),
    invoice_number,
    key_number: sale.key_hacienda.slice(0, 21) + invoice_number + sale.key_hacienda.slice(41),
    sale_number_hacienda: sale.number_hacienda,
    state_id: 1,
    total: annuls ? sale.total : total,
  });
  return 1;
}

/** What the tax authority has not accepted, and what never got there. */
function waiting(body: Body, shop: Shop): ResendDocument[] {
  const { sent } = keptOf(shop);
  if (!isSet(setupOf(shop, body.company_id)?.is_active)) return [];
  const type = whole(body.document_type);
  // Accepted sales also stay listed for three hours after sending: one sent two hours ago appears,
  // one sent four hours ago does not. A numbered sale without an entry in `sent` is left out, and
  // type 0 admits each kind.
  const found = shop.sales.filter((sale) => {
    const last = sent.get(sale);
    return (
      sale.company_id === whole(body.company_id) &&
      (!sale.number_hacienda || (last && (!last.accepted || Date.now() - last.time < 3 * HOUR))) &&
      (!type || kindOf(sale) === type) &&
      within(body, sale.date) &&
      contains(body.search, sale.invoice_number, sale.client_name)
    );
  });
  return page(found.reverse(), body.page, 30).map((sale) => resendRow(shop, sale, sent.get(sale)?.time));
}

/** A sale whose document was never made keeps the kind that was asked for at the till. */
const kindOf = (sale: Sale): number => typeOf(sale) || whole(sale.electronic_document_type) || TICKET;

function resendRow(shop: Shop, sale: Sale, sentAt: number | undefined): ResendDocument {
  const company = shop.companies.find(({ id }) => id === sale.company_id);
  const sum = (service: boolean): Value =>
    cents(
      sale.lines
        .filter((line) => isSet(line.is_service) === service)
        .reduce((total, line) => total + decimal(line.price) * decimal(line.quantity), 0),
    );
  // The time since the last sending is text in hours with one decimal: 90 minutes give '1.5'. A
  // sale that was never sent has null there.
  return {
    id: sale.id,
    employee_id: sale.user_id,
    client_id: sale.client_id,
    date: sale.date,
    total: sale.total,
    subtotal: sale.subtotal,
    discount: sale.discount,
    total_tax: sale.total_tax,
    credit_card: null,
    is_paid: sale.balance > 0 ? 0 : 1,
    current_credit_balance: sale.balance,
    end_date_payment_credit: null,
    check_number: null,
    payment: sale.payment,
    payment_type_id: sale.payment_type,
    observation: null,
    third_client_name: null,
    client_name: sale.client_name,
    client_address: null,
    cashier_name: nameOfUser(shop, sale.user_id),
    company_name: company?.name ?? '',
    company_id: sale.company_id,
    is_active: isVoided(sale) ? 0 : 1,
    currency: symbolOf(shop, sale),
    list_order: null,
    cash_number: null,
    invoice_number: sale.invoice_number,
    invoice_number_hacienda: sale.number_hacienda || null,
    key_number_hacienda: sale.key_hacienda || null,
    electronic_billing_document_type: kindOf(sale),
    iva: 13,
    electronic_billing_pending_sended_date: sentAt ? stamp(new Date(sentAt)) : null,
    time_last_sended: sentAt ? ((Date.now() - sentAt) / HOUR).toFixed(1) : null,
    tax_total: sale.total_tax,
    exc_total: 0,
    total_product: sum(false),
    total_service: sum(true),
  };
}

function resend(body: Body, shop: Shop) {
  const { sent } = keptOf(shop);
  const chosen = JSON.parse(String(body.documents)) as ResendDocument[];
  for (const { id } of chosen) {
    const sale = shop.sales.find((candidate) => candidate.id === whole(id));
    const last = sale && sent.get(sale);
    // Unknown sales are passed over, and so are those sent within the last three hours, whose
    // recorded time then stays as it was.
    if (!sale || (last && Date.now() - last.time < 3 * HOUR)) continue;
    // Only a sale without a number is issued; a refused one keeps the number it has.
    if (!sale.number_hacienda) issueElectronicDocument(shop, sale, kindOf(sale));
    sent.set(sale, { time: Date.now(), accepted: true });
  }
  // `result` tells only whether anything was chosen. The fresh list drops the search, kind and
  // page of the request but keeps its other fields, such as the company.
  return {
    result: chosen.length > 0 ? 1 : 0,
    documents: waiting({ ...body, search: '', document_type: 0, page: 0 }, shop),
  };
}

/**
 * The mail route sends nothing: it answers 1 when the address passes the check and 0 otherwise.
 */
export const ebilling: Routes = {
  signedIn: {
    'document/getResendDocuments': waiting,
    'document/resendDocuments': resend,
    'report/electronicBilling': issued,
    'report/electronicBillingyId': detail,
    'report/sendCallbackMail': ({ email }) => (validateEmails(String(email)) ? 1 : 0),
    'report/addInvoiceNote': addNote,
  },
};
