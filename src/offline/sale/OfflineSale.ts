import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { decimal, isSet } from '../../api/answers';
import { SaleOrigin } from '../../api/codes';
import type { CompanySetting, Currency, Customer, EconomicActivity, Product, SaleLine } from '../../api/pos';
import type { TaxLists } from '../../api/product';
import type { Company } from '../../api/session';
import { reportFailure } from '../../core/failure';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import type { SceneInputs, SceneReturns } from '../../core/scenes';
import { getPermission } from '../../core/session';
import { ask, toast } from '../../platform/dialogs';
import { mayLoseLines } from '../../sale/documentLines';
import { canBePriced } from '../../sale/item';
import { QuickItem } from '../../sale/QuickItem';
import { Sale } from '../../sale/Sale';
import type { PageName } from '../../sale/views/PageStrip';
import { itemWord } from '../goods/words';
import type { Proform } from '../proforms/Proforms';
import { type GroupName, refreshStore } from '../store/refresh';
import { store } from '../store/store';
import type { Row } from '../store/tables';
import { Transfer } from '../transfer/Transfer';
import { Boxes } from './Boxes';
import { Clients, currentCustomer } from './Clients';
import { PAGE, readGoods } from './Goods';
import { NewProform } from './NewProform';
import { OfflinePayment } from './OfflinePayment';
import { customerOfProform, linesOfProform } from './savedProforms';

export const PRODUCTS = 0;
export const PROFORMS = 1;

/** Of this table alone the sale itself depends; without a row all of it is off. */
const settingOf = (row: Row<'setting'> | undefined): CompanySetting => ({
  allow_sale_negative_products: row?.allow_sale_negative_products ?? 0,
  max_general_discount: row?.max_general_discount ?? 0,
  allow_quick_product_pos: row?.allow_quick_product_pos ?? 0,
  // Only known with a connection: codes of the tax authority, price lists, the service of a restaurant.
  allow_bill_product_other_company: 0,
  billing_only_products_assigned: 0,
  show_pos_category: 0,
  show_table_grid: 0,
  apply_service_tax: 0,
  percent_service_tax: 0,
  print_command: 0,
  is_electronic_billing_enabled: 0,
  default_electronic_document_type: 0,
  change_sale_date: 0,
  iva: 0,
});

const readTaxes = async (country: number): Promise<TaxLists> => ({
  tax_list: await store.all('SELECT * FROM tax WHERE country_id = ? ORDER BY id', [country]),
  tax_rate_list: await store.all('SELECT * FROM tax_rate WHERE country_id = ? ORDER BY id', [country]),
});

const noun = itemWord === 'medicamento' ? 'Medicament0' : itemWord[0].toUpperCase() + itemWord.slice(1);
const namePart = itemWord[0].toUpperCase() + itemWord.slice(1);
const WORDS = { title: `Agregar ${noun}`, name: `Nombre del ${namePart}`, price: `Precio del ${namePart}` };

/** What lies over the sale; one at a time. */
export type Window =
  | { kind: 'boxes'; boxes: Boxes }
  | { kind: 'quick'; item: QuickItem }
  | { kind: 'line'; line: SaleLine }
  | { kind: 'product'; product: Product }
  | { kind: 'clients'; clients: Clients }
  | { kind: 'proform'; proform: NewProform };

/** The sale screen of one company on what the device has stored. */
export class OfflineSale {
  readonly sale: Sale;
  readonly transfer = new Transfer();
  readonly goods: PagedList<Product>;
  /** The company's stored settings; null when there are none. */
  setting: Row<'setting'> | null = null;
  activities: EconomicActivity[] = [];
  tab = PRODUCTS;
  page: PageName = 'catalogue';
  /** Whether the cart hides what its total is made of; undefined until the cashier has chosen. */
  foldsTotals: boolean | undefined = undefined;
  window: Window | null = null;
  /** Proformas that were saved or billed here so far: their list is read anew after each. */
  proformChanges = 0;
  payment: OfflinePayment | null = null;
  /** Came with the proforma that is loaded, and leaves with it. */
  private proformCustomer: Customer | null = null;
  private known = false;

  constructor(readonly company: Company) {
    this.sale = new Sale(company);
    this.goods = new PagedList({ items: PAGE, rest: 0, load: (search, page) => this.load(search, page) });
    makeAutoObservable<this, 'proformCustomer' | 'known'>(
      this,
      {
        sale: false,
        transfer: false,
        goods: false,
        company: false,
        setting: observableRef,
        activities: observableRef,
        window: observableRef,
        payment: observableRef,
        proformCustomer: false,
        known: false,
      },
      { autoBind: true },
    );
  }

