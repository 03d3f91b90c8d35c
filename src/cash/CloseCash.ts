import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, decimal, UnexpectedAnswer, whole } from '../api/answers';
import {
  type CashClosing,
  closePosCash,
  getCashStatus,
  getCloseCash,
  getCloseCashData,
  type OpenRegister,
  type ShiftTotals,
} from '../api/cash';
import type { Currency, Value } from '../api/pos';
import { Attempt } from '../core/Attempt';
import { change } from '../core/change';
import { Form } from '../core/Form';
import { reportFailure } from '../core/failure';
import { Load } from '../core/Load';
import { router } from '../core/router';
import { moneyText } from '../core/shown';
import { isMoney, misread } from '../core/typed';
import { tell, toast } from '../platform/dialogs';
import { difference, expectedCash, isOnlyDoubt, stateOf, tellHeld } from './shift';

type Choice = Pick<Currency, 'id' | 'name' | 'symbol' | 'exchange_rate'>;

/** All currencies together, in the base one. */
const GENERAL: Choice = { id: 0, name: 'General', symbol: '', exchange_rate: 1 };

const EMPTY = { balance: '', next_balance: '', observation: '', agree: true };

const markOf = (text: string): string | boolean => text !== '' && !isMoney(text) && (misread(text) ?? true);

const isClosed = (answer: unknown): boolean => typeof answer !== 'boolean' && whole(answer) === 1;

type Shift = Pick<Awaited<ReturnType<typeof getCloseCash>>, 'cash' | 'data'>;

/** Somebody sold at another device while this one's cash was being counted. */
class TotalsChanged extends Error {}

/** The shift that was shown is over: after a night the register may be open for somebody else. */
class ShiftChanged extends Error {}

/** The register is closed, by an earlier try or at another device. */
class ClosedAlready extends Error {
  constructor(
    readonly currency: string | undefined,
    /** What was left in the drawer, where that is known. */
    readonly balance?: Value,
  ) {
    super();
  }
}

/** Ends a shift: what was counted in the drawer, against what the shift has brought. */
export class CloseCash {
  readonly first: Load<{ cash: OpenRegister; currencies: Choice[] }>;
  /** The currency and its totals change together, and only when they have arrived. */
  shown: { index: number; data: ShiftTotals } | null = null;
  closing = false;
  readonly form = new Form({ ...EMPTY }, ({ balance, next_balance }) => ({
    balance: markOf(balance),
    next_balance: markOf(next_balance),
  }));
  /** Empty until something was counted. */
  unbalance: number | '' = '';
  private readonly attempt = new Attempt();
  /** All that went out: without an answer nobody knows what the register was closed with. */
  private readonly doubts = new Set<string>();

  constructor(private readonly company_id: number) {
    this.first = new Load(async () => {
      const answer = asRecord<Awaited<ReturnType<typeof getCloseCash>>>(await getCloseCash(company_id), 'cash', 'data');
      const currencies = [GENERAL, ...asList<Choice>(answer.currencies)];
      runInAction(() => (this.shown = { index: 0, data: answer.data }));
      return { cash: answer.cash, currencies };
    });
    makeAutoObservable<this, 'company_id' | 'attempt' | 'doubts'>(
      this,
      { first: false, form: false, shown: observableRef, company_id: false, attempt: false, doubts: false },
      { autoBind: true },
    );
  }

  get rate(): number {
    const { index = 0 } = this.shown ?? {};
    return index === 0 ? 1 : decimal(this.first.value?.currencies[index]?.exchange_rate);
  }

  get expected(): number {
    const { value } = this.first;
    return value && this.shown ? expectedCash(value.cash, this.shown.data, this.rate) : Number.NaN;
  }

  /** False when the totals of that currency did not come: then the shown ones stay. */
  async selectCurrency(index: number): Promise<boolean> {
    const { value } = this.first;
    if (!value) return false;
    const answer = await change({
      wait: 'Cargando datos',
      send: () => this.totalsOf(value.cash, value.currencies[index].id),
      failed: this.tellFailure,
    });
    if (!answer) return false;
    runInAction(() => (this.shown = { index, data: answer }));
    return true;
  }

  /** Another device may have sold since the totals were loaded, or ended the shift: they are asked for again. */
  async startClosing(): Promise<void> {
    if (!this.shown || this.form.locked) return;
    if (this.shown.index !== 0) {
      toast.warning('¡Debe seleccionar la opcion de "General" en el tipo de monedas!');
      return;
    }
    const now = await change({ wait: 'Cargando datos', send: this.renew, failed: this.tellFailure });
    if (!now) return;
    if (Number.isFinite(this.expected)) runInAction(() => (this.closing = true));
    else reportFailure(new UnexpectedAnswer('totals expected'));
  }

  /** Shows the shift as it is now. */
  private async renew(): Promise<Shift | undefined> {
    const { value } = this.first;
    if (!value) return undefined;
    const now = await this.latestShift(value.cash);
    runInAction(() => {
      this.first.set({ ...value, cash: now.cash });
      this.shown = { index: 0, data: now.data };
    });
    if (String(now.cash.cash_number) !== String(value.cash.cash_number)) throw new ShiftChanged();
    return now;
  }

