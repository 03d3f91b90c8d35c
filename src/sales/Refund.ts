import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asRecord, isSet, whole } from '../api/answers';
import { getCashStatus } from '../api/cash';
import type { CompanySetting } from '../api/pos';
import { type Choice, getRefundSale } from '../api/reference';
import { addRefundAllItems, addRefundItems, addRefundServiceTax, type RefundedProduct } from '../api/refund';
import { getSale, type SaleDocument } from '../api/saleDocument';
import type { SaleRow } from '../api/salesHistory';
import { getSetting } from '../api/setting';
import { currentSale } from '../checkout/currentSale';
import { change } from '../core/change';
import { reportFailure } from '../core/failure';
import { reportsToHacienda } from '../core/hacienda';
import { keepCabys } from '../core/keepCabys';
import { Load } from '../core/Load';
import { cents, exact } from '../core/money';
import { checkRegister } from '../core/registerCheck';
import { router } from '../core/router';
import type { SceneReturns } from '../core/scenes';
import { storedCompanies } from '../core/session';
import { moneyText } from '../core/shown';
import { amountIn, numericValue } from '../core/typed';
import { ask, tell, toast, waiting } from '../platform/dialogs';
import { type Paid, paidShare } from './paidShare';
import { remaining, trace, workingLine } from './refundedLines';
import { balanceOf, isActive } from './saleState';

/** Positions in the back end's list of refund types: the only ones that mean something here. */
export const BY_CASH = 0;
export const BY_CREDIT_NOTE = 2;

/** The service charge alone, everything that is left, or ticked lines. */
export type Kind = 'service' | 'all' | 'items';

/** A refund that went out and had no clear answer. */
interface Doubt {
  /** Whether the sale says that it was applied. */
  isIn: (now: SaleRow) => boolean;
  /** What it gives back: by now the page may say something else. */
  given: string;
}

interface Lists {
  setting: CompanySetting;
  reason_list: Choice[];
  refund_type: Choice[];
}

const chosen = ({ is_selected, refund_quantity }: RefundedProduct): number =>
  (is_selected && amountIn(refund_quantity)) || 0;

/** Of what is left: half a cent counts as one, whether it was added up or something was taken off. */
const wholeCents = (worth: number): number => cents(exact(worth));

/** Gives money or credit back for a sale, in whole or in part. */
export class Refund {
  /** The sale as it is now comes with them: the list below may have shown an old one. */
  readonly lists = new Load<Lists>(async () => {
    const { sale } = this;
    const [setting, lists, now, document] = await Promise.all([
      getSetting(this.company.id),
      getRefundSale(),
      currentSale(sale),
      getSale(sale.sale_id),
    ]);
    const sold = asRecord<SaleDocument['sale']>(asRecord<SaleDocument>(document).sale, 'product_list');
    runInAction(() => {
      this.document = sold;
      this.show(now ?? sale);
    });
    if (now && !isActive(now)) void this.tellVoided();
    return {
      setting: asRecord<CompanySetting>(setting),
      ...asRecord<Omit<Lists, 'setting'>>(lists, 'reason_list', 'refund_type'),
    };
  });
  lines: RefundedProduct[];
  /** The open dialog. */
  confirming: Kind | null = null;
  checking = false;
  /** Of the dialogs for the whole sale. */
  reason = 0;
  type: number;
  observation = '';
  /** From the first tap on "Aplicar" to a failure, and for good once it is applied. */
  locked = false;
  private doubt?: Doubt = undefined;
  private document?: SaleDocument['sale'] = undefined;
  private cabysOf: RefundedProduct | null = null;

  constructor(
    public sale: SaleRow,
    private readonly company_index: number,
  ) {
    this.lines = sale.sale_product_list.map(workingLine);
    this.type = this.usualType;
    makeAutoObservable<this, 'company_index' | 'doubt' | 'document' | 'cabysOf'>(
      this,
      {
        lists: false,
        sale: observableRef,
        lines: observableRef,
        document: observableRef,
        company_index: false,
        doubt: false,
        cabysOf: false,
      },
      { autoBind: true },
    );
  }

  private get company() {
    return storedCompanies()[this.company_index] ?? storedCompanies()[0];
  }

  /** Electronic documents of Costa Rica name a code on every line. */
  get needsCabys(): boolean {
    return reportsToHacienda(this.company, this.lists.value?.setting);
  }

