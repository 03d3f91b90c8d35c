/*
 * Shows and edits how a boxed product is sold in pieces. `Fractions` is the read-only summary with
 * the on/off toggle, and `FractionsDialog` holds the inputs, visible while
 * `product.fragmented_modal` is set. Both read the same form values, so what is typed in the
 * dialog is already in the form before its button is pressed. The arithmetic sits in the rules
 * from `./pricing`, which `AmountInput` hands to the product.
 */
import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import { currencyFormat } from '../../core/money';
import { DialogCard } from '../../ui/DialogCard';
import { RequiredNote } from '../../ui/FormScreen';
import { Facts, Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import type { AddProduct } from './AddProduct';
import { AmountInput } from './AmountInput';
import { setFracctionPerUnit, setFragmentDiscount, setFragmentPrice, setFragmentUtility } from './pricing';

interface Props {
  product: AddProduct;
}

/**
 * Used twice: on a second line of the label in the summary, and as the note under the input in the
 * dialog.
 */
const UNIT_NOTE = 'Cantidad de fracciones que contiene una caja';

/** A box that is also sold piece by piece. */
export const Fractions = observer(function Fractions({ product }: Props) {
  // The amounts are strings, so an empty one is falsy and falls back to zero: an empty
  // `fractions_utility` shows as "0 %", and an empty sale price is formatted from 0.
  // `box_fractions_per_unit` has no such fallback and is shown as it stands.
  const { values } = product.form;
  // `lists.value` can be absent, for instance before the lists have loaded; the empty string keeps
  // "undefined" out of the price text.
  const symbol = product.lists.value?.currency ?? '';
  return (
    <Section
      title="Fraccionar"
      note="Fracciona el producto para ser vendido por separado"
      toggle={{ value: values.fragmented, onChange: product.applyFragment }}
    >
      {values.fragmented && (
        <Facts
          facts={[
            { label: `Fracción por unidad\n${UNIT_NOTE}`, value: values.box_fractions_per_unit },
            { label: 'Cantidad', value: values.fractions_quantity || '0' },
            {
              label: 'Precio de venta',
              value: `${symbol} ${currencyFormat(values.fractions_sale_price_per_fraction || 0)}`,
            },
            { label: 'Utilidad', value: `${values.fractions_utility || 0} %` },
            { label: 'Descuento', value: `${values.fractions_provider_discount || 0} %` },
          ]}
        />
      )}
    </Section>
  );
});

/**
 * Closing is not neutral: it calls `applyFragment(false)`, the same callback and value the toggle
 * in `Fractions` uses for switching off. Only the "Aplicar" button goes through `applyFragmented`,
 * so the two ways out must stay separate.
 */
export const FractionsDialog = observer(function FractionsDialog({ product }: Props) {
  return (
    <DialogCard
      visible={product.fragmented_modal}
      title="Producto fraccionado"
      onClose={() => product.applyFragment(false)}
      action={{ label: 'Aplicar', onPress: product.applyFragmented }}
    >
      <BoxAndFraction product={product} />
    </DialogCard>
  );
});

/**
 * The upper section repeats the box's own figures as plain facts, for comparison while the
 * fraction is being priced; they can't be edited here. In the lower one, pieces per box, price,
 * utility and discount each carry a rule that may rewrite the other prices. The quantity has none,
 * so typing it changes that field alone.
 */
const BoxAndFraction = observer(function BoxAndFraction({ product }: Props) {
  const { values } = product.form;
  const symbol = product.lists.value?.currency ?? '';
  return (
    <>
      <RequiredNote />
      <Section title="Cajas" icon="package-variant-closed">
        <Facts
          facts={[
            { label: 'Cantidad', value: values.product_quantity || '0' },
            { label: 'Precio de venta', value: `${symbol} ${currencyFormat(values.product_sale_price || 0)}` },
            { label: 'Utilidad', value: `${values.product_utility || 0} %` },
            { label: 'Descuento', value: `${values.product_discount || 0} %` },
          ]}
        />
      </Section>
      <Section title="Fracción" icon="package-variant">
        <View style={{ padding: 12, paddingBottom: 0 }}>
          <AmountInput
            product={product}
            name="box_fractions_per_unit"
            rule={setFracctionPerUnit}
            label="Fracción por unidad"
            note={UNIT_NOTE}
          />
          <View style={CommonStyles.columns}>
            <AmountInput product={product} name="fractions_quantity" label="Cantidad" half />
            <AmountInput
              product={product}
              name="fractions_sale_price_per_fraction"
              rule={setFragmentPrice}
              label="Precio de venta"
              required
              prefix={symbol}
              half
            />
          </View>
          <View style={CommonStyles.columns}>
            <AmountInput
              product={product}
              name="fractions_utility"
              rule={setFragmentUtility}
              label="Utilidad por fracción"
              placeholder="0"
              percent
              half
            />
            <AmountInput
              product={product}
              name="fractions_provider_discount"
              rule={setFragmentDiscount}
              label="Descuento por fracción"
              placeholder="0"
              percent
              half
            />
          </View>
        </View>
      </Section>
    </>
  );
});
