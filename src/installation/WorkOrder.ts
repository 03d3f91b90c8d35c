import { makeAutoObservable, when } from 'mobx';
import { asList, asRecord, UnexpectedAnswer, whole } from '../api/answers';
import type {
  InstallationOrderSummary,
  InstallationPlan,
  PhotoKey,
  PhotoSlot,
  SavedInstallation,
  StoredInstallation,
} from '../api/installation';
import { Attempt } from '../core/Attempt';
import { arrivedPhotos } from '../core/arrivedPhotos';
import { dateText } from '../core/dates';
import { everyPage } from '../core/everyPage';
import { type Change, Form } from '../core/Form';
import { FormDraft } from '../core/FormDraft';
import { failureText, NO_CONNECTION } from '../core/failure';
import { Load } from '../core/Load';
import { router } from '../core/router';
import { isSameText } from '../core/text';
import { tell, toast } from '../platform/dialogs';
import type { PickedPhoto } from '../platform/photos';
import { fetchOrder, findOrder, orderService, PAGE, plans, technician } from './orderService';
import {
  bodyOf,
  CATEGORIES,
  emptyValues,
  gist,
  joinedPlaces,
  missing,
  storedSlot,
  type Values,
  valuesOf,
} from './record';

const DAY = 24 * 60 * 60 * 1000;

interface PhotoPlace {
  key: PhotoKey;
  place: number;
}

/** A save without an answer. */
interface Sent {
  there: readonly number[];
  values: Values;
}

const put = <Item>(items: readonly Item[], place: number, item: Item): Item[] =>
  items.map((old, position) => (position === place ? item : old));

/** One order of a technician: what was installed at a customer's, with its photos. */
export class WorkOrder {
  readonly form = new Form<Values>(emptyValues(), missing, {
    read: () => this.read(),
    fresh: true,
    together: [['nombre', 'is_internet', 'is_lfi']],
  });
  readonly loading: Load<StoredInstallation>;
  plan_modal = false;
  private readonly draft: FormDraft<Values, PhotoPlace, Sent>;
  private telling = false;
  /** What the service holds of the order, as far as is known. */
  private old = emptyValues();
  private readonly record = new Attempt('Comprobando si la orden ya se guardó');
  /** What went out last without a clear answer. */
  private unanswered?: Values = undefined;

  constructor(private id: number) {
    const fields = Object.keys(this.old) as (keyof Values)[];
    this.draft = new FormDraft(this.form, 'installation', id, fields);
    this.loading = new Load(async () => {
      const stored = await fetchOrder(id);
      this.take(stored);
      this.form.load(this.old);
      return stored;
    });
    makeAutoObservable<this, 'draft' | 'telling' | 'id' | 'old' | 'record' | 'unanswered'>(
      this,
      {
        form: false,
        loading: false,
        draft: false,
        telling: false,
        id: false,
        old: false,
        record: false,
        unanswered: false,
      },
      { autoBind: true },
    );
  }

  /** Goes on where an earlier run of the app was ended. */
  async resume(): Promise<void> {
    if (this.id) await when(() => this.loading.value !== null);
    this.draft.start();
    const kept = await this.draft.kept();
    if (!kept) return;
    const { fields, photo, sent } = kept;
    this.form.restore(fields);
    const side = (of: keyof Change) =>
      ({
        ...this.old,
        ...Object.fromEntries(Object.entries(fields).map(([key, change]) => [key, change[of]])),
      }) as Values;
    const { places } = joinedPlaces(side('before'), side('mine'), this.old);
    for (const key of Object.keys(places) as (keyof typeof places)[]) {
      if (fields[key]) this.form.set(key, places[key]);
    }
    if (photo) this.putPhoto(photo.place.key, photo.place.place, photo.photo);
    if (sent) {
      this.unanswered = sent.values;
      if (!this.id) this.record.resume(sent.there, () => ordersLike(sent.values));
    }
    toast.note('Se recuperó lo que no se había guardado');
  }

  private take(stored: StoredInstallation): void {
    this.old = valuesOf(stored);
    this.id = whole(stored.order.id);
  }

