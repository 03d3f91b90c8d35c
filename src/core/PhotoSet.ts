import { makeAutoObservable, observableRef } from 'mobx';
import { type PickedPhoto, pickPhoto } from '../platform/photos';

/** New pictures that go out together, in the order in which they were taken. */
export class PhotoSet {
  photos: readonly PickedPhoto[] = [];
  private picking = false;

  constructor() {
    makeAutoObservable<this, 'picking'>(this, { photos: observableRef, picking: false }, { autoBind: true });
  }

  /** One at a time: a second tap asks nothing more. */
  async add(): Promise<void> {
    if (this.picking) return;
    this.picking = true;
    const photo = await pickPhoto();
    this.picking = false;
    if (photo) this.put(photo);
  }

  put(photo: PickedPhoto): void {
    this.photos = [...this.photos, photo];
  }

  remove(position: number): void {
    this.photos = this.photos.filter((_, index) => index !== position);
  }

  clear(): void {
    this.photos = [];
  }
}
