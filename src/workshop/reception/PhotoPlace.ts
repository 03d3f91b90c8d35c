import { makeAutoObservable, observableRef } from 'mobx';
import { isMissing, isSet, refuseReport, whole } from '../../api/answers';
import { removePhotoOrder, updateRepairOrderPhoto } from '../../api/workshop/orders';
import type { OrderPhoto } from '../../api/workshop/records';
import { Optimistic } from '../../core/Optimistic';
import type { Queue } from '../../core/Queue';
import type { PickedPhoto } from '../../platform/photos';

/** Takes a photo off its order. One that an earlier try, or somebody else, has taken off is as gone. */
export async function removePhoto({ id, photo_url }: OrderPhoto): Promise<true> {
  const answer = await removePhotoOrder(id, photo_url ?? '');
  return isMissing(answer) || refuseReport(answer);
}

/** Where one photo of an order belongs. */
export class PhotoPlace {
  /** 0 for a photo that has no place of its own. */
  id_category = 0;
  name_category = '';
  /** 0 while the back end has none. */
  id = 0;
  photo_url = '';
  /** Taken here. It goes on being shown when it has arrived: on a slow line it would take long to come back. */
  taken: PickedPhoto | null = null;
  /** The order's papers show it. */
  readonly inReport = new Optimistic(false, (on) =>
    // It may have been deleted before its turn.
    this.turns.beside(async () => !this.id || refuseReport(await updateRepairOrderPhoto(this.id, on ? 1 : 0))),
  );

  constructor(
    photo: Partial<OrderPhoto>,
    /** All that is sent about the photos of the order. */
    private readonly turns: Queue,
  ) {
    makeAutoObservable<this, 'turns'>(this, { taken: observableRef, inReport: false, turns: false });
    this.show(photo);
  }

  get uri(): string {
    return this.taken?.uri ?? this.photo_url;
  }

  get unsent(): boolean {
    return !!this.taken && !this.id;
  }

  /** What the back end has there, which another device may have changed. */
  show(photo: Partial<OrderPhoto>): void {
    this.id_category = whole(photo.id_category) || 0;
    this.name_category = photo.name_category ?? '';
    if (this.id !== whole(photo.id)) this.taken = null;
    this.load(photo);
  }

  load({ id, photo_url, is_enable }: Partial<OrderPhoto>): void {
    this.id = whole(id) || 0;
    this.photo_url = photo_url ?? '';
    this.inReport.load(isSet(is_enable));
  }

  /** Another photo has its place: this one is one more of the vehicle. */
  giveWay(): void {
    this.id_category = 0;
    this.name_category = '';
  }

  /** Another photo, or none. */
  put(taken: PickedPhoto | null, inReport = false): void {
    this.taken = taken;
    this.load({ is_enable: inReport ? 1 : 0 });
  }
}
