import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asRecord, isSet, whole } from '../api/answers';
import { type CashRegisterStatus, getCashStatus } from '../api/cash';
import {
  type CabysItem,
  type CompanySetting,
  type Customer,
  type EconomicActivity,
  indexPos,
  type PosIndexData,
  type Printer,
} from '../api/pos';
import { getPrintersPos } from '../api/printer';
import type { Company } from '../api/session';
import type { CheckoutRequest, ExonerationDocument } from '../checkout/CheckoutRequest';
import type { TakeAwayRequest } from '../checkout/takeAway';
import { AppConfig } from '../core/config';
import { reportFailure } from '../core/failure';
import { checkRegister, offerClosing } from '../core/registerCheck';
import { type Params, router } from '../core/router';
import { companyIndex } from '../core/session';
import { ask, choose, tell, toast, waiting } from '../platform/dialogs';
import { Catalogue } from './Catalogue';
import { Documents } from './Documents';
import { ItemEntry } from './ItemEntry';
import type { MenuAction } from './posMenu';
import { Restaurant } from './Restaurant';
import { Sale } from './Sale';
import { CONSULTATIONS, type PayMode, PRODUCTS, TABLES } from './tabs';

/** A phone held upright shows either what can be sold or the cart. */
type Page = 'catalogue' | 'cart';

/** The sale screen of one company: it loads what the parts need and leads from one to the next. */
export class Pos {
  readonly sale: Sale;
  readonly catalogue: Catalogue;
  readonly entry: ItemEntry;
  readonly documents: Documents;
  readonly restaurant: Restaurant;
  loading = true;
  checkingRegister = false;
  page: Page = 'catalogue';
  search = '';
  showsMenu = false;
  showsCustomers = false;
  showsPriceLists = false;
  showsScanner = false;
  printer: Printer | null = null;
  activities: EconomicActivity[] = [];
  /** What is being paid, while the checkout is open. */
  checkout: CheckoutRequest | null = null;
  /** A take-away order that is being billed right after it was made. */
  takeAway: TakeAwayRequest | null = null;

  constructor(readonly company: Company) {
    this.sale = new Sale(company);
    this.catalogue = new Catalogue(this.sale);
    this.entry = new ItemEntry(this.sale, this.catalogue);
    this.documents = new Documents(this.sale);
    this.restaurant = new Restaurant(this.sale);
    makeAutoObservable(
      this,
      {
        company: false,
        sale: false,
        catalogue: false,
        entry: false,
        documents: false,
        restaurant: false,
        printer: observableRef,
        activities: observableRef,
        checkout: observableRef,
        takeAway: observableRef,
      },
      { autoBind: true },
    );
  }

  get tab(): number {
    return this.documents.tab;
  }

  get companyIndex(): number {
    return companyIndex(this.company);
  }

  /** Loads the company's data and follows its documents until the screen closes. */
  async open(): Promise<void> {
    this.documents.open();
    try {
      const data = asRecord<PosIndexData>(await indexPos(this.company.id, PRODUCTS));
      runInAction(() => this.start(data));
    } catch (error) {
      reportFailure(error);
    }
  }

  close(): void {
    this.documents.close();
  }

  private start(data: PosIndexData): void {
    this.sale.load(data.setting);
    this.sale.priceLists = data.price_list;
    this.sale.money.load(data.currencies);
    this.sale.exoneration.types = data.exoneration_type;
    this.catalogue.start(data.categories, data.products);
    this.documents.start(data);
    this.printer = data.printer;
    this.restaurant.kitchenPrinters = data.printers_command;
    this.activities = data.economic_activity;
    this.loading = false;
  }

  async leave(): Promise<void> {
    if (await ask('¿Está seguro de salir de facturación?', '', 'Salir')) router.back({ refresh_home: 1 });
  }

  /** What a scene that was opened from here hands back when it closes. */
  returned(record: Params): void {
    if (isSet(record.refresh_printer)) void this.refreshPrinters();
    if (isSet(record.refresh_setting)) this.takeSetting(record.setting as CompanySetting);
    else if (isSet(record.refresh_product) || isSet(record.refresh_category)) this.refreshCatalogue();
    if ('cabys' in record) this.entry.setCabys(record.cabys as CabysItem | null);
  }

  private takeSetting(setting: CompanySetting): void {
    const before = this.sale.setting?.allow_sale_negative_products;
    this.sale.setSetting(setting);
    // The back end leaves items without stock out, or not, by this setting.
    if (whole(before) !== whole(setting.allow_sale_negative_products)) this.refreshCatalogue();
  }

  private async refreshPrinters(): Promise<void> {
    try {
      const { printer, printers_command } = asRecord<Pick<PosIndexData, 'printer' | 'printers_command'>>(
        await waiting('Actualizando datos', () => getPrintersPos(this.company.id)),
      );
      runInAction(() => {
        this.printer = printer;
        this.restaurant.kitchenPrinters = printers_command;
      });
      toast.success('¡Datos actualiados correctamente!');
    } catch (error) {
      reportFailure(error);
    }
  }

  private refreshCatalogue(): void {
    if (this.tab !== PRODUCTS) return;
    this.search = '';
    void this.catalogue.refresh();
  }

  setSearch(text: string): void {
    this.search = text;
  }

  submitSearch(): void {
    if (this.tab === PRODUCTS) this.catalogue.search(this.search);
    else this.documents.submitSearch(this.search);
  }

  showPage(page: Page): void {
    this.page = page;
  }

  selectTab(tab: number): void {
    const before = this.tab;
    this.search = '';
    this.showsScanner = false;
    // The lines of the catalogue may wait for a table; every other list brings lines of its own.
    if (tab !== PRODUCTS && (tab !== TABLES || before === CONSULTATIONS)) this.sale.clear();
    this.documents.show(tab);
    if (tab === PRODUCTS) void this.catalogue.refresh();
  }

