import { makeAutoObservable, observableRef, runInAction, when } from 'mobx';
import { asRecord, decimal, isNone, isSet } from '../api/answers';
import type { CabysItem, Product, SaleLine } from '../api/pos';
import { getProductByBarcodePos } from '../api/product';
import { AppConfig, Edition } from '../core/config';
import { reportFailure } from '../core/failure';
import { router } from '../core/router';
import { choose, dialogs, toast } from '../platform/dialogs';
import { catalogueLine } from '../sale/lines';
import { QuickItem } from '../sale/QuickItem';
import type { Sale } from '../sale/Sale';
import { canBegin, stockLimit, warnOfStock } from '../sale/stock';
import type { Catalogue } from './Catalogue';
import { AddOns } from './items/AddOns';
import { EditLine } from './items/EditLine';
import { Fragments } from './items/Fragments';
import { ProductDetail } from './items/ProductDetail';

export type ItemDialog = AddOns | EditLine | Fragments | ProductDetail | QuickItem;

/** How an item gets into the cart: tapped, scanned, or through one of the dialogs, of which one is open at a time. */
export class ItemEntry {
  dialog: ItemDialog | null = null;
  lookingUp = false;
  /** The item that the CABYS scene was opened for. */
  private wantsCabys: Product | null = null;

  constructor(
    private readonly sale: Sale,
    private readonly catalogue: Catalogue,
    /** Whether one more unit may go on a line that is there already. */
    private readonly grows: (line: SaleLine) => boolean = () => true,
  ) {
    makeAutoObservable<this, 'sale' | 'catalogue' | 'grows' | 'wantsCabys'>(
      this,
      { dialog: observableRef, sale: false, catalogue: false, grows: false, wantsCabys: false },
      { autoBind: true },
    );
  }

  /** A tap on a tile, or a scanned code. */
  async pick(item: Product): Promise<void> {
    // An order that is still loading would lose what is added to it now.
    if (this.sale.cart.loading) return;
    if (this.sale.needsCabys && !item.cabys) {
      const answer = await choose('¡Este ítem no posee código cabys!', '¿Desea agregar el código?', [
        { label: 'Agregar', kind: 'cancel' },
        { label: 'Continuar' },
      ]);
      if (answer === 0) {
        this.openCabys(item);
        return;
      }
    }
    this.enter(item);
  }

  private enter(found: Product): void {
    const item = this.sale.cart.priced(found);
    if (AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT && item.modifiers?.length > 0)
      this.dialog = new AddOns(this.sale, item, this.close);
    else if (isSet(item.is_fragmented)) this.dialog = new Fragments(this.sale, item, this.close);
    else this.addUnit(item);
  }

  /** One more unit: on the line that sells the item at its own price, else on any of its lines, else on a new one. */
  private addUnit(item: Product): void {
    const { cart, money, setting } = this.sale;
    if (!setting) return;
    const selling = cart.linesSelling(item.id, false);
    const lines = selling.filter(this.grows);
    const line = lines.find(({ real_price }) => decimal(real_price) === decimal(item.price)) ?? lines[0];
    const elsewhere = selling.reduce(
      (units, other) => (lines.includes(other) ? units : units + decimal(other.quantity)),
      0,
    );
    const taken = elsewhere + (line ? decimal(line.quantity) : 0);
    if (taken > 0 ? taken >= stockLimit(item, item.quantity, setting) : !canBegin(item, setting)) warnOfStock();
    else if (line) {
      const quantity = decimal(line.quantity) + 1;
      cart.change(line, { quantity, total: decimal(line.price) * quantity });
    } else cart.add(catalogueLine(item, cart.place(money.symbol)));
  }

  /** A long press on a tile. */
  showDetail(item: Product): void {
    if (this.sale.cart.loading) return;
    this.dialog = new ProductDetail(this.sale, this.sale.cart.priced(item), this.close, () => this.openCabys(item));
  }

  showQuickItem(): void {
    if (this.sale.cart.loading) return;
    this.dialog = new QuickItem(this.sale, this.close);
  }

  showLine(line: SaleLine): void {
    this.dialog = new EditLine(this.sale, this.catalogue, line, this.close);
  }

  close(): void {
    this.dialog = null;
  }

  private openCabys(item: Product): void {
    this.dialog = null;
    this.wantsCabys = item;
    router.open('cabys', { cabys: item.cabys, modal: false });
  }

  /** What the CABYS scene handed back. */
  setCabys(cabys: CabysItem | null | undefined): void {
    if (cabys && this.wantsCabys) this.catalogue.setCabys(this.wantsCabys.id, cabys);
    this.wantsCabys = null;
  }

  private get busy(): boolean {
    return this.dialog !== null || dialogs.question !== undefined;
  }

  async scan(code: string): Promise<void> {
    const { company, setting } = this.sale;
    // The camera goes on reading below a dialog, often the very item that opened it.
    if (!setting || this.busy) return;
    this.lookingUp = true;
    try {
      const { allow_bill_product_other_company: others, allow_sale_negative_products: negative } = setting;
      const item = asRecord<Product>(await getProductByBarcodePos(company.id, others, negative, code));
      if (isNone(item)) toast.warning('¡Advertencia!', 'No se han econtrado productos con ese código');
      else {
        this.catalogue.remember([item]);
        // Meanwhile another code may have opened a dialog for its item.
        while (this.busy) await when(() => !this.busy);
        void this.pick(item);
      }
    } catch (error) {
      reportFailure(error);
    } finally {
      runInAction(() => {
        this.lookingUp = false;
      });
    }
  }
}
