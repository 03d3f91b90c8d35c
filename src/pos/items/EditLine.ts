import { makeAutoObservable } from 'mobx';
import type { SaleLine } from '../../api/pos';
import type { Catalogue } from '../Catalogue';
import type { Sale } from '../Sale';

/** Edits one line of the cart on a copy; only "Actualizar" writes it back. */
export class EditLine {
  readonly kind = 'edit';

  constructor(
    readonly sale: Sale,
    readonly catalogue: Catalogue,
    readonly line: SaleLine,
    readonly close: () => void,
  ) {
    makeAutoObservable(
      this,
      { kind: false, sale: false, catalogue: false, line: false, close: false },
      { autoBind: true },
    );
  }
}
