/*
 * Pins down the whole menu as text: for each edition and set of rights, which sections, entries
 * and direct entries appear and in what order. The tables hold the expected lines and shown turns
 * the real menu into the same form, so a changed label, a moved entry or a lost right fails a
 * comparison. The last group opens the entries through a Menu and checks the scene and parameters
 * the router gets.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { testBackend } from '../../../backend/testing';
import { preferences } from '../../platform/preferences';
import { Menu } from './Menu';
import { directEntries, menuSections, type Viewer } from './menuSections';

/**
 * Rights are slugs parted by spaces. The country defaults to 47, Costa Rica, and the cast lets a
 * test pass it as text.
 */
const viewer = (edition: number, rights: string, country_id: number | string = 47): Viewer => ({
  edition,
  company: { country_id: country_id as number },
  // Compares whole slugs, letter case included: 'seeproductreport' doesn't grant 'seeproduct'.
  can: (slug) => rights.split(' ').includes(slug),
});

/** What the menu shows, a line for each section and the direct entries last. */
const shown = (who: Viewer): string[] => [
  ...menuSections(who).map(({ title, entries }) => `${title}: ${entries.map(({ label }) => label).join(', ')}`),
  ...directEntries(who).map(({ label }) => label),
];

/**
 * Each piece but the last must end in a space, or two slugs would run together and neither would
 * count. 'seepossale' is absent; Menu itself asks for that one, for the sale button.
 */
const EVERYTHING =
  'seekitchen configprinter configlounge configtables seereservation seepossold viewreceivablelist seeproduct ' +
  'seecategory viewproductpricelist configmodifier seecustomer seeproductreport seeselesreport ' +
  'seeaccountsreceivablereport seeaccountstopayreport seeservicestaxreport seeelectronicbillingsettings ' +
  'electronicbillingdocumentreception seecontrolpanel editsalesinvoicetemplate seecompany seecash seeuser ' +
  'seeccurrency configcupons';

/**
 * Edition 1 has this section even with no right at all, as edition 16 has the next one.
 */
const VEHICLES = 'Ingreso de Vehículo: Recepción de Vehículo, Historial de Vehículo';
const CARWASH = 'Lavacar: Recepción de lavacar, Historial de lavacar, Paquetes de lavacar';
/**
 * What 'seepossold' alone gives. The sixth entry needs 'viewreceivablelist', which also opens the
 * whole section by itself.
 */
const FIVE_SALES =
  'Ventas: Histórico de ventas, Ventas de contado, Ventas de crédito, Créditos pendientes, Facturas eliminadas';
const SALES = `${FIVE_SALES}, Lista de cobros`;
/**
 * Edition 7 has 'Aditivos' among these and so spells out its own line.
 */
const PRODUCTS = 'Productos / Servicios: Categorías, Productos, Servicios, Listas de precios';
const REPORTS = 'Reportes: Mov Productos, Ventas, Cuentas por cobrar';
/**
 * Expected only for a company of country 47.
 */
const BILLING =
  'Facturación Electrónica: Configuración, Reporte facturas electrónicas, Recepción de documentos, ' +
  'Re-envio de facturas, Prorrata';
/**
 * Texts are compared letter by letter: 'Companía' here and 'Compañía' in edition 11 are two
 * different labels.
 */
const SETTINGS = 'Configuración: Panel de control, Administración Monedas, Companía, Cajas, Usuarios, Cupones';
const PRINTERS = 'Impresoras: Configurar impresoras, Configurar facturas, Configurar proformas';

/**
 * In the order of the menu, which the comparison checks too.
 */
const common = [SALES, PRODUCTS, 'Contactos: Clientes', REPORTS, BILLING, SETTINGS, PRINTERS];

/**
 * Editions 0, 10 and 12 add only 'Citas' to the common lines. Edition 3 has it inside 'Médico'
 * instead of as a direct entry, and speaks of patients and a clinic. Edition 7 has 'Reservaciones'
 * in its place, and edition 11 lacks 'Cajas' and 'Usuarios'.
 */
const withEveryRight: Record<number, string[]> = {
  0: [...common, 'Citas'],
  1: [VEHICLES, ...common, 'Citas'],
  3: [
    'Médico: Citas, Expediente médico',
    SALES,
    PRODUCTS,
    'Contactos: Pacientes',
    REPORTS,
    BILLING,
    'Configuración: Panel de control, Administración Monedas, Clínica, Cajas, Usuarios, Cupones',
    PRINTERS,
  ],
  5: [...common, 'Ordenes de reparación', 'Citas'],
  7: [
    'Restaurante: Cocina, Salones, Mesas',
    SALES,
    'Productos / Servicios: Categorías, Productos, Servicios, Aditivos, Listas de precios',
    'Contactos: Clientes',
    'Reportes: Mov Productos, Ventas, Cuentas por cobrar, Servicio al cliente',
    BILLING,
    SETTINGS,
    PRINTERS,
    'Reservaciones',
  ],
  10: [...common, 'Citas'],
  11: [
    SALES,
    PRODUCTS,
    'Contactos: Clientes',
    REPORTS,
    BILLING,
    'Configuración: Panel de control, Administración Monedas, Compañía, Cupones',
    PRINTERS,
    'Citas',
  ],
  12: [...common, 'Citas'],
  16: [CARWASH, ...common, 'Citas'],
};

