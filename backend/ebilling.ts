import { decimal, isSet, whole } from '../src/api/answers';
import type { ReceivedDocument, ResendDocument } from '../src/api/document';
import type { ElectronicBilling, ElectronicBillingForm, StoredSetup } from '../src/api/electronicBilling';
import type {
  InvoiceNote,
  IssuedDocument,
  IssuedDocumentDetail,
  IssuedNote,
  NoteLine,
} from '../src/api/electronicInvoice';
import type { EconomicActivity, Value } from '../src/api/pos';
import type { Choice } from '../src/api/reference';
import { dateText } from '../src/core/dates';
import { cents, currencyFormat } from '../src/core/money';
import { readXml, type XmlElement } from '../src/platform/xml';
import { afterSales } from './afterSales';
import { nameOfUser } from './documents';
import { saleDocument, saleRow } from './receipts';
import { isVoided, stamp } from './saleRecord';
import { issueElectronicDocument } from './sales';
import { contains, page } from './search';
import { CATALOGUE, supplierDocuments, supplierXml } from './seeds/ebilling';
import { IDENTIFICATION_TYPES } from './seeds/people';
import { cantonsOf, districtsOf, PROVINCES } from './seeds/places';
import { ACTIVITIES } from './seeds/settings';
import type { Body, FormFile, Routes } from './server';
import type { Sale, Shop, User } from './shop';

interface Setup extends StoredSetup {
  province: Choice | null;
  canton: Choice | null;
  district: Choice | null;
  /** Name of the key file. */
  key: string;
}

interface Note extends IssuedNote {
  company_id: number;
  sale: Sale;
  observation: string;
}

interface Kept {
  setups: Map<number, Setup>;
  notes: Note[];
  /** When a sale's document was last sent to the tax authority, and whether that accepted it. */
  sent: Map<Sale, { time: number; accepted: boolean }>;
  received: (ReceivedDocument & { company_id: number })[];
}

const memory = new WeakMap<Shop, Kept>();
const HOUR = 60 * 60 * 1000;

function keptOf(shop: Shop): Kept {
  const known = memory.get(shop);
  if (known) return known;
  const kept: Kept = { setups: new Map(), notes: [], sent: new Map(), received: [] };
  memory.set(shop, kept);
  for (const company of shop.companies) {
    const on = isSet(shop.settings.get(company.id)?.is_electronic_billing_enabled);
    kept.setups.set(company.id, on ? fullSetup(company) : emptySetup(company.id));
    if (on) kept.received.push(...receivedOf(shop, company.id, new Date()));
  }
  // Sales of earlier days have their documents; a few of them were refused, and some never arrived.
  for (const sale of shop.sales) {
    const { is_active } = kept.setups.get(whole(sale.company_id)) ?? {};
    if (!isSet(is_active) || sale.number_hacienda || sale.date.startsWith(dateText(new Date()))) continue;
    if (sale.id % 29 === 0) continue;
    issueElectronicDocument(shop, sale, sale.client_id === null ? 4 : 1);
    kept.sent.set(sale, { time: Date.parse(sale.date), accepted: sale.id % 19 !== 0 });
  }
  return kept;
}

const emptySetup = (company_id: number): Setup => ({
  id: company_id,
  is_active: 0,
  emisor_name: '',
  emisor_identification_type: 0,
  emisor_identification: '',
  email: '',
  phone: '',
  fax: '',
  emisor_address: '',
  user_name: '',
  password: '',
  p12_password: '',
  economic_activities_selected: [],
  province: null,
  canton: null,
  district: null,
  key: '',
});

const fullSetup = (company: Shop['companies'][number]): Setup => ({
  ...emptySetup(company.id),
  is_active: 1,
  emisor_name: company.social_reazon ?? company.name,
  emisor_identification_type: 2,
  emisor_identification: company.ced_juridical.replace(/\D/g, ''),
  email: company.email ?? '',
  phone: company.main_phone ?? '',
  emisor_address: company.address ?? '',
  user_name: `cpj-${company.ced_juridical}@prod.comprobantes.cr`,
  password: 'Xy7(seed)',
  p12_password: '4821',
  economic_activities_selected: ACTIVITIES,
  province: PROVINCES[0],
  canton: cantonsOf(1)[0],
  district: districtsOf(101)[7],
  key: 'llave-criptografica.p12',
});

