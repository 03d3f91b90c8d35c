import { makeAutoObservable } from 'mobx';
import { asList, asRecord, UnexpectedAnswer, whole } from '../api/answers';
import type {
  InstallationOrderSummary,
  InstallationPlan,
  PhotoKey,
  PhotoSlot,
  SavedInstallation,
  StoredInstallation,
} from '../api/installation';
import { dateText, sleep } from '../core/dates';
import { everyPage } from '../core/everyPage';
import { Form } from '../core/Form';
import { failureText, NO_CONNECTION } from '../core/failure';
import { Load } from '../core/Load';
import { router } from '../core/router';
import { isSameText } from '../core/text';
import { tell } from '../platform/dialogs';
import { type PickedPhoto, pickPhoto } from '../platform/photos';
import { fetchOrder, orderService, PAGE, plans, technician } from './orderService';
import { bodyOf, CATEGORIES, emptyValues, gist, missing, storedSlot, type Values, valuesOf } from './record';

const DAY = 24 * 60 * 60 * 1000;
/** Milliseconds in which the service may still be busy with what reached it before the line broke. */
const SETTLING = 5000;

const put = <Item>(items: readonly Item[], place: number, item: Item): Item[] =>
  items.map((old, position) => (position === place ? item : old));

/** One order of a technician: what was installed at a customer's, with its photos. */
export class WorkOrder {
  readonly form = new Form<Values>(emptyValues(), missing);
  readonly loading: Load<StoredInstallation>;
  plan_modal = false;
  private telling = false;
  /** What the service holds of the order, as far as is known. */
  private old = emptyValues();
  private oldPhotos = new Set<string>();
  /** Tries without a clear answer: each may have been recorded. */
  private unanswered: Values[] = [];
  private lastTry = 0;

  constructor(private id: number) {
    this.loading = new Load(async () => {
      const stored = await fetchOrder(id);
      this.take(stored);
      this.form.load(this.old);
      return stored;
    });
    makeAutoObservable<this, 'telling' | 'id' | 'old' | 'oldPhotos' | 'unanswered' | 'lastTry'>(
      this,
      {
        form: false,
        loading: false,
        telling: false,
        id: false,
        old: false,
        oldPhotos: false,
        unanswered: false,
        lastTry: false,
      },
      { autoBind: true },
    );
  }

  private take(stored: StoredInstallation): void {
    this.old = valuesOf(stored);
    this.id = whole(stored.order.id);
    this.oldPhotos = new Set((stored.order.photos ?? []).map(({ photo_url }) => photo_url));
  }

  /** The serials of boxes that are no longer there go with them. */
  selectQuantity(quantity: number): void {
    const { form } = this;
    if (quantity === form.values.quantity_index) return;
    const keep = (serial: string, place: number) => (place < quantity ? serial : '');
    form.set('stb', form.values.stb.map(keep));
    form.set('smartcard', form.values.smartcard.map(keep));
    form.set('quantity_index', quantity);
  }

  setSerial(key: 'stb' | 'smartcard', place: number, serial: string): void {
    this.form.set(key, put(this.form.values[key], place, serial));
  }

  getPlan(): void {
    this.plan_modal = true;
    void plans.start();
  }

  closePlans(): void {
    this.plan_modal = false;
  }

  selectPlan(plan: InstallationPlan): void {
    this.form.set('plan', plan);
    this.plan_modal = false;
  }

  async selectPhoto(key: PhotoKey, place: number): Promise<void> {
    const photo = await pickPhoto();
    if (photo) this.putPhoto(key, place, photo);
  }

  putPhoto(key: PhotoKey, place: number, { uri, base64 }: PickedPhoto): void {
    const slots = this.form.values[key];
    this.form.set(key, put(slots, place, { id: slots[place].id, image: { uri }, name: '', photo_url: base64 }));
  }

  /** An order whose answer was lost may stand in the list by now. */
  leave(): Promise<void> {
    return this.form.leave(this.unanswered.length ? { refresh: 1 } : undefined);
  }