/**
 * One line for each of 'seepossold', 'seecustomer' and 'seecash'. The fourth right, 'seepossale',
 * adds nothing to these lists.
 */
const cashier = [FIVE_SALES, 'Contactos: Clientes', 'Configuración: Cajas'];

/**
 * In edition 11 'seecash' still opens the settings, but the edition has no 'Cajas' there, so the
 * section stands empty.
 */
const withCashierRights: Record<number, string[]> = {
  0: cashier,
  1: [VEHICLES, ...cashier],
  3: [FIVE_SALES, 'Contactos: Pacientes', 'Configuración: Cajas'],
  5: [...cashier, 'Ordenes de reparación'],
  7: [...cashier, 'Reservaciones'],
  10: cashier,
  11: [FIVE_SALES, 'Contactos: Clientes', 'Configuración: '],
  12: cashier,
  16: [CARWASH, ...cashier],
};

/**
 * What is left here depends on the edition alone and asks for no right.
 */
const withoutRights: Record<number, string[]> = {
  0: [],
  1: [VEHICLES],
  3: [],
  5: ['Ordenes de reparación'],
  7: ['Reservaciones'],
  10: [],
  11: [],
  12: [],
  16: [CARWASH],
};

// Nine editions by three sets of rights make 27 tests. A new edition needs its key in all three
// tables, or it is compared with undefined.
describe.each([0, 1, 3, 5, 7, 10, 11, 12, 16])('the menu of edition %i', (edition) => {
  it.each([
    ['every right', EVERYTHING, withEveryRight],
    ['the rights of a cashier', 'seepossale seepossold seecustomer seecash', withCashierRights],
    ['no right', '', withoutRights],
  ])('with %s', (_name, rights, expected) => {
    expect(shown(viewer(edition, rights))).toEqual(expected[edition]);
  });
});

// A section and its entries follow separate rights, so either can come without the other.
// 'seeaccountstopayreport' opens the reports with nothing in them, while 'seeccurrency' and
// 'configcupons' allow entries of a section that they don't open.
it.each([
  ['a right that opens a section without an entry of its own', 0, 'seeaccountstopayreport', 47, ['Reportes: ']],
  [
    'kitchen printers alone',
    7,
    'configprinter',
    47,
    ['Restaurante: ', 'Impresoras: Configurar impresoras', 'Reservaciones'],
  ],
  [
    'templates alone',
    0,
    'editsalesinvoicetemplate',
    47,
    ['Configuración: ', 'Impresoras: Configurar facturas, Configurar proformas'],
  ],
  ['entries whose section stays hidden', 0, 'seeccurrency configcupons seeservicestaxreport', 47, []],
  ['the list of collections', 0, 'viewreceivablelist', 47, [SALES]],
  [
    'a Costa Rican company, its country as text',
    0,
    'seeselesreport',
    '47',
    ['Reportes: Ventas', 'Facturación Electrónica: Reporte facturas electrónicas, Re-envio de facturas, Prorrata'],
  ],
  ['a company of another country', 0, 'seeselesreport', 170, ['Reportes: Ventas']],
  ['a slug in other letters', 0, 'SeeCustomer', 47, []],
])('follows %s', (_name, edition, rights, country, expected) => {
  expect(shown(viewer(edition, rights, country))).toEqual(expected);
});

// The company counts before the rights. Edition 5 loses even 'Ordenes de reparación', which it
// otherwise shows to everyone.
it('leaves a person without a company only the way to create one', () => {
  expect(shown({ ...viewer(0, EVERYTHING), company: undefined })).toEqual(['Configuración: Companía']);
  expect(shown({ ...viewer(5, 'seepossold seecash'), company: undefined })).toEqual([]);
});

