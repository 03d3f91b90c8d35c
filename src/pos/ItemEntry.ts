import { makeAutoObservable, observableRef, runInAction, when } from 'mobx';
import { asRecord, decimal, isNone, isSet } from '../api/answers';
import type { CabysItem, Product, SaleLine } from '../api/pos';
import { getProductByBarcodePos } from '../api/product';
import { otherForms } from '../core/barcodes';
import { AppConfig, Edition } from '../core/config';
import { reportFailure } from '../core/failure';
import { router } from '../core/router';
import { choose, dialogs, toast, waiting } from '../platform/dialogs';
import { PATIENCE, within } from '../platform/patience';
import { canBePriced, completed, isSameItem } from '../sale/item';
import { isAsListed } from '../sale/lines';
import { QuickItem } from '../sale/QuickItem';
import type { Sale } from '../sale/Sale';
import { canBegin, stockLimit, warnOfStock } from '../sale/stock';
import type { Catalogue } from './Catalogue';
import { AddOns } from './items/AddOns';
import { EditLine } from './items/EditLine';
import { Fragments } from './items/Fragments';
import { ProductDetail } from './items/ProductDetail';

export type ItemDialog = AddOns | EditLine | Fragments | ProductDetail | QuickItem;

/** A scanned code whose item is on its way. */
interface Scan {
  /** Lines that were taken off, or given a quantity, since then; as they were before. */
  decided: SaleLine[];
}

const warnOfCode = (): void => toast.warning('¡Advertencia!', 'No se han econtrado productos con ese código');

/** How an item gets into the cart: tapped, scanned, or through one of the dialogs, of which one is open at a time. */
export class ItemEntry {
  dialog: ItemDialog | null = null;
  /** The code of an item is asked about. */
  asking = false;
  /** What was tapped while other lines were on their way, until it is in the cart. */
  private awaited: readonly Pick<Product, 'name'>[] = [];
  private scans: readonly Scan[] = [];
  /** An item came to nothing since somebody began to wait for the scans. */
  private missed = false;
  /** The item that the CABYS scene was opened for. */
  private wantsCabys: Product | null = null;

  constructor(
    private readonly sale: Sale,
    private readonly catalogue: Catalogue,
    /** Whether one more unit may go on a line that is there already. */
    private readonly grows: (line: SaleLine) => boolean,
  ) {
    makeAutoObservable<this, 'sale' | 'catalogue' | 'grows' | 'wantsCabys' | 'awaited' | 'scans' | 'missed'>(
      this,
      {
        dialog: observableRef,
        awaited: observableRef,
        scans: observableRef,
        sale: false,
        catalogue: false,
        grows: false,
        wantsCabys: false,
        missed: false,
      },
      { autoBind: true },
    );
  }

  /** A tap on a tile, or a scanned code. */
  async pick(item: Product): Promise<void> {
    if (!canBePriced(item)) {
      this.missed = true;
      return;
    }
    const { cart } = this.sale;
    if (!cart.loading) return this.take(item);
    // Without a sign of it he would tap again, and order the dish twice.
    toast.note(item.name, 'Se agrega en cuanto carguen los demás productos');
    const own = { name: item.name };
    this.awaited = [...this.awaited, own];
    const isSame = cart.watch();
    // It comes after those lines, and one dialog after the other.
    const mustWait = () => cart.loading || this.busy;
    while (mustWait()) await when(() => !mustWait());
    // He was told that it isn't added, and has done it again.
    if (!this.awaited.includes(own)) return;
    if (isSame()) await this.take(item);
    else this.tellDropped();
    runInAction(() => {
      this.awaited = this.awaited.filter((other) => other !== own);
    });
  }

  /** They come to nothing together, and one toast would hide the other. */
  private tellDropped(...others: string[]): void {
    const names = [...this.awaited.map(({ name }) => name), ...others].join(', ');
    const advice =
      this.awaited.length > 0
        ? 'Los demás productos no cargaron. Agréguelo de nuevo'
        : 'No llegó la respuesta. Escanee de nuevo lo que falta';
    toast.warning(`¡No se agregó ${names}!`, advice, 8000);
    this.awaited = [];
  }

