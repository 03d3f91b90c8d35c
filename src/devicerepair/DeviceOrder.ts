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
import { ask, toast } from '../platform/dialogs';
import { Drawing } from '../platform/drawing';
import { BrandChoice } from './BrandChoice';
import { type Body, isSame, signedIn, type Values, valuesOf } from './orderValues';
import { RepairItems } from './RepairItems';
import { RepairPhotos } from './RepairPhotos';

export const TABS = { GENERAL: 0, REPAIRS: 1, PHOTOS: 2 };

/** Nobody and nothing of one company belongs on an order of another. */
const OF_COMPANY = ['company_index', 'customer', 'user', 'device_brand_id', 'device_model_id', 'products'];

const ordersOf = async (company_id: number) => asList<DeviceRepairOrder>(await getDeviceRepairOrder(company_id));

/** Those that say the same as a new one that is sent. */
const ordersLike = async (sent: Body) =>
  (await ordersOf(sent.company_id)).filter((order) => isSame(order, sent)).map(({ id }) => id);

/** A save without an answer. */
interface Sent {
  there: readonly number[];
  body: Body;
}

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
  private readonly draft: FormDraft<Values, object, Sent>;
  /** 0 until the back end has it. */
  private id: number;
  private finishes = false;
  private checking = false;
  private readonly record = new Attempt('Comprobando si la orden ya se guardó');
  /** What went out last without a clear answer. */
  private unanswered?: Body = undefined;
  private readonly source: Source<Values> = { read: () => this.read(), fresh: true, keys: { photos: 'old_photo' } };

  constructor(private readonly inputs: SceneInputs['addDeviceOrder']) {
    const { order, company_index, from } = inputs;
    this.id = whole(order?.id ?? 0);
    this.tab_index = from === 1 ? TABS.REPAIRS : TABS.GENERAL;
    this.form = new Form<Values>(
      { ...valuesOf(order, company_index), notice: new PhoneNotice() },
      ({ customer, notice, serial_number }) => {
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
    const { notice: _notice, ...fields } = this.form.values;
    this.draft = new FormDraft(this.form, 'device order', this.id, Object.keys(fields) as (keyof Values)[]);
    this.items = new RepairItems(this.form);
    this.photos = new RepairPhotos(this.form, () => this.draft.pickPhoto({}));
    this.device = new BrandChoice(this.form, this.company.id);
    makeAutoObservable<this, 'inputs' | 'draft' | 'id' | 'finishes' | 'checking' | 'record' | 'unanswered' | 'source'>(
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
        checking: false,
        record: false,
        unanswered: false,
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
    const { company } = this;
    this.form.restore(kept.fields);
    if (kept.photo) this.photos.put(kept.photo.photo);
    const { sent } = kept;
    this.unanswered = sent?.body;
    if (sent && !this.id) this.record.resume(sent.there, () => ordersLike(sent.body));
    toast.note('Se recuperó lo que no se había guardado');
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
  private async read(): Promise<Partial<Values>> {
    if (!this.id) return {};
    const own = this.inputs.order?.company_id ?? this.company.id;
    const companies = new Set([own, ...storedCompanies().map(({ id }) => id)].map(whole));
    const order = await listed(
      this.id,
      [...companies].map((company_id) => () => ordersOf(company_id)),
    );
    // A device that was paid for is no longer here either.
    if (!order) throw new RecordGone('Ya se facturó o se eliminó. Sus cambios no se guardaron');
    if (this.unanswered) await this.photos.settle(this.unanswered.images, order.photos);
    const stored = valuesOf(order, companyPosition(order.company_id) ?? 0);
    const moved = stored.company_index !== this.form.values.company_index;
    this.source.together = [moved ? OF_COMPANY : ['device_brand_id', 'device_model_id']];
    return stored;
  }

  async selectCompany(company_index: number): Promise<void> {
    if (company_index === this.form.values.company_index) return;
    this.form.set('company_index', company_index);
    this.form.set('user', signedIn());
    this.selectCustomer(null);
    this.items.clear();
    await this.device.selectCompany(this.company.id);
  }

  selectCustomer(customer: Customer | null): void {
    this.form.set('customer', customer);
    this.form.values.notice.setCustomer(customer);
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
    if (whole(record.refresh_brand) === 1) void this.device.reload();
  }

  private passes(): boolean {
    if (this.form.passes()) return true;
    const { marks, values } = this.form;
    if (this.inputs.from === 0) this.tab_index = TABS.GENERAL;
    if (marks.notice) values.notice.passes();
    else if (marks.customer) toast.warning('¡Advertencia!', 'Debe de seleccionar un cliente');
    else toast.warning('¡Advertencia!', 'Debe de escribir el número de serie del dipositivo');
    return false;
  }

  /** An order whose answer was lost may stand in the list by now. */
  async leave(): Promise<void> {
    if (!(await this.form.mayLeave())) return;
    this.draft.end();
    router.back(this.unanswered && { refresh: 1 });
  }

  /** "Guardar": what is missing is said first, and who hands over a device signs before it is stored. */
  async addDeviceRepairOrder(): Promise<void> {
    if (this.checking || this.form.locked || !this.passes()) return;
    this.checking = true;
    try {
      this.finishes = this.items.allDone;
      const sure =
        !this.finishes ||
        (await ask('Todos los items están finalizados', 'Esta seguro de finalizar la orden', 'Finalizar'));
      if (!sure) return;
      if (this.inputs.order) await this.saveDeviceRepairOrder();
      else this.show('sign');
    } finally {
      this.checking = false;
    }
  }

  cancelSignature(): void {
    this.signature.clear();
    this.open = null;
  }

  async sign(): Promise<void> {
    this.open = null;
    await this.saveDeviceRepairOrder();
  }

  private async body(id: number): Promise<Body> {
    const { values } = this.form;
    return {
      id,
      company_id: whole(this.company.id),
      title: values.title.trim(),
      client_id: whole(values.customer?.id),
      ...this.device.ids,
      serial_number: values.serial_number.trim(),
      responsable_id: whole(values.user.id),
      observation: values.observation.trim(),
      services: [...values.products],
      images: [...values.photos],
      // Somebody else may have added an item since the question.
      is_done: this.finishes && this.items.allDone ? 1 : values.is_done,
      customer_sign: this.signature.drawn ? ((await this.signature.export()) ?? '') : values.customer_sign,
    };
  }

  private async saveDeviceRepairOrder(): Promise<void> {
    const refused = () => toast.danger('¡Error al guardar la orden!', 'Intente nuevamente');
    const saved = await this.form.save({
      title: 'Guardando orden',
      send: this.send,
      refused,
      failed: (error) => (error instanceof UnexpectedAnswer ? refused() : reportFailure(error)),
    });
    if (saved === undefined) return;
    this.draft.end();
    const { customer, notice } = this.form.values;
    await notice.finish(
      'Orden guardada correctamente',
      `*Estimado/a ${textOf(customer?.name).trim()}, ${this.company.name.trim()}* le saluda 👋 y a la vez te notifica que su dispositivo se ha registrado para su espectiva revisión, Será un placer atenderle 😃`,
    );
    if (this.finishes && !this.items.allDone) {
      toast.warning('¡La orden no se finalizó!', 'Otra persona agregó un item que aún no está finalizado', 6000);
    }
    router.back({ refresh: 1 });
  }

  /** A new order whose answer was lost is looked for first, and corrected. */
  private async send(): Promise<number> {
    const sent = await this.body(0);
    return this.record.save(
      this.id,
      () => ordersLike(sent),
      async (id) => {
        if (id !== this.id) {
          this.id = id;
          await this.read();
        }
        return this.post(await this.body(id));
      },
    );
  }

  private async post(body: Body): Promise<number> {
    this.unanswered = body;
    void this.draft.keepSent({ there: this.record.there, body });
    const answer = verdict(await addDeviceRepairOrder(body));
    if (Number.isNaN(answer)) throw new UnexpectedAnswer('id expected');
    this.unanswered = undefined;
    void this.draft.keepSent(undefined);
    return answer;
  }
}