  private async load(search: string, page: number): Promise<Product[]> {
    if (!this.known) await this.readCompany();
    const withoutStock = isSet(this.sale.setting?.allow_sale_negative_products);
    return readGoods({ company_id: this.company.id, search, page, withoutStock });
  }

  /** What the sale depends on besides the products. */
  private async readCompany(): Promise<void> {
    const own = [this.company.id];
    const [setting, currencies, activities] = await Promise.all([
      store.first<Row<'setting'>>('SELECT * FROM setting WHERE company_id = ?', own),
      store.all<Currency>(
        `SELECT c.*, cc.exchange_rate, cc.is_selected FROM company_currency cc
         JOIN currency c ON c.id = cc.currency_id WHERE cc.company_id = ? ORDER BY cc.id`,
        own,
      ),
      store.all<EconomicActivity>(
        `SELECT a.id, a.name, a.code FROM company_economic_activity_code ca
         JOIN economic_activity_code a ON a.id = ca.activity_id WHERE ca.company_id = ? ORDER BY ca.is_principal DESC, ca.id`,
        own,
      ),
    ]);
    runInAction(() => {
      this.setting = setting ?? null;
      this.sale.setSetting(settingOf(setting));
      const { money } = this.sale;
      const shown = money.chosen?.id;
      money.load(currencies);
      // What the cashier looks at stays in its currency.
      const index = currencies.findIndex(({ id }) => id === shown);
      if (index >= 0) money.select(index);
      this.activities = activities;
      this.known = true;
    });
  }

  async leave(): Promise<void> {
    if (await ask('¿Está seguro de salir de facturación?', '', 'Salir')) router.replace('home');
  }

  /** Sales may have been voided, and their goods be back on the shelf; new customers may have gone up with others. */
  returned(record: SceneReturns['offline']): void {
    if (!isSet(record.refresh)) return;
    void this.goods.start();
    this.followCustomer().catch(reportFailure);
  }

  showPage(page: PageName): void {
    this.page = page;
  }

  foldTotals(folds: boolean): void {
    this.foldsTotals = folds;
  }

  /** The lines stay for the next customer. A tap on the tab that is open already is none. */
  turnTo(tab: number): void {
    if (tab === this.tab) return;
    this.tab = tab;
    this.sale.cart.selectCustomer(null);
    this.sale.cart.forgetDocument();
  }

  /** A tap on a tile. The first unit is sold whatever the stock. */
  pick(item: Product): void {
    if (!canBePriced(item)) return;
    if (isSet(item.is_fragmented)) {
      this.window = { kind: 'boxes', boxes: new Boxes(this.sale, item, this.close) };
      return;
    }
    const { cart, setting } = this.sale;
    const lines = cart.linesSelling(item, false);
    const sold = lines.reduce((units, { quantity }) => units + decimal(quantity), 0);
    const limited = lines.length > 0 && !isSet(setting?.allow_sale_negative_products);
    if (limited && !(sold < decimal(item.quantity)))
      toast.warning('¡No puede agregrar más de este producto!', '', 2000);
    else this.sale.addUnit(item, lines);
  }

  /** A long press. It changes the catalogue, which not everybody may. */
  editProduct(product: Product): void {
    if (getPermission('editproduct')) this.window = { kind: 'product', product };
    else toast.warning(`¡No tiene permisos para modificar el ${itemWord}!`, '', 2000);
  }

  productChanged(): void {
    this.close();
    void this.goods.start();
  }

  showQuickItem(): void {
    const source = { load: () => readTaxes(this.company.country_id), words: WORDS, needsCabys: false };
    this.window = { kind: 'quick', item: new QuickItem(this.sale, this.close, source) };
  }

  editLine(line: SaleLine): void {
    this.window = { kind: 'line', line };
  }

  lineChanged(values: Partial<SaleLine>): void {
    if (this.window?.kind === 'line') this.sale.cart.change(this.window.line, values);
    this.close();
  }

  showClients(): void {
    const select = (customer: Customer) => {
      this.sale.cart.selectCustomer(customer);
      this.close();
    };
    this.window = { kind: 'clients', clients: new Clients(this.company.id, select, this.sale.cart) };
  }

  close(): void {
    this.window = null;
  }

