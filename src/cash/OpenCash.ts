import { makeAutoObservable } from 'mobx';
import { decimal } from '../api/answers';
import { type CashRegisterStatus, getCashStatus, openCash, registerState } from '../api/cash';
import type { Company } from '../api/session';
import { Form } from '../core/Form';
import { isAmount, isMoney, NO_THOUSANDS } from '../core/money';
import { router } from '../core/router';
import { tell, toast } from '../platform/dialogs';

const NOT_COUNTED = '¡Debe digitar la cantidad contabilizada!';

/** Begins a shift: what lies in the drawer, against what the last shift left there. */
export class OpenCash {
  readonly form = new Form({ open_balance: '', observation: '', agree: true }, ({ open_balance }) => ({
    open_balance: !isMoney(open_balance) && (isAmount(open_balance) ? NO_THOUSANDS : NOT_COUNTED),
  }));
  /** The difference as the back end gets it; empty until something was typed. */
  unbalance = '';
  /** A request without an answer may have opened the register. */
  private inDoubt = false;

  constructor(
    readonly cash: CashRegisterStatus,
    private readonly company: Pick<Company, 'id'>,
  ) {
    makeAutoObservable<this, 'inDoubt' | 'company'>(
      this,
      { form: false, cash: false, company: false, inDoubt: false },
      { autoBind: true },
    );
  }

  /** 0 for a register that was never closed. */
  get closureBalance(): number {
    return decimal(this.cash.closure_balance) || 0;
  }

  count(text: string): void {
    this.form.set('open_balance', text);
    this.unbalance = String((text === '' ? 0 : decimal(text)) - this.closureBalance);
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
    });
    if (answer === undefined) return;
    await tell('¡Caja abierta correctamente!');
    router.back();
  }

  private async send(): Promise<unknown> {
    const { cash, company, form } = this;
    if (this.inDoubt) {
      const now = await getCashStatus(company.id);
      if (now.id === cash.id && registerState(now) === 'open') return true;
    }
    this.inDoubt = true;
    const answer = await openCash({
      company_id: company.id,
      open_balance: form.values.open_balance.trim(),
      closure_balance: cash.closure_balance ?? 0,
      missing_balance: this.unbalance,
      observation: form.values.observation,
      agree_status: form.values.agree ? 1 : 0,
    });
    this.inDoubt = false;
    return answer;
  }
}