  private async take(item: Product): Promise<void> {
    if (this.sale.needsCabys && !item.cabys) {
      this.asking = true;
      const answer = await choose('¡Este ítem no posee código cabys!', '¿Desea agregar el código?', [
        { label: 'Agregar', kind: 'cancel' },
        { label: 'Continuar' },
      ]);
      runInAction(() => {
        this.asking = false;
      });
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

  private addUnit(item: Product): void {
    const { cart, setting } = this.sale;
    if (!setting) return;
    const selling = cart.linesSelling(item, false);
    const taken = selling.reduce((units, { quantity }) => units + decimal(quantity), 0);
    if (taken > 0 ? taken >= stockLimit(item, item.quantity, setting) : !canBegin(item, setting)) {
      this.missed = true;
      warnOfStock();
    } else this.sale.addUnit(item, selling.filter(this.grows));
  }

  /** A long press on a tile. */
  showDetail(item: Product): void {
    if (this.sale.cart.loading || !canBePriced(item)) return;
    this.dialog = new ProductDetail(this.sale, this.sale.cart.priced(item), this.close, () => this.openCabys(item));
  }

  showQuickItem(): void {
    if (this.sale.cart.loading) return;
    this.dialog = new QuickItem(this.sale, this.close);
  }

  showLine(line: SaleLine): void {
    this.dialog = new EditLine(this.sale, this.catalogue, line, this.close, () => this.decide(line));
  }

  /** The bin of a line. */
  remove(line: SaleLine): void {
    this.decide(line);
    this.sale.cart.remove(line);
  }

  /** How many there are of a line was said after these scans: none of them adds to it any more. */
  private decide(line: SaleLine): void {
    if (this.grows(line)) for (const { decided } of this.scans) decided.push({ ...line });
  }

  private isDecided(found: Product, { decided }: Scan): boolean {
    const { cart, priceList } = this.sale;
    const item = cart.priced(found);
    return decided.some((line) => isSameItem(line, item) && !isSet(line.frag) && isAsListed(line, item, priceList));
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
    if (cabys && this.wantsCabys) this.catalogue.setCabys(this.wantsCabys, cabys);
    this.wantsCabys = null;
  }

  private get busy(): boolean {
    return this.dialog !== null || dialogs.question !== undefined;
  }

  get lookingUp(): boolean {
    return this.scans.length > 0;
  }

  /** Before the cart becomes anything: what was scanned belongs to it, however slow its answer. False without it. */
  async scansAreIn(): Promise<boolean> {
    if (!this.lookingUp) return true;
    this.missed = false;
    return (await this.scansEnd()) && !this.missed;
  }

  /** Before it gives way to another cart: false while an item that was scanned asks something. */
  async scansEnd(): Promise<boolean> {
    await this.wait('Buscando producto', () => this.lookingUp);
    return !this.busy;
  }

  /** Before a cart is left that is kept elsewhere: what was tapped or scanned for it is in it. Nothing when all is. */
  catchUp(): Promise<void> | undefined {
    return this.isBehind ? this.followUp() : undefined;
  }

  private get isBehind(): boolean {
    return this.awaited.length > 0 || this.lookingUp;
  }

  private async followUp(): Promise<void> {
    while (this.isBehind || this.busy) {
      await this.wait('Revisando la mesa', () => this.isBehind);
      // One of them may have a dialog.
      await when(() => !this.busy);
    }
  }

  /** Until all is in the cart, or an item asks something. What hangs is told as missing, and so never comes. */
  private async wait(title: string, isBehind: () => boolean): Promise<void> {
    const hangs = () => isBehind() && !this.busy;
    const end = when(() => !hangs());
    await waiting(title, () => within(PATIENCE, end));
    if (!hangs()) return;
    this.missed = true;
    this.tellDropped(...(this.lookingUp ? ['lo que escaneó'] : []));
    this.forgetScans();
  }

  /** The cart was emptied: what was scanned for it is not the next customer's. */
  forgetScans(): void {
    this.scans = [];
  }

  /** Whoever goes on with a hand scanner while one item still has a dialog gets the others after it. */
  async scanByHand(code: string, missing?: () => void): Promise<void> {
    while (this.busy) await when(() => !this.busy);
    await this.scan(code, missing);
  }

  /** `missing` is told when there is no such item. */
  async scan(code: string, missing = warnOfCode): Promise<void> {
    const { company, setting } = this.sale;
    // The camera goes on reading below a dialog, often the very item that opened it.
    if (!setting || this.busy) return;
    const own: Scan = { decided: [] };
    this.scans = [...this.scans, own];
    const isWanted = () => this.scans.includes(own);
    try {
      const { allow_bill_product_other_company: others, allow_sale_negative_products: negative } = setting;
      const find = async (form: string) =>
        asRecord<Product>(await getProductByBarcodePos(company.id, others, negative, form));
      let found = await find(code);
      if (isNone(found)) found = (await Promise.all(otherForms(code).map(find))).find((one) => !isNone(one)) ?? found;
      if (!isWanted()) return;
      if (isNone(found)) {
        this.missed = true;
        missing();
        return;
      }
      const item = completed(found);
      this.catalogue.remember([item]);
      // Meanwhile another code may have opened a dialog for its item, or the cart waits for the lines of an order.
      const mustWait = () => this.busy || this.sale.cart.loading;
      while (mustWait() && isWanted()) await when(() => !mustWait());
      if (isWanted() && !this.isDecided(item, own)) void this.pick(item);
    } catch (error) {
      if (!isWanted()) return;
      this.missed = true;
      // The scanner has beeped: without a word the item would leave the shop unpaid.
      reportFailure(error, 'El producto no se agregó. Escanéelo de nuevo');
    } finally {
      runInAction(() => {
        this.scans = this.scans.filter((scan) => scan !== own);
      });
    }
  }
}
