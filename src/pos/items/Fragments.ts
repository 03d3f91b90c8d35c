import { makeAutoObservable } from 'mobx';
import type { Product } from '../../api/pos';
import type { Sale } from '../Sale';

/** Sells an item in whole boxes and loose fractions. */
export class Fragments {
  readonly kind = 'fragments';

  constructor(
    readonly sale: Sale,
    readonly item: Product,
    readonly close: () => void,
  ) {
    makeAutoObservable(this, { kind: false, sale: false, item: false, close: false }, { autoBind: true });
  }
}