  /** The order as it stands now. Serials and photos are told apart by their places: they are joined here. */
  private async read(): Promise<Partial<Values> | undefined> {
    if (!this.id) return {};
    const stored = await findOrder(this.id);
    if (!stored) return undefined;
    if (this.unanswered) await this.settlePhotos(this.unanswered, stored);
    const { places, rest } = joinedPlaces(this.old, this.form.values, valuesOf(stored));
    this.form.load(places);
    this.take(stored);
    return rest;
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
    const photo = await this.draft.pickPhoto({ key, place });
    if (photo) this.putPhoto(key, place, photo);
  }

  putPhoto(key: PhotoKey, place: number, { uri, base64 }: PickedPhoto): void {
    const slots = this.form.values[key];
    this.form.set(key, put(slots, place, { id: slots[place].id, image: { uri }, name: '', photo_url: base64 }));
  }

  /** An order whose answer was lost may stand in the list by now. */
  async leave(): Promise<void> {
    if (!(await this.form.mayLeave())) return;
    this.draft.end();
    router.back(this.unanswered && { refresh: 1 });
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
    this.draft.end();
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

  /** A new order whose answer was lost is looked for first; then only what was changed since is sent. */
  private async send(): Promise<SavedInstallation> {
    const sent = { ...this.form.values };
    const answer = await this.record.save(
      this.id,
      () => ordersLike(sent),
      async (id): Promise<SavedInstallation> => {
        if (id !== this.id) {
          this.id = id;
          await this.read();
        }
        return this.unanswered && this.isStored ? { status: id } : this.post();
      },
    );
    this.unanswered = undefined;
    void this.draft.keepSent(undefined);
    return answer;
  }

  private async post(): Promise<SavedInstallation> {
    const sent = { ...this.form.values };
    this.unanswered = sent;
    void this.draft.keepSent({ there: this.record.there, values: sent });
    const answer = asRecord<SavedInstallation>(
      await orderService().addOrder(bodyOf(this.id, technician(), sent, this.old)),
    );
    if (answer.status === undefined && !answer.note) throw new UnexpectedAnswer('status expected');
    return answer;
  }

  private get isStored(): boolean {
    const { values } = this.form;
    const isNew = ({ photo_url }: PhotoSlot) => photo_url !== '';
    return gist(values) === gist(this.old) && !CATEGORIES.some(({ key }) => values[key].some(isNew));
  }

  /** New photos that turn out to have arrived are stored ones from now on, unless another took their place. */
  private async settlePhotos(sent: Values, { order, path }: StoredInstallation): Promise<void> {
    for (const { key, category } of CATEGORIES) {
      const known = new Set(sent[key].map(({ name }) => name));
      const names = (order.photos ?? [])
        .filter((photo) => photo.category === category && !known.has(photo.photo_url))
        .map(({ photo_url }) => photo_url);
      const added = sent[key].filter(({ photo_url }) => photo_url);
      const arrived = await arrivedPhotos(
        added.map(({ photo_url }) => photo_url),
        names,
        (name) => `${path}${name}`,
      );
      const left = added.flatMap((slot, place) => {
        const name = arrived[place];
        return name === undefined ? [] : [{ photo_url: slot.photo_url, stored: storedSlot(slot, path, name) }];
      });
      // One that was taken again since is no photo of somebody else.
      this.old = { ...this.old, [key]: [...this.old[key], ...left.map(({ stored }) => stored)] };
      const settled = this.form.values[key].map((slot) => {
        const place = slot.photo_url ? left.findIndex(({ photo_url }) => photo_url === slot.photo_url) : -1;
        return place < 0 ? slot : left.splice(place, 1)[0].stored;
      });
      this.form.set(key, settled);
    }
  }
}

/** Ids of the orders of these days that say the same as the one that is sent, the latest first. */
async function ordersLike(sent: Values): Promise<number[]> {
  const [from, to] = [-DAY, DAY].map((days) => dateText(new Date(Date.now() + days)));
  const orders = await everyPage(
    async (page) =>
      asList<InstallationOrderSummary>(await orderService().getOrders('', page, PAGE, technician(), from, to)),
    PAGE,
  );
  const found: number[] = [];
  for (const { id, order_number, identification_client } of orders) {
    if (!isSameText(order_number, sent.order_number)) continue;
    if (!isSameText(identification_client, sent.customer_identification)) continue;
    if (gist(valuesOf(await fetchOrder(id))) === gist(sent)) found.push(whole(id));
  }
  return found.sort((one, other) => other - one);
}
