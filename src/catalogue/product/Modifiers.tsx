/*
 * Shows the add-on groups of a product and lets the user pick among them. Both components read the
 * same `modifiers` array from the form, in which each entry pairs a group with a `check` flag: the
 * section lists the checked ones, the dialog lists them all. The add callback exists only while
 * `apply_modifier` is on.
 */
import { observer } from 'mobx-react-lite';
import { DialogCard } from '../../ui/DialogCard';
import { ChosenRow, OptionRow, Section } from '../../ui/Section';
import { Swatch } from '../Swatch';
import type { AddProduct } from './AddProduct';

interface Props {
  product: AddProduct;
}

/** The groups of add-ons that a dish is sold with. */
export const Modifiers = observer(function Modifiers({ product }: Props) {
  return (
    <Section
      title="Aditivos"
      note="Puede vender el producto con diferentes aditivos (Extras)"
      toggle={{ value: product.apply_modifier, onChange: product.applyModifier }}
      onAdd={product.apply_modifier ? () => product.showModifiers(true) : undefined}
    >
      {product.form.values.modifiers
        .filter(({ check }) => check)
        .map(({ modifier }) => (
          <ChosenRow
            key={modifier.id}
            name={modifier.name}
            before={<Swatch color={modifier.color} />}
            onRemove={() => product.removeModifier(modifier.id)}
          />
        ))}
    </Section>
  );
});

/**
 * Rows are changed by the id of their group and not by position, because the section above shows a
 * filtered list whose positions don't match this one.
 */
export const ModifierDialog = observer(function ModifierDialog({ product }: Props) {
  return (
    <DialogCard visible={product.modifier_modal} title="Aditivos" onClose={() => product.showModifiers(false)}>
      {product.form.values.modifiers.map(({ modifier, check }) => (
        <OptionRow
          key={modifier.id}
          name={modifier.name}
          before={<Swatch color={modifier.color} />}
          chosen={check === 1}
          onPress={() => product.changeCheckModifier(modifier.id)}
        />
      ))}
    </DialogCard>
  );
});
