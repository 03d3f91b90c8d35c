import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, UnexpectedAnswer, whole } from '../../api/answers';
import { addPhotosByOrder } from '../../api/workshop/orders';
import type { OrderPhoto, RepairOrder } from '../../api/workshop/records';
import { getOrderPhotos } from '../../api/workshop/work';
import { reportFailure } from '../../core/failure';
import { Load } from '../../core/Load';
import { type PickedPhoto, pickPhoto } from '../../platform/photos';

/** A picture taken here has no id before the back end has it. */
export interface TakenPhoto extends OrderPhoto {
  image_hash?: string;
  is_loading?: boolean;
}

/** The pictures of an order: new ones go up at once and stand first. */
export class OrderPhotos {
  readonly stored: Load<OrderPhoto[]>;
  photos: readonly TakenPhoto[] = [];
  /** The one on top of the page. */
  current: OrderPhoto | null = null;
  /** Position of the one seen whole. */
  viewed: number | null = null;
  /** Asked about before it is deleted. */
  doomed: TakenPhoto | null = null;

  constructor(private readonly order: RepairOrder) {
    this.stored = new Load(async () => asList<OrderPhoto>(await getOrderPhotos(order.id)));
    makeAutoObservable<this, 'order'>(
      this,
      { stored: false, order: false, photos: observableRef, current: observableRef, doomed: observableRef },
      { autoBind: true },
    );
  }

  async start(): Promise<void> {
    const answer = await this.stored.start();
    if (!answer) return;
    runInAction(() => {
      const taken = this.photos.filter(({ image_hash }) => image_hash);
      this.photos = [...taken, ...answer.filter(({ id }) => whole(id) > 0)];
      this.current = answer[0]?.photo_url ? answer[0] : null;
    });
  }

  async add(): Promise<void> {
    const picked = await pickPhoto();
    if (picked) await this.take(picked);
  }

  take({ uri, base64 }: PickedPhoto): Promise<void> {
    const photo = observable<TakenPhoto>({ id: 0, photo_url: uri, image_hash: base64 });
    this.photos = [photo, ...this.photos];
    return this.upload(photo);
  }

  private async upload(photo: TakenPhoto): Promise<void> {
    if (photo.is_loading) return;
    runInAction(() => (photo.is_loading = true));
    try {
      const answer = await addPhotosByOrder({ image_hash: photo.image_hash ?? '' }, this.order.id);
      const { id, photo_url } = asRecord<typeof answer>(answer);
      if (!(whole(id) > 0)) throw new UnexpectedAnswer('id expected');
      runInAction(() => Object.assign(photo, { id, photo_url }));
    } catch (error) {
      reportFailure(error);
    } finally {
      runInAction(() => (photo.is_loading = false));
    }
  }

  /** Shows a picture whole; one that did not go up is sent again. */
  async select(photo: TakenPhoto): Promise<void> {
    if (photo.is_loading) return;
    if (!photo.id) return this.upload(photo);
    this.current = photo;
    this.viewed = this.photos.indexOf(photo);
  }

  close(): void {
    this.viewed = null;
  }

  askToDelete(photo: TakenPhoto): void {
    if (photo.is_loading) return;
    // The back end never had it.
    if (!photo.id) this.drop(photo);
    else this.doomed = photo;
  }

  keep(): void {
    this.doomed = null;
  }

  drop(photo: OrderPhoto): void {
    this.doomed = null;
    this.photos = this.photos.filter((other) => other !== photo);
    if (this.current === photo) this.current = this.photos[0] ?? null;
  }
}
