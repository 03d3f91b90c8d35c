/*
 * Handles the electronic documents that suppliers send to a company: it lists them, takes uploaded
 * XML and stores the company's answer to them. Seeded documents and uploads both pass through
 * describe, so they have the same fields in the list. keptOf builds one array for a shop at the
 * first request and hands out that same array afterwards. An upload is added to it and a
 * confirmation changes a document inside it, which is how later requests see both.
 */
import { isSet, whole } from '../src/api/answers';
import { TICKET } from '../src/api/codes';
import type { ReceivedDocument } from '../src/api/document';
import { validateEmails } from '../src/core/text';
import { readXml, type XmlElement } from '../src/platform/xml';
import { activitiesOf, activityName, setupOf } from './billingSetup';
import type { Shop } from './records';
import type { Body, FormFile, Routes } from './route';
import { contains, page, within } from './search';
import { supplierDocuments, supplierXml } from './seeds/ebilling';

/**
 * The name of the root element decides the document type. No type is 0, so describe can take a
 * missing or falsy entry as a sign of an XML that is not one of these documents.
 */
const TYPES: Record<string, number> = {
  FacturaElectronica: 1,
  NotaDebitoElectronica: 2,
  NotaCreditoElectronica: 3,
  TiqueteElectronico: 4,
};

/**
 * Walks down one name at a time and takes the first element where a name repeats. A missing step,
 * or a text where an element was expected, makes the rest of the walk undefined instead of
 * throwing.
 */
const child = (element: XmlElement | undefined, ...names: string[]): XmlElement | undefined =>
  names.reduce<XmlElement | undefined>((at, name) => (typeof at === 'object' ? at[name]?.[0] : undefined), element);
/**
 * Gives an empty text for what is missing and for an element that has children, so callers can put
 * their default after a plain ||.
 */
const textOf = (element: XmlElement | undefined, ...names: string[]): string => {
  const found = child(element, ...names);
  return typeof found === 'string' ? found : '';
};

