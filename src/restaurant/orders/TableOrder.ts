import { compareStructural, makeAutoObservable, observableRef, runInAction, when } from 'mobx';
import { asRecord, decimal, isNone, whole } from '../../api/answers';
import { SaleOrigin } from '../../api/codes';
import type { Customer, SaleLine } from '../../api/pos';
import { type DocumentLine, getTableOrder, getTakeAwayOrder, type RestaurantOrder } from '../../api/table';
import { AppConfig, Edition } from '../../core/config';
import { reportFailure } from '../../core/failure';
import { exact } from '../../core/money';
import { REST } from '../../core/PagedList';
import { textOf } from '../../core/shown';
import { ask, toast, waiting } from '../../platform/dialogs';
import { PATIENCE, within } from '../../platform/patience';
import type { CartMirror } from '../../sale/Cart';
import type { PaidDocument } from '../../sale/CheckoutRequest';
import { customerOfOrder, giveUp, loadOrder, makeRoom, takeEarly, tellClosed, termsOf } from '../../sale/documentLines';
import type { Sale } from '../../sale/Sale';
import { tableName } from '../../sale/tableName';
import { inCents, totalsOf } from '../../sale/totals';
import { Commands } from './Commands';
import { changedParts } from './lineParts';
import { markUnheard, now, type OpenTable, orderNumber, placeOrder, tellLate, tellWhere, totalsFor } from './newOrder';
import type { OrderLink, Outcome, Term } from './OrderLink';
import { OrderNews } from './OrderNews';
import { followedLines, holdsAll, holdsOnly, unmadeLines } from './orderRows';
import { readOrder, readTable } from './readOrder';
import { UnsentChanges } from './UnsentChanges';

const TERMS: readonly Term[] = ['discount', 'service', 'client'];

