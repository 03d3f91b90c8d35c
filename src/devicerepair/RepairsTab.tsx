/*
 * Draws the repairs of an order as rows with a tick, notes and a delete button, and a footer with
 * the total and the way to add more. Rows address their item by position, and each action goes to
 * RepairItems, which replaces the array in the form; the observers then draw the result. Currency
 * and country come from the order's company, so another company changes how amounts are shown and
 * whether the Cabys code appears.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet, whole } from '../api/answers';
import type { DeviceRepairItem } from '../api/deviceRepair';
import { UploadPaths } from '../api/paths';
import { COSTA_RICA } from '../core/config';
import { currencyFormat } from '../core/money';
import { quantityText, textOf } from '../core/shown';
import { amountOf } from '../sale/services/booked';
import { Button } from '../ui/Button';
import { EmptyState } from '../ui/EmptyState';
import { Field } from '../ui/Field';
import { Icon } from '../ui/Icon';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { Tick } from '../ui/Tick';
import type { DeviceOrder } from './DeviceOrder';

interface Props {
  order: DeviceOrder;
}

/** What is to be done, each with its mark and its notes. */
export const RepairsTab = observer(function RepairsTab({ order }: Props) {
  // Read inside the observer, so adding, removing or changing an item draws the list again.
  const { products } = order.items;
  if (products.length === 0) return <EmptyState icon="tools" text="No hay items que mostrar" />;
  // The position doubles as the key and as the argument of checkItem, setObservation and remove,
  // so it must be the index in the unfiltered, unsorted array.
  return products.map((item, position) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: an order may hold an item twice, and rows keep no state
    <Item key={position} item={item} position={position} order={order} />
  ));
});

interface ItemProps extends Props {
  item: DeviceRepairItem;
  position: number;
}

/**
 * Takes the order apart in its parameters: items for the actions, company for the currency and the
 * country.
 */
const Item = observer(function Item({ item, position, order: { items, company } }: ItemProps) {
  const isDone = isSet(item.is_done);
  // Goes into the labels of the row's controls too, because a screen reader would otherwise meet
  // the same "Eliminar" on each row.
  const name = textOf(item.name).trim();
  // The Cabys line appears only for a company in Costa Rica, and a code that is missing or blank
  // shows "No definido" in the stop colour. Missing notes are passed on as an empty string, which
  // keeps the field controlled from the start. Each keystroke goes through setObservation and
  // comes back as the value.
  return (
    <View style={styles.item} role="group" aria-label={name}>
      <View style={styles.row}>
        <Pressable
          accessibilityRole="checkbox"
          accessibilityLabel={`${name}: finalizado`}
          aria-checked={isDone}
          onPress={() => items.checkItem(position)}
          style={({ pressed }) => [styles.target, pressed && CommonStyles.pressed]}
        >
          <Tick on={isDone} size={34} />
        </Pressable>
        <Picture
          folder={UploadPaths.PRODUCT_URL}
          file={item.photo_url}
          fallback="package-variant-closed"
          size={50}
          style={CommonStyles.imageContainer}
        />
        <Text style={[CommonStyles.textBold, CommonStyles.fill]}>
          {quantityText(item.quantity)}. {name}
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`Eliminar ${name}`}
          onPress={() => void items.remove(position)}
          style={({ pressed }) => [styles.target, pressed && CommonStyles.pressed]}
        >
          <Icon name="delete" size={26} color={Ink.stop} />
        </Pressable>
      </View>
      <View style={[CommonStyles.spread, styles.facts]}>
        <Text style={CommonStyles.text}>
          {company.currency} {currencyFormat(amountOf(item))}
        </Text>
        {whole(company.country_id) === COSTA_RICA && (
          <Text style={styles.note}>
            Cabys: {textOf(item.cabys_code).trim() || <Text style={{ color: Ink.stop }}>No definido</Text>}
          </Text>
        )}
      </View>
      <Field
        placeholder="Observaciones"
        accessibilityLabel={`Observaciones de ${name}`}
        multiline
        numberOfLines={5}
        value={item.observation ?? ''}
        onChangeText={(text) => items.setObservation(text, position)}
      />
    </View>
  );
});

/** What it comes to, and the way to more. */
export const RepairsFooter = observer(function RepairsFooter({ order: { items, company } }: Props) {
  // The total is one string with a no-break space, so a narrow screen can't part the currency from
  // its amount. The button only raises show_products; the picking happens elsewhere and ends in
  // selectProduct.
  return (
    <View style={styles.footer}>
      <Text style={[styles.total, CommonStyles.fill]}>
        {`Total: ${company.currency}\u00a0${currencyFormat(items.total)}`}
      </Text>
      <Button label="Agregar" icon="plus" onPress={() => items.showProducts(true)} />
    </View>
  );
});

/**
 * `target` gives the 34 wide tick and the 26 wide delete icon the same area of at least 44 by 44,
 * large enough for a finger.
 */
const styles = StyleSheet.create({
  item: {
    padding: 8,
    paddingBottom: 0,
    marginBottom: 12,
    borderWidth: 1,
    borderColor: Palette.divider,
    borderRadius: 12,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  facts: { flexWrap: 'wrap', columnGap: 12, paddingHorizontal: 6, paddingVertical: 8 },
  target: { width: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  note: { fontSize: 15, color: Ink.faint },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderTopWidth: 1,
    borderColor: Palette.divider,
    backgroundColor: 'white',
  },
  total: { fontSize: 19, fontWeight: 'bold', color: Palette.primary_text },
});
