import { makeAutoObservable } from 'mobx';
import type { Product } from '../../api/pos';
import type { Sale } from '../Sale';

/** Shows a catalogue item whole and adds it with a chosen quantity, discount and price. */
export class ProductDetail {
  readonly kind = 'detail';

  constructor(
    readonly sale: Sale,
    readonly item: Product,
    readonly close: () => void,
    readonly selectCabys: () => void,
  ) {
    makeAutoObservable(
      this,
      { kind: false, sale: false, item: false, close: false, selectCabys: false },
      { autoBind: true },
    );
  }
}
