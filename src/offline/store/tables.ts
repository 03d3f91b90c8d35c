/**
 * The tables of the device's store. One description serves for creating them, for the first download, for every
 * refresh and for the types of their rows. The declared types are those of all earlier versions: a quoted number after
 * a type is a part of its name and gives no default, so every writer states all values.
 */

type Declared =
  | 'TEXT'
  | 'LONGTEXT'
  | 'INTEGER'
  | `INTEGER '${number}'`
  | `VARCHAR(${number})`
  | `VARCHAR(${number}) NOT NULL`
  | `DECIMAL(${number},${number})`;

/** Where the rows of a table come from: a path, and whether it is asked for companies, for the user or for all. */
interface Source {
  /**
   * Does not matter to `refill`, which takes the answered rows by table name. Changing a path
   * changes nothing in how rows are stored.
   */
  path: string;
  /**
   * 'companies' does not promise a company_id column. The tables client and product are asked for
   * companies and have none: client_company and product_company hold the link.
   */
  of: 'companies' | 'user' | 'all';
}

/**
 * Describes one table as plain data. Names, types and the index are pasted into SQL as they stand,
 * so they have to be valid SQL already: 'company_id, product_id' becomes the column list of one
 * index over both. The id must not be listed among the columns, since `definitionOf` and
 * `columnsOf` put it in front and SQLite refuses a column declared twice. A company_id column has
 * an effect of its own: `carryOver` then copies old rows without their ids, and SQLite gives them
 * new ones.
 */
interface Table {
  /** Besides the id, in order. */
  columns: Record<string, Declared>;
  /** Columns that name a row of another table. */
  references?: Record<string, string>;
  /** The columns by which a large table is searched. */
  index?: string;
  /**
   * Left out for the table company and for the documents' tables, whose rows are made on the
   * device.
   */
  source?: Source;
  /** Values that no answer gives. */
  fixed?: Record<string, number>;
}

/**
 * The key is the column and the value the table that it points to. Only a table that has a
 * company_id column may take this in, because SQLite refuses a foreign key on a column that the
 * table does not declare.
 */
const COMPANY = { company_id: 'company' };
/**
 * Gives two separate foreign keys, not one over both columns. A table that uses it needs
 * company_id as well as product_id, as sales_item and proform_item have.
 */
const PRODUCT = { ...COMPANY, product_id: 'product' };
/**
 * Fits the tables that hold both columns, as the tax details of sales and proforms do. The table
 * tax_rate has a tax_id but no tax_rate_id, so it could not take this in whole.
 */
const TAX = { tax_id: 'tax', tax_rate_id: 'tax_rate' };

