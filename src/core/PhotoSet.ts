import { makeAutoObservable, observableRef } from 'mobx';
import { type PickedPhoto, pendingPhoto, pickPhoto } from '../platform/photos';

/** New pictures that go out together, in the order in which they were taken. */
export class PhotoSet {
  photos: readonly PickedPhoto[] = [];
  /** The camera is open: the app may end behind it. */
  taking = false;

  constructor() {
    makeAutoObservable(this, { photos: observableRef }, { autoBind: true });
  }

  async add(): Promise<void> {
    if (this.taking) return;
    this.taking = true;
    const photo = await pickPhoto();
    if (photo) this.put(photo);
    this.close();
  }

  private close(): void {
    this.taking = false;
  }

  /** Fetches the photo that an earlier run of the app didn't live to see. */
  async resume(): Promise<void> {
    const photo = await pendingPhoto().catch(() => undefined);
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
