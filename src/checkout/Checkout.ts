import { makeAutoObservable, runInAction } from 'mobx';
import { isSet, refuseReport, whole } from '../api/answers';
import { getCashStatus, registerState } from '../api/cash';
import { type Customer, type SaleLine, sendSaleElectronicBilling, sendSaleInvoiceEmail } from '../api/pos';
import { reportFailure } from '../core/failure';
import { getPermission } from '../core/session';
import { toast, waiting } from '../platform/dialogs';
import { Drawing } from '../platform/drawing';
import type { CheckoutRequest, CreditCheckout, SaleCheckout } from '../sale/CheckoutRequest';
import { Buyer } from './Buyer';
import { paymentBody, saleBody } from './bodies';
import { CreditPlan } from './CreditPlan';
import { changedBuyer } from './changedBuyer';
import { Due } from './Due';
import { without } from './goods';
import { InvoiceDetails } from './InvoiceDetails';
import { registerPayment } from './lostPayments';
import { registerSale, type Tries } from './lostSales';
import { offerReceipt } from './receipt';
import { REFUSALS, refusalOf } from './refusal';
import type { LostSale } from './sentSales';
import { Tenders } from './Tenders';
import { tellUndelivered } from './undelivered';

const warn = (text: string): void => toast.warning('¡Advertencia!', text);

/** The id of the sale or payment; 'known' of a payment recorded earlier whose id can't be had; null when nothing is. */
type Registered = number | 'known' | null;

/** One payment, from what is due to the registered sale. */
export class Checkout {
  readonly buyer: Buyer;
  readonly due: Due;
  readonly tenders: Tenders;
  readonly plan = new CreditPlan();
  readonly details: InvoiceDetails;
  readonly signature = new Drawing();
  onCredit = false;
  /** The customer picker: closed, on its list, or on the form of a customer who lacks data. */
  picker: 'list' | 'form' | null = null;
  /** The last step before the sale is sent. */
  confirming: 'signature' | 'amount' | null = null;
  /** From the first tap to the answer, and for good once there is a sale. */
  busy = false;
  /** What to do about a failure, once something has been sent. */
  private doubt: string | undefined = undefined;
  private readonly tries: Tries = { sent: new Set(), others: new Set() };
  /** What is left to be sold when an earlier try had registered the cart without what was added to it since. */
  private unsold: SaleLine[] | undefined = undefined;
  /** At which the amounts here were typed, and the change was told. */
  private rate: number;

  constructor(readonly request: CheckoutRequest) {
    this.details = new InvoiceDetails(request);
    this.buyer = new Buyer(request.customer, (chosen) => {
      if (request.pay_type === 1) request.selectCustomer(chosen);
    });
    this.due = new Due(request, () => this.buyer.isExempt);
    this.rate = this.due.rate;
    this.tenders = new Tenders(this.due);
    // Nothing was agreed to be collected each time: how much it is today has to be typed.
    if (request.pay_type === 2 && !this.due.agreed) this.tenders.empty();
    makeAutoObservable<this, 'tries' | 'rate'>(
      this,
      {
        tries: false,
        rate: false,
        request: false,
        buyer: false,
        due: false,
        tenders: false,
        plan: false,
        details: false,
        signature: false,
      },
      { autoBind: true },
    );
  }

  get isSale(): boolean {
    return this.request.pay_type === 1;
  }

  /** The customer pays all of it now, and may get change. */
  get atOnce(): boolean {
    return this.isSale && !this.onCredit;
  }

  /** 0 pays at once, 1 on credit. */
  selectPaymentType(index: number): void {
    if (this.onCredit === (index === 1)) return;
    this.onCredit = index === 1;
    if (this.onCredit) {
      this.tenders.empty();
      return;
    }
    this.tenders.takeCash();
    this.plan.hide();
    this.buyer.markName(false);
  }

  setCurrency(index: number): void {
    if (this.request.pay_type === 2) return;
    const ratio = this.due.select(index);
    this.rate = this.due.rate;
    this.tenders.convert(ratio);
    this.plan.convert(ratio);
    if (!this.request.document_currency) this.request.setCurrency(index);
  }

  showCustomers(): void {
    this.picker = 'list';
  }

