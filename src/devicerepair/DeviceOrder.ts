/*
 * Holds the state of one order while it is edited and brings it to the back end. The form owns the
 * values; items, photos and device are views that read and write that same form. A save goes from
 * addDeviceRepairOrder through the checks, for a new order through the signature, and then through
 * saveDeviceRepairOrder to send. A draft keeps what is not stored yet, and resume brings it back
 * after a restart. When an answer is lost, read and the Attempt find out what the back end really
 * holds before the next try.
 */
import { makeAutoObservable, reaction } from 'mobx';
import { asList, UnexpectedAnswer, verdict, whole } from '../api/answers';
import { addDeviceRepairOrder, type DeviceRepairOrder, getDeviceRepairOrder } from '../api/deviceRepair';
import type { Customer } from '../api/pos';
import type { Company } from '../api/session';
import { Attempt } from '../core/Attempt';
import { Form, type Source } from '../core/Form';
import { FormDraft } from '../core/FormDraft';
import { RecordGone, reportFailure } from '../core/failure';
import { listed } from '../core/listed';
import { PhoneNotice } from '../core/PhoneNotice';
import { router } from '../core/router';
import type { SceneInputs, SceneReturns } from '../core/scenes';
import { companyPosition, storedCompanies } from '../core/session';
import { textOf } from '../core/shown';
import { toast } from '../platform/dialogs';
import { Drawing } from '../platform/drawing';
import { BrandChoice } from './BrandChoice';
import { bodyOf, isSame, signedIn, type Values, valuesOf, type Written } from './orderValues';
import { RepairItems } from './RepairItems';
import { RepairPhotos } from './RepairPhotos';

export const TABS = { GENERAL: 0, REPAIRS: 1, PHOTOS: 2 };

/** Nobody and nothing of one company belongs on an order of another. */
const OF_COMPANY = ['company_index', 'customer', 'user', 'device_brand_id', 'device_model_id', 'products'];

const ordersOf = async (company_id: number) => asList<DeviceRepairOrder>(await getDeviceRepairOrder(company_id));

/** Those that say the same as a new one that is sent. */
const ordersLike = (sent: Written) => async () =>
  (await ordersOf(storedCompanies()[sent.company_index].id)).filter((order) => isSame(order, sent)).map(({ id }) => id);

/** Takes a device in, or changes what an order says of it: whose it is, what is done to it, and how it looked. */
export class DeviceOrder {
  readonly form: Form<Values>;
  readonly items: RepairItems;
  readonly photos: RepairPhotos;
  readonly device: BrandChoice;
  /** Stays until the back end has it: a failed save doesn't ask the customer to sign again. */
  readonly signature = new Drawing({ eraser: 8 });
  tab_index: number;
  open: 'customer' | 'user' | 'sign' | null = null;
  private readonly draft: FormDraft<Values, object, Written>;
  /** 0 until the back end has it. */
  private id: number;
  /**
   * Set anew by each press of save, then read when the values are written and again after the
   * save, to tell whether the finishing held.
   */
  private finishes = false;
  private readonly record = new Attempt('Comprobando si la orden ya se guardó');
  /** An earlier try without an answer was to finish it. */
  private finished = false;
  private readonly source: Source<Values> = {
    read: (sent) => this.read(sent),
    fresh: true,
    keys: { photos: 'old_photo' },
  };

  constructor(private readonly inputs: SceneInputs['addDeviceOrder']) {
    const { order, company_index, from } = inputs;
    this.id = whole(order?.id ?? 0);
    // A 1 comes from the list's task entry and opens on the repairs; otherwise the general data
    // comes first.
    this.tab_index = from === 1 ? TABS.REPAIRS : TABS.GENERAL;
    this.form = new Form<Values>(
      { ...valuesOf(order, company_index), notice: new PhoneNotice() },
      ({ customer, notice, serial_number }) => {
        // One thing is asked for at a time: the customer, then the phone for the notice, then the
        // serial number. A serial number of blanks only counts as missing.
        if (!customer) return { customer: true };
        return notice.lacksPhone ? { notice: true } : { serial_number: !serial_number.trim() };
      },
      this.source,
    );
    // Somebody else may choose another customer meanwhile.
    reaction(
      () => whole(this.form.values.customer?.id),
      () => this.form.values.notice.setCustomer(this.form.values.customer, from === 0),
      { fireImmediately: true },
    );
    // The notice is an object with behaviour of its own, not a value of the order, so its key
    // stays out of the draft.
    const { notice: _notice, ...fields } = this.form.values;
    // What is chosen belongs to the lists of one company: so does the draft.
    const kind = `device order of ${this.company.id}`;
    // A new order has id 0 here, so its draft is told apart from those of stored orders.
    this.draft = new FormDraft(this.form, kind, this.id, Object.keys(fields) as (keyof Values)[]);
    this.items = new RepairItems(this.form);
    this.photos = new RepairPhotos(this.form, () => this.draft.pickPhoto({}));
    this.device = new BrandChoice(this.form, this.company.id);
    makeAutoObservable<this, 'inputs' | 'draft' | 'id' | 'finishes' | 'record' | 'finished' | 'source'>(
      this,
      {
        form: false,
        items: false,
        photos: false,
        device: false,
        signature: false,
        inputs: false,
        draft: false,
        id: false,
        finishes: false,
        record: false,
        finished: false,
        source: false,
      },
      { autoBind: true },
    );
  }

