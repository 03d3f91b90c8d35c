/*
 * Holds the menu as a table of sections and a shorter one of direct entries, and cuts both down to
 * what a given viewer may open. Conditions on edition and permissions are plain data, and one
 * predicate, `seenBy`, judges sections and entries alike. A section is judged before its entries,
 * so an entry can't appear once its section is refused. Entries that pass are copied with the icon
 * for the edition, and the tables stay as they are. Scene inputs are functions, so the usual
 * period and the stored companies are looked up at the call and not when the module loads.
 */
import { whole } from '../../api/answers';
import type { Company } from '../../api/session';
import { WorkshopConstants } from '../../api/workshop/constants';
import { COSTA_RICA, Edition } from '../../core/config';
import { usualPeriod } from '../../core/period';
import type { Way } from '../../core/scenes';
import { storedCompanies } from '../../core/session';
import type { IconName } from '../../ui/Icon';

/** Who sees a section or an entry. Without any of these, everybody does. */
interface Condition {
  /** Editions that have it. */
  only?: number[];
  /** Editions that don't. */
  except?: number[];
  /** Permissions, parted by blanks; one of them is enough. */
  needs?: string;
}

/**
 * The parts of an entry that don't depend on its scene. An entry without `needs` of its own is
 * open to whoever gets its section: both entries of Médico rest on the section's 'seereservation'.
 */
interface Entry extends Condition {
  label: string;
  /**
   * The default drawing. `entriesFor` writes the edition's choice over it in the copy it hands
   * out, so whoever draws the result can read `icon` and leave `iconIn` alone.
   */
  icon: IconName;
  /** Where an edition draws it otherwise. */
  iconIn?: Record<number, IconName>;
  /** Takes the place of home, which is made anew on the way back. */
  replaces?: boolean;
  /** Works for a person without any company too, who finds nothing else in the menu. */
  withoutCompany?: boolean;
}

/** Without a scene it only announces itself. */
export type MenuEntry = Entry & (Way | { scene?: undefined });

/**
 * The section's own condition is checked first, and nothing is gathered from the entries: a
 * permission named by an entry alone doesn't bring up the section. `costaRica` comes on top of the
 * rest, so Facturación Electrónica asks for the country and for one of its three permissions.
 */
export interface MenuSection extends Condition {
  title: string;
  /** For `getMenuIcon`. */
  icon: number;
  /** Only for companies of Costa Rica. */
  costaRica?: boolean;
  /**
   * The full list in `SECTIONS`, but the viewer's share of it, in the same order, in what
   * `menuSections` returns.
   */
  entries: MenuEntry[];
}

const { ORDER_STATUS_PENDING, ORDER_STATUS_FINISHED, SERVICE_TYPE_CARWASH } = WorkshopConstants;

/**
 * Builds a new object at each call, so a scene that alters its inputs can't spoil the next
 * opening.
 */
const firstCompany = () => ({ company_index: 0 });
/**
 * Kept apart from `firstCompany` because Cajas opens without `from`, while Categorías, Panel de
 * control and Configurar impresoras pass it.
 */
const firstCompanyFromHome = () => ({ from: 0, company_index: 0 });
/**
 * Takes the option now and returns the function that builds the inputs later. The five entries
 * that open 'sales' differ by this number alone: under Ventas de crédito, `salesOfLastMonth(2)`
 * later yields company_index 0, the period as of that call, and option 2. `option` stands after
 * the spread, so nothing in the period can overwrite it.
 */
const salesOfLastMonth = (option: number) => () => ({
  company_index: 0,
  ...usualPeriod(),
  option,
});

/**
 * Filtering keeps the order, so sections and entries come out as they stand here. Some entries are
 * variants with conditions that shut each other out: Compañía is for ONLINE_INVOICING, Clínica for
 * DOCTOR and Companía for the remaining editions, so whoever has 'seecompany' gets one of the
 * three. Pacientes and Clientes are split the same way. An edition added later falls to the
 * `except` variant by itself, so keep `only` and `except` in step when changing either.
 */
