/*
 * Says what can be set on a printed invoice or proforma: which parts are shown, the texts that go
 * with them and the patterns of date and time. One function builds the list for both kinds, leaves
 * out what the other kind alone has, and runs once for each when the module loads. Templates hands
 * the list of its kind to the screen, which draws one row per option, and uses the positions as
 * the numbers that tie a row to its place on the paper. The ids in PATTERNS are what is stored in
 * the setting; the names are for people.
 */
import type { TemplateFlag, TemplateText } from '../api/printer';
import type { IconName } from '../ui/Icon';

/** 1 invoices, 2 proformas. */
export type InvoiceType = 1 | 2;

/**
 * One text field below an option. It holds no value itself: the text lives in the setting of
 * Templates under the name in field.
 */
interface TextInput {
  /**
   * The key under which the text is written to the setting, so it has to be the name that the back
   * end uses.
   */
  field: TemplateText;
  icon: IconName;
  /** Also stands above the field when it is one of several. */
  placeholder: string;
  /**
   * Set where an option has several fields, as with the three phones: once they are filled in, the
   * placeholders no longer tell them apart.
   */
  labelled?: boolean;
  /**
   * Concerns the typing alone. The value stays a text, as setText takes it, so zeros in front of a
   * number are kept.
   */
  keyboard?: 'number' | 'email';
  /** Takes a longer text. */
  area?: boolean;
  /**
   * For names: of the fields below, the company's name is the one that has it.
   */
  capitalized?: boolean;
}

/**
 * One row of the editor: a switch, with the texts or the pattern that belong to it. A plain
 * description without state, which is why the same object can serve each screen that opens.
 */
export interface TemplateOption {
  /**
   * Key of the switch in the setting, kept there as 1 or 0. It also identifies the option: the
   * rows use it as their key and numberOf finds the first one that has it, so a flag may stand
   * once in a list.
   */
  flag: TemplateFlag;
  label: string;
  /**
   * A change in one of these texts counts as a change of the option's flag, so the preview goes to
   * the place of the option whichever field was written in.
   */
  inputs?: TextInput[];
  /** Which of the two patterns is chosen beside it. */
  pattern?: 'invoice_date_format' | 'invoice_time_format';
  /**
   * A longer explanation for the user. It may have line breaks, as the one about the prefix does.
   */
  info?: string;
}

/**
 * Ends the explanations of name, phones, email and address. Those are the texts that Templates
 * also writes to the stored company after a save, so a field that joins or leaves that group needs
 * its explanation changed too.
 */
const KEPT_BY_COMPANY = 'se cambiará en la configuración de la compañía';

