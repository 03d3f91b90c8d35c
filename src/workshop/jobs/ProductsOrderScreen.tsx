/*
 * Lists the products that can be used on a job, each as a card with its quantity and steps to
 * change it. One OrderProducts object holds the list and carries out the actions; ListScreen draws
 * the frame with search, add and the result for the previous scene, and asks for a Card per line.
 * While a line is busy its card blocks further changes, so that steps don't overtake each other.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { decimal } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderProduct } from '../../api/workshop/records';
import type { SceneInputs, SceneReturns } from '../../core/scenes';
import { amountText, quantityText, textOf } from '../../core/shown';
import { ListScreen } from '../../ui/ListScreen';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { Step } from '../../ui/Stepper';
import { CommonStyles, linesFor } from '../../ui/styles';
import { OrderProducts } from './OrderProducts';
import { isLineStored } from './orderLines';

export default function ProductsOrderScreen({ order, service_item }: SceneInputs['productsOrder']) {
  // Shared by the list and its cards, and kept across re-renders, which would otherwise start with
  // a fresh list.
  const [products] = useState(() => new OrderProducts(order, service_item));
  return (
    <ListScreen
      title={service_item.name}
      onAdd={products.add}
      onCompany={products.selectCompany}
      onSaved={(record) => products.returned(record as SceneReturns['productsOrder'])}
      returns={{ refresh: 1, action: Is.ACTION_PRODUCT }}
      search
      cards
      list={products.list}
      keyOf={({ id, order_product_id }) => id || -order_product_id}
      icon="package-variant"
      empty="No hay productos que mostrar"
      renderRow={(line) => <Card line={line} products={products} />}
    />
  );
}

/**
 * An observer of its own, so a change of quantity or of the busy mark can redraw this card without
 * the rest of the list.
 */
const Card = observer(function Card({ line, products }: { line: OrderProduct; products: OrderProducts }) {
  const quantity = quantityText(line.quantity);
  // Compared as a number, because the quantity may come as text; zero counts as unused.
  const used = decimal(line.quantity) > 0;
  // Only a line on the order has a menu, since there is nothing to delete or to give a mechanic
  // before that. Busy disables the menu and puts a spinner in place of both steps, yet the card
  // can still be opened.
  return (
    <View style={[CommonStyles.card, styles.card, used && styles.used]}>
      <View style={CommonStyles.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={line.name}
          onPress={() => products.open(line)}
          style={({ pressed }) => [styles.body, pressed && CommonStyles.pressed]}
        >
          <Picture
            folder=""
            file={line.photo_url}
            fallback="package-variant"
            size={64}
            style={CommonStyles.imageContainer}
          />
          <View style={CommonStyles.fill}>
            <Text style={CommonStyles.textBold} numberOfLines={linesFor(3)}>
              {line.name}
            </Text>
            {!!line.code && <Text style={styles.note}>Codigo: {line.code}</Text>}
            {!!line.responsible_mechanic && <Text style={styles.note}>Mecánico: {line.responsible_mechanic}</Text>}
          </View>
        </Pressable>
        {isLineStored(line) ? (
          <RowMenu
            title={line.name}
            disabled={products.touches.isBusy(line)}
            entries={[
              { label: 'Mecánico Responsable', icon: 'account-hard-hat', onPress: () => products.chooseMechanic(line) },
              { label: 'Eliminar', icon: 'delete', danger: true, onPress: () => void products.remove(line) },
            ]}
          />
        ) : (
          <View style={styles.noMenu} />
        )}
      </View>
      <View style={styles.foot}>
        <Text style={[CommonStyles.textBold, CommonStyles.fill]}>{amountText(line.price)}</Text>
        {products.touches.isBusy(line) ? (
          <ActivityIndicator color={Palette.main} style={styles.steps} />
        ) : (
          <View style={styles.steps}>
            <Step
              icon="minus"
              label={`Menos ${textOf(line.name)}`}
              onPress={() => void products.step(line, -1)}
              style={styles.step}
            />
            <Text style={[styles.quantity, used && styles.amount]}>{quantity}</Text>
            <Step
              icon="plus"
              label={`Más ${textOf(line.name)}`}
              onPress={() => void products.step(line, 1)}
              style={styles.step}
            />
          </View>
        )}
      </View>
    </View>
  );
});

/**
 * The steps take 52 each and so does the quantity between them, which makes the 156 that the
 * spinner keeps as well, so the row doesn't jump. The border is there from the start in white, so
 * a used card changes its colour and not its size.
 */
const styles = StyleSheet.create({
  card: { flex: 1, marginTop: 10, marginHorizontal: 8, borderWidth: 1.5, borderColor: 'white' },
  used: { borderColor: Palette.main },
  body: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 10 },
  // The first "+" brings the menu: without its room the name would break anew, and push the next "+" away.
  noMenu: { width: 48 },
  note: { fontSize: 15, color: Ink.faint },
  foot: { flexDirection: 'row', alignItems: 'center', paddingLeft: 12, paddingRight: 8, paddingBottom: 8 },
  steps: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', minWidth: 156, minHeight: 48 },
  step: { flexBasis: 52, height: 48, borderRadius: 10 },
  quantity: { minWidth: 52, textAlign: 'center', fontSize: 18, color: Ink.faint },
  amount: { fontWeight: 'bold', color: Palette.primary_text },
});