  selectCustomer(customer: Customer): void {
    this.buyer.select(customer);
    this.hideCustomers();
  }

  hideCustomers(): void {
    this.picker = null;
  }

  /** The button that pays: it refuses with the reason, or goes on to the last step. */
  payInvoice(): void {
    if (this.busy || this.confirming) return;
    toast.clear();
    const renewal = this.request.rates?.renew();
    if (renewal) void renewal.then(this.review);
    else this.review();
  }

  private review(): void {
    if (this.confirming || (this.tenders.isTyped && this.hasMoved())) return;
    this.rate = this.due.rate;
    if (this.request.pay_type === 2 ? this.validatePayment() : this.validateSale()) this.signAlert();
  }

  /** Whether a new rate has changed the total since the cashier last looked at it, which he is told once. */
  private hasMoved(): boolean {
    const { due, rate } = this;
    this.rate = due.rate;
    if (rate === due.rate) return false;
    const now = `Ahora el total es ${due.show(due.total)}. Revise el pago y toque "Facturar" de nuevo`;
    toast.warning('¡El tipo de cambio ha cambiado!', now, 8000);
    return true;
  }

  private validateSale(): boolean {
    const refusal = refusalOf(this, false);
    // A customer who lacks data is completed on the spot, by who may do that.
    if (refusal === 'customer') {
      if (getPermission('addcustomer')) this.picker = 'form';
      else warn('¡No tienes permisos para agregar o editar un cliente!');
    } else if (refusal) warn(REFUSALS[refusal]);
    if (refusal === 'debtor' && this.buyer.customer) this.buyer.markName(true);
    return !refusal;
  }

  private validatePayment(): boolean {
    if (this.details.lacksActivity) {
      warn(REFUSALS.activity);
      return false;
    }
    if (!this.tenders.validate({ mayBeEmpty: false })) return false;
    if (this.tenders.paid <= 0) warn(`¡El monto a abonar no puede ser menor a ${this.due.currency.symbol}0`);
    else if (this.tenders.balance < 0) warn('¡No puede realizar un abono mayor al saldo!');
    else return true;
    return false;
  }

  private signAlert(): void {
    this.confirming = getPermission('applysign') ? 'signature' : 'amount';
  }

  /** Back from the last step to the form. */
  cancel(): void {
    if (this.busy) return;
    if (this.confirming === 'signature') {
      this.buyer.setReceivedBy('');
      this.signature.clear();
    }
    this.buyer.forgetEmailError();
    this.confirming = null;
  }

  /**
   * Sends the sale or payment, once: until it is answered every further tap does nothing, and after it is
   * registered every way leads to the end, so that the same cart is never billed again.
   */
  async pay(): Promise<void> {
    const { request } = this;
    if (this.busy || (request.pay_type === 1 && !this.buyer.validateEmail())) return;
    this.busy = true;
    const registered = await this.register();
    if (registered === null) {
      runInAction(() => {
        this.busy = false;
      });
      return;
    }
    if (registered !== 'known') await offerReceipt(request, registered);
    this.goPos();
  }

  private async register(): Promise<Registered> {
    const { request } = this;
    try {
      const drawn = await this.signature.export();
      runInAction(() => {
        this.confirming = null;
      });
      return await (request.pay_type === 1 ? this.addSale(request, drawn ?? '') : this.addSaleCredit(request));
    } catch (error) {
      reportFailure(error, this.doubt);
      return null;
    }
  }

  private async addSale(request: SaleCheckout, signature: string): Promise<Registered> {
    await request.rates?.renew();
    if (this.hasMoved()) return null;
    const mayGoOn = async () => {
      if (request.isCurrent && !(await request.isCurrent(!!this.doubt))) return false;
      this.doubt = 'No se sabe si la venta quedó registrada. Toque "Facturar" de nuevo para revisarla';
      return true;
    };
    const outcome = await registerSale(
      saleBody(this, request, signature),
      this.due.currency.symbol,
      this.tries,
      mayGoOn,
    );
    if (!outcome) return null;
    const { id, sold, sent } = outcome;
    if (!(id > 0)) {
      this.doubt = undefined;
      if ((await this.hasRegister()) && (await this.hasBuyer()) && (await request.isStillOpen?.()) !== false)
        warn('¡Error al facturar!\nIntente nuevamente');
      return null;
    }
    if (sold) this.unsold = without([...request.product_list, ...(request.rest ?? [])], sold);
    this.sendDocument(request, id, sent);
    return id;
  }

