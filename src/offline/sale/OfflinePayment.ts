import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { whole } from '../../api/answers';
import { SaleOrigin } from '../../api/codes';
import type { Customer, EconomicActivity } from '../../api/pos';
import { Buyer } from '../../checkout/Buyer';
import { Due, type Payable } from '../../checkout/Due';
import { InvoiceDetails } from '../../checkout/InvoiceDetails';
import type { Payment } from '../../checkout/payment';
import { REFUSALS, refusalOf } from '../../checkout/refusal';
import { type Method, Tenders } from '../../checkout/Tenders';
import { change } from '../../core/change';
import { currentUser } from '../../core/session';
import { choose, toast } from '../../platform/dialogs';
import type { Sale } from '../../sale/Sale';
import { storeSale } from '../store/documents';
import type { Fields, Row } from '../store/tables';
import { PROVISIONAL, printDocument } from '../ticket/print';
import { reasonOf } from '../transfer/Transfer';
import { Clients } from './Clients';

/** What the payment takes from the sale screen. */
interface Till {
  sale: Sale;
  setting: Row<'setting'> | null;
  activities: readonly EconomicActivity[];
  endPayment: () => void;
  startAfresh: () => void;
}

/** The payment of a sale that is kept on this device until there is a connection. */
export class OfflinePayment implements Payment {
  readonly request: Payable;
  readonly buyer: Buyer;
  readonly due: Due;
  readonly tenders: Tenders;
  readonly details: InvoiceDetails;
  readonly isSale = true;
  onCredit = false;
  /** YYYY-MM-DD, or empty. */
  dueDate = '';
  clients: Clients | null = null;
  confirming: 'amount' | null = null;
  /** As he was when the last step opened: an address that is typed there is not his own. */
  private chosen: Customer | null = null;
  /** From the last tap on, and for good once the sale is stored. */
  busy = false;

  constructor(
    private readonly till: Till,
    private readonly proform_id: number | null,
  ) {
    const { sale, setting, activities } = till;
    const { exempt: _exempt, ...terms } = sale.terms;
    this.request = {
      pay_type: 1,
      company: sale.company,
      setting: {
        is_electronic_billing_enabled: setting?.is_electronic_billing_enabled ?? 0,
        // Every payment here opens with the invoice.
        default_electronic_document_type: 1,
        change_sale_date: setting?.change_sale_date ?? 0,
        apply_service_tax: 0,
        percent_service_tax: 0,
      },
      economic_activity: activities,
      currencies: sale.money.currencies,
      currency_index: sale.money.index,
      product_list: sale.cart.lines.slice(),
      terms,
      document_currency: null,
    };
    // What is chosen here leaves the cart as it is, for who goes back.
    this.buyer = new Buyer(sale.cart.customer, () => undefined, true);
    this.due = new Due(this.request, () => this.buyer.isExempt);
    this.tenders = new Tenders(this.due);
    this.details = new InvoiceDetails(this.request);
    // Another document may ask for less of its customer.
    reaction(
      () => this.details.typeIndex,
      () => this.buyer.markName(false),
    );
    makeAutoObservable<this, 'till' | 'proform_id' | 'chosen'>(
      this,
      {
        request: false,
        buyer: false,
        due: false,
        tenders: false,
        details: false,
        isSale: false,
        clients: observableRef,
        till: false,
        proform_id: false,
        chosen: false,
      },
      { autoBind: true },
    );
  }

  get atOnce(): boolean {
    return !this.onCredit;
  }

  setDueDate(date: string): void {
    this.dueDate = date;
  }

  /** 0 pays at once, 1 on credit. */
  selectPaymentType(index: number): void {
    this.onCredit = index === 1;
    this.dueDate = '';
    if (this.onCredit) this.tenders.empty();
    else {
      this.tenders.takeCash();
      this.buyer.markName(false);
    }
  }

  setCurrency(index: number): void {
    this.tenders.convert(this.due.select(index));
    this.till.sale.money.select(index);
  }

  /** A typed name is nobody whom the company knows. */
  typeName(name: string): void {
    this.buyer.select(name === '' ? null : { id: 0, name });
  }

  showCustomers(): void {
    const select = (customer: Customer) => {
      this.buyer.select(customer);
      // Who has an address gets the invoice.
      this.buyer.sendEmail = true;
      this.hideCustomers();
    };
    this.clients = new Clients(this.request.company.id, select);
  }

  hideCustomers(): void {
    this.clients = null;
  }