const SECTIONS: MenuSection[] = [
  {
    title: 'Ingreso de Vehículo',
    icon: 15,
    only: [Edition.WORKSHOP],
    entries: [
      {
        label: 'Recepción de Vehículo',
        icon: 'car-wrench',
        scene: 'reception',
        // Both entries of this section open 'reception'; the status and the title sent along tell
        // them apart. The title is written out separately from the label, so a new wording has to
        // be entered in both places.
        inputs: () => ({ status_id: ORDER_STATUS_PENDING, title: 'Recepción de Vehículo' }),
      },
      {
        label: 'Historial de Vehículo',
        icon: 'clipboard-text-clock',
        scene: 'reception',
        inputs: () => ({ status_id: ORDER_STATUS_FINISHED, title: 'Historial de Vehículo' }),
      },
    ],
  },
  {
    title: 'Lavacar',
    icon: 18,
    only: [Edition.CAR_WASH],
    entries: [
      {
        label: 'Recepción de lavacar',
        icon: 'car',
        scene: 'carwhasList',
        // The same pairing as in the workshop's section: pending orders here, finished ones below,
        // in one shared scene.
        inputs: () => ({ status_id: ORDER_STATUS_PENDING, title: 'Recepción de lavacar' }),
      },
      {
        label: 'Historial de lavacar',
        icon: 'car-clock',
        scene: 'carwhasList',
        inputs: () => ({ status_id: ORDER_STATUS_FINISHED, title: 'Historial de lavacar' }),
      },
      {
        label: 'Paquetes de lavacar',
        icon: 'car-settings',
        scene: 'serviceSetting',
        inputs: () => ({ title: 'Paquetes de lavacar', service_type: SERVICE_TYPE_CARWASH }),
      },
    ],
  },
  {
    title: 'Restaurante',
    icon: 3,
    only: [Edition.RESTAURANT],
    needs: 'seekitchen configprinter',
    entries: [
      { label: 'Cocina', icon: 'chef-hat', needs: 'seekitchen', scene: 'kitchen' },
      { label: 'Salones', icon: 'floor-plan', needs: 'configlounge', scene: 'lounge' },
      { label: 'Mesas', icon: 'table-furniture', needs: 'configtables', scene: 'table' },
    ],
  },
  {
    title: 'Médico',
    icon: 16,
    only: [Edition.DOCTOR],
    needs: 'seereservation',
    entries: [
      { label: 'Citas', icon: 'calendar-month', scene: 'reservation', inputs: () => ({ company_id: null }) },
      { label: 'Expediente médico', icon: 'folder-account', scene: 'medicalFiles' },
    ],
  },
  {
    title: 'Ventas',
    icon: 5,
    needs: 'seepossold viewreceivablelist',
    entries: [
      { label: 'Histórico de ventas', icon: 'receipt-text-outline', scene: 'sales', inputs: salesOfLastMonth(0) },
      { label: 'Ventas de contado', icon: 'cash', scene: 'sales', inputs: salesOfLastMonth(1) },
      { label: 'Ventas de crédito', icon: 'credit-card-outline', scene: 'sales', inputs: salesOfLastMonth(2) },
      { label: 'Créditos pendientes', icon: 'cash-clock', scene: 'sales', inputs: salesOfLastMonth(3) },
      { label: 'Facturas eliminadas', icon: 'file-remove-outline', scene: 'sales', inputs: salesOfLastMonth(4) },
      { label: 'Lista de cobros', icon: 'playlist-check', needs: 'viewreceivablelist', scene: 'collectionList' },
    ],
  },
  {
    title: 'Productos / Servicios',
    icon: 6,
    needs: 'seeproduct seecategory viewproductpricelist configmodifier',
    entries: [
      {
        label: 'Categorías',
        icon: 'shape-outline',
        needs: 'seecategory',
        scene: 'category',
        inputs: firstCompanyFromHome,
      },
      {
        label: 'Productos',
        icon: 'package-variant-closed',
        iconIn: { 3: 'pill', 7: 'food' },
        needs: 'seeproduct',
        scene: 'product',
        // Productos and Servicios open the same scene under the same permission; 0 here and 1
        // below make the difference.
        inputs: () => ({ service: 0 }),
      },
      {
        label: 'Servicios',
        icon: 'room-service-outline',
        iconIn: { 3: 'account-heart' },
        needs: 'seeproduct',
        scene: 'product',
        inputs: () => ({ service: 1 }),
      },
      {
        label: 'Aditivos',
        icon: 'plus-box-multiple',
        only: [Edition.RESTAURANT],
        needs: 'configmodifier',
        scene: 'modifier',
      },
      { label: 'Listas de precios', icon: 'tag-multiple', needs: 'viewproductpricelist', scene: 'priceList' },
    ],
  },
  {
    title: 'Contactos',
    icon: 7,
    needs: 'seecustomer',
    entries: [
      { label: 'Pacientes', icon: 'account-heart', only: [Edition.DOCTOR], scene: 'customer' },
      { label: 'Clientes', icon: 'account', except: [Edition.DOCTOR], scene: 'customer' },
    ],
  },
  {
    title: 'Reportes',
    icon: 8,
    needs: 'seeproductreport seeselesreport seeaccountsreceivablereport seeaccountstopayreport',
    entries: [
      {
        label: 'Mov Productos',
        icon: 'package-variant-closed',
        needs: 'seeproductreport',
        scene: 'productMovementReport',
      },
      { label: 'Ventas', icon: 'receipt-text-outline', needs: 'seeselesreport', scene: 'salesReport' },
      {
        label: 'Cuentas por cobrar',
        icon: 'cash-clock',
        needs: 'seeaccountsreceivablereport',
        scene: 'accountsToCollectReport',
      },
      {
        label: 'Servicio al cliente',
        icon: 'account-tie',
        only: [Edition.RESTAURANT],
        needs: 'seeservicestaxreport',
        scene: 'clientServiceReport',
      },
    ],
  },
  {
    title: 'Facturación Electrónica',
    icon: 9,
    costaRica: true,
    needs: 'seeelectronicbillingsettings seeselesreport electronicbillingdocumentreception',
    entries: [
      {
        label: 'Configuración',
        icon: 'cog',
        needs: 'seeelectronicbillingsettings',
        scene: 'electronicBilling',
        replaces: true,
      },
      {
        label: 'Reporte facturas electrónicas',
        icon: 'file-chart',
        needs: 'seeselesreport',
        scene: 'electronicInvoiceReport',
        replaces: true,
      },
      {
        label: 'Recepción de documentos',
        icon: 'file-upload',
        needs: 'electronicbillingdocumentreception',
        scene: 'documentsReception',
        replaces: true,
      },
      {
        label: 'Re-envio de facturas',
        icon: 'file-sync',
        needs: 'seeselesreport',
        scene: 'resendDocuments',
        replaces: true,
      },
      { label: 'Prorrata', icon: 'percent', scene: 'prorrata', replaces: true },
    ],
  },
  {
    title: 'Configuración',
    icon: 10,
    needs: 'seecontrolpanel editsalesinvoicetemplate seecompany seecash seeuser',
    entries: [
      {
        label: 'Panel de control',
        icon: 'tune-variant',
        needs: 'seecontrolpanel',
        scene: 'setting',
        inputs: firstCompanyFromHome,
      },
      {
        label: 'Administración Monedas',
        icon: 'cash-multiple',
        needs: 'seeccurrency',
        scene: 'currency',
        replaces: true,
      },
      {
        label: 'Compañía',
        icon: 'store',
        only: [Edition.ONLINE_INVOICING],
        needs: 'seecompany',
        scene: 'addCompany',
        // Read at the call, so a change to the stored companies since the module loaded comes
        // through. An empty list would give `company: undefined`; the entry doesn't have
        // `withoutCompany`, so a viewer without a company isn't offered it.
        inputs: () => ({ company: storedCompanies()[0] }),
        replaces: true,
      },
      {
        label: 'Clínica',
        icon: 'hospital-building',
        only: [Edition.DOCTOR],
        needs: 'seecompany',
        scene: 'companies',
        replaces: true,
        withoutCompany: true,
      },
      {
        label: 'Companía',
        icon: 'store',
        except: [Edition.DOCTOR, Edition.ONLINE_INVOICING],
        needs: 'seecompany',
        scene: 'companies',
        replaces: true,
        withoutCompany: true,
      },
      {
        label: 'Cajas',
        icon: 'cash-register',
        except: [Edition.ONLINE_INVOICING],
        needs: 'seecash',
        scene: 'cash',
        inputs: firstCompany,
      },
      {
        label: 'Usuarios',
        icon: 'account-group',
        except: [Edition.ONLINE_INVOICING],
        needs: 'seeuser',
        scene: 'user',
        replaces: true,
      },
      { label: 'Cupones', icon: 'ticket-percent', needs: 'configcupons', scene: 'coupons', replaces: true },
    ],
  },
  {
    title: 'Impresoras',
    icon: 14,
    needs: 'configprinter editsalesinvoicetemplate',
    entries: [
      {
        label: 'Configurar impresoras',
        icon: 'printer',
        needs: 'configprinter',
        scene: 'printer',
        inputs: firstCompanyFromHome,
      },
      {
        label: 'Configurar facturas',
        icon: 'receipt-text-outline',
        needs: 'editsalesinvoicetemplate',
        scene: 'templates',
        // One scene serves both kinds of template: 1 goes with facturas here, 2 with proformas
        // below.
        inputs: () => ({ invoice_type: 1 }),
      },
      {
        label: 'Configurar proformas',
        icon: 'file-document-edit',
        needs: 'editsalesinvoicetemplate',
        scene: 'templates',
        inputs: () => ({ invoice_type: 2 }),
      },
    ],
  },
];

