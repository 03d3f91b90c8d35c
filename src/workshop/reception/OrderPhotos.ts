import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, whole } from '../../api/answers';
import { ConnectionError } from '../../api/request';
import { addPhotosByOrder, getPhotosByOrder } from '../../api/workshop/orders';
import type { OrderPhoto, RepairOrder } from '../../api/workshop/records';
import { arrivedPhotos } from '../../core/arrivedPhotos';
import { reportFailure } from '../../core/failure';
import { Load } from '../../core/Load';
import { Queue } from '../../core/Queue';
import { toast } from '../../platform/dialogs';
import { type PickedPhoto, pickPhoto } from '../../platform/photos';
import { PhotoPlace, removePhoto } from './PhotoPlace';
import type { Page } from './Reception';

/** What a deleted photo leaves: its place, if it had one. */
const emptied = (photo: OrderPhoto): OrderPhoto[] =>
  whole(photo.id_category) ? [{ ...photo, id: 0, photo_url: '', is_enable: 0 }] : [];

/** The photos of a vehicle as it came in. Each goes to the back end as soon as it is taken, and stays until it is there. */
export class OrderPhotos implements Page {
  /** The back end's places, then those that were added here. */
  places: readonly PhotoPlace[] = [];
  readonly stored = new Load(() => this.turns.add(this.look));
  /** The switch for all photos, and for those that are taken next; it begins switched off. */
  allInReport = false;
  /** The photo that may be deleted. */
  chosen: PhotoPlace | null = null;
  /** One request at a time: a list that was asked for while a photo or a mark was on its way may lack it. */
  private readonly turns = new Queue();
  /** Photos that were taken off the order here. A list that is on its way may still have them. */
  private readonly deleted = new Set<number>();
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
    makeAutoObservable<this, 'order' | 'request' | 'placed' | 'turns' | 'deleted' | 'picking' | 'sending' | 'doubt'>(
      this,
      {
        places: observableRef,
        chosen: observableRef,
        sending: observableRef,
        stored: false,
        turns: false,
        deleted: false,
        picking: false,
        doubt: false,
        order: false,
        request: false,
        placed: false,
      },
      { autoBind: true },
    );
  }

  /** Each time, because other devices take photos too. */
  shown(): void {
    this.allInReport = false;
    void this.stored.start();
  }

  /** Others may have taken photos meanwhile. */
  private async look(): Promise<true> {
    const photos = asList<OrderPhoto>(await this.request(this.order.id));
    await this.clearDoubt(photos);
    this.join(photos.flatMap((photo) => (this.deleted.has(whole(photo.id)) ? emptied(photo) : photo)));
    return true;
  }

  /** What was taken here and is yet to be sent stays. */
  private join(photos: readonly OrderPhoto[]): void {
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
        take((other) => category > 0 && other.id_category === category && !(id > 0 && other.unsent));
      if (!place) return new PhotoPlace(photo, this.turns);
      if (!place.unsent) place.show(photo);
      return place;
    });
    this.places = [...places, ...[...left].filter(({ unsent }) => unsent)];
  }

  /** The back end doesn't have all of them yet, or perhaps one that was thrown away. */
  get unsent(): boolean {
    return !!this.doubt || this.places.some(({ unsent }) => unsent);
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
    return this.take(new PhotoPlace({}, this.turns));
  }

  choose(place: PhotoPlace | null): void {
    this.chosen = place;
  }

  /** The place stays, ready for another photo. */
  onDelete(): void {
    if (this.chosen?.id) this.deleted.add(this.chosen.id);
    this.chosen?.put(null);
    this.chosen = null;
  }

  selectAll(on: boolean): void {
    this.allInReport = on;
    for (const { id, inReport } of this.places) if (id) void inReport.set(on);
  }

  /** True when the back end has all photos, marked as they are shown. */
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
      const marks = this.places.filter(({ id }) => id).map(({ inReport }) => inReport.set(inReport.value));
      if (!(await Promise.all(marks)).every(Boolean)) return false;
      if (!this.unsent) return true;
      await this.turns.add(this.look);
      for (let place = next(); place; place = next()) {
        const own = place;
        if (!(await this.turns.add(() => this.tried(own)))) refused.add(own);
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

  /** A photo that the back end breaks down over holds up no other, but it may have been kept all the same. */
  private async tried(place: PhotoPlace): Promise<boolean> {
    try {
      return await this.send(place);
    } catch (error) {
      if (error instanceof ConnectionError) throw error;
      await this.look();
      return !place.unsent;
    }
  }

  /** False when the back end will not have it. */
  private async send(place: PhotoPlace): Promise<boolean> {
    const { taken, inReport } = place;
    if (!taken) return true;
    // A place holds one photo: the one that another device has put there stays.
    if (this.places.some((other) => other.id > 0 && other.id_category === place.id_category)) place.giveWay();
    const { id_category } = place;
    const is_enable = inReport.value ? 1 : 0;
    this.doubt = { taken, id_category, is_enable };
    const about = this.placed ? { id_category, is_enable } : {};
    const answer = await addPhotosByOrder({ image_hash: taken.base64, ...about }, this.order.id);
    const photo = asRecord<OrderPhoto>(answer, 'id');
    this.doubt = null;
    if (!(whole(photo.id) > 0)) return false;
    place.load({ ...photo, is_enable });
    return true;
  }

  /** Whether the last photo arrived although its answer was lost: then it is among those that nobody here knows. */
  private async clearDoubt(photos: readonly OrderPhoto[]): Promise<void> {
    const { doubt, places, deleted } = this;
    if (!doubt) return;
    const known = new Set([...places.map(({ id }) => id), ...deleted]);
    const others = photos.filter(
      ({ id, id_category }) =>
        whole(id) > 0 && !known.has(whole(id)) && (whole(id_category) || 0) === doubt.id_category,
    );
    const latest = others.reverse();
    const [arrived] = await arrivedPhotos([doubt.taken.base64], latest, ({ photo_url }) => photo_url ?? '');
    const place = this.places.find(({ taken }) => taken === doubt.taken);
    if (arrived && place) place.load({ ...arrived, is_enable: doubt.is_enable });
    else if (arrived) {
      // It was thrown away meanwhile.
      await removePhoto(arrived);
      deleted.add(whole(arrived.id));
    }
    this.doubt = null;
  }
}