/** Master data, in the order in which it is fetched; the companies come from the sign-in. */
const MASTER = {
  company: {
    columns: {
      name: 'VARCHAR(500)',
      ced_juridical: 'VARCHAR(100)',
      email: 'VARCHAR(255)',
      main_phone: 'VARCHAR(75)',
      second_phone: 'VARCHAR(75)',
      cell_phone: 'VARCHAR(75)',
      address: 'VARCHAR(1500)',
      invoice_legend: 'VARCHAR(5000)',
    },
  },
  printer: {
    columns: {
      name: 'VARCHAR(100)',
      printer_type_id: 'INTEGER',
      printer_size_id: 'INTEGER',
      bluetooth_printer_brand: "INTEGER '0'",
      bluetooth_printer_name: 'VARCHAR(100)',
      bluetooth_printer_address: 'VARCHAR(100)',
      bluetooth_printer_logo: "INTEGER '1'",
      ethernet_printer_ip: 'VARCHAR(100)',
      printer_length: 'VARCHAR(50)',
      in_use: "INTEGER '0'",
    },
    source: { path: 'getOfflinePrinters', of: 'user' },
  },
  currency: {
    columns: { name: 'VARCHAR(100)', money: 'VARCHAR(100)', code_iso: 'VARCHAR(45)', symbol: 'VARCHAR(45)' },
    source: { path: 'getOfflineCurrency', of: 'all' },
  },
  company_currency: {
    columns: {
      company_id: 'INTEGER',
      currency_id: 'INTEGER',
      exchange_rate: 'DECIMAL(18,8)',
      is_selected: "INTEGER '0'",
    },
    source: { path: 'getOfflineCompanyCurrency', of: 'companies' },
    references: { ...COMPANY, currency_id: 'currency' },
  },
  economic_activity_code: {
    columns: {
      sector_id: 'INTEGER',
      name: 'VARCHAR(500)',
      code: 'VARCHAR(45)',
      is_active: "INTEGER '1'",
      description: 'TEXT',
    },
    source: { path: 'getOfflineEconomicActivity', of: 'all' },
  },
  company_economic_activity_code: {
    columns: { company_id: 'INTEGER', activity_id: 'INTEGER', is_principal: "INTEGER '0'" },
    source: { path: 'getOfflineCompanyEconomicActivity', of: 'companies' },
    references: { ...COMPANY, activity_id: 'economic_activity_code' },
  },
  client: {
    columns: {
      name: 'VARCHAR(100) NOT NULL',
      identification: 'VARCHAR(100)',
      email: 'VARCHAR(100)',
      address: 'TEXT',
      photo_url: 'VARCHAR(500)',
      created_by: 'INTEGER',
      created_at: 'VARCHAR(100)',
      updated_at: 'VARCHAR(100)',
      is_active: 'INTEGER',
      credit_limit: 'DECIMAL(12,4)',
      whatsapp_number: 'VARCHAR(50)',
      agent_id: 'INTEGER',
      is_exempt: "INTEGER '0'",
      birth_day: 'INTEGER',
      birth_month: 'INTEGER',
      birth_year: 'INTEGER',
      type_id: "INTEGER '1'",
      identification_type: 'INTEGER',
      tradename: 'VARCHAR(100)',
      fax: 'VARCHAR(45)',
      country_id: "INTEGER '0'",
      province_id: "INTEGER '0'",
      canton_id: "INTEGER '0'",
      district_id: "INTEGER '0'",
      gender: 'INTEGER',
      is_new: "INTEGER '0'",
    },
    source: { path: 'getOfflineClients', of: 'companies' },
    fixed: { is_new: 0 },
  },
  client_company: {
    columns: {
      client_id: 'INTEGER',
      company_id: 'INTEGER',
      created_by: 'INTEGER',
      created_at: 'VARCHAR(50)',
      updated_at: 'VARCHAR(50)',
    },
    source: { path: 'getOfflineClientCompany', of: 'companies' },
    references: { client_id: 'client', ...COMPANY },
  },
  product: {
    columns: {
      created_by: 'INTEGER',
      category_id: "INTEGER '0'",
      sub_category_id: "INTEGER '0'",
      code: 'VARCHAR(45)',
      name: 'VARCHAR(1000) NOT NULL',
      created_at: 'VARCHAR(50)',
      updated_at: 'VARCHAR(50)',
      brand: 'VARCHAR(100)',
      description: 'LONGTEXT',
      is_active: "INTEGER '1'",
      product_unit_type_id: "INTEGER '1'",
      state: "INTEGER '0'",
    },
    source: { path: 'getOfflineProducts', of: 'companies' },
    fixed: { state: 0 },
    index: 'name',
  },
  tax: {
    columns: {
      code: 'VARCHAR(45)',
      name: 'VARCHAR(1000)',
      country_id: 'INTEGER',
      is_active: "INTEGER '1'",
      is_enable: "INTEGER '1'",
      is_retained: "INTEGER '0'",
      is_transferred: "INTEGER '0'",
      tax_type_id: "INTEGER '1'",
    },
    source: { path: 'getOfflineTaxes', of: 'all' },
  },
  tax_rate: {
    columns: {
      code: 'VARCHAR(45)',
      name: 'VARCHAR(1000)',
      percent: 'DECIMAL(18,4)',
      country_id: 'INTEGER',
      is_active: "INTEGER '1'",
      is_enable: "INTEGER '1'",
      tax_group_id: 'INTEGER',
      tax_id: 'INTEGER',
      factor_id: 'INTEGER',
    },
    source: { path: 'getOfflineTaxeRate', of: 'all' },
  },
  product_company: {
    columns: {
      company_id: 'INTEGER',
      product_id: 'INTEGER',
      quantity: 'DECIMAL(18,8)',
      stock_min: 'DECIMAL(18,8)',
      cost: 'DECIMAL(18,8)',
      utility: 'DECIMAL(18,8)',
      apply_iva: "INTEGER '1'",
      discount: 'DECIMAL(18,8)',
      price: 'DECIMAL(18,8)',
      max_discount: 'DECIMAL(18,8)',
      is_active: "INTEGER '1'",
      created_at: 'VARCHAR(50)',
      is_fragmented: "INTEGER '0'",
      discount_fragment: 'DECIMAL(18,8)',
      utility_fragment: 'DECIMAL(18,8)',
      price_fragment: 'DECIMAL(18,8)',
      current_fragment_quantity: 'DECIMAL(18,8)',
      fragments_per_unit: 'DECIMAL(18,8)',
      is_service: "INTEGER '0'",
    },
    source: { path: 'getOfflineProductCompany', of: 'companies' },
    references: PRODUCT,
    index: 'company_id, product_id',
  },
  product_company_tax: {
    columns: { company_id: 'INTEGER', product_id: 'INTEGER', tax_id: 'INTEGER', tax_rate_id: 'INTEGER' },
    source: { path: 'getOfflineProductCompanyTax', of: 'companies' },
    references: { ...PRODUCT, ...TAX },
    index: 'company_id, product_id',
  },
  setting: {
    columns: {
      company_id: 'INTEGER',
      allow_sale_negative_products: "INTEGER '1'",
      max_general_discount: 'DECIMAL(18,4)',
      allow_quick_product_pos: "INTEGER '1'",
      change_sale_date: "INTEGER '0'",
      country_id: 'INTEGER',
      apply_service_tax: "INTEGER '0'",
      percent_service_tax: 'DECIMAL(12,4)',
      allow_bill_product_other_company: "INTEGER '0'",
      default_electronic_document_type: "INTEGER '4'",
      is_electronic_billing_enabled: "INTEGER '0'",
      is_letter_total: "INTEGER '1'",
      print_discount_invoice: "INTEGER '0'",
      iva: 'DECIMAL(18,4)',
      show_invoice_product_code: "INTEGER '1'",
      lbl_ced_juridical: 'VARCHAR(500)',
      lbl_invoice_number: 'VARCHAR(500)',
      show_client_identification: "INTEGER '1'",
      show_invoice_hour: "INTEGER '1'",
      show_client_address: "INTEGER '1'",
      show_invioce_type: "INTEGER '1'",
      aditional_invoice_data_1: 'VARCHAR(500)',
      show_invoice_client_phone: "INTEGER '1'",
      show_total_dolar: "INTEGER '0'",
      allow_print_service_description: "INTEGER '0'",
      print_electronic_billing_data_on_invoice: "INTEGER '0'",
      show_current_balance: "INTEGER '1'",
    },
    source: { path: 'getOfflineSetting', of: 'companies' },
    references: COMPANY,
  },
} as const satisfies Record<string, Table>;