/** Below the sections, always in sight; they open without a connection too. */
const DIRECT: MenuEntry[] = [
  { label: 'Ordenes de reparación', icon: 'wrench', only: [Edition.REPAIR_SHOP], scene: 'deviceOrders' },
  { label: 'Reservaciones', icon: 'calendar-month', only: [Edition.RESTAURANT] },
  {
    label: 'Citas',
    icon: 'calendar-month',
    except: [Edition.DOCTOR, Edition.RESTAURANT],
    needs: 'seereservation',
    scene: 'reservation',
    // The company is passed as null outright, as in the Citas entry of Médico. Doctors get that
    // one and restaurants get Reservaciones, so `except` keeps those two editions from having two
    // such entries.
    inputs: () => ({ company_id: null }),
  },
];

/**
 * All that the filters know about a person. The result is a snapshot, so it has to be worked out
 * again when the edition, the company or the permissions change.
 */
export interface Viewer {
  edition: number;
  /** The company chosen on home. */
  company?: Pick<Company, 'country_id'>;
  /**
   * Handed bare to `some`, cut off from its object, so it must work without `this`. After the
   * slug, `some` also passes an index and the array, which have to be ignored.
   */
  can: (slug: string) => boolean;
}

/**
 * Takes the viewer first and returns a test that `filter` can use directly. The three parts must
 * all hold, and a missing list counts as passed, whereas an empty `only` would hide the item from
 * everybody. `needs` is cut at each single blank: 'seekitchen configprinter' becomes two slugs,
 * and holding 'configprinter' is enough. That person gets the section Restaurante, yet not Cocina,
 * whose own `needs` is 'seekitchen'. Two blanks in a row would produce an empty slug to ask about.
 */
