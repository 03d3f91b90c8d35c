import { makeAutoObservable } from 'mobx';
import { asRecord, decimal, isDone } from '../api/answers';
import {
  type CreditsAnswer,
  type CustomerCreditAccount,
  type CustomerCreditSale,
  getClientCredits,
  updateDateType,
  updateSellerSale,
} from '../api/creditAccount';
import type { Company } from '../api/session';
import type { StaffUser } from '../api/user';
import { change } from '../core/change';
import { Load } from '../core/Load';
import { getPermission } from '../core/session';
import { toast } from '../platform/dialogs';

/** Positions: in the plan types, in the days of the week, and in the days of the month. */
interface Plan {
  type: number;
  weekDay: number;
  biweekly1: number;
  biweekly2: number;
  monthly: number;
}

const FIRST: Plan = { type: 0, weekDay: 0, biweekly1: 0, biweekly2: 0, monthly: 0 };

/** What one customer owes a company, sale by sale, and when each is collected. */
export class CustomerAccount {
  readonly account: Load<CustomerCreditAccount>;
  /** The sale that the open picker or dialog is for. */
  private sale: CustomerCreditSale | null = null;
  dialog: 'seller' | 'plan' | null = null;
  plan = FIRST;
  /** A change had no answer: the account may be another one than what is shown. */
  private inDoubt = false;

  constructor(
    customer_id: number,
    readonly company: Company,
  ) {
    this.account = new Load(async () =>
      asRecord<CustomerCreditAccount>(await getClientCredits(customer_id, company.id), 'sales'),
    );
    makeAutoObservable<this, 'sale' | 'inDoubt'>(
      this,
      { account: false, company: false, sale: false, inDoubt: false },
      { autoBind: true },
    );
  }

  private sum(amount: (sale: CustomerCreditSale) => unknown): number {
    return (this.account.value?.sales ?? []).reduce(
      (total, sale) => total + (decimal(amount(sale)) || 0) * (decimal(sale.currency_exchange) || 0),
      0,
    );
  }

  get sold(): number {
    return this.sum(({ total }) => total);
  }

  get pending(): number {
    return this.sum(({ current_credit_balance }) => current_credit_balance);
  }

  /** Opens the seller picker or the plan of a sale, for who may change them. */
  open(dialog: 'seller' | 'plan', sale: CustomerCreditSale): void {
    if (!getPermission('changeseller')) {
      toast.warning('¡Advertencia!', '¡No posee permisos para realizar esta acción!');
      return;
    }
    this.sale = sale;
    this.plan = FIRST;
    this.dialog = dialog;
  }

  close(): void {
    this.dialog = null;
    if (this.inDoubt) void this.account.start();
    this.inDoubt = false;
  }

  /** The other types go back to their first days; two dates a month begin fifteen days apart. */
  selectType(type: number): void {
    if (type !== this.plan.type) this.plan = { ...FIRST, type, biweekly2: type === 1 ? 15 : 0 };
  }

  setDay(key: Exclude<keyof Plan, 'type'>, position: number): void {
    this.plan = { ...this.plan, [key]: position };
  }

  async selectSeller({ id }: StaffUser): Promise<void> {
    const { sale, company } = this;
    const client = this.account.value?.client_id;
    if (!sale || client === undefined) return;
    const answer = await change({
      wait: 'Cambiando vendedor',
      send: () => updateSellerSale(client, sale.id, id, company.id),
    });
    this.take(answer, '¡Vendedor cambiado correctamente!', '¡Error al cambiar el vendedor!');
  }

  async savePlan(): Promise<void> {
    const { sale, company, plan } = this;
    const client_id = this.account.value?.client_id;
    if (!sale || client_id === undefined) return;
    const answer = await change({
      wait: 'Cambiando fecha',
      send: () =>
        updateDateType({
          sale_id: sale.id,
          company_id: company.id,
          client_id,
          date_type_id: plan.type + 1,
          week_day_id: plan.weekDay + 1,
          biweekly_day_1: plan.biweekly1 + 1,
          biweekly_day_2: plan.biweekly2 + 1,
          monthly_day: plan.monthly + 1,
        }),
    });
    this.take(answer, '¡Fecha cambiada correctamente!', '¡Error al cambiar la fecha!');
  }

  /** The answer brings the whole account. After a refusal the choice stays open for another try. */
  private take(answer: CreditsAnswer | null | undefined, done: string, refused: string): void {
    // Nothing was sent, or its failure has been told.
    this.inDoubt = answer === undefined;
    if (answer === undefined) return;
    if (!isDone(answer?.state)) {
      toast.danger(refused, 'Intente nuevamente');
      return;
    }
    if (Array.isArray(answer?.data?.sales)) this.account.set(answer.data);
    else void this.account.start();
    this.close();
    toast.success(done);
  }
}
