/*
 * Carries one installation order from opening to saving, for a new order (id 0) as well as a
 * stored one. Loading fills `old` with what the service holds and the form with the same values;
 * edits go to the form, and a save sends both so that the service can compare. A save may lose its
 * answer, so the attempt looks for an order that says the same before a new one is made, and
 * `read` merges the form with what is stored now. A draft on the device keeps edits and the values
 * last sent, and `resume` lays them over the order after a restart.
 */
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
import { dateText } from '../core/dates';
import { everyPage } from '../core/everyPage';
import { type Change, Form } from '../core/Form';
import { FormDraft } from '../core/FormDraft';
import { failureText, NO_CONNECTION } from '../core/failure';
import { Load } from '../core/Load';
import { arrivals } from '../core/listedPhotos';
import { router } from '../core/router';
import { isSameText } from '../core/text';
import { tell, toast } from '../platform/dialogs';
import type { PickedPhoto } from '../platform/photos';
import { fetchOrder, findOrder, orderService, PAGE, plans, technician } from './orderService';
import { bodyOf, CATEGORIES, emptyValues, gist, joinedSlots, missing, type Values, valuesOf } from './record';

const WEEK = 7 * 24 * 60 * 60 * 1000;

interface PhotoPlace {
  key: PhotoKey;
  place: number;
}

type PhotoChange = Required<Change<readonly PhotoSlot[]>>;

/**
 * Gives a new array of the same length and leaves the old one as it was, which copies such as
 * `sent` in `send` rely on.
 */
const put = <Item>(items: readonly Item[], place: number, item: Item): Item[] =>
  items.map((old, position) => (position === place ? item : old));

/** One order of a technician: what was installed at a customer's, with its photos. */
export class WorkOrder {
  readonly form = new Form<Values>(emptyValues(), missing, {
    read: (sent) => this.read(sent),
    fresh: true,
    together: [['nombre', 'is_internet', 'is_lfi']],
    keys: { stb: '#', smartcard: '#' },
  });
  readonly loading: Load<StoredInstallation>;
  plan_modal = false;
  private readonly draft: FormDraft<Values, PhotoPlace>;
  private telling = false;
  /** What the service holds of the order, as far as is known. */
  private old = emptyValues();
  /**
   * Shared by `resume`, `read` and `send`, so that what one of them finds out about a lost save is
   * known to the others.
   */
  private readonly record = new Attempt('Comprobando si la orden ya se guardó');

  constructor(private id: number) {
    const fields = Object.keys(this.old) as (keyof Values)[];
    this.draft = new FormDraft(this.form, 'installation', id, fields);
    this.loading = new Load(async () => {
      const stored = await fetchOrder(id);
      // Has to come before the form is loaded, which takes its values from `old`. If it throws, as
      // for five serials, the form stays empty and the loading fails.
      this.take(stored);
      this.form.load(this.old);
      return stored;
    });
    // The private names are listed as a type argument because `keyof` doesn't see them. `autoBind`
    // lets methods be handed over bare, as `this.send` is in `addOrder`.
    makeAutoObservable<this, 'draft' | 'telling' | 'id' | 'old' | 'record'>(
      this,
      {
        form: false,
        loading: false,
        draft: false,
        telling: false,
        id: false,
        old: false,
        record: false,
      },
      { autoBind: true },
    );
  }

  /** Goes on where an earlier run of the app was ended. */
  async resume(): Promise<void> {
    // Edits of a stored order are laid over its loaded values, so nothing is restored before these
    // are there. A new order has nothing to wait for.
    if (this.id) await when(() => this.loading.value !== null);
    this.draft.start();
    const kept = await this.draft.kept();
    if (!kept) return;
    const { fields, photo, sent } = kept;
    this.form.restore(fields, sent?.values, !this.id);
    for (const { key } of CATEGORIES) {
      const change = fields[key];
      // Runs after `restore` because it replaces the whole category: photos that were stored since
      // the draft was kept must find their place too.
      if (change && this.id) await this.joinPhotos(key, change as PhotoChange, sent?.values[key]);
    }
    // Last of the photos, since joining builds a category from the kept change and would drop this
    // one again.
    if (photo) this.putPhoto(photo.place.key, photo.place.place, photo.photo);
    if (sent && !this.id) this.record.resume(sent, () => ordersLike(sent.values));
    toast.note('Se recuperó lo que no se había guardado');
  }

  private take(stored: StoredInstallation, sent?: Partial<Values>): void {
    // `old` and `id` change together, so a following save addresses the order whose old values it
    // sends.
    this.old = valuesOf(stored, sent);
    this.id = whole(stored.order.id);
  }

  /** The order as it stands now. */
  private async read(sent: Partial<Values>): Promise<Partial<Values> | undefined> {
    // A new one whose answer was lost is corrected.
    this.id ||= await this.record.made();
    // An empty object says that no order is stored yet; `undefined` below says that there was one
    // and it is gone.
    if (!this.id) return {};
    const stored = await findOrder(this.id);
    if (!stored) return undefined;
    // Held before `take` overwrites it: the photos need the state from which the user's changes
    // started.
    const { old } = this;
    this.take(stored, sent);
    // A copy, because keys are deleted from it below while `old` must stay complete.
    const now: Partial<Values> = { ...this.old };
    for (const { key } of CATEGORIES) {
      const change = this.form.changeOf(key);
      if (!change) continue;
      await this.joinPhotos(key, { before: old[key], mine: change.mine }, sent[key]);
      // The form already holds the joined photos of this category, so the answer leaves it out.
      delete now[key];
    }
    return now;
  }

