import { makeAutoObservable, reaction, runInAction } from 'mobx';
import type { Customer, Product } from '../api/pos';
import type { Company } from '../api/session';
import { AppConfig, Edition } from '../core/config';
import { poll } from '../core/poll';
import { offerClosing } from '../core/registerCheck';
import type { SceneReturns } from '../core/scenes';
import { companyIndex, getPermission } from '../core/session';
import { ask, choose, dialogs, toast } from '../platform/dialogs';
import { hasWindow } from '../platform/windows';
import { Restaurant } from '../restaurant/Restaurant';
import { giveUp } from '../sale/documentLines';
import { Sale } from '../sale/Sale';
import { Catalogue } from './Catalogue';
import { CompanyData } from './CompanyData';
import { Documents } from './Documents';
import { CartKeeping } from './documents/CartKeeping';
import { DocumentLoader } from './documents/DocumentLoader';
import { type KeptAs, PROFORMA } from './documents/keptAs';
import { ItemEntry } from './ItemEntry';
import { Leaving } from './Leaving';
import { Payment } from './Payment';
import type { MenuAction } from './posMenu';
import { Search } from './Search';
import { CONSULTATIONS, type PayMode, PRODUCTS, TABLES } from './tabs';
import { Upkeep } from './Upkeep';

/** Milliseconds between two looks at the order of the open table. */
const FOLLOW = 5000;

/** A phone held upright shows either what can be sold or the cart. */
type Page = 'catalogue' | 'cart';

/** The sale screen of one company: it loads what the parts need and leads from one to the next. */
export class Pos {
  readonly sale: Sale;
  readonly catalogue: Catalogue;
  readonly entry: ItemEntry;
  readonly documents: Documents;
  readonly restaurant: Restaurant;
  readonly payment: Payment;
  readonly loader: DocumentLoader;
  readonly keeping: CartKeeping;
  readonly upkeep: Upkeep;
  readonly leaving: Leaving;
  readonly search: Search;
  private readonly data: CompanyData;
  page: Page = 'catalogue';
  /** Whether the cart hides what its total is made of; undefined until the cashier has chosen. */
  foldsTotals: boolean | undefined = undefined;
  showsMenu = false;
  showsCustomers = false;
  showsPriceLists = false;
  private scanning = false;
  private stopFollowing = (): void => undefined;

