/*
 * Keeps a shop's receipt printers, kitchen printers and print templates, and answers the requests
 * that list, choose, save and delete them. The printers live in the shop record, while the chosen
 * receipt printer and the saved templates sit in a side table keyed by the shop object. Both kinds
 * of printer share the helpers for saving and removing, and choosing or deleting replies with the
 * list as it stands afterwards. A template is put together from a sample receipt and the company's
 * settings until one is saved; from then on the stored one counts, and printing code gets it
 * through templateFields.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import type { Printer } from '../src/api/pos';
import type {
  CommandCategory,
  CommandPrinterRow,
  PrinterLists,
  PrinterRow,
  PrintersAnswer,
  PrintTemplate,
} from '../src/api/printer';
import { currencyFormat } from '../src/core/money';
import { sampleReceipt } from '../src/printing/sample';
import { type Receipt, templateOf } from '../src/printing/template';
import { currenciesOf } from './currencies';
import { nameOfUser } from './documents';
import type { Sale, Shop } from './records';
import type { Body, Routes } from './route';

const LISTS: PrinterLists = {
  printer_type: [
    { id: 1, name: 'Bluetooth' },
    { id: 2, name: 'Ethernet (red)' },
  ],
  printer_size: [
    { id: 1, name: '58 mm' },
    { id: 2, name: '80 mm' },
  ],
  printer_brand: [
    { id: 1, name: 'Genérica' },
    { id: 2, name: 'Epson' },
    { id: 3, name: 'Bixolon' },
    { id: 4, name: 'Star' },
  ],
};

const nameIn = (list: { id: number; name: string }[], id: unknown): string =>
  list.find((entry) => entry.id === whole(id))?.name ?? '';

/** Prints A4 pages through the device's own dialog. */
const SYSTEM: Printer & { name: string } = { id: 0, name: 'Impresión A4', printer_type_id: 0, printer_size_id: 0 };

interface Kept {
  /** The receipt printer that somebody has chosen; until then each company has the one it began with, or the first. */
  in_use?: number;
  /**
   * Keyed by keyOf, so a company has at most one template for invoices and one for proformas.
   */
  templates: Map<string, PrintTemplate>;
}

/**
 * The weak key lets this state go together with its shop, and the shop record itself stays free of
 * it.
 */
const memory = new WeakMap<Shop, Kept>();

function keptOf(shop: Shop): Kept {
  // A new entry is stored at once, so that callers can change what they get and the next call sees
  // the change.
  const kept = memory.get(shop) ?? { templates: new Map() };
  memory.set(shop, kept);
  return kept;
}

/** The printer on which a company's receipts come out. */
export function printerInUse(shop: Shop, company_id: unknown): Printer | null {
  const { in_use } = keptOf(shop);
  // Undefined and 0 mean different things here: undefined is no choice yet, while 0 is a choice of
  // the device's own dialog.
  if (in_use === undefined) {
    return shop.printers.find((printer) => printer.company_id === whole(company_id)) ?? shop.printers[0] ?? SYSTEM;
  }
  // A chosen id that is no longer among the shop's printers ends at the device's dialog, not at
  // some other printer.
  return shop.printers.find(({ id }) => id === in_use) ?? SYSTEM;
}

const described = <Row extends Printer>(printer: Row) => ({
  ...printer,
  name: (printer as { name?: string }).name ?? 'Caja',
  printer_type: nameIn(LISTS.printer_type, printer.printer_type_id),
  printer_size: nameIn(LISTS.printer_size, printer.printer_size_id),
});

function receiptPrinters(shop: Shop): PrinterRow[] {
  // The mark holds for the shop as a whole, so it is worked out for the first company; the shop
  // needs at least one.
  const used = printerInUse(shop, shop.companies[0].id)?.id ?? 0;
  // SYSTEM goes first under id 0, and the filter keeps a stored printer with that id from being
  // listed beside it.
  return [SYSTEM, ...shop.printers.filter(({ id }) => id > 0)].map((printer) => ({
    ...described(printer),
    in_use: printer.id === used ? 1 : 0,
  }));
}

const kitchenPrinters = (shop: Shop, company_id: unknown): CommandPrinterRow[] =>
  shop.kitchen_printers.filter((printer) => printer.company_id === whole(company_id)).map(described);

const answer = <Row>(state: boolean, printers: Row[]): PrintersAnswer<Row> => ({ state: state ? 1 : 0, printers });

