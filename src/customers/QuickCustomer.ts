import { makeAutoObservable } from 'mobx';
import { asList, whole } from '../api/answers';
import { addQuickCustomer, type Client } from '../api/customer';
import type { Customer } from '../api/pos';
import { getIdentificationType, type IdentificationType } from '../api/reference';
import type { Company } from '../api/session';
import { Attempt } from '../core/Attempt';
import { COSTA_RICA } from '../core/config';
import { RecordGone, reportFailure } from '../core/failure';
import { Load } from '../core/Load';
import { OwnChanges } from '../core/OwnChanges';
import { validateEmail } from '../core/text';
import { toast, waiting } from '../platform/dialogs';
import { currentCustomer, findCustomers } from './findCustomers';
import { Person, person } from './person';
import { TaxpayerLookup } from './TaxpayerLookup';

const text = (value: string | null | undefined) => (value ?? '').trim();

const fieldsOf = (customer: Omit<Client, 'id'>) => ({
  name: text(customer.name),
  identification: text(customer.identification),
  identification_type: customer.identification_type ?? customer.identification_type_id ?? null,
  email: text(customer.email),
  phone: text(customer.phone),
});

type Fields = ReturnType<typeof fieldsOf>;

/** The short form that makes a customer, or corrects one, with the tax authority's data at hand. */
export class QuickCustomer {
  readonly types = new Load(async () => asList<IdentificationType>(await getIdentificationType()));
  readonly lookup = new TaxpayerLookup();
  identification = '';
  identification_type: Customer['identification_type'] = null;
  name = '';
  email = '';
  phone = '';
  identification_error = false;
  identification_type_index_error = false;
  name_error = false;
  email_error = false;
  /** Whom the form corrects; a new customer when there is none. */
  private corrected: Customer | null = null;
  private changes = new OwnChanges<Fields>({});
  private saving = false;
  private record = new Attempt();

  constructor(
    private readonly company: Company,
    private readonly onSaved: (customer: Customer) => void,
  ) {
    makeAutoObservable<this, 'company' | 'onSaved' | 'corrected' | 'changes' | 'saving' | 'record'>(
      this,
      {
        types: false,
        company: false,
        onSaved: false,
        corrected: false,
        changes: false,
        saving: false,
        record: false,
        lookup: false,
      },
      { autoBind: true },
    );
  }

  /** Position of the chosen type, null when there is none. */
  get identification_type_index(): number | null {
    const position = (this.types.value ?? []).findIndex(({ id }) => whole(id) === whole(this.identification_type));
    return position < 0 ? null : position;
  }

  /** Only in Costa Rica the tax authority can be asked by a button. */
  get searches(): boolean {
    return whole(this.company.country_id) === COSTA_RICA;
  }

  correct(customer: Customer | null): Promise<void> {
    this.fill(customer);
    return this.loadTypes();
  }

  /** For a new customer: what was typed for one stays, the data of a corrected one goes. */
  create(): Promise<void> {
    if (this.corrected) this.fill(null);
    return this.loadTypes();
  }

  setIdentification(text: string): void {
    this.identification = text;
    this.identification_error = false;
  }

  selectType(position: number): void {
    this.identification_type = this.types.value?.[position].id;
    this.identification_type_index_error = false;
  }

  setName(text: string): void {
    this.name = text;
    this.name_error = false;
  }

  setEmail(text: string): void {
    this.email = text;
    this.email_error = false;
  }

  setPhone(text: string): void {
    this.phone = text;
  }

  /** Takes name and type from the tax authority. */
  async getCustomerHacienda(): Promise<void> {
    if (!this.identification.trim()) {
      this.identification_error = true;
      toast.warning('¡Advertencia!', '¡Debe de digitar el número de identificación!');
      return;
    }
    const types = this.types.value ?? [];
    const { name, identification_type } = this;
    const found = await this.lookup.ask(() => this.identification.trim(), types);
    if (found === undefined) return;
    // What was written during the search stays: a name that came then would run into the one being typed.
    if (this.name === name) this.setName(found?.name ?? '');
    if (this.identification_type === identification_type) {
      this.identification_type = found && found.type !== null ? types[found.type].id : null;
      this.identification_type_index_error = false;
    }
    if (!found) toast.warning('¡Advertencia!', `¡Información del ${person()} no encontrada!`);
  }

  async saveCustomer(): Promise<void> {
    if (this.saving || !this.check()) return;
    this.saving = true;
    const { corrected } = this;
    try {
      const { answer, data } = await waiting(`Guardando ${person()}`, async () => {
        const data = await this.current();
        const { id: company_id } = this.company;
        const answer = await this.record.save(corrected?.id ?? 0, findCustomers(data, company_id), (customer_id) =>
          addQuickCustomer({ ...data, customer_id, company_id }),
        );
        return { answer, data };
      });
      const id = whole(answer?.id);
      if (id > 0) {
        this.onSaved({ ...corrected, ...answer, ...data, id });
        toast.success(`¡${Person()} guardado correctamente!`);
      } else {
        toast.danger(`¡Error al guardar el ${person()}!`, 'Intente nuevamente');
      }
    } catch (error) {
      reportFailure(error);
    } finally {
      this.saving = false;
    }
  }

  /** What is saved: of somebody who is corrected, only what was changed here since the form was opened. */
  private async current(): Promise<Fields> {
    const { corrected } = this;
    const typed = fieldsOf(this);
    if (!corrected) return typed;
    const stored = await currentCustomer(corrected, this.company.id);
    if (!stored) throw new RecordGone();
    return this.changes.over(fieldsOf(stored), typed);
  }

  /** Marks every field that is not right. */
  private check(): boolean {
    this.identification_error = !this.identification.trim();
    this.identification_type_index_error = this.identification_type_index === null;
    this.name_error = !this.name.trim();
    this.email_error = !validateEmail(this.email);
    return !(this.identification_error || this.identification_type_index_error || this.name_error || this.email_error);
  }

  private fill(customer: Customer | null): void {
    // Who was only typed for a sale is somebody new.
    this.corrected = whole(customer?.id) > 0 ? customer : null;
    this.changes = new OwnChanges(this.corrected ? fieldsOf(this.corrected) : {});
    this.record = new Attempt();
    this.identification = customer?.identification ?? '';
    this.identification_type = customer?.identification_type;
    this.name = customer?.name ?? '';
    this.email = customer?.email ?? '';
    this.phone = customer?.phone ?? '';
    this.identification_error = false;
    this.identification_type_index_error = false;
    this.name_error = false;
    this.email_error = false;
  }

  private async loadTypes(): Promise<void> {
    if (!this.types.value) await this.types.start();
  }
}
