/*
 * Shows the taxes on a product and the dialog for adding one. The section's toggle goes to
 * `product.applyIva`, and its add button is wired only while `apply_iva` is on. The dialog draws
 * the state in `product.taxes` and leaves the checks to it.
 */
import { observer } from 'mobx-react-lite';
import { DialogCard } from '../../ui/DialogCard';
import { Place } from '../../ui/FormScreen';
import { ChosenRow, Section } from '../../ui/Section';
import { SelectField } from '../../ui/SelectField';
import type { AddProduct } from './AddProduct';

interface Props {
  product: AddProduct;
}

/**
 * Rows use the tax id as key, which works because the dialog refuses a tax already listed. Removal
 * goes by position, so the rows must keep the order of `selected_taxes`.
 */
export const Taxes = observer(function Taxes({ product }: Props) {
  const { values, marks } = product.form;
  return (
    <Place name="selected_taxes">
      <Section
        title="Aplicar impuesto(s)"
        note={`Aplica diferentes tipos de impuestos al ${product.noun}`}
        toggle={{ value: values.apply_iva, onChange: product.applyIva }}
        onAdd={values.apply_iva ? product.taxes.openTax : undefined}
        error={marks.selected_taxes}
      >
        {values.selected_taxes.map(({ tax, tax_rate }, position) => (
          <ChosenRow
            key={tax.id}
            name={tax.name}
            note={tax_rate.name}
            onRemove={() => product.removeTaxesList(position)}
          />
        ))}
      </Section>
    </Place>
  );
});

/**
 * The selects give back positions, which are later looked up in these same two lists. Sorting or
 * filtering the items here would pick the wrong tax or rate.
 */
export const TaxDialog = observer(function TaxDialog({ product }: Props) {
  const { taxes, lists } = product;
  return (
    <DialogCard
      visible={taxes.add_tax_modal}
      title="Agregar Impuesto"
      onClose={taxes.closeTax}
      action={{ label: 'Agregar', onPress: taxes.applySelectedTaxes }}
    >
      <SelectField
        label="Impuesto"
        placeholder="Seleccione un impuesto"
        items={lists.value?.taxes ?? []}
        index={taxes.tax_index}
        error={taxes.tax_error}
        onSelect={taxes.selectTax}
      />
      <SelectField
        label="Tarifa"
        placeholder="Seleccione una tarifa"
        items={lists.value?.taxes_rate ?? []}
        index={taxes.tax_rate_index}
        error={taxes.tax_rate_error}
        onSelect={taxes.selectTaxRate}
      />
    </DialogCard>
  );
});