/** A company that was added later has none yet. */
function setupOf(shop: Shop, company_id: unknown): Setup | undefined {
  const { setups } = keptOf(shop);
  const id = whole(company_id);
  if (!setups.has(id) && shop.companies.some((company) => company.id === id)) setups.set(id, emptySetup(id));
  return setups.get(id);
}

/** Secrets leave the back end only as so many stars; what comes back as stars has not been changed. */
const masked = (secret: string | null) => '*'.repeat(secret?.length ?? 0);
const unmasked = (sent: string, stored: string | null) => (sent && /^\*+$/.test(sent) ? (stored ?? '') : sent);

function setupAnswer(shop: Shop, company_id: unknown): ElectronicBilling | { error: string } {
  const setup = setupOf(shop, company_id);
  if (!setup) return { error: 'not_found' };
  const { province, canton, district, key, ...data } = setup;
  return {
    identification_type: IDENTIFICATION_TYPES,
    province,
    canton,
    district,
    file: key,
    data: { ...data, password: masked(data.password), p12_password: masked(data.p12_password) },
  };
}

const byId = (list: Choice[], id: unknown): Choice | null => list.find((entry) => entry.id === whole(id)) ?? null;

function saveSetup(form: ElectronicBillingForm, shop: Shop): number {
  const setup = setupOf(shop, form.company_id);
  const setting = shop.settings.get(whole(form.company_id));
  if (!setup || !setting || whole(form.id) !== setup.id || !Array.isArray(form.economic_activities_selected)) return 0;
  Object.assign(setup, {
    is_active: form.is_active,
    emisor_name: form.name,
    emisor_identification_type: form.rfc_id,
    emisor_identification: form.rfc,
    email: form.email,
    phone: form.phone,
    fax: form.fax,
    emisor_address: form.address,
    user_name: form.username,
    password: unmasked(form.password, setup.password),
    p12_password: unmasked(form.certified_password, setup.p12_password),
    economic_activities_selected: form.economic_activities_selected,
    province: byId(PROVINCES, form.province_id),
    canton: byId(cantonsOf(whole(form.province_id)), form.canton_id),
    district: byId(districtsOf(whole(form.canton_id)), form.district_id),
  });
  setting.is_electronic_billing_enabled = form.is_active;
  return setup.id;
}

const TYPES: Record<string, number> = {
  FacturaElectronica: 1,
  NotaDebitoElectronica: 2,
  NotaCreditoElectronica: 3,
  TiqueteElectronico: 4,
};

const child = (element: XmlElement | undefined, ...names: string[]): XmlElement | undefined =>
  names.reduce<XmlElement | undefined>((at, name) => (typeof at === 'object' ? at[name]?.[0] : undefined), element);
const textOf = (element: XmlElement | undefined, ...names: string[]): string => {
  const found = child(element, ...names);
  return typeof found === 'string' ? found : '';
};

