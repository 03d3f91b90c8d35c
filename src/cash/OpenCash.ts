import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asRecord, decimal, isDone, whole } from '../api/answers';
import { type CashRegisterStatus, getCashStatus, getCloseCash, openCash, registerState } from '../api/cash';
import type { Company } from '../api/session';
import { Attempt } from '../core/Attempt';
import { Form } from '../core/Form';
import { reportFailure } from '../core/failure';
import { router } from '../core/router';
import { moneyText } from '../core/shown';
import { isMoney, misread } from '../core/typed';
import { tell, toast } from '../platform/dialogs';
import { difference, isOnlyDoubt, stateOf, tellHeld } from './shift';

/** Instead of an answer: the register is open, by an earlier try or by somebody else. */
class OpenAlready {
  constructor(readonly balance: string) {}
}

/** Others worked a whole shift while this screen stood open. */
class BalanceChanged extends Error {}

const NOT_COUNTED = '¡Debe digitar la cantidad contabilizada!';

/** Begins a shift: what lies in the drawer, against what the last shift left there. */
export class OpenCash {
  readonly form = new Form({ open_balance: '', observation: '', agree: true }, ({ open_balance }) => ({
    open_balance: !isMoney(open_balance) && (misread(open_balance) ?? NOT_COUNTED),
  }));
  /** The difference as the back end gets it; empty until something was typed. */
  unbalance = '';
  private readonly attempt = new Attempt();
  /** All that went out: without an answer nobody knows what the register was opened with. */
  private readonly doubts = new Set<string>();

  constructor(
    public cash: CashRegisterStatus,
    private readonly company: Pick<Company, 'id'>,
  ) {
    makeAutoObservable<this, 'attempt' | 'doubts' | 'company'>(
      this,
      { form: false, cash: observableRef, company: false, attempt: false, doubts: false },
      { autoBind: true },
    );
  }

  /** 0 for a register that was never closed. */
  get closureBalance(): number {
    return decimal(this.cash.closure_balance) || 0;
  }

  count(text: string): void {
    this.form.set('open_balance', text);
    this.form.marks.open_balance = misread(text);
    this.unbalance = String(difference(text, this.closureBalance));
  }

  leave(): void {
    if (!this.form.locked) router.back();
  }

  async open(): Promise<void> {
    if (!this.form.passes()) return;
    const answer = await this.form.save({
      title: 'Abriendo caja',
      send: this.send,
      refused: () => toast.danger('¡Error al abrir caja!', 'Intente nuevamente'),
      failed: (error) => {
        if (error instanceof BalanceChanged) toast.warning('¡El saldo de la caja ha cambiado!', 'Revise el descuadre');
        else reportFailure(error);
      },
    });
    if (answer === undefined) return;
    if (answer instanceof OpenAlready) await tellHeld('abierta', answer.balance);
    else await tell('¡Caja abierta correctamente!');
    router.back();
  }

  /** What was counted is compared with what the last shift has left there. By now he may work at another register. */
  private async followBalance(): Promise<void> {
    const now = await getCashStatus(this.company.id);
    const state = registerState(now);
    if (state !== 'closed' && state !== 'open') return;
    const before = this.closureBalance;
    runInAction(() => {
      this.cash = state === 'open' ? { ...this.cash, id: now.id } : now;
    });
    if (this.closureBalance === before) return;
    this.count(this.form.values.open_balance);
    throw new BalanceChanged();
  }

  private async send(): Promise<unknown> {
    const { company, form } = this;
    const { open_balance, observation, agree } = form.values;
    const typed = JSON.stringify(form.values);
    const answer = await this.attempt.send<unknown>(
      async () => {
        await this.followBalance();
        this.doubts.add(typed);
        return openCash({
          company_id: company.id,
          open_balance: open_balance.trim(),
          closure_balance: this.cash.closure_balance ?? 0,
          missing_balance: this.unbalance,
          observation,
          agree_status: agree ? 1 : 0,
        });
      },
      () => this.held(isOnlyDoubt(typed, this.doubts)),
    );
    // A refusal may mean that somebody else was faster.
    return isDone(answer) ? answer : ((await this.held(false).catch(() => undefined)) ?? answer);
  }

  /** What the register was opened with, if it is open. Where the company has several, the shift may be of another one. */
  private async held(mayBeMine: boolean): Promise<true | OpenAlready | undefined> {
    const { company, form, cash } = this;
    if ((await stateOf(company.id, whole(cash.id))) !== 'open') return undefined;
    const shift = asRecord<Awaited<ReturnType<typeof getCloseCash>>>(await getCloseCash(company.id), 'cash').cash;
    const isKnown = whole(shift.id) === whole(cash.id);
    const isAsTyped = !isKnown || difference(form.values.open_balance, decimal(shift.open_balance)) === 0;
    if (mayBeMine && isAsTyped) return true;
    return new OpenAlready(isKnown ? moneyText(shift.currency, shift.open_balance) : '');
  }
}
