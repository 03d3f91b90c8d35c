/*
 * Holds the state of the short customer form and saves it. A caller begins with correct or create,
 * which fill the form where needed and load the identification types; then the fields are typed or
 * taken from the lookup, and saveCustomer validates, sends and hands the result to onSaved.
 * Whether a save corrects somebody or makes a new customer hangs on the private corrected, which
 * fill sets.
 */
import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../api/answers';
import { addQuickCustomer, type Client } from '../api/customer';
import type { Customer } from '../api/pos';
import { getIdentificationType, type IdentificationType } from '../api/reference';
import type { Company } from '../api/session';
import { Attempt } from '../core/Attempt';
import { COSTA_RICA } from '../core/config';
import { Form } from '../core/Form';
import { Load } from '../core/Load';
import { isAlike } from '../core/merged';
import { positionOf } from '../core/positions';
import { validateEmail } from '../core/text';
import { toast } from '../platform/dialogs';
import { recordOf, withRecord } from '../sale/customerRecord';
import { currentCustomer, findCustomers } from './findCustomers';
import { Person, person } from './person';
import { TaxpayerLookup } from './TaxpayerLookup';

const NO_NUMBER = '¡Debe de digitar el número de identificación!';

const text = (value: string | null | undefined) => (value ?? '').trim();

/**
 * Brings a record and the form to one shape, so that they can be compared: a null email and a
 * blank one both become ''. The type may come under either name: with identification_type null and
 * identification_type_id 2 the result is 2.
 */
const fieldsOf = (customer: Partial<Client>) => ({
  identification: text(customer.identification),
  identification_type: customer.identification_type ?? customer.identification_type_id ?? null,
  name: text(customer.name),
  email: text(customer.email),
  phone: text(customer.phone),
});

type Fields = ReturnType<typeof fieldsOf>;

/** The short form that makes a customer, or corrects one, with the tax authority's data at hand. */
export class QuickCustomer {
  readonly types = new Load(async () => asList<IdentificationType>(await getIdentificationType()));
  readonly lookup = new TaxpayerLookup();
  readonly form: Form<Fields>;
  /** Whom the form corrects; a new customer when there is none. */
  private corrected: Customer | null = null;
  /**
   * Replaced at each fill, so an attempt to save one customer isn't carried over to the next.
   */
  private record = new Attempt();

  constructor(
    private readonly company: Company,
    private readonly onSaved: (customer: Customer) => void,
  ) {
    // A check that gives false means the field is fine. The type is checked by its position in the
    // loaded list, not by its mere presence.
    this.form = new Form(
      fieldsOf({}),
      ({ identification, name, email }) => ({
        identification: !text(identification) && NO_NUMBER,
        identification_type: this.identification_type_index === null && '¡Debe seleccionar el tipo de identificación!',
        name: !text(name) && '¡Debe escribir el nombre completo!',
        email: !validateEmail(email) && '¡Debe escribir un correo electrónico válido!',
      }),
      { read: (sent) => this.read(sent), together: [['identification', 'identification_type']] },
    );
    // Binding lets the form pass selectType and getCustomerHacienda on as bare callbacks. What is
    // marked false stays as it is: lookup, for one, makes itself observable.
    makeAutoObservable<this, 'company' | 'onSaved' | 'corrected' | 'record'>(
      this,
      {
        types: false,
        lookup: false,
        form: false,
        company: false,
        onSaved: false,
        corrected: false,
        record: false,
      },
      { autoBind: true },
    );
  }

  /**
   * Reads the stored values for the form: {} for a new customer, who has none yet, undefined when
   * the record is no longer found.
   */
  private async read(sent: Partial<Fields>): Promise<Partial<Fields> | undefined> {
    if (!this.corrected) return {};
    const stored = await currentCustomer(this.corrected, this.company.id, sent);
    if (!stored) return undefined;
    const { email, ...fields } = fieldsOf(stored);
    // A document may know the address that his record lacks.
    return email ? { email, ...fields } : fields;
  }

