import { makeAutoObservable } from 'mobx';
import type { DeviceRepairOrder, DeviceRepairPhoto } from '../api/deviceRepair';
import { UploadPaths } from '../api/paths';
import { arrivedPhotos } from '../core/arrivedPhotos';
import type { Form } from '../core/Form';
import { pictureAddress } from '../core/installation';
import { newPhoto, storedPhoto } from '../core/listedPhotos';
import type { PickedPhoto } from '../platform/photos';
import type { Values } from './orderValues';

/** Pictures of the device: the stored ones first, then the new ones as they were taken. */
export class RepairPhotos {
  constructor(
    private readonly form: Form<Values>,
    private readonly pick: () => Promise<PickedPhoto | undefined>,
  ) {
    makeAutoObservable<this, 'form' | 'pick'>(this, { form: false, pick: false }, { autoBind: true });
  }

  get photos(): readonly DeviceRepairPhoto[] {
    return this.form.values.photos;
  }

  async selectPhoto(): Promise<void> {
    const photo = await this.pick();
    if (photo) this.put(photo);
  }

  put(photo: PickedPhoto): void {
    this.form.set('photos', [...this.photos, newPhoto(photo)]);
  }

  /** Marks one as deleted, or takes the mark away. */
  activeImage(position: number): void {
    const marked = (photo: DeviceRepairPhoto) => ({ ...photo, is_active: photo.is_active === 1 ? 0 : 1 }) as const;
    this.form.set(
      'photos',
      this.photos.map((photo, place) => (place === position ? marked(photo) : photo)),
    );
  }

  /** Pictures that were `sent` without an answer, and turn out to have arrived, must not be added a second time. */
  async settle(sent: readonly DeviceRepairPhoto[], stored: DeviceRepairOrder['photos']): Promise<void> {
    const known = new Set(sent.map(({ old_photo }) => old_photo));
    const names = (stored ?? []).map(({ photo_url }) => photo_url).filter((name) => !known.has(name));
    const added = sent.filter((photo) => photo.new === 1 && photo.is_active === 1).map(({ photo_url }) => photo_url);
    const arrived = await arrivedPhotos(added, names, (name) => pictureAddress(UploadPaths.DEVICE_REPAIR_URL, name));
    const left = added.flatMap((photo_url, place) => {
      const name = arrived[place];
      return name === undefined ? [] : [{ photo_url, name }];
    });
    const settled = (photo: DeviceRepairPhoto): DeviceRepairPhoto => {
      const place = photo.new === 1 ? left.findIndex(({ photo_url }) => photo_url === photo.photo_url) : -1;
      if (place < 0) return photo;
      const [{ name }] = left.splice(place, 1);
      return { ...storedPhoto(UploadPaths.DEVICE_REPAIR_URL, name), is_active: photo.is_active };
    };
    this.form.set('photos', this.photos.map(settled));
  }
}