describe('each entry opens its scene', () => {
  // Only Date is faked, so timers and promises run as usual. Months count from 0, which makes the
  // 2 March.
  beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 10, 12) }));
  afterAll(() => void vi.useRealTimers());
  const bench = testBackend();
  const company = { id: 4, name: 'Primera' };
  // The range ends on the faked day and begins thirty days earlier, across a February of 28 days.
  // The option is the entry's place among the sales, from 0 to 4.
  const sales = (option: number) => ({ company_index: 0, start_date: '2026-02-08', end_date: '2026-03-10', option });

  // Each row gives the edition, the entry, the expected move and its parameters. An entry goes by
  // its label, or by section and label where that reads clearer; both forms are found.
  it.each([
    [1, 'Recepción de Vehículo', 'open reception', { status_id: 1, title: 'Recepción de Vehículo' }],
    [1, 'Historial de Vehículo', 'open reception', { status_id: 2, title: 'Historial de Vehículo' }],
    [16, 'Recepción de lavacar', 'open carwhasList', { status_id: 1, title: 'Recepción de lavacar' }],
    [16, 'Historial de lavacar', 'open carwhasList', { status_id: 2, title: 'Historial de lavacar' }],
    [16, 'Paquetes de lavacar', 'open serviceSetting', { title: 'Paquetes de lavacar', service_type: 4 }],
    [7, 'Cocina', 'open kitchen', {}],
    [7, 'Salones', 'open lounge', {}],
    [7, 'Mesas', 'open table', {}],
    [3, 'Médico > Citas', 'open reservation', { company_id: null }],
    [3, 'Expediente médico', 'open medicalFiles', {}],
    [0, 'Histórico de ventas', 'open sales', sales(0)],
    [0, 'Ventas de contado', 'open sales', sales(1)],
    [0, 'Ventas de crédito', 'open sales', sales(2)],
    [0, 'Créditos pendientes', 'open sales', sales(3)],
    [0, 'Facturas eliminadas', 'open sales', sales(4)],
    [0, 'Lista de cobros', 'open collectionList', {}],
    [0, 'Categorías', 'open category', { from: 0, company_index: 0 }],
    [0, 'Productos', 'open product', { service: 0 }],
    [0, 'Servicios', 'open product', { service: 1 }],
    [7, 'Aditivos', 'open modifier', {}],
    [0, 'Listas de precios', 'open priceList', {}],
    [3, 'Pacientes', 'open customer', {}],
    [0, 'Clientes', 'open customer', {}],
    [0, 'Mov Productos', 'open productMovementReport', {}],
    [0, 'Reportes > Ventas', 'open salesReport', {}],
    [0, 'Cuentas por cobrar', 'open accountsToCollectReport', {}],
    [7, 'Servicio al cliente', 'open clientServiceReport', {}],
    [0, 'Facturación Electrónica > Configuración', 'replace electronicBilling', {}],
    [0, 'Reporte facturas electrónicas', 'replace electronicInvoiceReport', {}],
    [0, 'Recepción de documentos', 'replace documentsReception', {}],
    [0, 'Re-envio de facturas', 'replace resendDocuments', {}],
    [0, 'Prorrata', 'replace prorrata', {}],
    [0, 'Panel de control', 'open setting', { from: 0, company_index: 0 }],
    [0, 'Administración Monedas', 'replace currency', {}],
    [11, 'Compañía', 'replace addCompany', { company }],
    [3, 'Clínica', 'replace companies', {}],
    [0, 'Companía', 'replace companies', {}],
    [0, 'Cajas', 'open cash', { company_index: 0 }],
    [0, 'Usuarios', 'replace user', {}],
    [0, 'Cupones', 'replace coupons', {}],
    [0, 'Configurar impresoras', 'open printer', { from: 0, company_index: 0 }],
    [0, 'Configurar facturas', 'open templates', { invoice_type: 1 }],
    [0, 'Configurar proformas', 'open templates', { invoice_type: 2 }],
    [5, 'Ordenes de reparación', 'open deviceOrders', {}],
    [0, 'Citas', 'open reservation', { company_id: null }],
  ])('edition %i: %s', (edition, path, move, params) => {
    // The viewer's company has only a country, so the one expected with 'addCompany' comes from
    // this list, as its first.
    preferences.set({ companies: [company, { id: 9 }] });
    const who = viewer(edition, EVERYTHING);
    // Pairs each entry with the names a row may use for it. Direct entries belong to no section
    // and have just their label.
    const entries = [
      ...menuSections(who).flatMap(({ title, entries }) =>
        entries.map((entry) => ({ entry, paths: [entry.label, `${title} > ${entry.label}`] })),
      ),
      ...directEntries(who).map((entry) => ({ entry, paths: [entry.label] })),
    ];
    // This menu has no chosen company, which doesn't matter: the entries were made from the viewer
    // above, and open takes them as they are.
    const menu = new Menu(() => undefined);
    menu.show();
    // Opens every entry that goes by this name. If two did, there would be two moves and the next
    // check would fail.
    for (const { entry } of entries.filter(({ paths }) => paths.includes(path))) menu.open(entry);
    expect(bench.moves).toEqual([[move, params]]);
    // A scene on top of home finds the menu closed on the way back.
    expect(menu.visible).toBe(move.startsWith('replace'));
  });
});