  private async latestShift(cash: OpenRegister): Promise<Shift> {
    const now = await getCloseCash(this.company_id);
    if (whole(now?.cash?.id) === whole(cash.id)) return { cash: now.cash, data: asRecord<ShiftTotals>(now.data) };
    // It names another register, or none where all are closed.
    return { cash, data: await this.totalsOf(cash, GENERAL.id) };
  }

  /** The next attempt begins with empty fields. */
  stopClosing(): void {
    if (!this.form.locked) this.reset();
  }

  private reset(): void {
    this.closing = false;
    this.form.load(EMPTY);
    this.unbalance = '';
  }

  count(text: string): void {
    this.form.set('balance', text);
    this.form.marks.balance = misread(text);
    this.unbalance = difference(text, this.expected);
  }

  leave(): void {
    if (!this.form.locked) router.back();
  }

  async close(): Promise<void> {
    if (!this.closing || !this.form.passes()) return;
    const answer = await this.form.save({
      title: 'Cerrando caja',
      send: this.send,
      saved: isClosed,
      refused: () => {
        this.reset();
        toast.danger('¡Error al cerrar la caja!', 'Intente nuevamente');
      },
      failed: this.tellFailure,
    });
    if (answer !== undefined) await this.end(() => tell('¡Caja cerrada con éxito!'));
  }

  private async end(told: () => Promise<void>): Promise<void> {
    this.reset();
    await told();
    router.back();
  }

  private tellFailure(error: unknown): void {
    if (error instanceof TotalsChanged) {
      toast.warning('¡El total en efectivo ha cambiado!', 'Revise el saldo contabilizado');
    } else if (error instanceof ShiftChanged) {
      this.reset();
      this.doubts.clear();
      toast.warning('¡La caja se cerró y se abrió de nuevo!', 'Revise los totales antes de cerrarla', 6000);
    } else if (error instanceof ClosedAlready) {
      const { currency, balance } = error;
      void this.end(() => tellHeld('cerrada', balance === undefined ? '' : moneyText(currency, balance)));
    } else reportFailure(error);
  }

  /** Only an open register has totals. */
  private async totalsOf(cash: OpenRegister, currency_id: number): Promise<ShiftTotals> {
    const answer = await getCloseCashData(this.company_id, cash.id, currency_id);
    try {
      return asRecord<ShiftTotals>(answer);
    } catch (error) {
      throw (await stateOf(this.company_id, cash.id)) === 'closed' ? await this.closedAlready(cash) : error;
    }
  }

  /** Where the company has several registers, its status may be that of another one. */
  private async closedAlready(cash: OpenRegister): Promise<ClosedAlready> {
    const { id, currency, closure_balance } = await getCashStatus(this.company_id);
    return new ClosedAlready(currency, whole(id) === whole(cash.id) ? closure_balance : undefined);
  }

  /** Whether the closing that had no answer may have left this in the drawer. */
  private isMine({ balance: left }: ClosedAlready): boolean {
    const { balance, next_balance } = this.form.values;
    const typed = [balance, next_balance].filter(Boolean);
    return left === undefined || !typed.length || typed.some((text) => difference(text, decimal(left)) === 0);
  }

  private async send(): Promise<unknown> {
    const { first, company_id } = this;
    if (!first.value) return 0;
    const { cash } = first.value;
    const typed = JSON.stringify(this.form.values);
    const look = async () => {
      if ((await stateOf(company_id, cash.id)) !== 'closed') return undefined;
      const closed = await this.closedAlready(cash);
      if (isOnlyDoubt(typed, this.doubts) && this.isMine(closed)) return 1;
      throw closed;
    };
    const answer = await this.attempt.send<unknown>(async () => {
      const shift = await this.countedShift();
      this.doubts.add(typed);
      return closePosCash(this.closingOf(shift));
    }, look);
    // A refusal may mean that it is closed: browsers send a request again by themselves, and others close it too.
    return isClosed(answer) ? answer : ((await look()) ?? answer);
  }

  /** What was sold meanwhile belongs to this shift too; where it was paid in cash, the count has to be looked at again. */
  private async countedShift(): Promise<Shift> {
    const before = this.expected;
    const now = await this.renew();
    if (!now || !Number.isFinite(this.expected)) throw new UnexpectedAnswer('totals expected');
    if (this.expected === before) return now;
    if (this.unbalance !== '') this.count(this.form.values.balance);
    throw new TotalsChanged();
  }

  private closingOf({ cash, data }: Shift): CashClosing {
    const { balance, next_balance, observation, agree } = this.form.values;
    return {
      company_id: this.company_id,
      last_balance: cash.open_balance,
      next_balance: next_balance.trim(),
      missing_balance: this.unbalance,
      observation,
      responsable_to_notify: 0,
      total_in_card: data.total_card,
      total_out_card: 0,
      total_in_efective: data.total_cash,
      total_out_efective: data.salidas,
      total: this.expected,
      total_in_cheque: data.total_check,
      agree_state: agree ? 1 : 0,
      cash_number: cash.cash_number,
      credit_note_amount: data.notas_credito,
      credit_payment_amount: data.total_abono,
      credit_sale_amount: data.total_credito,
      posted_cash: balance.trim(),
    };
  }
}