/** What is made on the device. */
const DOCUMENTS = {
  sales: {
    columns: {
      company_id: 'INTEGER',
      sales_from_id: 'INTEGER',
      is_active: "INTEGER '1'",
      is_paid: "INTEGER '0'",
      employee_id: 'INTEGER',
      seller_id: 'INTEGER',
      assigned_agent: 'INTEGER',
      client_id: 'INTEGER',
      client_name: 'VARCHAR(255)',
      third_client_name: 'VARCHAR(255)',
      sended_email: 'VARCHAR(150)',
      send_email: "INTEGER '0'",
      date: 'VARCHAR(50)',
      payment_type_id: 'INTEGER',
      payed_with_cash: 'INTEGER',
      amount_cash: 'DECIMAL(18,8)',
      payed_with_card: "INTEGER '0'",
      amount_card: 'DECIMAL(18,8)',
      credit_card: 'VARCHAR(75)',
      payed_with_check: "INTEGER '0'",
      amount_check: 'DECIMAL(18,8)',
      check_reference: 'VARCHAR(500)',
      payed_with_transaction: "INTEGER '0'",
      amount_transaction: 'DECIMAL(18,8)',
      transaction_reference: 'VARCHAR(500)',
      electronic_billing_document_type: 'INTEGER',
      payment: 'DECIMAL(18,8)',
      initial_payment: 'DECIMAL(18,8)',
      current_credit_balance: 'DECIMAL(18,8)',
      amount_change: 'DECIMAL(18,8)',
      subtotal: 'DECIMAL(18,8)',
      discount: 'DECIMAL(18,8)',
      total: 'DECIMAL(18,8)',
      total_tax: 'DECIMAL(18,8)',
      is_general_discount: "INTEGER '0'",
      discount_percent: 'DECIMAL(18,8)',
      end_date_payment_credit: 'VARCHAR(50)',
      is_contingency_invoice: "INTEGER '0'",
      contingency_invoice_number: 'VARCHAR(150)',
      contingency_invoice_date: 'VARCHAR(50)',
      contingency_invoice_reason: 'VARCHAR(500)',
      currency_id: 'INTEGER',
      currency_exchange: 'DECIMAL(18,10)',
      observation: 'VARCHAR(1000)',
      economic_activity_code_id: 'INTEGER',
      is_sync: "INTEGER '0'",
    },
    references: { ...COMPANY, client_id: 'client', economic_activity_code_id: 'economic_activity_code' },
  },
  sales_item: {
    columns: {
      sales_id: 'INTEGER',
      product_id: 'INTEGER',
      name: 'VARCHAR(250)',
      price: 'DECIMAL(18,8)',
      quantity: 'DECIMAL(18,8)',
      total: 'DECIMAL(18,8)',
      discount: 'DECIMAL(18,8)',
      apply_iva: "INTEGER '0'",
      company_id: 'INTEGER',
      observation: 'TEXT',
      is_fragment: "INTEGER '0'",
    },
    references: { ...PRODUCT, sales_id: 'sales' },
    index: 'sales_id',
  },
  sales_item_tax_detail: {
    columns: { sales_item_id: 'INTEGER', tax_id: 'INTEGER', tax_rate_id: 'INTEGER', percent: 'DECIMAL(18,8)' },
    references: { sales_item_id: 'sales_item', ...TAX },
    index: 'sales_item_id',
  },
  proform: {
    columns: {
      company_id: 'INTEGER',
      is_general_discount: 'INTEGER',
      subtotal: 'DECIMAL(18,4)',
      discount_percent: 'DECIMAL(18,4)',
      discount: 'DECIMAL(18,8)',
      total: 'DECIMAL(18,8)',
      total_tax: 'DECIMAL(18,8)',
      observation: 'TEXT',
      is_active: "INTEGER '1'",
      is_paid: "INTEGER '0'",
      creation_date: 'VARCHAR(50)',
      due_date: 'VARCHAR(50)',
      client_id: 'INTEGER',
      client_name: 'VARCHAR(250)',
      client_email: 'VARCHAR(250)',
      client_ced: 'VARCHAR(255)',
      client_phone: 'VARCHAR(45)',
      currency_id: 'INTEGER',
      currency_exchange: 'DECIMAL(18,4)',
      currency_symbol: 'VARCHAR(10)',
      curency_base_id: 'INTEGER',
      user_id: 'INTEGER',
      user_name: 'VARCHAR(100)',
    },
    references: { ...COMPANY, client_id: 'client', currency_id: 'currency' },
  },
  proform_item: {
    columns: {
      proform_id: 'INTEGER',
      product_id: 'INTEGER',
      total: 'DECIMAL(18,8)',
      name: 'VARCHAR(250)',
      price: 'DECIMAL(18,8)',
      quantity: 'DECIMAL(18,8)',
      discount: 'DECIMAL(18,8)',
      discount_percent: 'DECIMAL(18,8)',
      apply_iva: "INTEGER '0'",
      company_id: 'INTEGER',
      observation: 'TEXT',
      is_fragment: "INTEGER '0'",
    },
    references: { ...PRODUCT, proform_id: 'proform' },
    index: 'proform_id',
  },
  proform_item_tax_detail: {
    columns: { proform_item_id: 'INTEGER', tax_id: 'INTEGER', tax_rate_id: 'INTEGER', percent: 'DECIMAL(18,8)' },
    references: { proform_item_id: 'proform_item', ...TAX },
    index: 'proform_item_id',
  },
} as const satisfies Record<string, Table>;