  /** While something is owed, that is what a refund takes off. */
  private get usualType(): number {
    return balanceOf(this.sale) > 0 ? BY_CREDIT_NOTE : BY_CASH;
  }

  private show(sale: SaleRow): void {
    this.sale = sale;
    this.lines = sale.sale_product_list.map(workingLine);
    this.type = this.usualType;
  }

  private get units(): Paid[] {
    return paidShare(this.sale, whole(this.company.country_id), this.document);
  }

  private paid(line: RefundedProduct): Paid {
    return this.units[this.lines.indexOf(line)];
  }

  /** What one unit gives back: its service charge comes with it, unless that has come back before. */
  private unitValue(line: RefundedProduct): number {
    const { item, service } = this.paid(line);
    return item + (isSet(this.sale.sale_service_tax_refunded) ? 0 : service);
  }

  /** Of what the customer still has, so much as each unit is worth. */
  private worth(unit: (line: RefundedProduct) => number): number {
    return this.lines.reduce((sum, line) => sum + remaining(line) * unit(line), 0);
  }

  get serviceTotal(): number {
    const items = this.worth((line) => this.paid(line).item);
    return cents(wholeCents(items + this.worth((line) => this.paid(line).service)) - wholeCents(items));
  }

  get allTotal(): number {
    return wholeCents(this.worth(this.unitValue));
  }

  /**
   * A refund gives back by how much the rest is worth less, in whole cents before and after: so all refunds of a sale
   * together are what was paid, in whatever pieces they come.
   */
  private valueLines(): void {
    let rest = this.worth(this.unitValue);
    for (const line of this.lines) {
      const before = wholeCents(rest);
      rest -= chosen(line) * this.unitValue(line);
      line.total_refunded = cents(before - wholeCents(rest));
    }
  }

  private totalBy(type: number): number {
    const lines = this.lines.filter(({ refund_type_index }) => refund_type_index === type);
    return cents(lines.reduce((sum, { total_refunded }) => sum + total_refunded, 0));
  }

  get cashTotal(): number {
    return this.totalBy(BY_CASH);
  }

  get creditTotal(): number {
    return this.totalBy(BY_CREDIT_NOTE);
  }

  /** Of what the customer still has, he has paid all but the balance: no more than that is handed out. */
  get received(): number {
    return Math.max(0, this.allTotal - balanceOf(this.sale));
  }

  private get paidText(): string {
    return `El cliente ha pagado ${moneyText(this.sale.currency, this.received)}`;
  }

  /** How the customer gets so much: a credit note only takes off what is owed, and cash is only what was received. */
  private wayFor(total: number): string {
    if (total <= balanceOf(this.sale) + 0.005) return 'Aplique la devolución por nota de crédito';
    if (total <= this.received + 0.005) return 'Aplique la devolución en efectivo';
    const rest = cents(total) < this.allTotal ? ' y haga otra con lo que conserva' : '';
    return `Para devolverle ese dinero, anule la factura${rest}`;
  }

  private handsOutTooMuch(kind: Kind): boolean {
    const [cash, credit] = this.amountsOf(kind);
    if (cash <= this.received + 0.005) return false;
    toast.danger(this.paidText, this.wayFor(cash + credit), 5000);
    return true;
  }

  private amountsOf(kind: Kind): [cash: number, credit: number] {
    const { type, cashTotal, creditTotal } = this;
    if (kind === 'items') return [cashTotal, creditTotal];
    const total = kind === 'service' ? this.serviceTotal : this.allTotal;
    return [type === BY_CASH ? total : 0, type === BY_CREDIT_NOTE ? total : 0];
  }

  /** Of a credit note for more than is owed the rest would stay in the drawer. */
  adviceOn(kind: Kind): string | undefined {
    const owed = balanceOf(this.sale);
    const [cash, credit] = this.amountsOf(kind);
    return owed > 0 && credit > owed + 0.005 ? `${this.paidText}. ${this.wayFor(cash + credit)}.` : undefined;
  }

  toggle(line: RefundedProduct): void {
    line.is_selected = !line.is_selected;
    if (line.is_selected) {
      Object.assign(line, { refund_quantity: remaining(line), refund_quantity_error: false });
      Object.assign(line, { reason_index: 0, refund_type_index: this.usualType });
    }
    this.valueLines();
  }

  setQuantity(line: RefundedProduct, text: string): void {
    Object.assign(line, { refund_quantity: numericValue(text), refund_quantity_error: false });
    this.valueLines();
  }