  async clear(): Promise<void> {
    if (this.sale.cart.lines.length === 0) {
      // Who was chosen, and on which terms, goes too.
      this.sale.clear();
      toast.warning('¡La factura esta vacía!', '', 2000);
      return;
    }
    if (!(await ask('¿Está seguro de borrar la factura?', '', 'Eliminar'))) return;
    this.sale.clear();
    toast.success('¡Factura borrada!', '', 2000);
  }

  /** The proforma that is being billed. */
  get proform_id(): number | null {
    return this.sale.cart.origin?.id ?? null;
  }

  /** Replaces the cart by a stored proforma, all of it at once. One that is there already stays as it stands. */
  async selectProform(proform: Proform): Promise<void> {
    if (!proform.is_active) {
      toast.warning('¡La proforma ha sido anulada!', 'No puede ser seleccionada para facturar', 2000);
      return;
    }
    const { cart, discount } = this.sale;
    if (proform.id === this.proform_id && cart.lines.length > 0) {
      cart.stopWaiting();
      this.page = 'cart';
      return;
    }
    if (cart.isUnsaved && !(await mayLoseLines('abrir una proforma'))) return;
    const isWanted = cart.wait();
    try {
      const lines = await linesOfProform(proform);
      const own = await customerOfProform(proform);
      if (!isWanted()) return;
      runInAction(() => {
        const chosen = cart.customer === this.proformCustomer ? null : cart.customer;
        this.proformCustomer = own;
        cart.load(lines, { sale_from: SaleOrigin.PROFORMA, id: proform.id }, own ?? chosen);
        discount.percent = isSet(proform.is_general_discount) ? (proform.discount_percent ?? 0) : null;
        this.page = 'cart';
      });
    } catch (error) {
      if (isWanted()) cart.stopWaiting();
      reportFailure(error);
    }
  }

  private proformChanged(): void {
    this.proformChanges += 1;
  }

  /** Nobody can be billed for it any more. */
  proformVoided(id: number): void {
    if (id !== this.proform_id) return;
    this.unloadProform();
    toast.warning('¡La proforma ha sido anulada!', 'Se quitó de la factura', 3000);
  }

  unloadProform(): void {
    this.sale.clear();
    this.page = 'catalogue';
  }

  saveProform(): void {
    if (this.sale.cart.lines.length > 0) {
      this.window = { kind: 'proform', proform: new NewProform(this.sale, this.close, this.proformChanged) };
    } else toast.warning('¡No hay productos seleccionados!', '', 2000);
  }

  pay(): void {
    if (this.payment) return;
    if (this.sale.cart.lines.length > 0) this.payment = new OfflinePayment(this, this.proform_id);
    else toast.warning('¡No hay productos para facturar!', '', 2000);
  }

  /** Pays a sale that another screen has put together. */
  async charge(given: SceneInputs['payInvoice']): Promise<void> {
    await this.readCompany();
    const { cart, discount, money } = this.sale;
    runInAction(() => {
      const origin = given.proform_id ? { sale_from: SaleOrigin.PROFORMA, id: given.proform_id } : null;
      cart.load(given.products_invoice, origin, given.client);
      discount.percent = given.discount_percent;
      money.select(given.currency_index);
      this.pay();
    });
  }

  /** "Atras" in the payment. */
  endPayment(): void {
    this.payment = null;
  }

  /** The sale is stored: the next customer starts with an empty cart and what is left on the shelf. */
  startAfresh(): void {
    this.proformChanged();
    this.sale.clear();
    this.goods.search = '';
    void this.goods.start();
    this.page = 'catalogue';
    this.payment = null;
  }

  /** Brings a part of the store up to date, and with it what is open here. */
  async sync(group: GroupName): Promise<void> {
    try {
      if (!(await refreshStore(group, this.transfer))) return;
      if (group === 'clients') await this.followCustomer();
      if (group === 'clients' || group === 'printers') return;
      await this.readCompany();
      if (group !== 'currencies') await this.goods.start();
    } catch (error) {
      reportFailure(error);
    }
  }

  /** A sale must never go to whoever has the customer's former number. */
  private async followCustomer(): Promise<void> {
    const { cart } = this.sale;
    const before = cart.customer;
    if (!before?.id) return;
    const customer = await currentCustomer(before, this.company.id);
    if (cart.customer !== before) return;
    if (before === this.proformCustomer) this.proformCustomer = customer;
    cart.selectCustomer(customer);
  }
}
