import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, UnexpectedAnswer, whole } from '../../api/answers';
import { addPhotosByOrder, getPhotosByOrder } from '../../api/workshop/orders';
import type { OrderPhoto, RepairOrder } from '../../api/workshop/records';
import { reportFailure } from '../../core/failure';
import { Load } from '../../core/Load';
import { toast } from '../../platform/dialogs';
import { pickPhoto } from '../../platform/photos';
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
  private doubt: PhotoPlace | null = null;

  constructor(
    private readonly order: RepairOrder,
    private readonly request: (order_id: number) => Promise<OrderPhoto[]> = getPhotosByOrder,
  ) {
    makeAutoObservable<this, 'order' | 'request' | 'picking' | 'sending' | 'doubt'>(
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
      },
      { autoBind: true },
    );
  }

  private async ask(): Promise<OrderPhoto[]> {
    return asList<OrderPhoto>(await this.request(this.order.id));
  }

  shown(): void {
    this.allInReport = false;
    if (!this.stored.value) void this.load();
  }

  async load(): Promise<void> {
    const photos = await this.stored.start();
    if (!photos) return;
    const known = new Set(photos.map(({ id }) => whole(id)));
    // Photos may have been added before the list came.
    const added = this.places.filter(({ id, unsent }) => unsent || !known.has(id));
    runInAction(() => (this.places = [...photos.map((photo) => new PhotoPlace(photo)), ...added]));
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
    const next = () =>
      this.doubt?.unsent ? this.doubt : this.places.find((place) => place.unsent && !refused.has(place));
    try {
      for (let place = next(); place; place = next()) {
        try {
          await this.send(place);
        } catch (error) {
          reportFailure(error);
          if (this.doubt) return false;
          refused.add(place);
        }
      }
      return refused.size === 0;
    } finally {
      runInAction(() => (this.sending = undefined));
    }
  }

  private async send(place: PhotoPlace): Promise<void> {
    const { id_category, taken, inReport } = place;
    const is_enable = inReport.value ? 1 : 0;
    const arrived = this.doubt === place ? await this.findUnknown(id_category) : undefined;
    this.doubt = place;
    const photo = { image_hash: taken?.base64 ?? '', id_category, is_enable };
    const answer = asRecord<OrderPhoto>(arrived ?? (await addPhotosByOrder(photo, this.order.id)), 'id');
    this.doubt = null;
    if (!(whole(answer.id) > 0)) throw new UnexpectedAnswer('photo refused');
    place.load({ ...answer, is_enable });
  }

  /** The newest photo that the back end has and nobody here knows. */
  private async findUnknown(category: number): Promise<OrderPhoto | undefined> {
    const known = new Set(this.places.map(({ id }) => id));
    const photos = await this.ask();
    return photos.findLast(
      ({ id, id_category }) => whole(id) > 0 && !known.has(whole(id)) && (whole(id_category) || 0) === category,
    );
  }
}
