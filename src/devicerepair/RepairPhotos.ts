import { makeAutoObservable } from 'mobx';
import type { DeviceRepairOrder, DeviceRepairPhoto } from '../api/deviceRepair';
import { UploadPaths } from '../api/paths';
import { newPhoto, storedPhoto } from '../core/listedPhotos';
import { type PickedPhoto, pickPhoto } from '../platform/photos';

/** Pictures of the device: the stored ones first, then the new ones as they were taken. */
export class RepairPhotos {
  photos: DeviceRepairPhoto[];

  constructor(stored: DeviceRepairOrder['photos'] = []) {
    this.photos = (stored ?? []).map(({ photo_url }) => storedPhoto(UploadPaths.DEVICE_REPAIR_URL, photo_url));
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async selectPhoto(): Promise<void> {
    const photo = await pickPhoto();
    if (photo) this.put(photo);
  }

  put(photo: PickedPhoto): void {
    this.photos.push(newPhoto(photo));
  }

  /** Marks one as deleted, or takes the mark away. */
  activeImage(position: number): void {
    const photo = this.photos[position];
    photo.is_active = photo.is_active === 1 ? 0 : 1;
  }

  /** Those that the back end keeps of what is sent now. */
  get added(): DeviceRepairPhoto[] {
    return this.photos.filter((photo) => photo.new === 1 && photo.is_active === 1);
  }

  /** Pictures that turn out to have arrived must not be added a second time. */
  settle(added: readonly DeviceRepairPhoto[], stored: DeviceRepairOrder['photos']): void {
    const known = new Set(this.photos.map(({ old_photo }) => old_photo));
    const names = (stored ?? []).map(({ photo_url }) => photo_url).filter((name) => !known.has(name));
    if (names.length !== added.length) return;
    added.forEach((photo, position) => {
      const name = names[position];
      Object.assign(photo, { name, old_photo: name, photo_url: '', new: 0 });
    });
  }
}