/** The open table: its order at the back end is kept the same as the cart, change by change. */
export class TableOrder implements CartMirror {
  table: OpenTable | null = null;
  /** Its passing name while that is being typed, in which it has no part until it is confirmed. */
  typedName: string | undefined = undefined;
  readonly news = new OrderNews();
  readonly changes: UnsentChanges;
  readonly commands: Commands;
  /** The question for an order, until that is made. */
  offer: Promise<void> | undefined;
  /** Counts the looks at the order: only the latest tells how it is. */
  private followed = 0;
  /** The service charge as the order has it. */
  private service = false;
  /** The order's terms as last read, or sent from here: where it says something else, another waiter changed them. */
  private heard: ReturnType<typeof termsOf> | undefined;
  /** The table's passing name, likewise. */
  private heardName = '';
  /** The question that stands before the cart is emptied. */
  private closing: Promise<void> | undefined;
  /** Runs while a name is being typed. */
  private resting: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly sale: Sale) {
    this.changes = new UnsentChanges(sale.company.id, (...told) => this.tell(...told));
    this.commands = new Commands(sale, this);
    makeAutoObservable<this, 'sale' | 'closing' | 'resting' | 'service' | 'followed' | 'heard' | 'heardName'>(
      this,
      {
        table: observableRef,
        changes: false,
        commands: false,
        news: false,
        sale: false,
        closing: false,
        resting: false,
        offer: false,
        service: false,
        followed: false,
        heard: false,
        heardName: false,
      },
      { autoBind: true },
    );
    sale.cart.mirror = this;
    sale.termsChanged = () => sale.cart.lines.length > 0 && this.update();
    sale.cleared = this.close;
    sale.isHeld = () => this.table !== null;
  }

  get name(): string | undefined {
    return this.table ? tableName(this.table) : undefined;
  }

  /** Its lines are on their way into the cart. */
  get arriving(): boolean {
    return this.sale.cart.loading;
  }

  /** The order that the cart holds; 0 while it is on its way: what the cart comes to is not the order's then. */
  private get order(): number {
    return this.table && !this.sale.cart.loading ? whole(this.table.order_id) : 0;
  }

  private get link(): OrderLink | undefined {
    return this.changes.linkOf(this.order);
  }

  /** A change is on its way to it. */
  get isBusy(): boolean {
    return !!this.link?.changes.length;
  }

  /** It may have been voided here. */
  get inDoubt(): boolean {
    return !!this.link?.inDoubt;
  }

  /** The cart's lines belong to the open table, which has no order: the kitchen and the other waiters know nothing. */
  get lacksOrder(): boolean {
    const { cart } = this.sale;
    return !!this.table && !cart.loading && cart.lines.length > 0 && !(whole(this.table.order_id) > 0);
  }

  /** An order keeps no price list: what the cart costs without the one that was chosen. Empty when that is the same. */
  get withoutList(): string {
    const { cart, money, priceList, terms, toPay } = this.sale;
    const totals = totalsOf(cart.lines, { ...terms, price_list: null });
    const total = money.showCharged(inCents(totals, money.cartRate).total);
    if (!priceList || total === toPay) return '';
    return `La lista de precios ${textOf(priceList.name)} no queda en la orden: los productos costarán ${total}`;
  }

  /** Whether a line of the cart has not reached the order yet, after a try that failed. */
  isUnsent(line: SaleLine): boolean {
    if (this.lacksOrder) return true;
    return !!this.link?.broken && this.link.waits(line);
  }

  /**
   * One more unit of a line that another waiter may be changing too would be lost: it becomes a line of its own. So
   * does what the next guest orders of a dish that was on the house, or that the kitchen makes in a special way.
   */
  grows(line: SaleLine): boolean {
    const isSpecial = decimal(line.discount_percent) > 0 || !!line.observation?.trim();
    if (isSpecial && AppConfig.COMPANY_TYPE_ID === Edition.RESTAURANT) return false;
    return this.link?.grows(line) ?? true;
  }

  /** Puts the order of a table, or one to take away, into the cart. A table without an order begins with an empty one. */
  async open(table: OpenTable): Promise<boolean> {
    const { sale } = this;
    const isSame = this.holds(table);
    // Without an order nothing else keeps what was chosen at it.
    if (isSame) this.table = null;
    // Its prices are those of whoever bills it: a list that was chosen for others waits until the cart is free.
    makeRoom(sale, isSame);
    this.hold(table);
    const isWanted = sale.cart.wait();
    try {
      // What was added before is on the order first, or it would be missing here.
      const arrived = await this.changes.haveReachedTable(table);
      if (!isWanted()) return false;
      if (!arrived) {
        this.giveUp();
        return false;
      }
      const company = sale.company.id;
      const answer = await (table.id ? getTableOrder(table.id, company) : getTakeAwayOrder(table.order_id, company));
      const order = asRecord<RestaurantOrder>(answer);
      if (!isWanted()) return false;
      if (isNone(order)) {
        this.news.tellGone(this.latestOf(whole(table.order_id)));
        runInAction(() => {
          // Its name went with the guests who had it.
          this.table = { ...table, order_id: 0, rest_table_name: '' };
          takeEarly(sale);
        });
        return false;
      }
      const opened = { ...table, order_id: whole(order.order_id) };
      const link = this.changes.linkTo(opened);
      runInAction(() => {
        this.table = opened;
        const origin = { sale_from: SaleOrigin.RESTAURANT_ORDER, id: opened.order_id };
        loadOrder(sale, order, origin);
        this.heard = termsOf(order);
        const rows = link.mend(order.products, this.totals(), now());
        if (link.changes.length > 0) loadOrder(sale, { ...order, products: rows }, origin);
        markUnheard(sale.cart.lines);
        link.know(sale.cart.lines);
        this.service = this.heard.service;
      });
      // Chosen while it was on its way.
      this.keepTerms();
      return true;
    } catch (error) {
      if (!isWanted()) return false;
      reportFailure(error);
      this.giveUp();
      return false;
    }
  }

  /** Its lines don't come: an empty cart must not pass for the table's order. */
  private giveUp(): void {
    if (this.hasEarlyTerms) toast.warning('¡La orden no cargó!', 'Lo que agregó o eligió para ella no se guardó', 8000);
    giveUp(this.sale);
  }

  /** Who pays, or on which terms, was chosen before its lines came: the order hears of that together with them. */
  private get hasEarlyTerms(): boolean {
    const { cart, discount, serviceCharge, startsWithServiceCharge } = this.sale;
    return this.arriving && (!!cart.customer || discount.applies || serviceCharge !== startsWithServiceCharge);
  }

  /** Before the cart lets go of the table. Nothing when its order has heard of all that was chosen. */
  catchUp(): Promise<void> | undefined {
    return this.hasEarlyTerms ? this.arrive() : undefined;
  }

  private async arrive(): Promise<void> {
    await waiting('Revisando la mesa', () =>
      within(
        PATIENCE,
        when(() => !this.arriving),
      ),
    );
    if (this.arriving) this.giveUp();
  }

  private holds({ id, order_id }: OpenTable): boolean {
    const { table } = this;
    if (!table || whole(table.id) !== whole(id)) return false;
    return whole(id) > 0 || whole(table.order_id) === whole(order_id);
  }

  private hold(table: OpenTable): void {
    this.table = table;
    this.heardName = table.rest_table_name ?? '';
  }

  /** Dishes that the bill of somebody who did not know of them yet would lack. */
  private latestOf(order: number): string[] {
    return this.changes.linkOf(order)?.latest ?? [];
  }

  /** The cart lets go of the table; the order stays open, and gets what is still on its way to it. */
  close(): void {
    this.table = null;
    this.typedName = undefined;
    this.news.clear();
  }

  /** An order was voided here. What the cart holds of it stays there, as lines without an order. */
  forget(order: number): void {
    this.changes.forget(order);
    if (!this.table || whole(this.table.order_id) !== order) return;
    this.table = { ...this.table, order_id: 0 };
    this.sale.cart.forgetDocument();
  }

  rename(name: string): void {
    if (this.table && !this.sale.cart.loading) this.table = { ...this.table, rest_table_name: name };
  }

  typeName(text = this.table?.rest_table_name ?? ''): void {
    this.typedName = text;
  }

  saveName(): void {
    if (this.typedName === undefined || this.sale.cart.loading) return;
    this.rename(this.typedName);
    this.typedName = undefined;
    this.update();
  }

  added(line: SaleLine): void {
    if (this.table && this.order > 0) {
      line.count = orderNumber();
      this.changes.linkTo(this.table).add(line, this.totals(), now());
      // They may have changed while it had no dishes.
      this.keepTerms();
    } else this.askForOrder();
  }

  askForOrder(): void {
    if (!this.table) return;
    this.offer ??= this.offerOrder(this.table).finally(() => {
      this.offer = undefined;
    });
  }

  changed(line: SaleLine): void {
    // What was taken off after its command is cancelled there: one more of the dish is a new one for the kitchen.
    if (decimal(line.print_quantity) > decimal(line.quantity)) line.print_quantity = line.quantity;
    const changed = this.link?.update(line, this.totals(), now()) ?? [];
    if (changed.includes('note') || changed.includes('addOns')) this.commands.tellMissing(line);
    // Where nothing changed, no newer message comes in the place of the last one.
    if (!this.isBusy) this.news.clear();
  }

  removed(line: SaleLine): void {
    this.link?.remove(line, this.totals(), now());
  }

  /** A part of the bill was paid: the back end has taken it off, and these quantities are what is left of it. */
  know(lines: readonly SaleLine[]): void {
    this.link?.know(lines);
    if (lines.some(({ quantity }) => decimal(quantity) > 0)) return;
    // That nothing is owed any more may be what frees the table.
    const nothing = { subtotal: 0, total_discount: 0, total_tax: 0, total: 0, total_service_tax: 0 };
    this.link?.end({ ...this.totals(), ...nothing }, now());
  }

  /** The discount, the service charge, the customer or the name changed. */
  update(): void {
    const { link, heard } = this;
    if (!link) return;
    const totals = this.totals();
    const terms = termsOf(totals);
    const set = TERMS.filter((term) => terms[term] !== heard?.[term]);
    this.heard = terms;
    // Whoever leaves the name as it was must not write it over a newer one.
    const named = totals.rest_table_name !== this.heardName;
    if (named) this.heardName = totals.rest_table_name;
    link.head(totals, now(), set, named);
  }

  /** The order hears who pays, and on which terms, as far as it doesn't know. */
  keepTerms(): void {
    clearTimeout(this.resting);
    this.resting = undefined;
    if (this.order > 0 && !compareStructural(termsOf(this.totals()), this.heard)) this.update();
  }

  /** Another register may bill the order at any moment: it hears at once who pays, and of a name once that is typed. */
  keepCustomer(customer: Customer | null): void {
    clearTimeout(this.resting);
    this.resting = undefined;
    const isKnown = termsOf(this.totals()).client === this.heard?.client;
    // As the order has him, and not typed over.
    if (isKnown && customer === this.sale.arrived.customer) return;
    if (!isKnown && whole(customer?.id) > 0) this.keepTerms();
    else this.resting = setTimeout(this.keepTerms, REST);
  }

  private totals() {
    return totalsFor(this.sale, this.order, this.table?.rest_table_name ?? '');
  }

  /** Another waiter's discount, service charge or customer is the order's now, unless a newer one was chosen here. */
  private takeTerms(order: RestaurantOrder, isChosen = false): boolean {
    const { cart, discount } = this.sale;
    const { heard } = this;
    const terms = termsOf(order);
    if (compareStructural(terms, heard)) return false;
    this.heard = terms;
    runInAction(() => {
      if (terms.discount !== heard?.discount) discount.percent = decimal(order.discount_percent) || null;
      if (terms.service !== heard?.service) this.sale.serviceCharge = terms.service;
      // A name that is being typed is newer.
      if (terms.client === heard?.client || this.resting || isChosen) return;
      cart.selectCustomer(customerOfOrder(order));
      this.sale.arrived = { ...this.sale.arrived, customer: cart.customer };
    });
    this.service = terms.service;
    return true;
  }

  private tell({ place, name, latest }: OrderLink, ...[change, result]: Parameters<Outcome>): void {
    const isOpen = this.order === place.order_id;
    if (change.kind === 'head') {
      // Whoever types a name isn't told at every pause that it has arrived.
      // An order that is gone is told at the next look.
      const isNamed = !change.renames && !!change.terms?.length && change.terms.every((term) => term === 'client');
      if (!(isNamed && isOpen && result !== 'refused')) this.tellTerms(isOpen, result === 'done');
      return;
    }
    if (change.kind === 'remove' && result === 'done') return;
    this.news.tell(change, result, { isOpen, name, latest });
    // The waiter opens the table again to see what the back end holds. By now he may have opened another.
    if (isOpen && result !== 'done') this.letGo(change, result);
  }

  private tellTerms(isOpen: boolean, done: boolean): void {
    const { sale } = this;
    if (done) toast.success('¡Mesa actualizada!');
    else if (isOpen && sale.serviceCharge !== this.service) {
      sale.serviceCharge = this.service;
      if (this.heard) this.heard.service = this.service;
      toast.danger('¡Error al cambiar el impuesto!');
    } else toast.danger('¡Error al actualizar la mesa!', 'Intente nuevamente');
    if (done && isOpen) this.service = sale.serviceCharge;
  }

  /** The cart is not what the order holds. Dishes that were served on it, or billed by others, still have to be made. */
  private letGo(...failed: Partial<Parameters<Outcome>>): void {
    const { sale, table, link } = this;
    if (link?.inDoubt && failed[1] !== 'refused') {
      this.forget(this.order);
      // Most likely it was voided here; but a register may have been faster.
      tellClosed();
      return;
    }
    for (const line of sale.cart.lines) {
      const quantity = decimal(line.quantity);
      // Of a dish that was lowered the kitchen has heard more than stands here.
      const served = Math.min(quantity, link?.unitsThere(line, ...failed) ?? quantity);
      const missing = Math.max(0, served - decimal(line.print_quantity));
      line.print_quantity = exact(quantity - missing);
    }
    if (this.closing) return;
    this.closing = this.commands.offer('cerrar la mesa', 'Cerrar Mesa')?.finally(() => {
      this.closing = undefined;
      if (this.table === table) sale.clear();
    });
    if (!this.closing) sale.clear();
  }

  /**
   * Takes over what other devices did to the order. Anything that changes here meanwhile is newer. Tells whether the
   * cart is the order now, and whether that changed it. An answer that is no longer wanted changes nothing.
   */
  async follow(isWanted = () => true): Promise<'same' | 'changed' | 'gone' | 'unknown'> {
    const { link } = this;
    if (!link || link.changes.length > 0) return 'unknown';
    const { version } = link;
    this.followed += 1;
    const own = this.followed;
    const order = await readOrder(link.place);
    if (this.link !== link || link.version !== version || this.followed !== own || !isWanted()) return 'unknown';
    if (!order) {
      this.news.tellGone(link.latest);
      this.letGo();
      return 'gone';
    }
    const rows = link.mend(order.products, this.totals(), now());
    if (link.changes.length > 0) return 'same';
    const changed = this.take(rows, link);
    return this.takeTerms(order) || changed ? 'changed' : 'same';
  }

  /** Tells of dishes that came too late for the bill of a table which is no longer open here. */
  async lookBack(): Promise<void> {
    for (const link of this.changes.others(this.order)) {
      const dishes = await link.missed();
      if (dishes.length > 0) this.news.tellGone(dishes, link.name);
    }
    await tellLate(this.sale.company.id);
  }

  /** Takes over the name that somebody else has given the table: it is sent with every change. */
  async followName(isWanted = () => true): Promise<void> {
    const { link, table } = this;
    if (!link || !table?.id || link.changes.length > 0) return;
    const { version } = link;
    const row = await readTable(link.place, table.name);
    const name = row && (row.rest_table_name ?? '');
    if (name === undefined || name === this.heardName) return;
    if (this.link !== link || link.version !== version || !isWanted()) return;
    this.heardName = name;
    this.rename(name);
  }

  /** True when something in the cart changed. */
  private take(rows: readonly DocumentLine[], link: OrderLink): boolean {
    const { cart, money } = this.sale;
    const gone = unmadeLines(cart.lines, rows);
    if (gone.length > 0) void this.commands.offerGone(gone);
    return runInAction(() => {
      const lines = followedLines(cart.lines, rows, money.symbol);
      if (lines) cart.follow(lines);
      link.know(cart.lines);
      return lines !== undefined;
    });
  }

  /** Before the bill: everything has arrived, and the cart is what the order holds. */
  async ready(): Promise<boolean> {
    if (!this.table) return true;
    const { link } = this;
    if (!link) return !this.sale.cart.loading;
    try {
      if (!(await this.changes.haveReached(this.order))) return false;
      const state = await waiting('Revisando la mesa', () => this.follow());
      if (state === 'changed') toast.warning('¡La orden ha cambiado!', 'Revise la orden antes de continuar');
      return state === 'same';
    } catch (error) {
      reportFailure(error);
      return false;
    }
  }

  /**
   * For a payment: tells right before it whether the order still is what is being paid, or a dish that was brought
   * meanwhile would never be charged. An order that is gone after a first try may have been billed by it. Of a part of
   * the bill, the order must still hold every dish: another guest may have paid it at another register. Another waiter's
   * terms are in the cart when the payment is left; who pays a part is chosen with that, and whoever is chosen in the
   * payment is newer.
   */
  watch(part?: readonly SaleLine[]): PaidDocument {
    const { heard, link } = this;
    const { cart } = this.sale;
    let { customer } = cart;
    const lines = (part ?? cart.lines).map((line) => ({ ...line }));
    const isCurrent = async (again = false) => {
      // What a first try of a part did to the order is found out by the next one.
      if (!link || (part && again)) return true;
      // What is still on its way from here is newer.
      const isSent = !link.changes.some((change) => change.kind === 'head' && change.terms);
      const order = await waiting('Revisando la mesa', () => readOrder(link.place));
      // Whoever is picked or typed is another object.
      const isChosen = cart.customer !== customer;
      if (order && isSent) this.takeTerms(order, isChosen);
      if (!isChosen) customer = cart.customer;
      const isOwn = (term: Term) => term === 'client' && (part || isChosen);
      const agreed = TERMS.every((term) => this.heard?.[term] === heard?.[term] || isOwn(term));
      const rows = order?.products ?? [];
      const same = agreed && (part ? holdsAll(rows, lines) : holdsOnly(rows, lines));
      if (order ? !same : !again) {
        if (order) toast.warning('¡La orden ha cambiado!', 'Vuelva atrás y revise la orden');
        else tellClosed();
        return false;
      }
      if (!part) link.billed();
      return true;
    };
    return { isCurrent, isStillOpen: isCurrent };
  }

  private async offerOrder(table: OpenTable): Promise<void> {
    const question = [this.withoutList, '¿Desea crear una orden?'].filter(Boolean).join('. ');
    const title = table.id ? '¡Esta mesa no posee orden!' : '¡Estos productos no poseen orden!';
    if (!(await ask(title, question, 'Crear orden'))) return;
    // The list waits until the cart is free: whoever bills the order may choose one for it.
    if (this.table === table && (await this.create(table))) this.sale.selectPriceListForCart(null);
  }

  /** Makes the cart the order of a table, or a part of the one that it has. */
  async create(table: OpenTable): Promise<boolean> {
    try {
      const opened = await this.place(table);
      if (!opened) {
        toast.danger('¡Error al asignar los productos!', 'Intente nuevamente');
        return false;
      }
      if (opened.id !== table.id) tellWhere(opened);
      else if (!this.isBusy) toast.success('¡Productos asignados correctamente!');
      this.commands.print(opened.order_id, opened);
      return true;
    } catch (error) {
      reportFailure(error);
      return false;
    }
  }

  /** The cart is an order from now on, of the table that is handed over. Nothing when it was refused. */
  async place(table: OpenTable): Promise<OpenTable | undefined> {
    const { sale } = this;
    const isSame = sale.cart.watch();
    const { order, at, lines, totals, late } = await waiting('Creando orden', () => placeOrder(sale, table));
    if (!(order > 0)) return undefined;
    const isNew = !(whole(at.order_id) > 0);
    const opened = { ...at, order_id: order, name: at.id ? at.name : String(order) };
    runInAction(() => {
      this.hold(opened);
      sale.cart.origin = { sale_from: SaleOrigin.RESTAURANT_ORDER, id: order };
      this.service = sale.serviceCharge;
      this.heard = termsOf(totals);
      const link = this.changes.linkTo(opened);
      link.knowOwn(lines);
      if (!isNew) link.bring(lines);
      if (late) link.expect(late, this.totals(), now());
    });
    if (isSame()) this.sendRest(lines);
    // What is added to an order says nothing of its terms.
    if (isNew && !compareStructural(termsOf(this.totals()), this.heard)) this.update();
    // The table got a name before it had an order to keep it.
    if (isNew && opened.rest_table_name?.trim()) {
      this.heardName = '';
      this.update();
    }
    const { link } = this;
    if (link && this.isBusy) await waiting('Creando orden', () => link.flush());
    return opened;
  }

  /** What was scanned, changed or taken off since these lines were sent. */
  private sendRest(sent: readonly SaleLine[]): void {
    const { lines } = this.sale.cart;
    const twin = (line: SaleLine, among: readonly SaleLine[]) => among.find(({ count }) => count === line.count);
    for (const line of lines.slice()) {
      const before = twin(line, sent);
      if (!before) this.added(line);
      else if (decimal(before.quantity) !== decimal(line.quantity) || changedParts(before, line).length > 0) {
        this.changed(line);
      }
    }
    for (const line of sent) if (!twin(line, lines)) this.removed(line);
  }
}
