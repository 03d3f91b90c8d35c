import { makeAutoObservable, observableRef } from 'mobx';
import { type PickedPhoto, pickPhoto } from '../platform/photos';

/** New pictures that go out together, in the order in which they were taken. */
export class PhotoSet {
  photos: readonly PickedPhoto[] = [];

  constructor() {
    makeAutoObservable(this, { photos: observableRef }, { autoBind: true });
  }

  async add(): Promise<void> {
    const photo = await pickPhoto();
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