  constructor(readonly company: Company) {
    this.sale = new Sale(company);
    this.catalogue = new Catalogue(this.sale);
    this.restaurant = new Restaurant(this.sale, {
      toProducts: () => this.showTab(PRODUCTS),
      toTables: () => this.showTab(TABLES),
      fromCart: () => this.showPage('catalogue'),
      catchUp: () => this.entry.catchUp(),
    });
    this.documents = new Documents(this.sale, this.restaurant.lists);
    this.entry = new ItemEntry(this.sale, this.catalogue, this.restaurant.order.grows);
    this.search = new Search(this.catalogue, this.documents, this.entry);
    this.payment = new Payment(this.sale, {
      finished: (sold) => this.startAfresh(sold),
      watch: (part) => this.loader.watch() ?? this.restaurant.order.watch(part),
      ready: () => this.mayPay(),
      renewRates: () => (this.upkeep.isDue ? this.upkeep.bringUpToDate() : undefined),
    });
    this.loader = new DocumentLoader(this.sale, this.documents, () => this.showPage('cart'), this.entry);
    this.keeping = new CartKeeping(this.sale, {
      register: this.payment.register,
      pay: this.payment.pay,
      ready: () => this.mayPay(),
      follow: () => this.restaurant.order.follow(),
      settled: (lines) => {
        this.restaurant.order.know(lines);
        void this.loader.partPaid();
      },
      mayReplace: () => this.loader.mayReplace(),
      saved: (as) => this.afterSaving(as),
      billed: () => this.startAfresh('cart'),
    });
    this.data = new CompanyData(this.sale, this.catalogue, this.restaurant, this.payment);
    this.upkeep = new Upkeep(this.data, {
      loaded: () => this.documents.refresh(),
      // An open payment, or a proforma that is being filled in, follows the rates.
      isIdle: () => !(this.entry.dialog || dialogs.question || dialogs.wait),
    });
    this.leaving = new Leaving({
      sale: this.sale,
      restaurant: this.restaurant,
      documents: this.documents,
      entry: this.entry,
      clear: () => this.clear(),
      selectTab: (tab) => this.selectTab(tab),
      showPage: (page) => this.showPage(page),
    });
    makeAutoObservable<this, 'data' | 'stopFollowing'>(
      this,
      {
        stopFollowing: false,
        company: false,
        sale: false,
        catalogue: false,
        entry: false,
        documents: false,
        restaurant: false,
        payment: false,
        loader: false,
        keeping: false,
        data: false,
        upkeep: false,
        leaving: false,
        search: false,
      },
      { autoBind: true },
    );
    // Electronic documents were switched on: the activities that they name come only with all of the company's data.
    reaction(
      () => this.sale.needsCabys,
      (needs) => needs && this.payment.activities.length === 0 && this.upkeep.expire(),
    );
    // Who is chosen in a payment, or for a proforma, is the order's once that is left.
    reaction(
      () => (this.payment.isOpen || this.keeping.dialog ? undefined : this.sale.cart.customer),
      (customer) => customer !== undefined && this.restaurant.order.keepCustomer(customer),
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
    this.stopFollowing = poll(FOLLOW, () => this.follow());
    await this.upkeep.open();
  }

  close(): void {
    this.search.close();
    this.upkeep.close();
    this.documents.close();
    this.stopFollowing();
    this.restaurant.leave();
  }

  /** What other waiters add to the open table is in this cart too, as long as nothing is being done with it. */
  private async follow(): Promise<void> {
    const { order } = this.restaurant;
    const isWanted = () => !this.covered;
    if (isWanted()) await Promise.all([order.follow(isWanted), order.followName(isWanted), order.lookBack()]);
  }

  /** What a scene that was opened from here hands back when it closes. */
  returned(record: SceneReturns['pos']): void {
    if (this.data.update(record)) this.refreshCatalogue();
    if (record.cabys !== undefined) this.entry.setCabys(record.cabys);
  }

  private refreshCatalogue(): void {
    if (this.tab === PRODUCTS) void this.catalogue.refresh().then((done) => done || this.upkeep.expireQuietly());
  }

  /** A tap on a tile: it is sold at the price of now. */
  async pick(item: Product): Promise<void> {
    const found = await this.asOfNow(item);
    if (found) await this.entry.pick(found);
  }

  /** A long press on a tile. */
  async showDetail(item: Product): Promise<void> {
    const found = await this.asOfNow(item);
    if (found) this.entry.showDetail(found);
  }

  private async asOfNow(item: Product): Promise<Product | undefined> {
    if (!this.upkeep.isDue) return item;
    await this.upkeep.bringUpToDate();
    const found = this.upkeep.isOld ? item : this.catalogue.now(item);
    if (!found) toast.note('¡El catálogo ha cambiado!', `Busque ${item.name} de nuevo`);
    return found;
  }

  showPage(page: Page): void {
    this.page = page;
  }

  foldTotals(folds: boolean): void {
    this.foldsTotals = folds;
  }

  /** What can be sold is in sight again. */
  private nextCustomer(): void {
    this.page = 'catalogue';
    // Opened for one customer, the detail would hide the lines of the next on a phone.
    if (!this.foldsTotals) this.foldsTotals = undefined;
  }

  /** A proforma stands in its list, or has taken goods off the shelf. */
  private afterSaving(as: KeptAs): void {
    this.nextCustomer();
    if (this.tab !== PRODUCTS) this.documents.reload();
    else if (as === PROFORMA) this.refreshCatalogue();
  }

  selectTab(tab: number): void {
    const before = this.tab;
    if (tab !== PRODUCTS) this.scanning = false;
    // The lines of the catalogue may wait for a table; every other list brings lines of its own.
    if (tab !== PRODUCTS && (tab !== TABLES || before === CONSULTATIONS)) this.makeWay();
    this.documents.show(tab);
    this.refreshCatalogue();
  }

  /** On a phone the tab is seen beside the products, not under the cart. */
  private showTab(tab: number): void {
    this.page = 'catalogue';
    this.selectTab(tab);
  }

  /** The camera rests while a sale is paid, and is there for the next customer. */
  get showsScanner(): boolean {
    return this.scanning && !this.payment.isOpen;
  }

  /** The register is looked for, or the lines of a document are: the cart can't be billed yet. */
  get isBusy(): boolean {
    return this.payment.checkingRegister || this.sale.cart.loading;
  }

  /** Something lies over the sale: what is scanned now belongs to no cart. */
  get covered(): boolean {
    const { payment, entry } = this;
    // What takes the cart up counts before it is drawn.
    return hasWindow() || payment.isOpen || !!(entry.dialog || dialogs.question || dialogs.wait);
  }

  /** Whether a hand scanner sells. The dialog of one item doesn't keep it from the next. */
  get hearsScanner(): boolean {
    return !this.upkeep.loading && (!this.covered || this.entry.dialog !== null || this.entry.asking);
  }

  /** A hand scanner beeps whatever becomes of its code. */
  scannedInVain(): void {
    if (this.upkeep.loading) return;
    const way =
      this.payment.checkout && !dialogs.question
        ? 'Regrese con "Atras" para agregarlo'
        : 'Escanéelo de nuevo desde la venta';
    toast.warning('¡El producto no se agregó!', way);
  }

  showScanner(): void {
    this.scanning = true;
  }

  hideScanner(): void {
    this.scanning = false;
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
    if (this.restaurant.order.table && !getPermission('possalepayment')) {
      toast.warning('¡Advertencia!', 'Los precios de una orden los elige quien la factura');
      return;
    }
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

  /** At once, and with the search text. */
  private clear(): void {
    this.emptyCart();
    this.search.set('');
  }

  private emptyCart(): void {
    this.sale.clear();
    this.entry.forgetScans();
  }

  /** Another list is looked at. What was chosen for nobody yet stays, but not what is still on its way. */
  private makeWay(): void {
    const { sale, entry } = this;
    if (sale.cart.loading) giveUp(sale);
    else if (!sale.isNobodys) sale.clear();
    entry.forgetScans();
  }

  run(action: MenuAction): void {
    this.hideMenu();
    // One cart becomes one thing: while its payment begins, the menu waits.
    if (this.payment.checkingRegister) return;
    if (this.upkeep.isDue) void this.upkeep.bringUpToDate().then(() => this.run(action));
    else if (this.entry.lookingUp) void this.entry.scansAreIn().then((all) => all && this.run(action));
    else if (action === 'customer') this.showCustomers();
    else if (action === 'quickItem') this.entry.showQuickItem();
    else if (action === 'register') void this.openOrCloseRegister();
    else if (action === 'takeAway') void this.orderToTakeAway();
    else if (action === 'table') this.toTable();
    else if (action === 'proforma') void this.toProform();
    else if (action === 'order') this.keeping.sendToCash();
    else void this.keeping.split();
  }

  /** It empties the cart, and with it ends the hold on a table. */
  private async toProform(): Promise<void> {
    if (this.tab !== TABLES) await this.restaurant.beforeEnding('crear la proforma', 'Continuar');
    this.keeping.saveProform(this.tab);
  }

  private async openOrCloseRegister(): Promise<void> {
    if (await this.payment.register()) await offerClosing(this.company);
  }

  /** The cart goes to a table, or what is added now to the one that is open. */
  private toTable(): void {
    if (this.restaurant.order.table) this.restaurant.addToTable();
    else this.restaurant.chooseTable();
  }

  private async orderToTakeAway(): Promise<void> {
    const bill = await this.restaurant.createTakeAway();
    if (this.sale.cart.lines.length === 0) this.showPage('catalogue');
    if (bill) await this.payment.payTakeAway(bill);
  }

  /** The large button. Lines without a code are pointed out first where electronic documents want one. */
  async press(mode: PayMode): Promise<void> {
    if (this.upkeep.isDue) await this.upkeep.bringUpToDate();
    if (this.payment.checkingRegister) return;
    if (this.entry.lookingUp && !(await this.entry.scansAreIn())) return;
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
    if (mode === 'table') this.toTable();
    else if (mode === 'order') this.keeping.sendToCash();
    else if (mode === 'pay') {
      const { doubt } = this.keeping;
      if (!doubt || (await this.keeping.settle(doubt))) await this.payment.pay();
    }
  }

  /**
   * The register is open. Meanwhile something may have been scanned, or a line be edited, that is to be billed too. The
   * kitchen is asked about after that: it would never hear of what comes later.
   */
  private async mayPay(): Promise<boolean> {
    return (await this.entry.scansAreIn()) && !this.covered && this.readyToBill();
  }

  /** A bill closes the table: the kitchen gets what it lacks before, and the cart what others have added. */
  private async readyToBill(): Promise<boolean> {
    const { order, beforeEnding, promised } = this.restaurant;
    if (promised?.id === 0) {
      await this.orderToTakeAway();
      return false;
    }
    if (promised && !(await order.create(promised))) return false;
    await beforeEnding('facturar', 'Continuar');
    return order.ready();
  }

  /** The sale is registered: the next customer starts with an empty cart and fresh stock. */
  private startAfresh(sold: 'cart' | 'takeAway'): void {
    this.nextCustomer();
    if (sold === 'takeAway') {
      // The cart was emptied when the order was made: by now it can hold what the next customer wants.
      this.refreshCatalogue();
      return;
    }
    this.clear();
    // Clinics and restaurants go on where they are; what is shown there has changed with the sale.
    this.selectTab([Edition.DOCTOR, Edition.RESTAURANT].includes(AppConfig.COMPANY_TYPE_ID) ? this.tab : PRODUCTS);
  }
}