/** A text in the encoding that it names itself. */
function decoded(content: Uint8Array): string {
  const start = new TextDecoder('latin1').decode(content.subarray(0, 200));
  const [, encoding = 'utf-8'] = /encoding=["']([\w-]+)["']/.exec(start) ?? [];
  return new TextDecoder(encoding).decode(content);
}

type Known = Omit<ReceivedDocument, 'id'>;

/** What the list says of an XML document, and the identification of its receiver. */
function describe(xml_content: string): { known: Known; receiver: string } | 'format' | 'content' {
  let tree: ReturnType<typeof readXml>;
  try {
    tree = readXml(xml_content);
  } catch {
    return 'format';
  }
  const [root] = Object.keys(tree);
  const document = tree[root];
  const key = textOf(document, 'Clave');
  if (!TYPES[root] || !key) return 'content';
  const summary = child(document, 'ResumenFactura');
  const known: Known = {
    document_type: TYPES[root],
    emision_date: textOf(document, 'FechaEmision').slice(0, 19).replace('T', ' '),
    document_key: key,
    xml_content,
    emisor_name: textOf(document, 'Emisor', 'Nombre'),
    emisor_email: textOf(document, 'Emisor', 'CorreoElectronico') || null,
    activity_code_name: null,
    currency_code: textOf(summary, 'CodigoTipoMoneda', 'CodigoMoneda') || 'CRC',
    currency_exchange: textOf(summary, 'CodigoTipoMoneda', 'TipoCambio') || '1',
    total_tax: textOf(summary, 'TotalImpuesto') || '0',
    total_invoice: textOf(summary, 'TotalComprobante') || '0',
    document_state: 'aceptado',
    document_aceptation_pending: 1,
    document_aceptation_state: 0,
    callback_confirmation_type: null,
    callback_confirmation_state: null,
  };
  return { known, receiver: textOf(document, 'Receptor', 'Identificacion', 'Numero') };
}

const answered = (type: number, activity: string | null): Partial<ReceivedDocument> => ({
  document_aceptation_pending: 0,
  document_aceptation_state: 1,
  callback_confirmation_type: type,
  callback_confirmation_state: 1,
  activity_code_name: activity,
});

/** How far each document got, in turns. */
const PROGRESS: Partial<ReceivedDocument>[] = [
  {},
  answered(5, ACTIVITIES[0].name),
  {},
  answered(7, ACTIVITIES[0].name),
  { document_state: 'procesando' },
  { ...answered(5, ACTIVITIES[1].name), callback_confirmation_state: 0 },
  answered(6, ACTIVITIES[1].name),
];

function receivedOf(shop: Shop, company_id: number, today: Date): Kept['received'] {
  const company = shop.companies.find(({ id }) => id === company_id) as Shop['companies'][number];
  return supplierDocuments(company, today).map((document, position) => ({
    id: shop.nextId(),
    company_id,
    ...(describe(supplierXml(document)) as { known: Known }).known,
    ...PROGRESS[position % PROGRESS.length],
  }));
}

const STATES: Record<number, (document: ReceivedDocument) => boolean> = {
  1: (document) => isSet(document.document_aceptation_pending),
  2: (document) => [5, 6].includes(whole(document.callback_confirmation_type)),
  3: (document) => whole(document.callback_confirmation_type) === 7,
};

const within = ({ start_date, end_date }: Body, date: string): boolean =>
  date.slice(0, 10) >= String(start_date) && date.slice(0, 10) <= String(end_date);

const received = (body: Body, shop: Shop): ReceivedDocument[] =>
  page(
    keptOf(shop)
      .received.filter(
        (document) =>
          document.company_id === whole(body.company_id) &&
          document.document_type === whole(body.document_type) &&
          (STATES[whole(body.state)]?.(document) ?? true) &&
          within(body, document.emision_date) &&
          contains(body.search, document.emisor_name, document.document_key),
      )
      .map(({ company_id: _company, ...document }) => document),
    body.page,
    30,
  );

const activityName = (shop: Shop, company_id: number, code: unknown): string | undefined =>
  keptOf(shop)
    .setups.get(company_id)
    ?.economic_activities_selected?.find((activity) => activity.code === code)?.name;

/** Codes: see the app's own list of them. */
function takeUpload(body: Body, shop: Shop): number {
  const { content } = (body.file ?? {}) as FormFile;
  const company = shop.companies.find(({ id }) => id === whole(body.company_id));
  if (!content || !company) return 0;
  const described = describe(decoded(content));
  if (described === 'format') return 4;
  if (described === 'content') return 3;
  const { known: document, receiver } = described;
  if (document.document_type === 4) return 2;
  const { received: known } = keptOf(shop);
  if (known.some(({ document_key }) => document_key === document.document_key)) return -2;
  if (receiver !== company.ced_juridical.replace(/\D/g, '')) return -1;
  const activity = activityName(shop, company.id, body.activity_code);
  if (whole(body.option) > 1 && !activity) return 0;
  known.unshift({
    ...document,
    id: shop.nextId(),
    company_id: company.id,
    ...(activity && answered(whole(body.option) === 2 ? 5 : 7, activity)),
  });
  return 1;
}

function confirm({ company_id, status, activity_code, xml_content }: Body, shop: Shop): number {
  const document = keptOf(shop).received.find(
    (known) => known.company_id === whole(company_id) && known.xml_content === xml_content,
  );
  const activity = activityName(shop, whole(company_id), activity_code);
  if (!document || !isSet(document.document_aceptation_pending) || !activity) return 0;
  Object.assign(document, answered(whole(status), activity));
  return 1;
}

const typeOf = (sale: Sale): number => whole(sale.number_hacienda.slice(8, 10));

const symbolOf = (shop: Shop, sale: Sale): string =>
  shop.currencies.find(({ id }) => id === whole(sale.currency_id))?.symbol ?? '';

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
  const found = documents.filter(
    ({ sale, row }) =>
      sale.company_id === whole(body.company_id) &&
      row.document_type_id === type &&
      within(body, row.date) &&
      (body.state === '' || (body.state === 'success') === (row.state_id === 1)) &&
      (!whole(body.currency_id) || whole(sale.currency_id) === whole(body.currency_id)) &&
      contains(body.search, row.invoice_number, row.client_name, row.key_number),
  );
  return {
    data: page(found.reverse(), body.page, whole(body.items)).map(({ row }) => row),
    currencies: shop.currencies,
    cash_state: 0,
  };
}