/**
 * Names must differ between the two groups: of two equal ones the document table would silently
 * replace the master table here. The literal types of both are kept, and `Fields` works out the
 * type of each column from them.
 */
const ALL = { ...MASTER, ...DOCUMENTS };

/**
 * Follows from the keys above, so a table added to the master data belongs to it without a change
 * here.
 */
export type MasterName = keyof typeof MASTER;
/**
 * Names of this type go into SQL without quotes, so a new table needs a name that SQLite takes as
 * a plain word.
 */
export type TableName = keyof typeof ALL;

/**
 * `Object.keys` is typed as plain strings, hence the cast. It gives the names in the order in
 * which they are written above, so moving a table there moves it here. `openStore` wants each of
 * them to exist: once a table is added, a store made before answers false until `makeStore` has
 * run again.
 */
export const MASTER_TABLES = Object.keys(MASTER) as MasterName[];
/**
 * `makeStore` creates these only where they do not exist yet. A column added to one of the
 * descriptions therefore does not reach a device that already has the table, whereas a master
 * table gets it when `refill` builds that table anew.
 */
export const DOCUMENT_TABLES = Object.keys(DOCUMENTS) as (keyof typeof DOCUMENTS)[];

/**
 * The same object under a wider type. Through it `index`, `fixed` and `references` can be read for
 * any table name, also where a table leaves them out; on `ALL` the compiler would refuse that. The
 * price is that the column types are no longer known one by one, so the row types below start from
 * `ALL`.
 */
