import { makeAutoObservable } from 'mobx';
import type { Product } from '../../api/pos';
import type { Sale } from '../Sale';

/** Chooses the add-ons of a dish. */
export class AddOns {
  readonly kind = 'addOns';

  constructor(
    readonly sale: Sale,
    readonly item: Product,
    readonly close: () => void,
  ) {
    makeAutoObservable(this, { kind: false, sale: false, item: false, close: false }, { autoBind: true });
  }
}
