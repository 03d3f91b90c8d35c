import { makeAutoObservable, runInAction } from 'mobx';
import { whole } from '../api/answers';
import { getCustomerHacienda } from '../api/customer';
import type { IdentificationType } from '../api/reference';
import type { Form } from '../core/Form';
import { reportFailure } from '../core/failure';
import { serviceAddress } from '../core/installation';
import { watchScene } from '../core/router';

interface Found {
  name: string;
  /** Position among the identification types, null when none has the service's code. */
  type: number | null;
}

interface Asking {
  values: { identification: string };
  locked: boolean;
}

/** Asks the tax authority who has an identification. */
export class TaxpayerLookup {
  searching = false;
  /** Whose name is being asked for, or was last. */
  private asked = '';
  /** Only the answer to the latest question is wanted. */
  private latest = 0;
  /** The name that was filled in last: it goes when nobody has the next number, while a typed one stays. */
  private given = '';

  constructor() {
    makeAutoObservable<this, 'latest' | 'asked' | 'given'>(
      this,
      { latest: false, asked: false, given: false },
      { autoBind: true },
    );
  }

  /**
   * Fills in name and type, which each form keeps in a `field` and a way of its own. False when nobody has the number.
   * What was written during the search stays: a name that came then would run into the one being typed.
   */
  async fill<Values extends { identification: string; name: string }, Field extends keyof Values>(
    form: Form<Values>,
    types: readonly IdentificationType[],
    field: Field,
    typeAt: (position: number | null) => Values[Field],
  ): Promise<boolean | undefined> {
    const { name, [field]: type } = form.values;
    const found = await this.ask(form, types);
    if (found === undefined) return undefined;
    if (form.values.name === name && (found || name === this.given)) {
      this.given = found?.name ?? '';
      form.set('name', this.given as Values['name']);
    }
    if (form.values[field] === type) form.set(field, typeAt(found?.type ?? null));
    return found !== null;
  }

  /**
   * Hands over name and type, or null when nobody has the number. Nothing after a failure, which is told, or when
   * another number stands in the form by then: a name must never join the number of somebody else. That other number can
   * be asked for at once, however long the service takes over the first. Nothing either once the form is being saved.
   */
  private async ask(form: Asking, types: readonly IdentificationType[]): Promise<Found | null | undefined> {
    // Many write its hyphens, which the service doesn't know.
    const identification = () => form.values.identification.replace(/\W/g, '');
    const asked = identification();
    if (this.searching && asked === this.asked) return undefined;
    this.asked = asked;
    this.latest += 1;
    const own = this.latest;
    const stillHere = watchScene();
    const wanted = () => own === this.latest && asked === identification() && !form.locked && stillHere();
    this.searching = true;
    try {
      const taxpayer = await getCustomerHacienda(serviceAddress('TAXPAYER_SERVICE'), asked);
      if (!wanted()) return undefined;
      if (whole(taxpayer?.code) === 404 || !taxpayer?.nombre) return null;
      const type = types.findIndex(({ code }) => String(code) === String(taxpayer.tipoIdentificacion));
      return { name: String(taxpayer.nombre), type: type < 0 ? null : type };
    } catch (error) {
      if (wanted()) reportFailure(error);
      return undefined;
    } finally {
      if (own === this.latest) runInAction(() => (this.searching = false));
    }
  }
}