  /** The button that pays: it refuses with the reason, or goes on to the last step. */
  payInvoice(): void {
    if (this.busy || this.confirming) return;
    toast.clear();
    const refusal = refusalOf(this, true);
    if (refusal) {
      toast.danger(REFUSALS[refusal]);
      this.buyer.markName(refusal === 'customer' || refusal === 'debtor');
      return;
    }
    this.chosen = this.buyer.customer;
    this.confirming = 'amount';
  }

  /** Back from the last step to the form. */
  cancel(): void {
    if (!this.busy) this.closeLastStep();
  }

  private closeLastStep(): void {
    this.buyer.forgetEmailError();
    this.buyer.customer = this.chosen;
    this.confirming = null;
  }

  /** Stores the sale, once. Until then everything stays as it is; after it every way leads to the next customer. */
  async pay(): Promise<void> {
    if (this.busy || !this.buyer.validateEmail()) return;
    this.busy = true;
    const id = await change({
      wait: 'Facturando',
      send: () => storeSale(this.head, this.due.lines, this.proform_id, this.till.sale.cart.began),
      failed: (error) => toast.danger(...reasonOf(error)),
    });
    runInAction(() => {
      this.closeLastStep();
      this.busy = id !== undefined;
    });
    if (id === undefined) return;
    const choices = [{ label: 'Finalizar', kind: 'cancel' as const }, { label: 'Imprimir' }];
    while ((await choose('¡Factura realizada con éxito!', '¿Desea imprimir la factura?', choices)) === 1) {
      await printDocument('sale', id, PROVISIONAL);
    }
    this.till.startAfresh();
  }

  /** "Atras". */
  close(): void {
    if (!this.busy) this.till.endPayment();
  }

  /** As the back end will get it: amounts in the chosen currency, with how much of that is one of the base currency. */
  private get head(): Fields<'sales'> {
    const { buyer, due, tenders, details, onCredit } = this;
    const { contingency } = details;
    const { discount, company } = this.till.sale;
    const { currency, parts } = due;
    const user = currentUser()?.id ?? null;
    const name = buyer.customer?.name ?? '';
    const email = buyer.isStored || buyer.emails ? buyer.email : '';
    const ticked = (method: Method) => (tenders.isTicked(method) ? 1 : 0);
    const amount = (method: Method) => Number(tenders.amount(method)) || 0;
    return {
      company_id: company.id,
      sales_from_id: SaleOrigin.OFFLINE,
      is_active: 1,
      is_paid: onCredit && tenders.balance > 0 ? 0 : 1,
      employee_id: user,
      seller_id: user,
      assigned_agent: user,
      client_id: buyer.isStored ? whole(buyer.customer?.id) : null,
      client_name: name,
      third_client_name: name,
      sended_email: email || null,
      send_email: buyer.emails ? 1 : 0,
      date: details.moment,
      payment_type_id: onCredit ? 2 : 1,
      payed_with_cash: ticked('cash'),
      amount_cash: amount('cash'),
      payed_with_card: ticked('card'),
      amount_card: amount('card'),
      credit_card: tenders.reference('card'),
      payed_with_check: ticked('check'),
      amount_check: amount('check'),
      check_reference: tenders.reference('check'),
      payed_with_transaction: ticked('bank'),
      amount_transaction: amount('bank'),
      transaction_reference: tenders.reference('bank'),
      electronic_billing_document_type: details.typeIndex === null ? null : details.type,
      payment: tenders.paid,
      initial_payment: onCredit ? tenders.paid : 0,
      current_credit_balance: onCredit ? tenders.balance : 0,
      amount_change: onCredit ? 0 : tenders.change,
      subtotal: Number(parts.subtotal),
      discount: Number(parts.discount),
      total: due.total,
      total_tax: Number(parts.taxes),
      is_general_discount: discount.applies ? 1 : 0,
      discount_percent: discount.percent ?? 0,
      end_date_payment_credit: this.dueDate || null,
      is_contingency_invoice: contingency.applies ? 1 : 0,
      contingency_invoice_number: contingency.applies ? contingency.number : null,
      contingency_invoice_date: contingency.applies ? contingency.date : null,
      contingency_invoice_reason: contingency.applies ? contingency.reason : null,
      currency_id: currency.id || null,
      currency_exchange: currency.rate,
      observation: details.observations,
      economic_activity_code_id: details.activity?.id ?? null,
      is_sync: 0,
    };
  }
}