  /** Goes on where an earlier run of the app was ended. */
  async resume(): Promise<void> {
    this.draft.start();
    const kept = await this.draft.kept();
    if (!kept) return;
    // Taken before the restore, which may change company_index and with it what the getter
    // returns.
    const { company } = this;
    const { fields, photo, sent } = kept;
    this.form.restore(fields, sent?.values, !this.id);
    // A stored order compares the photos that were sent with those it was opened with. A new one
    // has no id to look up, so the attempt is resumed with a search for orders that say the same.
    if (sent && this.id) await this.photos.settle(sent.values.photos, this.inputs.order?.photos ?? []);
    else if (sent) this.record.resume(sent, ordersLike(sent.values));
    // Comes after the restore and the settling, because put appends to the photos that the form
    // holds by then.
    if (photo) this.photos.put(photo.photo);
    toast.note('Se recuperó lo que no se había guardado');
    // The brands were set up for the company at construction. load is used and not selectCompany,
    // which would clear the brand and model just restored.
    if (this.company !== company) await this.device.load(this.company.id);
  }

  get title(): string {
    return this.inputs.order ? 'Editar Orden' : 'Agregar Orden';
  }

  get company(): Company {
    return storedCompanies()[this.form.values.company_index];
  }

  selectTab(position: number): void {
    this.tab_index = position;
  }

  show(open: DeviceOrder['open']): void {
    this.open = open;
  }

  /** The order as it stands now, which others work on too. */
  private async read(sent: Partial<Values>): Promise<Partial<Values>> {
    // A new one whose answer was lost is corrected.
    this.id ||= await this.record.made();
    // Without an id there is no stored order to compare with.
    if (!this.id) return {};
    // The order may have been moved to another company, so every stored company is searched, its
    // own first. The Set drops the repetition: own 3 with stored 1, 3 and 5 gives 3, 1, 5.
    const own = this.inputs.order?.company_id ?? this.company.id;
    const companies = new Set([own, ...storedCompanies().map(({ id }) => id)].map(whole));
    const order = await listed(
      this.id,
      [...companies].map((company_id) => () => ordersOf(company_id)),
    );
    // A device that was paid for is no longer here either.
    if (!order) throw new RecordGone(`Ya se facturó o se eliminó${sent.photos ? '' : '. Sus cambios no se guardaron'}`);
    if (sent.photos) await this.photos.settle(sent.photos, order.photos);
    const stored = valuesOf(order, companyPosition(order.company_id) ?? 0);
    // The 1 may come from our own earlier try, so it is not handed on as a stored state.
    if (this.finished) stored.is_done = 0;
    const moved = stored.company_index !== this.form.values.company_index;
    // Fields that only make sense as a group. A model means nothing without its brand, and after a
    // move to another company everything that depends on the company joins them.
    this.source.together = [moved ? OF_COMPANY : ['device_brand_id', 'device_model_id']];
    return stored;
  }

  async selectCompany(company_index: number): Promise<void> {
    // Without this, picking the same company again would wipe the customer, the items and the
    // brand.
    if (company_index === this.form.values.company_index) return;
    // Goes first, because `company` is read from this index and the brands at the end are loaded
    // for it.
    this.form.set('company_index', company_index);
    this.form.set('user', signedIn());
    this.selectCustomer(null);
    this.items.clear();
    await this.device.selectCompany(this.company.id);
  }

  selectCustomer(customer: Customer | null): void {
    this.form.set('customer', customer);
    // The reaction in the constructor runs only when the customer's id changes; this call also
    // tells the notice when the same customer is picked again.
    this.form.values.notice.setCustomer(customer);
    // selectCompany passes null, which must not close anything: only a real choice does.
    if (customer) this.open = null;
  }

  selectUser(user: Values['user']): void {
    this.form.set('user', user);
    this.open = null;
  }

  openBrands(): void {
    router.open('brand', { from: 1, company_index: this.form.values.company_index });
  }

  returned(record: SceneReturns['addDeviceOrder']): void {
    // Only the list is fetched anew; the chosen ids stay in the form.
    if (whole(record.refresh_brand) === 1) void this.device.reload();
  }