  /** Nobody waits for these. The sale stays registered when one fails, and the cashier hears where it is sent again. */
  private sendDocument({ setting, company }: SaleCheckout, id: number, sent?: LostSale): void {
    const { email, sendEmail } = this.buyer;
    const { document: type = this.details.type, facts } = sent ?? {};
    const sale = `La factura de ${facts?.Total ?? this.due.show(this.due.total)}`;
    if (isSet(setting.is_electronic_billing_enabled)) {
      sendSaleElectronicBilling(id, type, company.id)
        .then(refuseReport)
        .catch((error) => tellUndelivered(sale, 'document', error));
    } else if (sendEmail) {
      sendSaleInvoiceEmail(id, email)
        .then(refuseReport)
        // Without an address nobody expects anything.
        .catch((error) => email && tellUndelivered(sale, 'email', error));
    }
  }

  private async addSaleCredit(request: CreditCheckout): Promise<Registered> {
    const inDoubt = () => {
      this.doubt = 'No se sabe si el abono quedó registrado. Toque "Abonar" de nuevo para revisarlo';
    };
    const body = paymentBody(this, request);
    const { id, known, tooMuch, owed } = await registerPayment(body, request, this.due.currency.symbol, inDoubt);
    if (known) {
      toast.success('¡El abono ya estaba registrado!', 'Se había perdido la conexión al registrarlo');
      return id || 'known';
    }
    if (id > 0) return id;
    this.doubt = undefined;
    if (owed !== undefined) this.showOwed(owed);
    else if (tooMuch) warn('¡No puede realizar un abono mayor al saldo!');
    else if (await this.hasRegister()) toast.danger('¡Error al abonar!', 'Intente nuevamente');
    return null;
  }

  /** Somebody else has taken a payment meanwhile, given something back or voided the sale. */
  private showOwed(owed: number): void {
    if (owed > 0) {
      this.due.owe(owed);
      const now = `Ahora se deben ${this.due.show(owed)}. Revise el abono y toque "Abonar" de nuevo`;
      toast.warning('¡El saldo cambió mientras cobraba!', now, 6000);
    } else {
      toast.warning('¡Esta factura ya no tiene saldo pendiente!', '', 6000);
      this.request.closePayInvoice(false);
    }
  }

  /** Somebody may have closed the register while the customer paid: until it is open again every try is refused. */
  private async hasRegister(): Promise<boolean> {
    const { cash, company } = this.request;
    const status = getCashStatus(company.id).catch(() => undefined);
    const now = await waiting('Revisando la caja', () => status);
    const state = registerState(now);
    const isOpen = state === 'open';
    if (state === 'unknown' || (isOpen && whole(now?.id) === whole(cash.id))) return true;
    const next = isOpen ? 'cobre de nuevo: hay otra abierta' : 'ábrala para continuar';
    toast.warning('¡La caja se cerró mientras cobraba!', `Regrese con "Atras" y ${next}`, 6000);
    return false;
  }

  private async hasBuyer(): Promise<boolean> {
    const change = await changedBuyer(this.buyer, this.request.company.id);
    // An invoice and a debt need somebody whom the company knows.
    const completes = change === 'deleted' && (this.onCredit || this.details.isInvoice);
    if (completes && getPermission('addcustomer')) runInAction(() => (this.picker = 'form'));
    return !change;
  }

  private goPos(): void {
    const { request, unsold } = this;
    if (request.pay_type === 1 && request.sellRest && unsold && (unsold.length > 0 || request.separated))
      request.sellRest(unsold);
    else request.closePayInvoice(request.pay_type === 1 && request.separated);
  }

  /** "Atras". What is owed may stand lower by now than in the list below. */
  close(): void {
    if (this.busy) return;
    if (this.request.pay_type === 2 && this.doubt) this.request.closePayInvoice(false);
    else this.request.close();
  }
}