/** The fields that both kinds of printer are saved with; nothing when they make no printer. */
function printerFrom(body: Body): Omit<Printer, 'id'> | undefined {
  const name = String(body.name ?? '').trim();
  // Type 2 is reached by its IP address and any other type by its Bluetooth address; only the one
  // that applies has to be filled in.
  const reached = whole(body.printer_type_id) === 2 ? body.ethernet_printer_ip : body.bluetooth_printer_address;
  // The length is tested with a negated comparison so that NaN is refused as well, which a plain
  // "<= 0" would let through.
  if (!name || !String(reached ?? '').trim() || !(whole(body.printer_length) > 0)) return undefined;
  // These three are taken out so that they can't slip into the record as sent; save adds the
  // company and categories through its own arguments.
  const { printer_id, company_id, categories, ...fields } = body;
  return { ...fields, name } as unknown as Omit<Printer, 'id'>;
}

/**
 * The fields in `more` are written at each save, those in `added` only to a new printer. A known
 * printer therefore keeps, for instance, the is_active it has when somebody edits it.
 */
function save<Row extends Printer>(
  list: Row[],
  body: Body,
  shop: Shop,
  more: Partial<Row>,
  added: Partial<Row>,
): number {
  const fields = printerFrom(body);
  const known = list.find(({ id }) => id > 0 && id === whole(body.printer_id));
  // A printer_id of 0 asks for a new printer; any other id that isn't in the list is refused
  // instead of being added.
  if (!fields || (!known && whole(body.printer_id) !== 0)) return 0;
  if (known) Object.assign(known, fields, more);
  else list.push({ ...fields, ...added, ...more, id: shop.nextId() } as Row);
  return 1;
}

function remove(list: { id: number }[], wanted: unknown): boolean {
  // Only ids above 0 can be removed, the same limit that save sets for changing a printer.
  const position = list.findIndex(({ id }) => id > 0 && id === whole(wanted));
  if (position >= 0) list.splice(position, 1);
  return position >= 0;
}

const kindOf = (invoice_type: unknown) => (whole(invoice_type) === 1 ? 'Factura' : 'Proforma');
/**
 * Company 3 with type 1 gives "3 Factura"; with type 2, or anything else but 1, "3 Proforma".
 */
const keyOf = (company_id: unknown, invoice_type: unknown) => `${whole(company_id)} ${kindOf(invoice_type)}`;

/** Until somebody has saved one, what the company's papers show anyway. */
function templateFor(shop: Shop, company_id: unknown, invoice_type: unknown): PrintTemplate {
  const stored = keptOf(shop).templates.get(keyOf(company_id, invoice_type));
  // An unknown company gets the details of the shop's first one.
  const company = shop.companies.find(({ id }) => id === whole(company_id)) ?? shop.companies[0];
  const current = {
    company_name: company.name,
    company_main_phone: company.main_phone ?? '',
    company_second_phone: company.second_phone ?? '',
    company_cell_phone: company.cell_phone ?? '',
    company_email: company.email ?? '',
    company_address: company.address ?? '',
    company_photo_url: company.photo_url ?? '',
  };
  // The company's present details go over the stored ones, since they may have changed after the
  // template was saved.
  if (stored) return { ...stored, ...current };
  // A setting is renamed with the prefix under which a receipt carries it, so that it can replace
  // the sample's value of that name.
  const settings = Object.entries(shop.settings.get(company.id) ?? {}).map(([key, value]) => [`setting_${key}`, value]);
  const sample = sampleReceipt(kindOf(invoice_type), undefined, company);
  // The order of the spreads matters: the settings win over the sample, and the invoice label
  // comes last so that no setting replaces it.
  const shown = templateOf({
    ...sample,
    // Without a template a discount shows by itself.
    sale_discount: 1,
    sale_product_list: sample.sale_product_list.map((line) => ({ ...line, discount: 1 })),
    ...Object.fromEntries(settings),
    setting_lbl_invoice_number: `${kindOf(invoice_type)} `,
  });
  // The id is made up from the company and the type: company 3 with type 2 gets 32. The company's
  // details come after the template's fields and win over them.
  return {
    id: company.id * 10 + whole(invoice_type),
    company_id: company.id,
    invoice_type: whole(invoice_type),
    ...shown,
    ...current,
    invoice_date_format: '%d-%m-%Y',
    invoice_time_format: '%h:%i %p',
    invoice_prefix: '',
    terms_and_conditions: '',
    restriction: '',
  };
}