  /** Position of the chosen type, null when there is none. */
  get identification_type_index(): number | null {
    return positionOf(this.types.value ?? [], this.form.values.identification_type);
  }

  /** Only in Costa Rica the tax authority can be asked by a button. */
  get searches(): boolean {
    return whole(this.company.country_id) === COSTA_RICA;
  }

  /**
   * Fill must come first, since it decides whether there is a corrected customer to renew.
   */
  correct(customer: Customer | null): Promise<void> {
    this.fill(customer);
    if (this.corrected) void this.form.renew();
    return this.loadTypes();
  }

  /** For a new customer: what was typed for one stays, the data of a corrected one goes. */
  create(): Promise<void> {
    if (this.corrected) this.fill(null);
    return this.loadTypes();
  }

  selectType(position: number): void {
    this.form.set('identification_type', this.types.value?.[position].id ?? null);
  }

  /** Takes name and type from the tax authority. */
  async getCustomerHacienda(): Promise<void> {
    const { form } = this;
    if (!text(form.values.identification)) {
      form.marks.identification = NO_NUMBER;
      toast.warning('¡Advertencia!', NO_NUMBER);
      return;
    }
    // The same array serves the lookup and idAt, so a position found in it, say 2, can't point
    // into another list after the wait.
    const types = this.types.value ?? [];
    const idAt = (position: number | null) => (position === null ? null : types[position].id);
    const found = await this.lookup.fill(form, types, 'identification_type', idAt);
    // Only false means that nobody has the number. Undefined means a failure already told or an
    // answer no longer wanted, and gets no warning.
    if (found === false) toast.warning('¡Advertencia!', `¡Información del ${person()} no encontrada!`);
  }

  async saveCustomer(): Promise<void> {
    const { form, corrected } = this;
    if (form.locked || !form.passes()) return;
    const answer = await form.save({
      title: `Guardando ${person()}`,
      send: () => {
        // Trimmed here, so ' 123 ' is searched for and sent as '123'.
        const data = fieldsOf(form.values);
        const { id: company_id } = this.company;
        // Both sides have gone through fieldsOf, so missing and blank texts don't make a stored
        // customer differ from what was sent.
        const isSent = (client: Client) => isAlike(data, fieldsOf(client));
        return this.record.save(
          corrected?.id ?? 0,
          findCustomers(data.identification, company_id, isSent),
          (customer_id) => addQuickCustomer({ ...data, customer_id, company_id }),
        );
      },
      // An answer without a positive id doesn't count as saved.
      saved: (customer) => whole(customer?.id) > 0,
      refused: () => toast.danger(`¡Error al guardar el ${person()}!`, 'Intente nuevamente'),
    });
    if (!answer) return;
    // Later spreads win: a phone in the form replaces the one in the answer, which replaces the
    // one in corrected. The id is the answer's, as a whole number.
    this.onSaved(withRecord({ ...corrected, ...answer, ...fieldsOf(form.values), id: whole(answer.id) }));
    toast.success(`¡${Person()} guardado correctamente!`);
  }

  private fill(customer: Customer | null): void {
    const { form } = this;
    // Who was only typed for a sale is somebody new.
    this.corrected = whole(customer?.id) > 0 ? customer : null;
    // Must not outlive the customer it was made for.
    this.record = new Attempt();
    const shown = fieldsOf(customer ?? {});
    const { name, email } = fieldsOf(recordOf(customer ?? {}));
    form.unlock();
    form.fill({ ...shown, name, email });
    // A sale may have written these two for him.
    form.set('name', shown.name);
    // Set after the fill, so that the name and email passed in have the last word over those of
    // recordOf.
    form.set('email', shown.email);
  }

  private async loadTypes(): Promise<void> {
    // Types that were loaded once are kept; after a load that left no value, the next opening
    // tries again.
    if (!this.types.value) await this.types.start();
  }
}
