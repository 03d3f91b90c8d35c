/*
 * Maps each scene key to a title and a function that imports its screen, and remembers the screens
 * already fetched. `loadScreen` runs the import and stores the component in `loaded`;
 * `loadedScreen` then answers from there without waiting. `preload` fills the same map ahead of
 * time, so a scene opened later can render in its first pass. The `Record` over `SceneKey` makes
 * the compiler refuse a key without an entry, while the `any` in `Screen` means that the
 * parameters handed to a screen are not checked against its inputs.
 */
import type { ComponentType } from 'react';
import { sleep } from '../core/dates';
import type { SceneKey } from '../core/scenes';

// biome-ignore lint/suspicious/noExplicitAny: every screen names its own inputs
type Screen = ComponentType<any>;

/** A scene's code is loaded when it is first opened; its parameters arrive as the screen's inputs. */
export interface Scene {
  /**
   * Used by the frame around a scene whose code is slow or can't be fetched, and by the one around
   * a screen that fails. It is needed before the screen exists, so it can't come from the screen's
   * own module. It may be empty, as for `customerDetail`, and isn't unique: `authtype` and `login`
   * share one. Identify a scene by its key.
   */
  title: string;
  /**
   * A function rather than a promise, so that building the table imports nothing and a failed
   * import can be tried again by calling it once more. The module must export its screen as the
   * default. Each path is written out as a literal because bundlers find the code to split off by
   * reading it; a path put together from the key would not be found that way.
   */
  load: () => Promise<{ default: Screen }>;
}

