import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, whole } from '../api/answers';
import { addQuickCustomer, getCustomerHacienda } from '../api/customer';
import type { Customer } from '../api/pos';
import { getIdentificationType, type IdentificationType } from '../api/reference';
import type { Company } from '../api/session';
import { COSTA_RICA } from '../core/config';
import { reportFailure } from '../core/failure';
import { serviceAddress } from '../core/installation';
import { validateEmail } from '../core/text';
import { toast, waiting } from '../platform/dialogs';
import { Person, person } from './person';

/** The short form that makes a customer, or corrects one, with the tax authority's data at hand. */
export class QuickCustomer {
  /** Null until they have arrived. */
  types: IdentificationType[] | null = null;
  identification = '';
  identification_type: Customer['identification_type'] = null;
  name = '';
  email = '';
  phone = '';
  identification_error = false;
  identification_type_index_error = false;
  name_error = false;
  email_error = false;
  searching_customer = false;
  /** Whom the form corrects; a new customer when there is none. */
  private corrected: Customer | null = null;
  private saving = false;
  /** Counts the lookups: only the answer to the latest one is wanted. */
  private lookup = 0;

  constructor(
    private readonly company: Company,
    private readonly onSaved: (customer: Customer) => void,
  ) {
    makeAutoObservable<this, 'company' | 'onSaved' | 'corrected' | 'saving' | 'lookup'>(
      this,
      {
        types: observableRef,
        company: false,
        onSaved: false,
        corrected: false,
        saving: false,
        lookup: false,
      },
      { autoBind: true },
    );
  }

  /** Position of the chosen type, null when there is none. */
  get identification_type_index(): number | null {
    const position = (this.types ?? []).findIndex(({ id }) => whole(id) === whole(this.identification_type));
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
    this.identification_type = this.types?.[position].id;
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
    const identification = this.identification.trim();
    if (!identification) {
      this.identification_error = true;
      toast.warning('¡Advertencia!', '¡Debe de digitar el número de identificación!');
      return;
    }
    this.lookup += 1;
    const own = this.lookup;
    // The name must be that of the number which stands in the form when it arrives.
    const wanted = () => own === this.lookup && identification === this.identification.trim();
    this.searching_customer = true;
    try {
      const taxpayer = await getCustomerHacienda(serviceAddress('TAXPAYER_SERVICE'), identification);
      if (!wanted()) return;
      const known = whole(taxpayer?.code) !== 404 && !!taxpayer?.nombre;
      runInAction(() => {
        this.name = known ? String(taxpayer.nombre) : '';
        this.identification_type = known
          ? this.types?.find(({ code }) => String(code) === String(taxpayer.tipoIdentificacion))?.id
          : null;
        this.name_error = false;
        this.identification_type_index_error = false;
      });
      if (!known) toast.warning('¡Advertencia!', `¡Información del ${person()} no encontrada!`);
    } catch (error) {
      if (wanted()) reportFailure(error);
    } finally {
      if (own === this.lookup) runInAction(() => (this.searching_customer = false));
    }
  }

  async saveCustomer(): Promise<void> {
    if (this.saving || !this.check()) return;
    this.saving = true;
    const { corrected } = this;
    const phone = this.phone.trim();
    const data = {
      name: this.name.trim(),
      identification: this.identification.trim(),
      identification_type: this.identification_type,
      email: this.email.trim(),
    };
    try {
      const answer = await waiting(`Guardando ${person()}`, () =>
        addQuickCustomer({
          ...data,
          customer_id: corrected?.id ?? 0,
          identification_type: data.identification_type ?? null,
          phone,
          company_id: this.company.id,
        }),
      );
      const id = whole(answer?.id);
      if (id > 0) {
        this.onSaved({ ...corrected, phone, ...answer, ...data, id });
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

  /** Marks every field that is not right. */
  private check(): boolean {
    this.identification_error = !this.identification.trim();
    this.identification_type_index_error = this.identification_type_index === null;
    this.name_error = !this.name.trim();
    this.email_error = !validateEmail(this.email);
    return !(this.identification_error || this.identification_type_index_error || this.name_error || this.email_error);
  }

  private fill(customer: Customer | null): void {
    this.corrected = customer;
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
    if (this.types) return;
    try {
      const types = asList<IdentificationType>(await getIdentificationType());
      runInAction(() => (this.types = types));
    } catch (error) {
      reportFailure(error);
    }
  }
}