  setReason(line: RefundedProduct, position: number): void {
    line.reason_index = position;
  }

  setType(line: RefundedProduct, position: number): void {
    line.refund_type_index = position;
  }

  chooseReason(position: number): void {
    this.reason = position;
  }

  chooseType(position: number): void {
    this.type = position;
  }

  setObservation(text: string): void {
    this.observation = text;
  }

  selectCabys(line: RefundedProduct): void {
    this.cabysOf = line;
    router.open('cabys', { cabys: { code: line.cabys_code } });
  }

  /** The catalogue of codes has closed. Leaving it hands back what it was given, which may be no code at all. */
  returned({ cabys }: SceneReturns['salesRefund']): void {
    const code = cabys?.code?.trim();
    const chosen = this.cabysOf;
    this.cabysOf = null;
    if (!chosen || !code || code === chosen.cabys_code) return;
    const before = chosen.cabys_code;
    this.showCabys(chosen.id, code);
    void keepCabys(whole(chosen.id), { code }, () => this.showCabys(chosen.id, before));
  }

  private showCabys(id: RefundedProduct['id'], code: RefundedProduct['cabys_code']): void {
    for (const line of this.lines) if (whole(line.id) === whole(id)) line.cabys_code = code;
  }

  /** "Aplicar" in the header: the ticked lines. */
  async apply(): Promise<void> {
    if (!this.lists.value) return;
    if (this.needsCabys && this.lines.some(({ cabys_code }) => !cabys_code?.trim())) {
      await tell(
        '¡Hay ítems sin código cabys!',
        'Debe de seleccionar el código cabys de los ítems para aplicar la devolución',
      );
    } else if (!this.lines.some(({ is_selected }) => is_selected)) {
      await tell('No tiene ítems seleccionados', 'Debe de seleccionar los ítems al aplicar la devolución');
    } else if (this.marksWrong()) {
      toast.danger(
        '¡Error al aplicar la devolución!',
        'Debe de digitar un valor válido y no puede ser mayor a la cantidad vendida',
      );
    } else if (!this.handsOutTooMuch('items')) await this.begin('items');
  }

  private marksWrong(): boolean {
    const chosen = this.lines.filter(({ is_selected }) => is_selected);
    for (const line of chosen) {
      const quantity = amountIn(line.refund_quantity);
      line.refund_quantity_error = !(quantity > 0 && quantity <= remaining(line));
    }
    return chosen.some(({ refund_quantity_error }) => refund_quantity_error);
  }

  /** An open register, and the sale as it is now: then the refund is confirmed. */
  async begin(kind: Kind): Promise<void> {
    if (this.checking || this.locked || !this.lists.value) return;
    this.checking = true;
    try {
      const now = currentSale(this.sale);
      now.catch(() => undefined);
      const status = waiting('Obteniendo caja', async () => {
        const [cash] = await Promise.all([getCashStatus(this.sale.company_id), now]);
        return cash;
      });
      const cash = await checkRegister(status, { ...this.company, id: this.sale.company_id });
      if (cash && (await this.mayGoOn(await now))) {
        runInAction(() => {
          this.confirming = kind;
        });
      }
    } finally {
      runInAction(() => {
        this.checking = false;
      });
    }
  }

  /** Whether the sale is another one than what is shown, which is told. */
  private async hasChanged(now: SaleRow | undefined): Promise<boolean> {
    if (!now) return false;
    if (!isActive(now)) await this.tellVoided();
    else if (trace(now) !== trace(this.sale)) {
      if (this.doubt?.isIn(now)) {
        this.locked = true;
        await tell('¡La devolución ya estaba aplicada!', this.doubt.given);
        router.back({ refresh: 1 });
        return true;
      }
      this.show(now);
      await tell('¡Esta venta ya tiene otra devolución!', 'Revise lo que queda por devolver');
    } else if (balanceOf(now) !== balanceOf(this.sale)) {
      this.owe(now);
      const owed = moneyText(now.currency, balanceOf(now));
      await tell('¡El saldo de esta venta ha cambiado!', `Ahora es de ${owed}. Revise el tipo de devolución`);
    } else return false;
    return true;
  }

