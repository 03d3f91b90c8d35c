import { makeAutoObservable, observableRef } from 'mobx';
import type { RepairOrder } from '../../api/workshop/records';
import { getOrderPhotos } from '../../api/workshop/work';
import { OrderPhotos } from '../reception/OrderPhotos';
import type { PhotoPlace } from '../reception/PhotoPlace';

/** The photos that an order has, without the places that wait for one; those taken here stand first. */
export class Gallery {
  readonly photos: OrderPhotos;
  private selected: PhotoPlace | null = null;
  /** Position of the one seen whole. */
  viewed: number | null = null;

  constructor(order: RepairOrder) {
    this.photos = new OrderPhotos(order, getOrderPhotos, false);
    makeAutoObservable<this, 'selected'>(this, { photos: false, selected: observableRef }, { autoBind: true });
  }

  get shown(): PhotoPlace[] {
    const photos = this.photos.places.filter(({ uri }) => uri);
    return [...photos.filter(({ taken }) => taken).reverse(), ...photos.filter(({ id, taken }) => id && !taken)];
  }

  /** What stands over the page: the chosen one, else the back end's first. */
  get banner(): string {
    return this.selected?.uri || this.photos.places[0]?.uri || '';
  }

  /** Shows a photo whole; one that did not arrive is sent again. */
  async select(photo: PhotoPlace): Promise<void> {
    if (this.photos.stateOf(photo) === 'failed') return this.photos.press(photo);
    this.selected = photo;
    this.viewed = this.shown.indexOf(photo);
  }

  close(): void {
    this.viewed = null;
  }

  /** One on its way can't be taken back. */
  askToDelete(photo: PhotoPlace): void {
    if (this.photos.stateOf(photo) !== 'busy') this.photos.choose(photo);
  }
}