  /** Lays the photos of a category over those that the order has now: what was `sent` without an answer may be there. */
  private async joinPhotos(
    key: PhotoKey,
    { before, mine }: PhotoChange,
    sent: readonly PhotoSlot[] = [],
  ): Promise<void> {
    const now = this.old[key];
    // Names that are no news: those there before the change and those sent. What the order has
    // beyond them is either a photo of ours that arrived or one that somebody else added, and the
    // comparison of the pictures tells which.
    const known = new Set([...before, ...sent].map(({ name }) => name));
    const arrived = await arrivals(
      sent.flatMap(({ photo_url }) => photo_url || []),
      now.filter(({ name }) => !known.has(name)),
      ({ image }) => (image ? image.uri : ''),
    );
    for (const { name } of arrived.all) known.add(name);
    // A photo of ours that did arrive is exchanged for its stored slot, which has a name and an
    // empty `photo_url`. The next save then refers to it instead of sending the picture again.
    const settled = mine.map((slot) => arrived.take(slot.photo_url) ?? slot);
    this.form.set(key, joinedSlots(known, settled, now));
  }

  /** The serials of boxes that are no longer there go with them. */
  selectQuantity(quantity: number): void {
    const { form } = this;
    if (quantity === form.values.quantity_index) return;
    // With quantity 1, ['A', 'B', '', ''] becomes ['A', '', '', '']. The length stays four, so
    // each place still faces its old serial in `old`.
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
    // The place goes along with the request: if the system ends the app behind the camera,
    // `resume` learns from the draft where the photo belongs.
    const photo = await this.draft.pickPhoto({ key, place });
    if (photo) this.putPhoto(key, place, photo);
  }

  putPhoto(key: PhotoKey, place: number, { uri, base64 }: PickedPhoto): void {
    const slots = this.form.values[key];
    this.form.set(key, put(slots, place, { id: slots[place].id, image: { uri }, name: '', photo_url: base64 }));
  }

  /** An order whose answer was lost may stand in the list by now. */
  async leave(): Promise<void> {
    // The draft is given up only after leaving is agreed to; until then the edits could still be
    // restored.
    if (!(await this.form.mayLeave())) return;
    this.draft.end();
    router.back(this.form.inDoubt ? { refresh: 1 } : undefined);
  }

  /** "Guardar" */
  async addOrder(): Promise<void> {
    // `telling` covers the time in which a message is open, so a second tap neither saves nor
    // stacks another message.
    if (this.telling || this.form.locked) return;
    if (!this.form.passes()) return this.say(...this.lack);
    const saved = await this.form.save({
      title: 'Guardando orden',
      send: this.send,
      // A status of 0 or none at all counts as a refusal, and the service's note is shown as the
      // reason.
      saved: ({ status }) => whole(status) > 0,
      refused: ({ note }) => void this.say('¡Error al guardada la orden!', note ?? ''),
      failed: (error) => void this.say(failureText(error)[0], NO_CONNECTION[1]),
    });
    if (!saved) return;
    // Ended before the message is shown: an app closed with the message still open would otherwise
    // bring back a saved order as unsaved.
    this.draft.end();
    await tell('¡Orden guardada con éxito!', saved.note ?? '');
    router.back({ refresh: 1 });
  }

  /**
   * `missing` marks photos only when no field is lacking, so one marked category is enough to
   * choose the text about images.
   */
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

  private send(): Promise<SavedInstallation> {
    const { form, old } = this;
    // The search, the draft and the body all work on this copy, whatever is typed while the
    // request is out.
    const sent = { ...form.values };
    return this.record.save(
      this.id,
      () => ordersLike(sent),
      async (id) => {
        // Kept before the request goes out, so a restart without an answer still knows what was
        // sent. It is forgotten below once a usable answer came; a lost one throws first and
        // leaves it in place.
        void this.draft.keepSent({ id, there: this.record.there, values: sent });
        const body = bodyOf(id, technician(), sent, old);
        const answer = asRecord<SavedInstallation>(await orderService().addOrder(body));
        // With neither a status nor a note nobody can tell whether the order was stored, so this
        // counts as a failed save and not as a refusal.
        if (answer.status === undefined && !answer.note) throw new UnexpectedAnswer('status expected');
        void this.draft.keepSent(undefined);
        return answer;
      },
    );
  }
}

/**
 * Ids of the orders that say the same as the one that is sent, the latest first. A weekend may lie between two tries,
 * and the device's clock may be days off.
 */
async function ordersLike(sent: Values): Promise<number[]> {
  const [from, to] = [-WEEK, WEEK].map((time) => dateText(new Date(Date.now() + time)));
  // All pages are read, as the order may stand on any of them. Number and customer are compared
  // first because the full comparison needs a request for each order.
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