function detail({ id }: Body, shop: Shop): IssuedDocumentDetail | { error: string } {
  const { notes, sent } = keptOf(shop);
  const sale =
    shop.sales.find((candidate) => candidate.id === whole(id)) ?? notes.find((note) => note.id === whole(id))?.sale;
  if (!sale) return { error: 'not_found' };
  const company = shop.companies.find((candidate) => candidate.id === sale.company_id);
  const row = saleRow(shop, sale);
  const accepted = sent.get(sale)?.accepted ?? true;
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
    response: accepted
      ? `<?xml version="1.0"?>\n<MensajeHacienda>\n  <Clave>${sale.key_hacienda}</Clave>\n  <Mensaje>1</Mensaje>\n  <DetalleMensaje>Aceptado</DetalleMensaje>\n</MensajeHacienda>`
      : `<?xml version="1.0"?>\n<MensajeHacienda>\n  <Clave>${sale.key_hacienda}</Clave>\n  <Mensaje>3</Mensaje>\n  <DetalleMensaje>El código CABYS de la línea 1 no existe.</DetalleMensaje>\n</MensajeHacienda>`,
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
  const sound = annuls
    ? lines.length === 0 && total === 0
    : lines.length > 0 &&
      lines.every(({ quantity, price }) => quantity > 0 && price >= 0) &&
      cents(sum) === cents(total);
  if (!sale || isVoided(sale) || !sound) return 0;
  if (annuls) afterSales.signedIn?.['sales/deleteSale']({ sale_id: sale.id, company_id }, shop, user);
  const { notes } = keptOf(shop);
  const kind = String(note_type).padStart(2, '0');
  const invoice_number = `00100001${kind}${String(notes.length + 1).padStart(10, '0')}`;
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
  const { sent, setups } = keptOf(shop);
  if (!isSet(setups.get(whole(body.company_id))?.is_active)) return [];
  const type = whole(body.document_type);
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
const kindOf = (sale: Sale): number => typeOf(sale) || whole(sale.electronic_document_type) || 4;

function resendRow(shop: Shop, sale: Sale, sentAt: number | undefined): ResendDocument {
  const company = shop.companies.find(({ id }) => id === sale.company_id);
  const sum = (service: boolean): Value =>
    cents(
      sale.lines
        .filter((line) => isSet(line.is_service) === service)
        .reduce((total, line) => total + decimal(line.price) * decimal(line.quantity), 0),
    );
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
    if (!sale || (last && Date.now() - last.time < 3 * HOUR)) continue;
    if (!sale.number_hacienda) issueElectronicDocument(shop, sale, kindOf(sale));
    sent.set(sale, { time: Date.now(), accepted: true });
  }
  return {
    result: chosen.length > 0 ? 1 : 0,
    documents: waiting({ ...body, search: '', document_type: 0, page: 0 }, shop),
  };
}

