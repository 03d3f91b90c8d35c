/*
 * Shows the stock and prices of an item and takes the number of boxes and fractions to sell. Boxes
 * does the reckoning: typing goes to its type method, and the errors and totals shown are read
 * back from it, so nothing is kept in the components. The card's button calls its add, which
 * closes the dialog only when both fields pass.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { decimal } from '../../api/answers';
import type { Value } from '../../api/pos';
import { quantityText } from '../../core/shown';
import { ItemCard } from '../../sale/views/ItemCard';
import { ObservationField } from '../../sale/views/ItemFields';
import { AmountField } from '../../ui/Field';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { Boxes, Part } from './Boxes';

interface Props {
  dialog: Boxes;
}

/**
 * Needs no observer of its own, since dialog.item is set once and never replaced. The add method
 * is bound to its Boxes, so it can be passed on bare.
 */
export const BoxesDialog = ({ dialog, visible }: Props & { visible: boolean }) => (
  <ItemCard visible={visible} title={dialog.item.name} draft={dialog} label="Agregar" onPress={dialog.add}>
    <Shelf dialog={dialog} />
    <Counts dialog={dialog} />
    <ObservationField draft={dialog} placeholder="Obbservaciones" />
  </ItemCard>
);

/** What there is of the item, and at what price. */
const Shelf = observer(function Shelf({ dialog }: Props) {
  const { item, sale } = dialog;
  // Amounts are turned into numbers by decimal before the money format gets them.
  const price = (amount: Value) => sale.money.show(decimal(amount));
  return (
    <View style={[CommonStyles.columns, styles.shelf]}>
      <View style={CommonStyles.column}>
        <Text style={styles.heading}>Caja</Text>
        <Row label="Cant de cajas:" text={String(quantityText(item.quantity))} />
        <Row label="Precio por caja:" text={price(item.price)} />
      </View>
      <View style={CommonStyles.column}>
        <Text style={styles.heading}>Facciones</Text>
        <Row label="Fracciones por caja" text={String(quantityText(item.fragments_per_unit))} />
        <Row label="Fracciones extras:" text={String(quantityText(item.current_fragment_quantity))} />
        <Row label="Precio por fracción:" text={price(item.price_fragment)} />
      </View>
    </View>
  );
});

/**
 * Each part is also the name of the field in Boxes that holds its text, so dialog[part] reads what
 * type(part, text) wrote.
 */
const PARTS: { part: Part; label: string; placeholder: string; total: string }[] = [
  { part: 'boxes', label: 'Cajas', placeholder: 'Cantidad de cajas', total: 'Total cajas:' },
  { part: 'fractions', label: 'Fracciones', placeholder: 'Cantidad de fracciones', total: 'Total fracciones:' },
];

/**
 * Draws both parts together, since typing boxes also moves the fractions' limit: an error can
 * appear below the fractions while only the boxes change. The total beside a refused count covers
 * just what may be sold, so 8 boxes typed with 5 in stock show the worth of 5.
 */
const Counts = observer(function Counts({ dialog }: Props) {
  return (
    <View style={CommonStyles.columns}>
      {PARTS.map(({ part, label, placeholder, total }) => (
        <View key={part} style={CommonStyles.column}>
          <AmountField
            label={label}
            placeholder={placeholder}
            value={dialog[part]}
            error={dialog.problem(part)}
            onChangeText={(text) => dialog.type(part, text)}
            autoFocus={part === 'boxes'}
          />
          <View style={styles.worth}>
            <Row label={total} text={dialog.sale.money.show(dialog.worth(part))} />
          </View>
        </View>
      ))}
    </View>
  );
});

/**
 * Gets finished texts; whatever is observable in them is read by the component that draws the row.
 */
const Row = ({ label, text }: { label: string; text: string }) => (
  <View style={[CommonStyles.spread, styles.row]}>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.text}>{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  shelf: { backgroundColor: '#f1f3f4', borderRadius: 10, padding: 12, marginBottom: 14, rowGap: 8 },
  heading: { fontSize: 15, fontWeight: 'bold', color: Palette.primary_text, marginBottom: 2 },
  row: { flexWrap: 'wrap', columnGap: 12, paddingVertical: 2 },
  worth: { marginTop: -6, marginBottom: 14 },
  label: { fontSize: 15, color: Ink.soft },
  text: { fontSize: 15, fontWeight: '600', color: Palette.primary_text },
});
