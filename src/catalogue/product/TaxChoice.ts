/*
 * Runs the dialog that adds a tax with its rate to the product. `openTax` clears the previous
 * choice, the two select methods store positions in the loaded lists, and `applySelectedTaxes`
 * turns those into a pair and passes it through `applyIva` to the form.
 */
import { makeAutoObservable } from 'mobx';
import { whole } from '../../api/answers';
import { toast } from '../../platform/dialogs';
import type { OpenProduct } from './OpenProduct';
import { applyIva } from './pricing';

const MOST = 2;

/** The dialog that adds a tax to a product. */
export class TaxChoice {
  add_tax_modal = false;
  tax_index: number | null = null;
  tax_rate_index: number | null = null;
  tax_error = false;
  tax_rate_error = false;

  constructor(private readonly product: OpenProduct) {
    makeAutoObservable<this, 'product'>(this, { product: false }, { autoBind: true });
  }

  openTax(): void {
    // With two taxes listed, 2 >= 2 holds and the dialog doesn't open at all.
    if (this.product.form.values.selected_taxes.length >= MOST) {
      toast.warning('¡Advertencia!', 'No puedes seleccionar más de dos tipos de impuestos');
      return;
    }
    this.tax_index = null;
    this.tax_rate_index = null;
    this.tax_error = false;
    this.tax_rate_error = false;
    this.add_tax_modal = true;
  }

  closeTax(): void {
    this.add_tax_modal = false;
  }

  selectTax(position: number): void {
    this.tax_index = position;
    this.tax_error = false;
  }

  selectTaxRate(position: number): void {
    this.tax_rate_index = position;
    this.tax_rate_error = false;
  }

  applySelectedTaxes(): void {
    // A second press after the first has closed the dialog ends here, instead of warning about the
    // tax that was just added.
    if (!this.add_tax_modal) return;
    // Both marks are set before the return below, so two empty selects show their errors together.
    // Position 0 is valid, hence the comparison with null.
    this.tax_error = this.tax_index === null;
    this.tax_rate_error = this.tax_rate_index === null;
    const { value } = this.product.lists;
    if (!value || this.tax_index === null || this.tax_rate_index === null) return;
    const tax = value.taxes[this.tax_index];
    const tax_rate = value.taxes_rate[this.tax_rate_index];
    const { values } = this.product.form;
    if (values.selected_taxes.some((listed) => whole(listed.tax.id) === whole(tax.id))) {
      toast.warning('¡Advertencia!', 'No puede seleccionar un impuesto ya seleccionado');
      return;
    }
    // A new array is built, since the current one belongs to the form.
    this.product.change(applyIva(values, true, [...values.selected_taxes, { tax, tax_rate }]));
    this.closeTax();
  }
}