  showScanner(): void {
    this.showsScanner = true;
  }

  hideScanner(): void {
    this.showsScanner = false;
  }

  showMenu(): void {
    this.showsMenu = true;
  }

  hideMenu(): void {
    this.showsMenu = false;
  }

  showCustomers(): void {
    this.showsCustomers = true;
  }

  hideCustomers(): void {
    this.showsCustomers = false;
  }

  selectCustomer(customer: Customer): void {
    this.sale.cart.selectCustomer(customer);
    this.showsCustomers = false;
  }

  async choosePriceList(): Promise<void> {
    const question =
      'Si cambia de lista de precios afectará a todos los productos que tenga seleccionados para facturar';
    if (!(await ask('¿Desea cambiar de lista de precios?', question, 'Cambiar'))) return;
    runInAction(() => {
      this.showsPriceLists = true;
    });
  }

  hidePriceLists(): void {
    this.showsPriceLists = false;
  }

  selectPriceList(index: number | null): void {
    this.sale.selectPriceList(index);
    this.showsPriceLists = false;
  }

  async removePriceList(): Promise<void> {
    const question =
      'Si quita la lista de precios afectará a todos los productos que tenga seleccionados para facturar';
    if (await ask('¿Desea quitar la lista de precios?', question, 'Quitar')) this.sale.selectPriceList(null);
  }

  /** "Borrar": at once, and with the search text. */
  clear(): void {
    this.sale.clear();
    this.search = '';
  }

  run(action: MenuAction): void {
    this.hideMenu();
    if (action === 'customer') this.showCustomers();
    else if (action === 'quickItem') this.entry.showQuickItem();
    else if (action === 'register') void this.openOrCloseRegister();
    else if (action === 'takeAway') void this.orderToTakeAway();
    else void notYet();
  }

  private async openOrCloseRegister(): Promise<void> {
    if (await this.register()) await offerClosing(this.company);
  }

  /** The open register; without one the cashier was offered to open it. */
  private async register() {
    this.checkingRegister = true;
    const status = getCashStatus(this.company.id).finally(() =>
      runInAction(() => {
        this.checkingRegister = false;
      }),
    );
    return checkRegister(status, this.company);
  }

  /** The large button. Lines without a code are pointed out first where electronic documents want one. */
  async press(mode: PayMode): Promise<void> {
    if (this.checkingRegister) return;
    if (this.sale.needsCabys && this.sale.cart.lines.some(({ cabys_code }) => !cabys_code?.trim())) {
      const answer = await choose(
        '¡Hay ítems que no posee código cabys!',
        'Debes agregarle el código cabys para continuar',
        [{ label: 'Agregar', kind: 'cancel' }, { label: 'Continuar' }],
      );
      if (answer === 0) {
        this.showPage('cart');
        return;
      }
    }
    if (mode === 'pay') await this.pay();
    else await notYet();
  }

  private async orderToTakeAway(): Promise<void> {
    const order_id = await this.restaurant.createTakeAway();
    const cash = order_id && (await this.register());
    const { setting, terms } = this.sale;
    if (!cash || !setting) return;
    runInAction(() => {
      this.takeAway = { ...this.payment(setting, cash), order_id, terms, exoneration: this.exonerationDocument };
    });
  }

  private async pay(): Promise<void> {
    const cash = await this.register();
    if (!cash) return;
    if (this.sale.cart.lines.length === 0) {
      toast.warning('¡Advertencia!', '¡No hay ítems agregados para facturar!');
      return;
    }
    const { cart, money, setting, terms } = this.sale;
    if (!setting) return;
    runInAction(() => {
      this.checkout = {
        ...this.payment(setting, cash),
        pay_type: 1,
        customer: cart.customer,
        product_list: cart.lines,
        terms,
        exoneration: this.exonerationDocument,
        document_currency: cart.origin?.currency ?? null,
        is_order: 0,
        sale_from_id: cart.origin?.sale_from ?? 0,
        sale_from_order_id: cart.origin?.id ?? 0,
        separated: false,
        selectCustomer: cart.selectCustomer,
        setCurrency: money.select,
      };
    });
  }

  /** What every payment begins with. */
  private payment(setting: CompanySetting, cash: CashRegisterStatus) {
    const { money } = this.sale;
    return {
      company: this.company,
      setting,
      cash,
      printer: this.printer,
      economic_activity: this.activities,
      currencies: money.currencies,
      currency_index: money.index,
      close: this.closeCheckout,
      closePayInvoice: this.finishSale,
    };
  }

  private get exonerationDocument(): ExonerationDocument {
    const { applies, values, type_id, percent } = this.sale.exoneration;
    return {
      apply_exoneration: applies ? 1 : 0,
      exoneration_institution_name: values.institution_name,
      exoneration_type_id: type_id,
      exoneration_number: values.number,
      exoneration_percent: percent,
      exoneration_date: values.date,
      exoneration_order: values.order,
    };
  }

  private closeCheckout(): void {
    this.checkout = null;
    this.takeAway = null;
  }

  /** The sale is registered: the next customer starts with an empty cart and fresh stock. */
  private finishSale(): void {
    this.closeCheckout();
    this.sale.exoneration.end();
    this.clear();
    this.page = 'catalogue';
    // A clinic stays on its list of consultations; a restaurant where it is.
    if (AppConfig.COMPANY_TYPE_ID !== 3) this.selectTab(AppConfig.COMPANY_TYPE_ID === 7 ? this.tab : PRODUCTS);
  }
}

const notYet = () => tell('Esta opción aún no está disponible');
