import { makeAutoObservable } from 'mobx';
import { asList, UnexpectedAnswer, verdict, whole } from '../api/answers';
import {
  addDeviceRepairOrder,
  type DeviceRepairOrder,
  type DeviceRepairPhoto,
  getDeviceRepairOrder,
} from '../api/deviceRepair';
import type { Customer, Value } from '../api/pos';
import type { Company } from '../api/session';
import { Form } from '../core/Form';
import { reportFailure } from '../core/failure';
import { PhoneNotice } from '../core/PhoneNotice';
import { router } from '../core/router';
import type { SceneInputs, SceneReturns } from '../core/scenes';
import { currentUser, storedCompanies } from '../core/session';
import { textOf } from '../core/shown';
import { isSameText } from '../core/text';
import { ask, toast } from '../platform/dialogs';
import { Drawing } from '../platform/drawing';
import { BrandChoice } from './BrandChoice';
import { RepairItems } from './RepairItems';
import { RepairPhotos } from './RepairPhotos';

export const TABS = { GENERAL: 0, REPAIRS: 1, PHOTOS: 2 };

interface Values {
  company_index: number;
  title: string;
  customer: Customer | null;
  notice: PhoneNotice;
  serial_number: string;
  /** Who is responsible for the repair. */
  user: { id: Value; name: string };
  observation: string;
}

type Body = Parameters<typeof addDeviceRepairOrder>[0];

interface Sent {
  body: Body;
  /** The new pictures in it. */
  added: DeviceRepairPhoto[];
}

const customerOf = (order: DeviceRepairOrder): Customer => ({
  id: whole(order.customer_id),
  name: order.customer_name ?? '',
  identification: order.customer_identification,
  email: order.customer_email,
  phone: order.customer_phone,
  photo_url: order.customer_photo_url,
});

const signedIn = (): Values['user'] => ({ id: currentUser()?.id ?? 0, name: currentUser()?.name ?? '' });

function valuesOf(order: DeviceRepairOrder | null, company_index: number): Values {
  return {
    company_index,
    title: order?.title ?? '',
    customer: order && customerOf(order),
    notice: new PhoneNotice(),
    serial_number: order?.serial_number ?? '',
    user: order ? { id: order.responsable_id, name: order.responsable_name ?? '' } : signedIn(),
    observation: order?.observation ?? '',
  };
}

/** Whether an order found at the back end is the new one that was sent and never answered. */
const isSame = (order: DeviceRepairOrder, sent: Body): boolean =>
  whole(order.customer_id) === sent.client_id &&
  whole(order.responsable_id) === sent.responsable_id &&
  whole(order.is_done) === sent.is_done &&
  (['title', 'serial_number', 'observation'] as const).every((key) => isSameText(order[key] ?? '', sent[key])) &&
  (order.products ?? []).length === sent.services.length;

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
  private id: number;
  private finishes = false;
  private checking = false;
  private unanswered?: Sent = undefined;

  constructor(private readonly inputs: SceneInputs['addDeviceOrder']) {
    const { order, company_index, from } = inputs;
    this.id = whole(order?.id ?? 0);
    this.tab_index = from === 1 ? TABS.REPAIRS : TABS.GENERAL;
    this.form = new Form(valuesOf(order, company_index), ({ customer, notice, serial_number }) => {
      if (!customer) return { customer: true };
      return notice.lacksPhone ? { notice: true } : { serial_number: !serial_number.trim() };
    });
    this.form.values.notice.setCustomer(this.form.values.customer, from === 0);
    this.items = new RepairItems(order?.products);
    this.photos = new RepairPhotos(order?.photos);
    this.device = new BrandChoice(this.company.id, order);
    makeAutoObservable<this, 'inputs' | 'id' | 'finishes' | 'checking' | 'unanswered'>(
      this,
      {
        form: false,
        items: false,
        photos: false,
        device: false,
        signature: false,
        inputs: false,
        id: false,
        finishes: false,
        checking: false,
        unanswered: false,
      },
      { autoBind: true },
    );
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

  /** Nobody and nothing of one company belongs on an order of another. */
  async selectCompany(company_index: number): Promise<void> {
    if (company_index === this.form.values.company_index) return;
    this.form.load({ company_index, user: signedIn() });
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
  leave(): Promise<void> {
    return this.form.leave(this.unanswered && { refresh: 1 });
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

  private async body(): Promise<Body> {
    const { items, photos, inputs } = this;
    const { values } = this.form;
    return {
      id: this.id,
      company_id: whole(this.company.id),
      title: values.title.trim(),
      client_id: whole(values.customer?.id),
      ...this.device.ids,
      serial_number: values.serial_number.trim(),
      responsable_id: whole(values.user.id),
      observation: values.observation.trim(),
      services: items.products,
      images: photos.photos,
      is_done: this.finishes ? 1 : whole(inputs.order?.is_done ?? 0),
      customer_sign: inputs.order ? (inputs.order.customer_sign ?? '') : ((await this.signature.export()) ?? ''),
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
    const { customer, notice } = this.form.values;
    await notice.finish(
      'Orden guardada correctamente',
      `*Estimado/a ${textOf(customer?.name).trim()}, ${this.company.name.trim()}* le saluda 👋 y a la vez te notifica que su dispositivo se ha registrado para su espectiva revisión, Será un placer atenderle 😃`,
    );
    router.back({ refresh: 1 });
  }

  /** A try without an answer may have been stored: the next one looks for it first, and corrects that order. */
  private async send(): Promise<number> {
    if (this.unanswered) await this.lookFor(this.unanswered);
    const body = await this.body();
    this.unanswered = { body, added: this.photos.added };
    const answer = verdict(await addDeviceRepairOrder(body));
    if (Number.isNaN(answer)) throw new UnexpectedAnswer('id expected');
    this.unanswered = undefined;
    return answer;
  }

  private async lookFor({ body, added }: Sent): Promise<void> {
    const orders = asList<DeviceRepairOrder>(await getDeviceRepairOrder(body.company_id));
    const { earlier = [] } = this.inputs;
    // Who leaves two devices without a serial number has an order for each.
    const isNew = (order: DeviceRepairOrder) => !earlier.includes(whole(order.id)) && isSame(order, body);
    const [stored] = orders
      .filter((order) => (body.id ? whole(order.id) === body.id : isNew(order)))
      .sort((one, other) => whole(other.id) - whole(one.id));
    if (!stored) return;
    this.id = whole(stored.id);
    this.photos.settle(added, stored.photos);
  }
}