/** Every scene of the app by the key that opens it. */
export const scenes: Record<SceneKey, Scene> = {
  splash: { title: 'Bienvenida', load: () => import('../workshop/welcome/SplashScreen') },
  authtype: { title: 'Iniciar Sesión', load: () => import('../signin/AuthtypeScreen') },
  login: { title: 'Iniciar Sesión', load: () => import('../signin/LoginScreen') },
  pin: { title: 'Usar PIN', load: () => import('../signin/PinScreen') },
  home: { title: 'Inicio', load: () => import('../home/HomeScreen') },
  cash: { title: 'Administración de cajas', load: () => import('../cash/CashScreen') },
  openCash: { title: 'Administración de cajas', load: () => import('../cash/OpenCashScreen') },
  closeCash: { title: 'Cerrar caja', load: () => import('../cash/CloseCashScreen') },
  pos: { title: 'Facturar', load: () => import('../pos/PosScreen') },
  kitchen: { title: 'Cocina', load: () => import('../restaurant/kitchen/KitchenScreen') },
  offline: { title: 'Facturar sin conexión', load: () => import('../offline/sale/OfflineScreen') },
  salesOffline: { title: 'Ventas sin conexión', load: () => import('../offline/sales/SalesOfflineScreen') },
  payInvoice: { title: 'Pagar factura', load: () => import('../offline/sale/PayInvoiceScreen') },
  sales: { title: 'Histórico de ventas', load: () => import('../sales/SalesScreen') },
  salesDetail: { title: 'Detalles de factura', load: () => import('../sales/SalesDetailScreen') },
  salesRefund: { title: 'Devolucion', load: () => import('../sales/SalesRefundScreen') },
  salesCredit: { title: 'Abonos', load: () => import('../sales/SalesCreditScreen') },
  collectionList: { title: 'Lista de cobros', load: () => import('../sales/CollectionListScreen') },
  customerDetail: { title: '', load: () => import('../sales/CustomerDetailScreen') },
  category: { title: 'Categorías', load: () => import('../catalogue/CategoryScreen') },
  brand: { title: 'Marcas', load: () => import('../catalogue/BrandScreen') },
  product: { title: 'Productos', load: () => import('../catalogue/ProductScreen') },
  addProduct: { title: 'Agregar Producto', load: () => import('../catalogue/AddProductScreen') },
  modifier: { title: 'Aditivos', load: () => import('../catalogue/ModifierScreen') },
  addModifier: { title: 'Agregar aditivo', load: () => import('../catalogue/AddModifierScreen') },
  ingredient: { title: 'Ingredientes', load: () => import('../catalogue/IngredientScreen') },
  priceList: { title: 'Lista de precios', load: () => import('../catalogue/PriceListScreen') },
  cabys: { title: 'Código cabys', load: () => import('../catalogue/CabysScreen') },
  provider: { title: 'Proveedores', load: () => import('../customers/ProviderScreen') },
  addProvider: { title: 'Agregar proveedor', load: () => import('../customers/AddProviderScreen') },
  viewProvider: { title: 'Proveedor', load: () => import('../customers/ViewProviderScreen') },
  customer: { title: 'Clientes', load: () => import('../customers/CustomerScreen') },
  addCustomer: { title: 'Agregar cliente', load: () => import('../customers/AddCustomerScreen') },
  creditPayReport: { title: 'Reporte de Abonos', load: () => import('../reports/CreditPayReportScreen') },
  productMovementReport: {
    title: 'Movimiento de productos',
    // The arrow matters here as in every entry: a bare `import()` would start fetching this report
    // as soon as the table is evaluated.
    load: () => import('../reports/ProductMovementReportScreen'),
  },
  salesReport: { title: 'Reporte de ventas', load: () => import('../reports/SalesReportScreen') },
  accountsToCollectReport: {
    title: 'Cuentas por cobrar',
    load: () => import('../reports/AccountsToCollectReportScreen'),
  },
  accountsToPayReport: { title: 'Cuentas por pagar', load: () => import('../reports/AccountsToPayReportScreen') },
  electronicInvoiceReport: {
    title: 'Reporte de facturas electrónicas',
    load: () => import('../ebilling/ElectronicInvoiceReportScreen'),
  },
  clientServiceReport: { title: 'Servicio al cliente', load: () => import('../reports/ClientServiceReportScreen') },
  clientServiceDetail: { title: 'Ordenes del salonero', load: () => import('../reports/ClientServiceDetailScreen') },
  profile: { title: 'Perfil', load: () => import('../admin/people/ProfileScreen') },
  user: { title: 'Usuarios', load: () => import('../admin/people/UserScreen') },
  addUser: { title: 'Agregar usuario', load: () => import('../admin/people/AddUserScreen') },
  setting: { title: 'Panel de control', load: () => import('../admin/company/SettingScreen') },
  companies: { title: 'Compañías', load: () => import('../admin/company/CompaniesScreen') },
  addCompany: { title: 'Compañía', load: () => import('../admin/company/AddCompanyScreen') },
  table: { title: 'Mesas', load: () => import('../restaurant/setup/TableScreen') },
  addTable: { title: 'Agregar mesa', load: () => import('../restaurant/setup/AddTableScreen') },
  printer: { title: 'Impresoras', load: () => import('../printers/PrinterScreen') },
  addPrinter: { title: 'Agregar impresora', load: () => import('../printers/AddPrinterScreen') },
  addPrinterCommand: {
    title: 'Agregar impresora de comandas',
    load: () => import('../printers/AddPrinterCommandScreen'),
  },
  templates: { title: 'Plantilla de impresión', load: () => import('../printers/TemplatesScreen') },
  currency: { title: 'Administrador Monedas', load: () => import('../admin/company/CurrencyScreen') },
  coupons: { title: 'Cupones', load: () => import('../admin/coupons/CouponsScreen') },
  addCoupon: { title: 'Agregar cupón', load: () => import('../admin/coupons/AddCouponScreen') },
  lounge: { title: 'Salones', load: () => import('../restaurant/setup/LoungeScreen') },
  addLounge: { title: 'Agregar salón', load: () => import('../restaurant/setup/AddLoungeScreen') },
  electronicBilling: {
    title: 'Configuración de Facturación Electrónica',
    // The path is relative to this file, and the compiler checks it together with the default
    // export, so a moved or renamed screen shows up as a type error on its entry.
    load: () => import('../ebilling/ElectronicBillingScreen'),
  },
  documentsReception: { title: 'Recepción de documentos', load: () => import('../ebilling/DocumentsReceptionScreen') },
  documentDetail: { title: 'Detalle del documento', load: () => import('../ebilling/DocumentDetailScreen') },
  xmlcontent: { title: 'Contenido XML', load: () => import('../ebilling/XmlcontentScreen') },
  resendDocuments: { title: 'Reenvio de facturas', load: () => import('../ebilling/ResendDocumentsScreen') },
  purchase: { title: 'Compras', load: () => import('../ebilling/PurchaseScreen') },
  addPurchase: { title: 'Agregar compra', load: () => import('../ebilling/AddPurchaseScreen') },
  prorrata: { title: 'Prorrata', load: () => import('../ebilling/ProrrataScreen') },
  reservation: { title: 'Citas', load: () => import('../medical/agenda/ReservationScreen') },
  addReservation: { title: 'Agregar cita', load: () => import('../medical/agenda/AddReservationScreen') },
  reservationDetail: { title: 'Detalle de la cita', load: () => import('../medical/agenda/ReservationDetailScreen') },
  medicalConsultation: {
    title: 'Consulta médica',
    load: () => import('../medical/consultation/MedicalConsultationScreen'),
  },
  medicalFiles: { title: 'Expedientes médicos', load: () => import('../medical/files/MedicalFilesScreen') },
  medicalFile: { title: 'Expediente del paciente', load: () => import('../medical/files/MedicalFileScreen') },
  fileConsultation: { title: 'Consulta', load: () => import('../medical/files/FileConsultationScreen') },
  failure: { title: 'Avería', load: () => import('../water/visits/FailureScreen') },
  disconnection: { title: 'Desconexión', load: () => import('../water/visits/DisconnectionScreen') },
  reconnection: { title: 'Reconexión', load: () => import('../water/visits/ReconnectionScreen') },
  addOrder: { title: 'Agregar orden', load: () => import('../installation/AddOrderScreen') },
  orderDetail: { title: 'Detalle de la orden', load: () => import('../installation/OrderDetailScreen') },
  reception: { title: 'Recepción de Vehículo', load: () => import('../workshop/reception/ReceptionScreen') },
  carReceptionMain: {
    title: 'Recepción de Vehículo',
    // `reception` has the same title but another module. Two keys may also share a module:
    // `carPartsMain` and `carPartsCarwash` both import `CarPartsMainScreen`, and so get the same
    // component under separate keys.
    load: () => import('../workshop/reception/CarReceptionMainScreen'),
  },
  carRepair: { title: 'Servicios de la orden', load: () => import('../workshop/jobs/CarRepairScreen') },
  serviceStatus: { title: 'Estado del trabajo', load: () => import('../workshop/jobs/ServiceStatusScreen') },
  productsOrder: { title: 'Productos de la orden', load: () => import('../workshop/jobs/ProductsOrderScreen') },
  productOrder: { title: 'Producto de la orden', load: () => import('../workshop/jobs/ProductOrderScreen') },
  payMechanic: { title: 'Pago de mano de obra', load: () => import('../workshop/jobs/PayMechanicScreen') },
  serviceItem: { title: 'Trabajos del servicio', load: () => import('../workshop/jobs/ServiceItemScreen') },
  mechanic: { title: 'Mecánicos', load: () => import('../workshop/jobs/MechanicScreen') },
  servicePrice: { title: 'Precio del trabajo', load: () => import('../workshop/jobs/ServicePriceScreen') },
  summary: { title: 'Resumen de la orden', load: () => import('../workshop/jobs/SummaryScreen') },
  carPartsMain: { title: 'Partes del vehículo', load: () => import('../workshop/reception/CarPartsMainScreen') },
  serviceSetting: { title: 'Paquetes', load: () => import('../carwash/packages/ServiceSettingScreen') },
  serviceItemSetting: { title: 'Paquete', load: () => import('../carwash/packages/ServiceItemSettingScreen') },
  serviceItemForm: { title: 'Servicio del paquete', load: () => import('../carwash/packages/ServiceItemFormScreen') },
  serviceStyle: { title: 'Estilos de vehículo', load: () => import('../carwash/packages/ServiceStyleScreen') },
  carwhasList: { title: 'Recepción de lavacar', load: () => import('../carwash/CarwhasListScreen') },
  summaryCarwash: { title: 'Resumen de la orden', load: () => import('../carwash/SummaryCarwashScreen') },
  carReceptionCarwash: { title: 'Recepción de lavacar', load: () => import('../carwash/CarReceptionCarwashScreen') },
  carwash: { title: 'Servicios de lavacar', load: () => import('../carwash/CarwashScreen') },
  carDetailsMain: { title: 'Detalles del vehículo', load: () => import('../carwash/CarDetailsMainScreen') },
  carStyleMain: { title: 'Estilo del vehículo', load: () => import('../carwash/CarStyleMainScreen') },
  serviceItemCarWash: { title: 'Trabajos de lavacar', load: () => import('../carwash/ServiceItemCarWashScreen') },
  carPartsCarwash: { title: 'Partes del vehículo', load: () => import('../workshop/reception/CarPartsMainScreen') },
  deviceOrders: { title: 'Ordenes de reparación', load: () => import('../devicerepair/DeviceOrdersScreen') },
  addDeviceOrder: { title: 'Orden de reparación', load: () => import('../devicerepair/AddDeviceOrderScreen') },
};