  private passes(): boolean {
    if (this.form.passes()) return true;
    const { marks, values } = this.form;
    // The fields that can be missing are on the general tab. An order opened for its tasks stays
    // where it is and only gets the message.
    if (this.inputs.from === 0) this.tab_index = TABS.GENERAL;
    if (marks.notice) values.notice.passes();
    else if (marks.customer) toast.warning('¡Advertencia!', 'Debe de seleccionar un cliente');
    else toast.warning('¡Advertencia!', 'Debe de escribir el número de serie del dipositivo');
    return false;
  }

  /** An order whose answer was lost may stand in the list by now. */
  async leave(): Promise<void> {
    // The draft is ended only after leaving is agreed to; a refusal keeps both the screen and the
    // draft.
    if (!(await this.form.mayLeave())) return;
    this.draft.end();
    router.back(this.form.inDoubt ? { refresh: 1 } : undefined);
  }

  /** "Guardar": what is missing is said first, and who hands over a device signs before it is stored. */
  async addDeviceRepairOrder(): Promise<void> {
    if (this.form.locked || !this.passes()) return;
    // Worked out at each press, so an answer of no or a failed try leaves nothing behind for the
    // next one.
    this.finishes = this.items.allDone;
    const title = 'Todos los items están finalizados';
    if (this.finishes && !(await this.form.sure(title, 'Esta seguro de finalizar la orden', 'Finalizar'))) return;
    // A stored order is saved at once. A new one stops at the signature, and sign() goes on from
    // there.
    if (this.inputs.order) await this.saveDeviceRepairOrder();
    else this.show('sign');
  }

  cancelSignature(): void {
    this.signature.clear();
    this.form.set('customer_sign', '');
    this.open = null;
  }

  async sign(): Promise<void> {
    this.open = null;
    await this.saveDeviceRepairOrder();
  }

  private get written(): Written {
    const { notice: _notice, ...values } = this.form.values;
    // Somebody else may have added an item since the question.
    const is_done = this.finishes && this.items.allDone ? 1 : values.is_done;
    // The ids come after the values so that those checked against the brand list replace the
    // form's.
    return { ...values, ...this.device.ids, is_done };
  }

  private async saveDeviceRepairOrder(): Promise<void> {
    const refused = () => toast.danger('¡Error al guardar la orden!', 'Intente nuevamente');
    try {
      // Put into the form before sending, so it is part of what is written and kept. Without a
      // drawing, customer_sign stays as it is; if the export fails, nothing is sent.
      if (this.signature.drawn) this.form.set('customer_sign', (await this.signature.export()) ?? '');
    } catch (error) {
      return reportFailure(error);
    }
    const saved = await this.form.save({
      title: 'Guardando orden',
      send: this.send,
      refused,
      failed: (error) => (error instanceof UnexpectedAnswer ? refused() : reportFailure(error)),
    });
    // Nothing was saved: the draft and the screen stay for another try.
    if (saved === undefined) return;
    this.draft.end();
    const { customer, notice } = this.form.values;
    await notice.finish(
      'Orden guardada correctamente',
      `*Estimado/a ${textOf(customer?.name).trim()}, ${textOf(this.company.name).trim()}* le saluda 👋 y a la vez te notifica que su dispositivo se ha registrado para su espectiva revisión, Será un placer atenderle 😃`,
    );
    // The question was agreed to, but the items no longer bear it out, so the order was saved
    // without being finished.
    if (this.finishes && !this.items.allDone) {
      toast.warning('¡La orden no se finalizó!', 'Otra persona agregó un item que aún no está finalizado', 6000);
    }
    router.back({ refresh: 1 });
  }

  private send(): Promise<number> {
    // The getter is read once, so the search for a like order, the kept copy and the body sent all
    // tell of the same values.
    const { written } = this;
    return this.record.save(this.id, ordersLike(written), async (id) => {
      // Noted before sending, since the answer may never come. With 0 in the form and 1 written it
      // turns true, and later tries don't take it back.
      this.finished ||= written.is_done !== this.form.values.is_done;
      // Kept before the request goes out, so that resume knows of it if the app ends meanwhile. It
      // is cleared only after a valid answer; an error on the way leaves it in place.
      void this.draft.keepSent({ id, there: this.record.there, values: written });
      const answer = verdict(await addDeviceRepairOrder(bodyOf(id, whole(this.company.id), written)));
      // NaN can't serve as an id. Throwing here also skips the clearing below, so the try still
      // counts as unanswered.
      if (Number.isNaN(answer)) throw new UnexpectedAnswer('id expected');
      void this.draft.keepSent(undefined);
      return answer;
    });
  }
}