/** What a template shows or hides, in the order of the paper; the position gives each its number. */
function optionsFor(invoice_type: InvoiceType): TemplateOption[] {
  const invoice = invoice_type === 1;
  // Stands in the middle of sentences, hence in small letters. Both words are feminine in Spanish,
  // so 'de la' before them fits either kind.
  const word = invoice ? 'factura' : 'proforma';
  // Serves as the label of the option and as the placeholder of its field, so the two read alike.
  const prefix = `Prefijo de número de ${word}`;
  const legend = `Leyenda de la ${word}`;
  // An entry for one kind alone is written as a condition and becomes false for the other. That
  // way both kinds share a single order, and a new option is put in once, at its place on the
  // paper.
  const options: (TemplateOption | false)[] = [
    { flag: 'show_company_logo', label: 'Mostrar el logo de la compañía' },
    {
      flag: 'show_invoice_label',
      label: `Texto de título de documento ${invoice ? '(Factura)' : '(Proforma)'}`,
      inputs: [{ field: 'invoice_label', icon: 'format-title', placeholder: 'Texto de titulo de documento' }],
    },
    invoice && { flag: 'show_invoice_type', label: 'Mostrar tipo de factura (Contado/Crédito)' },
    {
      flag: 'show_company_name',
      label: 'Mostrar el nombre de la compañía',
      inputs: [{ field: 'company_name', icon: 'store', placeholder: 'Nombre de la compañía', capitalized: true }],
      info: `Este es el nombre que tiene registrado la compañía, si es editado ${KEPT_BY_COMPANY}`,
    },
    {
      flag: 'show_aditional_data',
      label: 'Mostrar información adicional (Opcional)',
      inputs: [{ field: 'aditional_data', icon: 'text', placeholder: 'Informacion adicional' }],
    },
    {
      flag: 'show_ced_juridical',
      label: 'Mostrar identificacion juridica (RFC)',
      inputs: [
        {
          field: 'ced_juridical_label',
          icon: 'label-outline',
          placeholder: 'Título de identificacion juridica (RFC)',
          labelled: true,
        },
        {
          field: 'company_ced_juridical',
          icon: 'card-account-details-outline',
          placeholder: 'Identificacion juridica',
          labelled: true,
          keyboard: 'number',
        },
      ],
      info:
        'El Registro Federal de Contribuyentes (RFC) es una clave que requiere toda persona física o moral para ' +
        'realizar cualquier actividad económica lícita por la que esté obligada a pagar impuestos, con algunas ' +
        'excepciones. A estas personas se les llama contribuyentes.',
    },
    {
      flag: 'show_company_phone',
      label: 'Mostrar teléfonos de la compañía',
      inputs: [
        {
          field: 'company_main_phone',
          icon: 'phone',
          placeholder: 'Tel. principal',
          labelled: true,
          keyboard: 'number',
        },
        {
          field: 'company_second_phone',
          icon: 'phone',
          placeholder: 'Tel. secundario',
          labelled: true,
          keyboard: 'number',
        },
        { field: 'company_cell_phone', icon: 'cellphone', placeholder: 'Celular', labelled: true, keyboard: 'number' },
      ],
      info: `Estos son los teléfonos que tiene registrado la compañía, si son editados ${KEPT_BY_COMPANY}`,
    },
    {
      flag: 'show_company_email',
      label: 'Mostrar el correo electrónico de la compañía',
      inputs: [
        {
          field: 'company_email',
          icon: 'email-outline',
          placeholder: 'Correo electrónico de la compañía',
          keyboard: 'email',
        },
      ],
      info: `Este es el correo electrónico que tiene registrado la compañía, si es editado ${KEPT_BY_COMPANY}`,
    },
    {
      flag: 'show_company_address',
      label: 'Mostrar la dirección de la compañía',
      inputs: [
        { field: 'company_address', icon: 'map-marker-outline', placeholder: 'Dirección de la compañía', area: true },
      ],
      info: `Esta es la dirección que tiene registrada la compañía, si es editada ${KEPT_BY_COMPANY}`,
    },
    { flag: 'show_invoice_date', label: `Mostrar la fecha de la ${word}`, pattern: 'invoice_date_format' },
    { flag: 'show_invoice_time', label: `Mostrar la hora de la ${word}`, pattern: 'invoice_time_format' },
    {
      flag: 'show_invoice_prefix',
      label: prefix,
      inputs: [{ field: 'invoice_prefix', icon: 'numeric', placeholder: prefix }],
      info:
        'El prefijo se agregará antes del la numeración del consecutivo de cada factura, de tal forma que si el ' +
        'prefijo es 000 001- y el consecutivo de facturacion es 123, el resultado mostrado seria 000 001-123\n\n' +
        'Nota: De no ser necesario el uso de prefijo, dejar este espacio en blanco.',
    },
    { flag: 'show_seller', label: 'Mostrar el vendedor' },
    { flag: 'show_customer_name', label: 'Mostrar el nombre del cliente' },
    { flag: 'show_customer_identification', label: 'Mostrar la identificación del cliente' },
    { flag: 'show_customer_phone', label: 'Mostrar el teléfono del cliente' },
    { flag: 'show_customer_email', label: 'Mostrar el correo electrónico del cliente' },
    { flag: 'show_customer_address', label: 'Mostrar la dirección del cliente' },
    invoice && { flag: 'show_electronic_billing_data', label: 'Mostrar información de factura electrónica' },
    { flag: 'show_product_code', label: 'Mostrar el código del producto' },
    { flag: 'show_product_unit_price', label: 'Mostrar el precio unitario del producto' },
    { flag: 'show_product_discount', label: 'Mostrar el descuento del producto' },
    { flag: 'show_product_tax', label: 'Mostrar el impuesto del producto' },
    { flag: 'show_product_observation', label: 'Mostrar la observación del producto' },
    { flag: 'show_invoice_discount', label: `Mostrar el descuento de la ${word}` },
    { flag: 'show_invoice_tax', label: `Mostrar el impuesto de la ${word}` },
    invoice && { flag: 'show_invoice_balance', label: 'Mostrar el saldo de la factura (Crédito)' },
    { flag: 'show_currency_type', label: 'Mostrar el tipo de moneda' },
    { flag: 'show_currency_exchange', label: 'Mostrar el tipo de cambio' },
    { flag: 'show_letter_total', label: 'Mostrar total en letras' },
    { flag: 'show_total_dolar', label: 'Mostrar total en dolares' },
    invoice && { flag: 'show_qr_code', label: 'Mostrar código qr (Facturas electrónicas)' },
    invoice && { flag: 'show_sale_observation', label: 'Mostrar observación de la factura' },
    { flag: 'show_sing', label: `Mostrar firma del ${invoice ? 'cliente' : 'responsable'}` },
    invoice && {
      flag: 'show_terms_and_conditions',
      label: 'Mostrar términos y condiciones',
      inputs: [{ field: 'terms_and_conditions', icon: 'text-long', placeholder: 'Términos y condiciones', area: true }],
    },
    !invoice && {
      flag: 'show_restriction',
      label: 'Mostrar restricciones',
      inputs: [{ field: 'restriction', icon: 'text-long', placeholder: 'Restricciones', area: true }],
    },
    {
      flag: 'show_invoice_legend',
      label: `Mostrar la leyenda de la ${word}`,
      inputs: [{ field: 'invoice_legend', icon: 'format-quote-close', placeholder: legend }],
    },
  ];
  // Takes out the false entries before anything is numbered, so the numbers have no gaps. The name
  // of the company is number 4 on an invoice but 3 on a proforma, which has no type of invoice
  // before it; the legend at the end is 36 on one and 31 on the other. From the comparison
  // TypeScript also learns that false is gone, so no cast is needed.
  return options.filter((option) => option !== false);
}

/**
 * Built once and shared by all screens, so the lists must not be changed in place: a moved entry
 * would shift the numbers of rows and paper everywhere. The Record type demands a list for each
 * InvoiceType, so a third kind would not compile until it has one.
 */
export const templateOptions: Record<InvoiceType, TemplateOption[]> = { 1: optionsFor(1), 2: optionsFor(2) };

/** Patterns as the back end keeps them, under the names that people choose by. */
export const PATTERNS = {
  invoice_date_format: [
    { id: '%d-%m-%Y', name: 'Día-Mes-Año' },
    { id: '%m-%d-%Y', name: 'Mes-Día-Año' },
    { id: '%Y-%m-%d', name: 'Año-Mes-Día' },
  ],
  invoice_time_format: [
    { id: '%h:%i %p', name: '12 Horas' },
    { id: '%H:%i', name: '24 Horas' },
  ],
};