/**
 * Starts empty and is filled only by `loadScreen`, after an import has succeeded; nothing removes
 * an entry, so a screen found once stays found until the app or page is restarted. It is a plain
 * map that tells nobody of a change. That is why `Scene` looks here once, on its first render, and
 * otherwise waits for the promise of its own `loadScreen` call, even if `preload` is already
 * fetching the same scene.
 */
const loaded = new Map<SceneKey, Screen>();

/** The scene's screen, when its code is there already. */
export const loadedScreen = (key: SceneKey): Screen | undefined => loaded.get(key);

/**
 * Doesn't look in `loaded` first: a second call for the same key runs `load` again, which gives
 * the same component, since a module that was imported once is not evaluated anew. A failed import
 * rejects the returned promise and leaves the map as it was, so each caller has to handle it.
 * `Scene` turns it into a notice with a retry, and `preload` drops it.
 */
export async function loadScreen(key: SceneKey): Promise<Screen> {
  // An import resolves to the module's namespace object, of which only the default export is kept.
  const { default: screen } = await scenes[key].load();
  // Stored before the promise resolves: whoever awaited this call can count on `loadedScreen(key)`
  // from then on.
  loaded.set(key, screen);
  // Returned as well as stored, so that a mounted `Scene` can put it into its state and draw
  // again.
  return screen;
}

/** Fetches the code of the scenes that are likely to come next, so that they open at once. */
export async function preload(keys: SceneKey[]): Promise<void> {
  // The loads are started in the order of the keys but not awaited, so one that hangs or fails
  // doesn't hold up the rest. With three keys there are three starts, each followed by a pause.
  // The promise of `preload` therefore resolves once all were started, not once all are there;
  // whoever needs a certain screen must await `loadScreen`. An empty list does nothing, and a
  // repeated key merely stores the same screen again.
  for (const key of keys) {
    // Without a connection it is fetched, or its failure told, when the scene opens.
    loadScreen(key).catch(() => undefined);
    // On a phone the code is there and runs at once: between two screens' the app can be drawn and tapped.
    await sleep(0);
  }
}
