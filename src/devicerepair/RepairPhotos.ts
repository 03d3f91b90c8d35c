import { makeAutoObservable } from 'mobx';
import type { DeviceRepairOrder, DeviceRepairPhoto } from '../api/deviceRepair';
import { UploadPaths } from '../api/paths';
import type { Form } from '../core/Form';
import { newPhoto, settledPhotos } from '../core/listedPhotos';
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

  /** After a save without an answer. */
  async settle(sent: readonly DeviceRepairPhoto[], stored: DeviceRepairOrder['photos']): Promise<void> {
    const names = (stored ?? []).map(({ photo_url }) => photo_url);
    this.form.set('photos', await settledPhotos(this.photos, sent, names, UploadPaths.DEVICE_REPAIR_URL));
  }
}