/** The company's name, phones, e-mail and address are changed together with the template. */
function keepTemplate(shop: Shop, setting: PrintTemplate): number {
  // The optional access makes a request without any setting end in 0 as well.
  const company = shop.companies.find(({ id }) => id === whole(setting?.company_id));
  if (!company) return 0;
  // This replaces the template saved earlier for the same company and kind of paper.
  keptOf(shop).templates.set(keyOf(setting.company_id, setting.invoice_type), setting);
  Object.assign(company, {
    name: setting.company_name,
    main_phone: setting.company_main_phone,
    second_phone: setting.company_second_phone,
    cell_phone: setting.company_cell_phone,
    email: setting.company_email,
    address: setting.company_address,
  });
  return 1;
}

/** What a paper's record also has when the company has a print template of its own for it: 1 invoices, 2 proformas. */
export function templateFields(shop: Shop, sale: Sale, invoice_type = 1): Partial<Receipt> {
  // Having nothing to add leaves the record as the caller built it, because the result is spread
  // over it.
  if (!keptOf(shop).templates.has(keyOf(sale.company_id, invoice_type))) return {};
  const dollars = currenciesOf(shop, sale.company_id).find(({ code_iso }) => code_iso === 'USD')?.exchange_rate;
  // The total is divided by the sale's own rate and multiplied by that of USD: 5000 at rate 1,
  // with 0.002 for USD, gives 10. Without a usable USD rate the factor is 1.
  return {
    template: templateFor(shop, sale.company_id, invoice_type),
    sale_seller: nameOfUser(shop, sale.user_id),
    sale_currency_exchange: currencyFormat(1 / sale.rate),
    sale_total_dolar: currencyFormat((decimal(sale.total) / sale.rate) * (decimal(dollars) || 1)),
  };
}

export const printers: Routes = {
  signedIn: {
    'print/indexPrinter': () => LISTS,
    'print/getPrinters': (_body, shop) => receiptPrinters(shop),
    'print/selectPrinter'({ printer_id }, shop) {
      const wanted = whole(printer_id);
      const known = wanted === 0 || shop.printers.some(({ id }) => id === wanted);
      // Read before the choice changes: selecting the printer that is already in use turns it off
      // and goes back to 0, the device's dialog.
      const used = receiptPrinters(shop).some(({ id, in_use }) => id === wanted && isSet(in_use));
      if (known) keptOf(shop).in_use = used ? 0 : wanted;
      return answer(known, receiptPrinters(shop));
    },
    'print/deletePrinter'({ printer_id }, shop) {
      // Asked before the removal, because afterwards the lookup could no longer find this printer.
      const used = printerInUse(shop, shop.companies[0].id)?.id === whole(printer_id);
      const removed = remove(shop.printers, printer_id);
      // Without an explicit 0, a shop where nobody has chosen yet would move on to its next
      // printer by itself.
      if (removed && used) keptOf(shop).in_use = 0;
      return answer(removed, receiptPrinters(shop));
    },
    'print/addPrinter': (body, shop) => save(shop.printers, body, shop, {}, { company_id: shop.companies[0].id }),
    'print/getPrintersCommand': ({ company_id }, shop) => kitchenPrinters(shop, company_id),
    'print/selectPrinterCommand'({ company_id, printer_id, is_active }, shop) {
      const printer = shop.kitchen_printers.find(({ id }) => id === whole(printer_id));
      if (printer) printer.is_active = is_active ? 1 : 0;
      return answer(printer !== undefined, kitchenPrinters(shop, company_id));
    },
    'print/deletePrinterCommand'({ company_id, printer_id }, shop) {
      const removed = remove(shop.kitchen_printers, printer_id);
      return answer(removed, kitchenPrinters(shop, company_id));
    },
    'print/addPrinterCommand'(body, shop) {
      // A kitchen printer needs at least one selected category; with none, nothing is saved and
      // the answer is 0.
      const chosen = (body.categories as CommandCategory[]).filter(({ is_selected }) => isSet(is_selected));
      // Only the ids of the categories are kept. Both fields are passed as `more`, so editing a
      // printer replaces its company and its categories too.
      const more = { company_id: whole(body.company_id), categories: chosen.map(({ id }) => ({ id })) };
      return chosen.length > 0 ? save(shop.kitchen_printers, body, shop, more, { is_active: 1 }) : 0;
    },
    'print/getPrinterSetting': ({ company_id, invoice_type }, shop) => templateFor(shop, company_id, invoice_type),
    'print/addPrinterSetting': ({ setting }, shop) => keepTemplate(shop, setting as PrintTemplate),
  },
};
