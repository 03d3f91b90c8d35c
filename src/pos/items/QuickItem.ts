import { makeAutoObservable } from 'mobx';
import type { Sale } from '../Sale';

/** Sells something that is not in the catalogue. */
export class QuickItem {
  readonly kind = 'quick';

  constructor(
    readonly sale: Sale,
    readonly close: () => void,
  ) {
    makeAutoObservable(this, { kind: false, sale: false, close: false }, { autoBind: true });
  }
}