  /** "Guardar" */
  async addOrder(): Promise<void> {
    if (this.telling || this.form.locked) return;
    if (!this.form.passes()) return this.say(...this.lack);
    const saved = await this.form.save({
      title: 'Guardando orden',
      send: this.send,
      saved: ({ status }) => whole(status) > 0,
      refused: ({ note }) => void this.say('¡Error al guardada la orden!', note ?? ''),
      failed: (error) => void this.say(failureText(error)[0], NO_CONNECTION[1]),
    });
    if (!saved) return;
    await tell('¡Orden guardada con éxito!', saved.note ?? '');
    router.back({ refresh: 1 });
  }

  private get lack(): [title: string, message: string] {
    return CATEGORIES.some(({ key }) => this.form.marks[key])
      ? ['¡Error al subir imágenes!', 'Debe de seleccionar al menos una imagen en cada categoría']
      : ['¡Error al guardar la orden!', 'Debe de llenar todos los campos establecidos'];
  }

  private async say(title: string, message: string): Promise<void> {
    this.telling = true;
    await tell(title, message);
    this.telling = false;
  }

  /** Looks first whether an earlier try was recorded: then only what was changed since is sent. */
  private async send(): Promise<SavedInstallation> {
    if (this.unanswered.length && (await this.wasRecorded()) && this.isStored) return { status: this.id };
    const sent = { ...this.form.values };
    this.unanswered.push(sent);
    try {
      const answer = asRecord<SavedInstallation>(
        await orderService().addOrder(bodyOf(this.id, technician(), sent, this.old)),
      );
      if (answer.status === undefined && !answer.note) throw new UnexpectedAnswer('status expected');
      if (!Number.isNaN(whole(answer.status))) this.unanswered.pop();
      return answer;
    } finally {
      this.lastTry = Date.now();
    }
  }

  private get isStored(): boolean {
    const { values } = this.form;
    const isNew = ({ photo_url }: PhotoSlot) => photo_url !== '';
    return gist(values) === gist(this.old) && !CATEGORIES.some(({ key }) => values[key].some(isNew));
  }

  private async wasRecorded(): Promise<boolean> {
    if (await this.find()) return true;
    const rest = this.lastTry + SETTLING - Date.now();
    if (rest <= 0) return false;
    await sleep(rest);
    return this.find();
  }

  private async find(): Promise<boolean> {
    for (const id of this.id ? [this.id] : await this.candidates()) {
      const stored = await fetchOrder(id);
      const recorded = gist(valuesOf(stored));
      const sent = this.unanswered.findLast((values) => gist(values) === recorded);
      if (!sent) continue;
      this.settlePhotos(sent, stored);
      this.take(stored);
      this.unanswered = [];
      return true;
    }
    return false;
  }

  /** Orders of these days with a number and customer that were sent, the latest first. */
  private async candidates(): Promise<number[]> {
    const [from, to] = [-DAY, DAY].map((days) => dateText(new Date(Date.now() + days)));
    const found = await everyPage(
      async (page) =>
        asList<InstallationOrderSummary>(await orderService().getOrders('', page, PAGE, technician(), from, to)),
      PAGE,
    );
    const isSent = ({ order_number, identification_client }: InstallationOrderSummary) =>
      this.unanswered.some(
        (sent) =>
          isSameText(order_number, sent.order_number) &&
          isSameText(identification_client, sent.customer_identification),
      );
    return found
      .filter(isSent)
      .map(({ id }) => whole(id))
      .sort((one, other) => other - one);
  }

  /** New photos that turn out to have arrived are stored ones from now on, unless another took their place. */
  private settlePhotos(sent: Values, { order, path }: StoredInstallation): void {
    for (const { key, category } of CATEGORIES) {
      const added = sent[key].filter(({ photo_url }) => photo_url);
      const arrived = (order.photos ?? []).filter(
        (photo) => photo.category === category && !this.oldPhotos.has(photo.photo_url),
      );
      if (added.length !== arrived.length) continue;
      const settled = this.form.values[key].map((slot) => {
        const name = arrived[added.indexOf(slot)]?.photo_url;
        return name ? storedSlot(slot, path, name) : slot;
      });
      this.form.set(key, settled);
    }
  }
}