  /** Nothing is given back twice: not after a lost answer, nor when somebody else was faster. */
  private async mayGoOn(now: SaleRow | undefined): Promise<boolean> {
    if (await this.hasChanged(now)) return false;
    if (!this.doubt) return true;
    return ask(
      '¿Desea aplicar la devolución de nuevo?',
      'No se sabe si la anterior quedó aplicada. Por ahora no aparece en la venta.',
      'Aplicar',
    );
  }

  /** Somebody took a payment meanwhile: what is ticked stays, and goes back in the way that is usual now. */
  private owe(now: SaleRow): void {
    const before = this.usualType;
    this.sale = now;
    this.type = this.usualType;
    for (const line of this.lines) if (line.refund_type_index === before) line.refund_type_index = this.usualType;
  }

  /** Its goods are back on the shelf and its money is back with the customer. */
  private async tellVoided(): Promise<void> {
    this.locked = true;
    await tell('¡Esta factura ya está anulada!', 'No queda nada por devolver');
    router.back({ refresh: 1 });
  }

  /** "Atras" of a dialog. */
  cancel(): void {
    if (this.locked) return;
    this.confirming = null;
    this.reason = 0;
    this.type = this.usualType;
    this.observation = '';
  }

  private send(kind: Kind): Promise<unknown> {
    const { sale_id, company_id } = this.sale;
    const description = this.observation.trim();
    if (kind === 'service') {
      return addRefundServiceTax(sale_id, company_id, this.type, this.serviceTotal, description);
    }
    const products = this.lines.map((line) => ({ ...line }));
    const same = { sale_id, company_id, description, products };
    return kind === 'all'
      ? addRefundAllItems({
          ...same,
          reason_index: this.reason,
          refund_type_index: this.type,
          total_refunded: this.allTotal,
        })
      : addRefundItems({ ...same, total_refunded: this.cashTotal, total_credit: this.creditTotal });
  }

  /** "Aplicar" of a dialog: one tap, one refund. */
  async confirm(): Promise<void> {
    const kind = this.confirming;
    if (this.locked || !kind || this.handsOutTooMuch(kind)) return;
    this.locked = true;
    this.confirming = null;
    const sent = this.outgoing(kind);
    const answer = await change({
      wait: 'Aplicando devolución',
      send: () => this.send(kind),
      failed: (error) =>
        reportFailure(error, 'No se sabe si la devolución quedó aplicada. Intente nuevamente para revisarla'),
    });
    const applied = whole(answer) > 0;
    // Only a plain refusal says that nothing was given back, and it says so of this try alone.
    if (!applied && (typeof answer === 'boolean' || whole(answer) !== 0)) this.doubt = sent;
    if (applied || (await this.isInSale())) {
      toast.clear();
      await tell('Devolución aplicada correctamente', applied ? '' : this.doubt?.given);
      router.back({ refresh: 1 });
      return;
    }
    runInAction(() => {
      this.locked = false;
    });
    // Somebody else may have been faster, or the browser, which sends a request again by itself.
    if (answer !== undefined && !(await this.hasChanged(await this.look())))
      toast.danger('¡Error al aplicar la devolución!', 'Intente nuevamente');
  }

  private outgoing(kind: Kind): Doubt {
    const { sale } = this;
    const [cash, credit] = this.amountsOf(kind);
    const left = this.lines.map((line) => (kind === 'all' ? 0 : exact(remaining(line) - chosen(line))));
    const amounts = [
      cash && `Total devolución: ${moneyText(sale.currency, cash)}`,
      credit && `Total crédito: ${moneyText(sale.currency, credit)}`,
    ];
    return {
      isIn: (now) =>
        kind === 'service'
          ? isSet(now.sale_service_tax_refunded)
          : now.sale_product_list.every((line, position) => remaining(line) === left[position]),
      given: amounts.filter(Boolean).join('\n'),
    };
  }

  /** The answer got lost, and the refund may be applied all the same. */
  private async isInSale(): Promise<boolean> {
    const { doubt } = this;
    if (!doubt) return false;
    const now = await this.look();
    return now !== undefined && doubt.isIn(now);
  }

  private look(): Promise<SaleRow | undefined> {
    return waiting('Revisando la venta', () => currentSale(this.sale)).catch(() => undefined);
  }

  async leave(): Promise<void> {
    if (this.locked) return;
    const question = 'Si aun no ha guardado perderá los cambios realizados';
    if ((await ask('¿Está seguro de regresar?', question, 'Regresar')) && !this.locked) {
      router.back(this.doubt ? { refresh: 1 } : undefined);
    }
  }
}
