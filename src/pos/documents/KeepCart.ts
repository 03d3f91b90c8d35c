import { makeAutoObservable, runInAction } from 'mobx';
import { isDone, UnexpectedAnswer, verdict, whole } from '../../api/answers';
import type { Customer } from '../../api/pos';
import { getEndDate } from '../../core/dates';
import { Form } from '../../core/Form';
import { reportFailure } from '../../core/failure';
import { ask, dialogs, toast } from '../../platform/dialogs';
import type { Sale } from '../../sale/Sale';
import type { KeptAs, KeptValues } from './keptAs';
import { KINDS } from './kinds';
import { findSent, numbersOf, SentCart, sentOf } from './lostCarts';

/** Somebody who was typed and is not among the customers; nobody when all of it was rubbed out. */
const typedCustomer = (name: string, email = ''): Customer | null =>
  name || email ? { id: 0, name, identification_type: 0, identification: '', phone: '', email, is_exempt: 0 } : null;

/** Keeps the cart as an order or a proforma, or brings the one up to date that it was loaded from. */
export class KeepCart {
  readonly form: Form<KeptValues>;
  showsCustomers = false;
  /** The documents that there were when the dialog opened; nothing when they could not be had. */
  private readonly before: Promise<ReadonlySet<number> | undefined>;
  /** An earlier try had no answer and is not in the list: it never arrived, or somebody was quick to bill it. */
  private missed = false;

  constructor(
    readonly sale: Sale,
    readonly keptAs: KeptAs,
    private readonly end: () => void,
    /** The cart is empty, and the document in its list. */
    private readonly saved: () => void,
    /** Whether its document, which others change too, may be written over. */
    private readonly mayReplace: () => Promise<boolean>,
  ) {
    const { origin, customer } = sale.cart;
    this.form = new Form<KeptValues>(
      {
        name: customer?.name ?? '',
        email: customer?.email ?? '',
        due_date: (this.id && origin?.due_date) || getEndDate(),
        observation: '',
        is_credit: 0,
        send_by_email: false,
        consignment: this.id > 0 && !!origin?.consignment,
      },
      keptAs.check,
    );
    this.before = numbersOf(sale, keptAs).catch(() => undefined);
    makeAutoObservable<this, 'end' | 'saved' | 'before' | 'missed' | 'mayReplace'>(
      this,
      {
        form: false,
        sale: false,
        keptAs: false,
        end: false,
        saved: false,
        before: false,
        missed: false,
        mayReplace: false,
      },
      { autoBind: true },
    );
  }

  /** The loaded document; 0 for a new one. */
  get id(): number {
    const { origin } = this.sale.cart;
    return origin?.sale_from === KINDS[this.keptAs.list].sale_from ? whole(origin.id) : 0;
  }

  get total(): number {
    return this.sale.charged.total / this.sale.money.cartRate;
  }

  close(): void {
    if (!this.form.locked) this.end();
  }

  /** Whoever is typed is somebody new; the address that was typed stays. */
  setName(name: string): void {
    this.form.set('name', name);
    this.sale.cart.selectCustomer(typedCustomer(name));
  }

  setEmail(email: string): void {
    const { cart } = this.sale;
    this.form.set('email', email);
    cart.selectCustomer(cart.customer ? { ...cart.customer, email } : typedCustomer(this.form.values.name, email));
  }

  showCustomers(): void {
    this.showsCustomers = true;
  }

  hideCustomers(): void {
    this.showsCustomers = false;
  }

  selectCustomer(customer: Customer): void {
    this.sale.cart.selectCustomer(customer);
    this.form.set('name', customer.name);
    this.form.set('email', customer.email ?? '');
    this.showsCustomers = false;
  }

  /** What is written here stays. */
  forgetCustomer(): void {
    const { name, email } = this.form.values;
    this.sale.cart.selectCustomer(typedCustomer(name, email));
  }

  /** The cart and what was typed here stay until it is saved. */
  async save(): Promise<void> {
    const { form, keptAs, sale } = this;
    // The second tap of a double tap asks nothing again.
    if (form.locked || dialogs.wait || dialogs.question || !form.passes()) return;
    if (this.id && !(await this.mayReplace())) return;
    let refused = false;
    const id = await form.save({
      title: keptAs.wait,
      send: () => this.send(),
      refused: () => {
        refused = true;
      },
      failed: (error) => reportFailure(error, sentOf(sale.cart, keptAs) && doubtOf(keptAs)),
    });
    if (refused) await this.explain();
    if (id === undefined) return;
    if (this.missed) toast.warning(keptAs.saved, secondOf(keptAs), 8000);
    else toast.success(keptAs.saved);
    runInAction(() => {
      sale.clear();
      this.end();
      this.saved();
    });
  }

  /** The same cart would wait twice: what an earlier try without an answer has made of it is written over. */
  private async send(): Promise<unknown> {
    const { id, sale, keptAs } = this;
    const { values } = this.form;
    if (id) return keptAs.send(id, sale, values);
    const { doubts } = sale.cart;
    const earlier = sentOf(sale.cart, keptAs);
    const made = earlier && (await findSent(sale, earlier));
    this.missed ||= made === 0;
    const before = earlier?.before ?? (await this.before) ?? (await numbersOf(sale, keptAs));
    const sent = new SentCart(keptAs, values.name, sale.charged.total, before, made);
    if (earlier) doubts.delete(earlier);
    doubts.add(sent);
    const answer = await keptAs.send(sent.id, sale, values);
    if (!isDone(answer) && Number.isNaN(verdict(answer))) throw new UnexpectedAnswer('nothing said of the cart');
    doubts.delete(sent);
    return answer;
  }

  /** One that somebody else has billed or deleted would be refused for ever. */
  private async explain(): Promise<void> {
    const { id, sale, keptAs } = this;
    const there = id === 0 || (await numbersOf(sale, keptAs).catch(() => undefined))?.has(id) !== false;
    if (there) toast.danger(keptAs.refused, 'Intente nuevamente');
    else if (await ask(`¡La ${keptAs.name} ya no está en la lista!`, GONE, 'Guardar')) {
      sale.cart.forgetDocument();
      await this.save();
    }
  }
}

const GONE = 'Puede que otra persona ya la haya facturado o eliminado. ¿Desea guardar una nueva?';

const doubtOf = ({ name }: KeptAs) =>
  `No se sabe si la ${name} quedó guardada. Toque "Agregar" de nuevo para revisarla`;

const secondOf = ({ name }: KeptAs) => `Si la ${name} anterior ya se facturó, elimine esta: se cobraría dos veces`;
