import { makeAutoObservable } from 'mobx';
import { Form } from '../../core/Form';
import { amountMark, moneyMark } from '../../core/typed';
import { ask, toast } from '../../platform/dialogs';
import { store } from '../store/store';
import { itemWord } from './words';

/** The fields of a listed product that can be changed. */
export interface EditedProduct {
  id: number;
  name: string;
  /** In the open company. */
  quantity: number | string;
  /** With taxes. */
  price: number | string;
}

type Values = Record<'name' | 'quantity' | 'price', string>;

/** All or nothing; the marks stay until the change has been uploaded. */
const storeProduct = (
  id: number,
  company_id: number,
  { name, quantity, price }: Values,
  counted: boolean,
): Promise<void> =>
  store.transaction(async (to) => {
    await to.run('UPDATE product SET name = ?, state = 1 WHERE id = ?', [name, id]);
    const place = [id, company_id];
    await to.run('UPDATE product_company SET price = ? WHERE product_id = ? AND company_id = ?', [
      Number(price),
      ...place,
    ]);
    await to.run('INSERT OR IGNORE INTO product_edit (product_id, company_id) VALUES (?, ?)', place);
    if (!counted) return;
    await to.run('UPDATE product_company SET quantity = ? WHERE product_id = ? AND company_id = ?', [
      Number(quantity),
      ...place,
    ]);
    await to.run('INSERT OR IGNORE INTO stock_edit (product_id, company_id) VALUES (?, ?)', place);
  });

/** Changes a product of the device's own catalogue. */
export class ProductEdit {
  readonly form: Form<Values>;

  constructor(
    private readonly product: EditedProduct,
    private readonly company_id: number,
    private readonly done: () => void,
  ) {
    const { name, quantity, price } = product;
    this.form = new Form({ name, quantity: String(quantity), price: String(price) }, (values) => ({
      name: values.name === '',
      quantity: amountMark(values.quantity, true),
      // An untouched price may have more decimals than people type.
      price: values.price !== String(price) && moneyMark(values.price, true),
    }));
    makeAutoObservable<this, 'product' | 'company_id' | 'done'>(
      this,
      { form: false, product: false, company_id: false, done: false },
      { autoBind: true },
    );
  }

  async save(): Promise<void> {
    if (this.form.locked || !this.form.passes()) return;
    const sure = await ask(
      '¿Esta seguro de modificar este producto?',
      'Si modifica el producto deberá sincronizar para subir los cambios realizados',
      'Modificar',
    );
    if (!sure) return;
    const { product, company_id, form } = this;
    const stored = await form.save({
      title: `Modificando ${itemWord}`,
      send: async () => {
        const counted = form.values.quantity !== String(product.quantity);
        await storeProduct(product.id, company_id, { ...form.values }, counted);
        return true;
      },
      failed: () => toast.danger(`¡Error al modificar el ${itemWord}!`, 'Intente nuevamente'),
    });
    if (stored) this.done();
  }
}
