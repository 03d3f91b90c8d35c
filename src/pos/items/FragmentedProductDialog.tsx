/*
 * Draws the form that sells one item by boxes and by loose fractions, on a `Fragments` object that
 * holds both the typed text and the rules. Keystrokes go to its setters, which may cut either
 * count to the stock, and the fields then show what the object kept. `Shelf`, `Counts` and the
 * note field share that one object, so the totals below follow every accepted change.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { decimal } from '../../api/answers';
import type { Value } from '../../api/pos';
import { quantityText } from '../../core/shown';
import { ItemCard } from '../../sale/views/ItemCard';
import { fieldWidths, ObservationField } from '../../sale/views/ItemFields';
import { AmountField } from '../../ui/Field';
import { Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { Fragments } from './Fragments';

interface Props {
  dialog: Fragments;
  visible: boolean;
}

/**
 * Not an observer: it reads just `item`, which is set once and isn't observable. `dialog.add` can
 * be handed over bare because `Fragments` binds its methods to itself.
 */
export const FragmentedProductDialog = ({ dialog, visible }: Props) => (
  <ItemCard visible={visible} title={dialog.item.name} draft={dialog} label="Agregar" onPress={dialog.add}>
    <Shelf dialog={dialog} />
    <Counts dialog={dialog} />
    <ObservationField draft={dialog} />
  </ItemCard>
);

/** What there is of the item, and at what price. */
const Shelf = observer(function Shelf({ dialog }: { dialog: Fragments }) {
  // These are the item's own counts, so they don't go down while somebody types. The box price
  // follows the sale's price list, the fraction price comes straight from the item.
  const { item, sale } = dialog;
  const price = (amount: Value) => `Precio: ${sale.money.showCart(decimal(amount))}`;
  return (
    <View style={styles.shelf}>
      <Row left={`Cant de cajas: ${quantityText(item.quantity)}`} right={price(dialog.boxPrice)} />
      <Row left="Fracción por caja" right={String(quantityText(item.fragments_per_unit))} />
      <Row
        left={`Fracciones extras: ${quantityText(item.current_fragment_quantity)}`}
        right={price(item.price_fragment)}
      />
    </View>
  );
});

/**
 * Typing in one field can change the other: with 43 fractions in stock and 40 typed, entering 3
 * boxes leaves 13 in the second field.
 */
const Counts = observer(function Counts({ dialog }: { dialog: Fragments }) {
  const { money } = dialog.sale;
  return (
    <>
      <View style={CommonStyles.columns}>
        <View style={fieldWidths.narrow}>
          <AmountField
            label="Cajas"
            icon="package-variant-closed"
            placeholder="Cantidad de cajas"
            value={dialog.boxes}
            onChangeText={dialog.setBoxes}
            autoFocus
          />
        </View>
        <View style={fieldWidths.narrow}>
          <AmountField
            label="Fracciones"
            icon="package-variant"
            placeholder="Cantidad de fracciones"
            value={dialog.fractions}
            onChangeText={dialog.setFractions}
          />
        </View>
      </View>
      <View style={styles.totals}>
        <Row left="Total cajas:" right={money.showCart(dialog.boxTotal)} />
        <Row left="Total fracciones:" right={money.showCart(dialog.fractionTotal)} />
      </View>
    </>
  );
});

const Row = ({ left, right }: { left: string; right: string }) => (
  <View style={[CommonStyles.spread, styles.row]}>
    <Text style={styles.text}>{left}</Text>
    <Text style={[styles.text, styles.right]}>{right}</Text>
  </View>
);

const styles = StyleSheet.create({
  shelf: { backgroundColor: '#f1f3f4', borderRadius: 10, paddingHorizontal: 12, paddingVertical: 6, marginBottom: 14 },
  totals: { marginBottom: 14 },
  row: { flexWrap: 'wrap', columnGap: 12, paddingVertical: 3 },
  text: { fontSize: 15, color: Palette.primary_text },
  right: { fontWeight: '600' },
});
