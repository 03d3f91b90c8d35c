import { makeAutoObservable } from 'mobx';
import { decimal } from '../../api/answers';
import { Form } from '../../core/Form';
import { cents } from '../../core/money';
import { amountMark, moneyMark, sameAmount, shown } from '../../core/typed';
import { ask, toast } from '../../platform/dialogs';
import type { Money } from '../../sale/Money';
import type { EditedField } from '../store/productEdits';
import { store } from '../store/store';
import { itemWord } from './words';

/** The fields of a listed product that can be changed. */
export interface EditedProduct {
  id: number;
  name: string;
  /** In the open company. */
  quantity: number | string;
  /** With taxes, in base currency. */
  price: number | string;
}

type Values = Record<EditedField, string>;
type Changed = Partial<Record<EditedField, string | number>>;

/** All or nothing. What was changed is noted until it has been uploaded. */
const storeProduct = (id: number, company_id: number, changed: Changed): Promise<void> =>
  store.transaction(async (to) => {
    const { name, quantity, price } = changed;
    await to.run('UPDATE product SET name = coalesce(?, name), state = 1 WHERE id = ?', [name ?? null, id]);
    await to.run(
      `UPDATE product_company SET quantity = coalesce(?, quantity), price = coalesce(?, price)
       WHERE product_id = ? AND company_id = ?`,
      [quantity ?? null, price ?? null, id, company_id],
    );
    for (const field of Object.keys(changed)) {
      await to.run('INSERT OR REPLACE INTO edited_field (product_id, company_id, field) VALUES (?, ?, ?)', [
        id,
        company_id,
        field,
      ]);
    }
  });

/** What was typed in another currency, to the cent of the base currency unless it would no longer show as typed. */
function basePrice(typed: number, rate: number): number {
  const price = cents(typed / rate);
  return cents(price * rate) === typed ? price : typed / rate;
}

/** Changes a product of the device's own catalogue. */
export class ProductEdit {
  readonly form: Form<Values>;
  /** Before the price: what is typed there is in the currency that the tiles show. */
  readonly symbol: string;
  private readonly rate: number;
  private readonly opened: Values;

  constructor(
    private readonly product: EditedProduct,
    private readonly company_id: number,
    money: Pick<Money, 'symbol' | 'rate'>,
    private readonly done: () => void,
  ) {
    this.symbol = money.symbol;
    this.rate = money.rate;
    const { name, quantity, price } = product;
    this.opened = { name, quantity: String(sameAmount(quantity)), price: shown(cents(decimal(price) * this.rate)) };
    this.form = new Form({ ...this.opened }, (values) => ({
      name: values.name === '',
      quantity: amountMark(values.quantity, true),
      price: moneyMark(values.price, true),
    }));
    makeAutoObservable<this, 'product' | 'company_id' | 'rate' | 'opened' | 'done'>(
      this,
      { form: false, symbol: false, product: false, company_id: false, rate: false, opened: false, done: false },
      { autoBind: true },
    );
  }

  /** An untouched amount stays as it is: what its field shows is rounded. */
  private get changed(): Changed {
    const { name, quantity, price } = this.form.values;
    return {
      ...(name !== this.opened.name && { name }),
      ...(quantity !== this.opened.quantity && { quantity: Number(quantity) }),
      ...(price !== this.opened.price && { price: basePrice(Number(price), this.rate) }),
    };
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
        await storeProduct(product.id, company_id, this.changed);
        return true;
      },
      failed: () => toast.danger(`¡Error al modificar el ${itemWord}!`, 'Intente nuevamente'),
    });
    if (stored) this.done();
  }
}