/** A text in the encoding that it names itself; two bytes a letter begin with a mark of their own. */
function decoded(content: Uint8Array): string {
  // Read this way each byte becomes one character and nothing fails, so the declaration can be
  // searched before the real encoding is known.
  const start = new TextDecoder('latin1').decode(content.subarray(0, 200));
  const [, named = 'utf-8'] = /encoding=["']([\w-]+)["']/.exec(start) ?? [];
  // In two-byte text the letters are separated by zero bytes and the pattern above finds nothing,
  // so the mark FF FE is checked first. An encoding name that TextDecoder does not know throws,
  // which describe turns into 'format'.
  return new TextDecoder(start.startsWith('\u00FF\u00FE') ? 'utf-16le' : named).decode(content);
}

/**
 * The id is missing because it is given when the document is stored, by receivedOf or takeUpload.
 */
type Known = Omit<ReceivedDocument, 'id'>;

/** What the list says of an XML document, and the identification of its receiver. */
function describe(content: string | Uint8Array): { known: Known; receiver: string } | 'format' | 'content' {
  let xml_content: string;
  let tree: ReturnType<typeof readXml>;
  try {
    xml_content = typeof content === 'string' ? content : decoded(content);
    tree = readXml(xml_content);
  } catch {
    return 'format';
  }
  const [root] = Object.keys(tree);
  const document = tree[root];
  const key = textOf(document, 'Clave');
  // The key is required because it identifies the document later: takeUpload looks for duplicates
  // by it and the mail route finds the document by it.
  if (!TYPES[root] || !key) return 'content';
  const summary = child(document, 'ResumenFactura');
  // The date keeps its first 19 characters, so YYYY-MM-DDTHH:MM:SS-06:00 loses its offset without
  // being converted to another zone. A document without a currency counts as CRC at an exchange of
  // 1. It starts out waiting for an answer.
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
const progress = ([main, other = main]: (string | null)[]): Partial<ReceivedDocument>[] => [
  {},
  answered(5, main),
  {},
  answered(7, main),
  { document_state: 'procesando' },
  { ...answered(5, other), callback_confirmation_state: 0 },
  answered(6, other),
];

function receivedOf(shop: Shop, company: Shop['companies'][number]): Kept[] {
  const steps = progress(activitiesOf(shop, company.id).map(({ name }) => name));
  // The step is spread last so that it overrides the fields from describe. There are seven steps
  // in turn: document 0 stays pending, document 1 is answered with type 5, and document 7 begins
  // again with the first step.
  return supplierDocuments(company, new Date()).map((document, position) => ({
    id: shop.nextId(),
    company_id: company.id,
    ...(describe(supplierXml(document)) as { known: Known }).known,
    ...steps[position % steps.length],
  }));
}

type Kept = ReceivedDocument & { company_id: number };

/**
 * Keyed by the shop itself, so a new shop starts with its own list and the old list can be freed
 * along with its shop.
 */
const memory = new WeakMap<Shop, Kept[]>();

/** The documents of companies that bill electronically when the day begins, and what was uploaded since. */
function keptOf(shop: Shop): Kept[] {
  const billing = shop.companies.filter(({ id }) => isSet(setupOf(shop, id)?.is_active));
  // The seeds are made once. A company that turns on electronic billing after the first request
  // gets none, though its uploads are still kept.
  const kept = memory.get(shop) ?? billing.flatMap((company) => receivedOf(shop, company));
  memory.set(shop, kept);
  return kept;
}

/**
 * A state that is not listed here filters nothing, because received falls back to true.
 */
const STATES: Record<number, (document: ReceivedDocument) => boolean> = {
  1: (document) => isSet(document.document_aceptation_pending),
  2: (document) => [5, 6].includes(whole(document.callback_confirmation_type)),
  3: (document) => whole(document.callback_confirmation_type) === 7,
};

const received = (body: Body, shop: Shop): ReceivedDocument[] =>
  page(
    keptOf(shop)
      .filter(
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

/** Codes: see the app's own list of them. */
function takeUpload(body: Body, shop: Shop): number {
  const { content } = (body.file ?? {}) as FormFile;
  const company = shop.companies.find(({ id }) => id === whole(body.company_id));
  if (!content || !company) return 0;
  const described = describe(content);
  if (described === 'format') return 4;
  if (described === 'content') return 3;
  const { known: document, receiver } = described;
  if (document.document_type === TICKET) return 2;
  const known = keptOf(shop);
  // The search covers the documents of all companies and comes before the check of the receiver,
  // so a key that is already kept under another company gives -2, not -1.
  if (known.some(({ document_key }) => document_key === document.document_key)) return -2;
  // The company's number is reduced to its digits before comparing: 3-101-123456 becomes
  // 3101123456.
  if (receiver !== company.ced_juridical.replace(/\D/g, '')) return -1;
  const activity = activityName(shop, company.id, body.activity_code);
  // Options above 1 answer the document at once and need a known activity: option 2 stores type 5,
  // option 3 type 7.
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
  // The request brings no id, so the document is found by its company and its exact XML text.
  const document = keptOf(shop).find(
    (known) => known.company_id === whole(company_id) && known.xml_content === xml_content,
  );
  const activity = activityName(shop, whole(company_id), activity_code);
  // A document that has been answered is no longer pending, so a second confirmation gives 0 and
  // leaves the first one in place.
  if (!document || !isSet(document.document_aceptation_pending) || !activity) return 0;
  Object.assign(document, answered(whole(status), activity));
  return 1;
}

export const reception: Routes = {
  signedIn: {
    'document/getDocumentsReception': received,
    'document/validateXmlReceptor': takeUpload,
    'document/ElectronicBillingReceptorAceptation': confirm,
    'document/sendReceptorCallbackMail': ({ key_number, email }, shop) =>
      keptOf(shop).some(({ document_key }) => document_key === key_number) && validateEmails(String(email)) ? 1 : 0,
  },
};
