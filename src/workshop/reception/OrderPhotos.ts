import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, whole } from '../../api/answers';
import { addPhotosByOrder, getPhotosByOrder, removePhotoOrder } from '../../api/workshop/orders';
import type { OrderPhoto, RepairOrder } from '../../api/workshop/records';
import { arrivedPhotos } from '../../core/arrivedPhotos';
import { reportFailure } from '../../core/failure';
import { Load } from '../../core/Load';
import { toast } from '../../platform/dialogs';
import { type PickedPhoto, pickPhoto } from '../../platform/photos';
import { PhotoPlace } from './PhotoPlace';
import type { Page } from './Reception';

/** The photos of a vehicle as it came in. Each goes to the back end as soon as it is taken, and stays until it is there. */
export class OrderPhotos implements Page {
  /** The back end's places, then those that were added here. */
  places: readonly PhotoPlace[] = [];
  readonly stored = new Load(() => this.ask());
  /** The switch for all photos, and for those that are taken next; it begins switched off. */
  allInReport = false;
  /** The photo that may be deleted. */
  chosen: PhotoPlace | null = null;
  private picking = false;
  private sending?: Promise<boolean> = undefined;
  /** Its answer was lost, perhaps not the photo. */
  private doubt: { taken: PickedPhoto; id_category: number; is_enable: number } | null = null;

  constructor(
    private readonly order: RepairOrder,
    private readonly request: (order_id: number) => Promise<OrderPhoto[]> = getPhotosByOrder,
    /** A photo goes out with its place, and with whether the order's papers show it. */
    private readonly placed = true,
  ) {
    makeAutoObservable<this, 'order' | 'request' | 'placed' | 'picking' | 'sending' | 'doubt'>(
      this,
      {
        places: observableRef,
        chosen: observableRef,
        sending: observableRef,
        stored: false,
        picking: false,
        doubt: false,
        order: false,
        request: false,
        placed: false,
      },
      { autoBind: true },
    );
  }

  private async ask(): Promise<OrderPhoto[]> {
    return asList<OrderPhoto>(await this.request(this.order.id));
  }

  /** Each time, because other devices take photos too. */
  shown(): void {
    this.allInReport = false;
    void this.load();
  }

  async load(): Promise<void> {
    const known = this.ids;
    const photos = await this.stored.start();
    if (photos) this.join(photos, known);
  }

  private get ids(): Set<number> {
    return new Set(this.places.map(({ id }) => id));
  }

  /** `known` are the photos that were here before the others were asked for: the answer can't have any newer one. */
  private join(photos: readonly OrderPhoto[], known: Set<number>): void {
    const isNewer = (place: PhotoPlace) => place.unsent || !known.has(place.id);
    const left = new Set(this.places);
    const take = (fits: (place: PhotoPlace) => boolean) => {
      const place = [...left].find(fits);
      if (place) left.delete(place);
      return place;
    };
    const places = photos.map((photo) => {
      const id = whole(photo.id) || 0;
      const category = whole(photo.id_category) || 0;
      const place =
        take((other) => id > 0 && other.id === id) ??
        take((other) => category > 0 && other.id_category === category && !(id > 0 && isNewer(other)));
      if (!place) return new PhotoPlace(photo);
      if (!isNewer(place)) place.show(photo);
      return place;
    });
    this.places = [...places, ...[...left].filter(isNewer)];
  }

  /** The back end doesn't have all of them yet. */
  get unsent(): boolean {
    return this.places.some(({ unsent }) => unsent);
  }

  stateOf(place: PhotoPlace): 'busy' | 'failed' | undefined {
    if (!place.unsent) return undefined;
    return this.sending ? 'busy' : 'failed';
  }

  /** A tap on a place takes its photo, sends it once more, or offers to delete it. */
  async press(place: PhotoPlace): Promise<void> {
    if (place.unsent) {
      toast.clear();
      await this.save();
    } else if (place.id) this.choose(place);
    else await this.take(place);
  }