const seenBy =
  ({ edition, can }: Viewer) =>
  ({ only, except, needs }: Condition) =>
    (only?.includes(edition) ?? true) && !except?.includes(edition) && (needs?.split(' ').some(can) ?? true);

/**
 * Applies the condition, then the rule about companies, then settles the icon: Productos comes out
 * as 'pill' in edition 3, 'food' in edition 7 and 'package-variant-closed' elsewhere. The spread
 * makes a copy, which matters because the tables are shared by all calls. Without a company just
 * Clínica or Companía can pass, and `menuSections` then drops the sections left empty; with a
 * company it keeps them.
 */
const entriesFor = (viewer: Viewer, entries: MenuEntry[]): MenuEntry[] =>
  entries
    .filter(seenBy(viewer))
    .filter(({ withoutCompany }) => viewer.company || withoutCompany)
    .map((entry) => ({ ...entry, icon: entry.iconIn?.[viewer.edition] ?? entry.icon }));

/** The sections that somebody sees, each with the entries that he sees; some may be empty. */
export const menuSections = (viewer: Viewer): MenuSection[] =>
  SECTIONS.filter(seenBy(viewer))
    .filter(({ costaRica }) => !costaRica || whole(viewer.company?.country_id) === COSTA_RICA)
    .map((section) => ({ ...section, entries: entriesFor(viewer, section.entries) }))
    .filter(({ entries }) => viewer.company || entries.length > 0);

/**
 * Goes through the same steps as the entries of a section. None of the direct entries has
 * `withoutCompany`, so without a company the list is empty.
 */
export const directEntries = (viewer: Viewer): MenuEntry[] => entriesFor(viewer, DIRECT);