/** The report page that the app shows in a frame. */
export function prorrataPage(shop: Shop, query: URLSearchParams): string {
  const user = shop.users.find(({ token }) => token && token === query.get('token'));
  const company_id = whole(query.get('company_id'));
  const company = shop.companies.find(({ id }) => id === company_id);
  if (!user || !company) return '<!doctype html><title>Prorrata</title><p>Acceso denegado</p>';
  const period = { start_date: query.get('start_date'), end_date: query.get('end_date') };
  const sales = shop.sales.filter(
    (sale) => sale.company_id === company_id && !isVoided(sale) && within(period, sale.date),
  );
  const sum = (amount: (sale: Sale) => unknown) =>
    currencyFormat(sales.reduce((total, sale) => total + decimal(amount(sale)) / decimal(sale.currency_exchange), 0));
  const activity = CATALOGUE.find(({ id }) => id === whole(query.get('activity_id')))?.name ?? '';
  const rows = [
    ['Ventas sujetas al impuesto', sum(({ subtotal }) => subtotal)],
    ['Impuesto generado', sum(({ total_tax }) => total_tax)],
    ['Ventas exentas', '0.00'],
    ['Porcentaje de prorrata', '100 %'],
  ];
  const cells = rows.map(([label, value]) => `<tr><td>${label}</td><td align="right">${value}</td></tr>`).join('');
  return `<!doctype html><html lang="es"><meta name="viewport" content="width=device-width"><title>Prorrata</title>
<style>body{font:16px sans-serif;margin:16px}table{width:100%;border-collapse:collapse}td{padding:10px;border-bottom:1px solid #ccc}</style>
<h2>${company.name}</h2><p>${activity}</p><p>${dateText(new Date(`${period.start_date}T00:00`))} a ${dateText(new Date(`${period.end_date}T00:00`))}</p><table>${cells}</table></html>`;
}

const EMAIL = /^\S+@\S+\.\S+$/;

export const ebilling: Routes = {
  signedIn: {
    'setting/electronicBillingSetting': ({ company_id }, shop) => setupAnswer(shop, company_id),
    'setting/testingToken': ({ user_name, password }) => (user_name && String(password).length >= 6 ? 1 : 0),
    'setting/saveElectronicBilling': (body, shop) => saveSetup(body as unknown as ElectronicBillingForm, shop),
    'setting/addCryptedKey'({ company_id, cripted_key }, shop) {
      const setup = setupOf(shop, company_id);
      const { name, content } = (cripted_key ?? {}) as FormFile;
      if (!setup || !content?.length || !/\.p12$/i.test(name)) return 2;
      setup.key = name;
      return 1;
    },
    'setting/getEconomicActivities': ({ search, page: number, items }) =>
      page(
        CATALOGUE.filter(({ code, name }) => contains(search, code, name)),
        number,
        whole(items),
      ),
    'setting/getEconomicActivityCompany': ({ company_id }, shop): EconomicActivity[] =>
      keptOf(shop).setups.get(whole(company_id))?.economic_activities_selected ?? [],
    'document/getDocumentsReception': received,
    'document/validateXmlReceptor': takeUpload,
    'document/ElectronicBillingReceptorAceptation': confirm,
    'document/sendReceptorCallbackMail': ({ key_number, email }, shop) =>
      keptOf(shop).received.some(({ document_key }) => document_key === key_number) && EMAIL.test(String(email))
        ? 1
        : 0,
    'document/getResendDocuments': waiting,
    'document/resendDocuments': resend,
    'report/electronicBilling': issued,
    'report/electronicBillingyId': detail,
    'report/sendCallbackMail': ({ email }) => (EMAIL.test(String(email)) ? 1 : 0),
    'report/addInvoiceNote': addNote,
  },
};