  add(): Promise<void> {
    return this.take(new PhotoPlace());
  }

  choose(place: PhotoPlace | null): void {
    this.chosen = place;
  }

  /** The place stays, ready for another photo. */
  onDelete(): void {
    this.chosen?.put(null);
    this.chosen = null;
  }

  selectAll(on: boolean): void {
    this.allInReport = on;
    for (const { id, inReport } of this.places) if (id) void inReport.set(on);
  }

  /** True when the back end has all photos. */
  save(): Promise<boolean> {
    this.sending ??= Promise.resolve().then(this.sendAll);
    return this.sending;
  }

  private async take(place: PhotoPlace): Promise<void> {
    if (this.picking) return;
    this.picking = true;
    const photo = await pickPhoto();
    this.picking = false;
    if (!photo) return;
    place.put(photo, this.allInReport);
    if (!this.places.includes(place)) runInAction(() => (this.places = [...this.places, place]));
    await this.save();
  }

  /** One after the other: so a lost answer leaves no more than one photo in doubt. */
  private async sendAll(): Promise<boolean> {
    const refused = new Set<PhotoPlace>();
    const next = () => this.places.find((place) => place.unsent && !refused.has(place));
    try {
      if (!this.unsent && !this.doubt) return true;
      await this.look();
      for (let place = next(); place; place = next()) {
        if (!(await this.send(place))) refused.add(place);
      }
      if (refused.size) reportFailure(undefined);
      return refused.size === 0;
    } catch (error) {
      reportFailure(error);
      return false;
    } finally {
      runInAction(() => (this.sending = undefined));
    }
  }

  /** False when the back end will not have it. */
  private async send(place: PhotoPlace): Promise<boolean> {
    const { taken, inReport } = place;
    if (!taken) return true;
    // A place holds one photo: the one that another device has put there stays.
    const isFilled = this.places.some((other) => other.id > 0 && other.id_category === place.id_category);
    const id_category = isFilled ? 0 : place.id_category;
    const is_enable = inReport.value ? 1 : 0;
    this.doubt = { taken, id_category, is_enable };
    const about = this.placed ? { id_category, is_enable } : {};
    const answer = await addPhotosByOrder({ image_hash: taken.base64, ...about }, this.order.id);
    const photo = asRecord<OrderPhoto>(answer, 'id');
    this.doubt = null;
    if (!(whole(photo.id) > 0)) return false;
    this.keep(place, { ...photo, is_enable });
    return true;
  }

  /** Others may have taken photos meanwhile. */
  private async look(): Promise<void> {
    const known = this.ids;
    const photos = await this.ask();
    await this.clearDoubt(photos);
    this.join(photos, known);
  }

  private keep(place: PhotoPlace, photo: OrderPhoto): void {
    place.load(photo);
    // The list may have brought it too.
    this.places = this.places.filter((other) => other === place || !other.id || other.id !== place.id);
  }

  /** Whether the last photo arrived although its answer was lost: then it is among those that nobody here knows. */
  private async clearDoubt(photos: readonly OrderPhoto[]): Promise<void> {
    const { doubt, ids: known } = this;
    if (!doubt) return;
    const others = photos.filter(
      ({ id, id_category }) =>
        whole(id) > 0 && !known.has(whole(id)) && (whole(id_category) || 0) === doubt.id_category,
    );
    const latest = others.reverse();
    const [arrived] = await arrivedPhotos([doubt.taken.base64], latest, ({ photo_url }) => photo_url ?? '');
    const place = this.places.find(({ taken }) => taken === doubt.taken);
    if (arrived && place) this.keep(place, { ...arrived, is_enable: doubt.is_enable });
    // It was thrown away meanwhile.
    else if (arrived) await removePhotoOrder(arrived.id, arrived.photo_url ?? '');
    this.doubt = null;
  }
}
