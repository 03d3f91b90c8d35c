import { makeAutoObservable } from 'mobx';
import { isSet } from '../api/answers';
import { INVOICE, TICKET } from '../api/codes';
import type { EconomicActivity } from '../api/pos';
import { companyDate } from '../core/calendar';
import { momentIn } from '../core/dates';
import { reportsToHacienda } from '../core/hacienda';
import { Contingency } from './Contingency';
import type { Payable } from './Due';

export const DOCUMENTS = [
  { id: INVOICE, name: 'Factura Electrónica' },
  { id: TICKET, name: 'Tiquete Electrónico' },
];

/** What the invoice says besides who bought what, wherever it is registered. */
export class InvoiceDetails {
  /** Empty until somebody chooses a day. */
  private chosenDate = '';
  observations = '';
  readonly contingency: Contingency;
  /** Position in `DOCUMENTS`; null while the company bills on paper only. */
  typeIndex: number | null = null;
  activityIndex = 0;

  constructor(private readonly request: Payable) {
    const { is_electronic_billing_enabled, default_electronic_document_type } = request.setting;
    if (isSet(is_electronic_billing_enabled)) {
      this.typeIndex = isSet(default_electronic_document_type) ? 0 : 1;
    }
    this.contingency = new Contingency(request.company);
    // The day is asked for at every look: a payment may stay open over midnight.
    makeAutoObservable<this, 'request'>(
      this,
      { request: false, contingency: false, date: false, moment: false },
      { autoBind: true },
    );
  }

  /** YYYY-MM-DD: the day of the payment, where the company is, unless another one was chosen. */
  get date(): string {
    return this.chosenDate || companyDate(this.request.company);
  }

  /** The same with the time of day, YYYY-MM-DD HH:MM:SS. */
  get moment(): string {
    const now = momentIn(this.request.company.country_id);
    return this.chosenDate ? this.chosenDate + now.slice(10) : now;
  }

  /** Goes to the tax authority in the customer's name. */
  get isInvoice(): boolean {
    return this.type === INVOICE;
  }

  get type(): number {
    return this.typeIndex === null ? TICKET : DOCUMENTS[this.typeIndex].id;
  }

  get activity(): EconomicActivity | undefined {
    return this.request.economic_activity[this.activityIndex];
  }

  /** Electronic documents of Costa Rica name the activity that the company sells under. */
  get needsActivity(): boolean {
    return reportsToHacienda(this.request.company, this.request.setting);
  }

  get lacksActivity(): boolean {
    return this.needsActivity && this.request.economic_activity.length === 0;
  }

  setDate(date: string): void {
    this.chosenDate = date;
  }

  setObservations(text: string): void {
    this.observations = text;
  }

  selectType(index: number): void {
    this.typeIndex = index;
  }

  selectActivity(index: number): void {
    this.activityIndex = index;
  }

  /** A contingency invoice has the number that it was written under. */
  validateContingency(): boolean {
    return this.typeIndex === null || this.contingency.validate();
  }
}
