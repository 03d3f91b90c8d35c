import type { Form } from '../../core/Form';
import type { Load } from '../../core/Load';
import type { Lists, ProductValues } from './record';

/** The product in the form, as its dialogs change it. */
export interface OpenProduct {
  form: Form<ProductValues>;
  lists: Load<Lists>;
  change: (values: Partial<ProductValues>) => void;
}