export const tables: Record<TableName, Table> = ALL;

/**
 * What a column gives in TypeScript, judged by the text of its declared type. The order of the
 * cases matters: 'VARCHAR(100) NOT NULL' also begins with VARCHAR, and would allow null if the
 * second case came first. 'LONGTEXT' gives a string or null, and both "INTEGER '1'" and
 * 'DECIMAL(18,8)' fall through to a number or null. The first case gives a string because
 * `Declared` allows NOT NULL on VARCHAR alone; a number that may not be null would need a case of
 * its own.
 */
type Kept<Type> = Type extends `${string}NOT NULL`
  ? string
  : Type extends `${'VARCHAR' | 'TEXT' | 'LONGTEXT'}${string}`
    ? string | null
    : number | null;

/** The columns of a table besides its id. */
export type Fields<Name extends TableName> = {
  /**
   * No column is optional, so whoever calls `insert` has to state each one, if only as null.
   * `-readonly` takes off what `as const` put on, so a row can be filled in step by step. For
   * product, name becomes a string, brand a string or null, and state a number or null.
   */
  -readonly [Column in keyof (typeof ALL)[Name]['columns']]: Kept<(typeof ALL)[Name]['columns'][Column]>;
};
/**
 * A row as it is read back. `insert` takes `Fields` instead, because the id exists only after
 * SQLite has given it.
 */
export type Row<Name extends TableName> = { id: number } & Fields<Name>;

/**
 * The id comes first and the others follow as described. `insertOf` finds a cell by its place in
 * this list, so names and values must both be taken from it. For sales_item_tax_detail it gives
 * id, sales_item_id, tax_id, tax_rate_id and percent.
 */
export const columnsOf = (name: TableName): string[] => ['id', ...Object.keys(tables[name].columns)];

/** The statement that creates a table. */
export function definitionOf(name: TableName): string {
  // Without references the list is empty and no foreign key is written, as for currency.
  const { columns, references = {} } = tables[name];
  // SQLite wants the constraints of a table after its last column, so the foreign keys have to
  // stay at the end. An INTEGER PRIMARY KEY is SQLite's own row number: a row inserted without an
  // id gets one, which `insert` and `carryOver` rely on. The table that a foreign key names need
  // not exist yet, so the order of creation is free.
  const parts = [
    'id INTEGER PRIMARY KEY NOT NULL',
    ...Object.entries(columns).map(([column, type]) => `${column} ${type}`),
    ...Object.entries(references).map(([column, other]) => `FOREIGN KEY (${column}) REFERENCES ${other} (id)`),
  ];
  // Callers change this text by replacing the first match only, so it has to begin with CREATE
  // TABLE and the name. For product_company, `refill` turns it into CREATE TABLE
  // fresh_product_company, while the references further on still say product and company, the
  // names that hold once the new tables are renamed. `makeStore` puts IF NOT EXISTS behind the
  // first TABLE in the same way.
  return `CREATE TABLE ${name} (${parts.join(', ')})`;
}
