/*
 * Draws the card in which a catalogue item is looked at and added to the sale. All state lives in
 * the ProductDetail passed as dialog: the fields show its values and hand what is typed back to
 * its setters, which may correct it before it is shown again. The quantity, discount and price
 * blocks are observers, so typing redraws them alone; the summary and the closing facts are plain
 * components that read the item.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { isSet } from '../../api/answers';
import type { Product } from '../../api/pos';
import { getQuantity } from '../../core/money';
import { textOf } from '../../core/shown';
import { misread } from '../../core/typed';
import { ItemCard } from '../../sale/views/ItemCard';
import { fieldWidths, QuantityField } from '../../sale/views/ItemFields';
import { pictureOf, stockText } from '../../sale/views/itemView';
import { AmountField } from '../../ui/Field';
import { Icon } from '../../ui/Icon';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { DiscountField, PriceField } from './lineFields';
import type { ProductDetail } from './ProductDetail';

interface Props {
  dialog: ProductDetail;
  visible: boolean;
}

/**
 * The methods of dialog can be passed as bare handlers because ProductDetail binds them to itself.
 * Its add calls close only after a line went into the cart, so a refused quantity or price leaves
 * the card and its contents as they were.
 */
export const ProductDetailDialog = ({ dialog, visible }: Props) => (
  <ItemCard visible={visible} title="Detalles del producto" draft={dialog} label="Agregar" onPress={dialog.add}>
    <Summary dialog={dialog} />
    <Amounts dialog={dialog} />
    <Prices dialog={dialog} />
    <About item={dialog.item} />
  </ItemCard>
);

const Summary = ({ dialog }: { dialog: ProductDetail }) => {
  const { item, sale } = dialog;
  // A low screen wins over a wide one: the picture is 92 when low, even if also wide, otherwise
  // 168 when wide and 132 in the remaining case. Low also cuts the name to one line.
  const { wide, low } = useShape();
  return (
    <>
      <Text style={styles.name} numberOfLines={low ? 1 : 2}>
        {textOf(item.name).trim()}
      </Text>
      <View style={styles.summary}>
        <Picture {...pictureOf(item)} size={low ? 92 : wide ? 168 : 132} style={CommonStyles.imageContainer} />
        <View style={styles.facts}>
          <Text style={styles.fact} numberOfLines={1}>
            {item.category}
          </Text>
          <Text style={styles.fact}>{isSet(item.is_service) ? 'Servicio' : stockText(item)}</Text>
          {sale.needsCabys && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="Cambiar código cabys"
              onPress={dialog.selectCabys}
              style={({ pressed }) => [styles.cabys, pressed && CommonStyles.pressed]}
            >
              <Text style={[styles.fact, CommonStyles.fill]} numberOfLines={2}>
                Cabys: {item.cabys ? item.cabys.code : <Missing text="No definido" />}
              </Text>
              <Icon name="pencil" size={22} color={Palette.primary} />
            </Pressable>
          )}
        </View>
      </View>
    </>
  );
};

/**
 * Meant to stand inside another Text, from which it takes its size; it adds only the colour.
 */
const Missing = ({ text }: { text: string }) => <Text style={styles.missing}>{text}</Text>;

/**
 * quantityError turns true when add refuses the quantity and false again at the next change, so
 * the message doesn't show while the first number is still being typed. The discount shown is the
 * one already cut: with a maximum of 10, typing 25 leaves 10 in the field.
 */
const Amounts = observer(function Amounts({ dialog }: { dialog: ProductDetail }) {
  return (
    <View style={CommonStyles.columns}>
      <View style={fieldWidths.narrow}>
        <QuantityField draft={dialog} error={dialog.quantityError && 'Debe de digitar una cantidad'} />
      </View>
      <DiscountField
        draft={dialog}
        maximum={dialog.item.max_discount}
        placeholder="Descuento"
        value={dialog.discount}
      />
    </View>
  );
});

/**
 * Either a choice of prices or one field, never both. The choice needs a sale without a list and
 * at least one list that names the item. Otherwise the field appears, without taxes if the sale
 * has a list, and it is locked when the user lacks the permission or that list already prices the
 * item.
 */
const Prices = observer(function Prices({ dialog }: { dialog: ProductDetail }) {
  if (dialog.offersPrices) return <PriceChoices dialog={dialog} />;
  return (
    <PriceField
      draft={dialog}
      label={dialog.asksNetPrice ? 'Precio sin IVA: (Precio original)' : 'Precio:'}
      symbol={dialog.baseSymbol}
      editable={dialog.canTypePrice}
    />
  );
});

const PriceChoices = observer(function PriceChoices({ dialog }: { dialog: ProductDetail }) {
  // The choice is kept by reference, which is why comparing it with === to an entry of
  // dialog.lists finds the chosen row.
  const { choice, choosePrice, sale } = dialog;
  // Listed prices go through showCart, but the other amount is typed in the base currency, hence
  // the baseSymbol in front of its field.
  const show = (amount: number) => <Text style={styles.amount}>{sale.money.showCart(amount)}</Text>;
  return (
    <View style={styles.prices}>
      <View style={[CommonStyles.row, styles.heading]}>
        <Icon name="cash-multiple" size={22} color={Ink.soft} />
        <Text style={styles.headingText}>Precios</Text>
      </View>
      <View style={styles.notice}>
        <Text style={styles.noticeText}>• Seleccione el precio con el que desea facturar.</Text>
        <Text style={styles.noticeText}>
          • Solo puede cambiar de precio si no tiene seleccionada una lista de precios.
        </Text>
      </View>
      <Choice label="Precio original" chosen={choice === 'original'} onPress={() => choosePrice('original')}>
        {show(dialog.originalPrice)}
      </Choice>
      {dialog.lists.map((list) => (
        <Choice key={list.id} label={list.name} chosen={choice === list} onPress={() => choosePrice(list)}>
          {show(dialog.priceIn(list))}
        </Choice>
      ))}
      <Choice
        label="Otro monto:"
        chosen={choice === 'other'}
        disabled={!dialog.canChangePrice}
        onPress={() => choosePrice('other')}
      />
      {choice === 'other' && (
        <AmountField
          prefix={dialog.baseSymbol}
          placeholder="Otro monto"
          value={dialog.otherPrice}
          error={misread(dialog.otherPrice)}
          onChangeText={dialog.setOtherPrice}
          autoFocus
        />
      )}
    </View>
  );
});

interface ChoiceProps {
  label: string;
  chosen: boolean;
  /**
   * Left out, the row can be pressed. "Otro monto" sets it for users who may not change prices,
   * who can still pick the original price or a list.
   */
  disabled?: boolean;
  onPress: () => void;
  /**
   * The amount at the end of the row. "Otro monto" has none, as its amount is typed in the field
   * below.
   */
  children?: ReactNode;
}

/**
 * Announced as a radio button despite the checkbox icon, because the rows share one choice:
 * picking one clears the others, and pressing the chosen one again doesn't clear it.
 */
const Choice = ({ label, chosen, disabled, onPress, children }: ChoiceProps) => (
  <Pressable
    accessibilityRole="radio"
    accessibilityLabel={label}
    aria-checked={chosen}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.choice, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
  >
    <Icon
      name={chosen ? 'checkbox-marked' : 'checkbox-blank-outline'}
      size={26}
      color={chosen ? Palette.success : Ink.faint}
    />
    <Text style={[CommonStyles.text, CommonStyles.fill]} numberOfLines={2}>
      {label}
    </Text>
    {children}
  </Pressable>
);

/** What is asked for less often, below what is sold with. */
const About = ({ item }: { item: Product }) => {
  const service = isSet(item.is_service);
  // A brand of blanks only becomes an empty text, so the fallback below uses || to show "No
  // definido" for it as well as for an absent brand. A service shows "No aplica" whatever its
  // brand says.
  const brand = item.brand?.trim();
  return (
    <View style={styles.about}>
      <Text style={styles.fact}>
        Marca: {service ? <Missing text="No aplica" /> : brand || <Missing text="No definido" />}
      </Text>
      <Text style={styles.fact}>Descuento máximo: {getQuantity(item.max_discount)}%</Text>
      {item.description?.trim() ? <Text style={styles.fact}>{item.description.trim()}</Text> : null}
    </View>
  );
};

/**
 * Rows that can be pressed have a minimum height instead of a fixed one, so they stay easy to tap
 * with one line of text and still grow for a second.
 */
const styles = StyleSheet.create({
  summary: { flexDirection: 'row', gap: 14, marginBottom: 14 },
  facts: { flex: 1, gap: 4 },
  name: { fontSize: 18, fontWeight: 'bold', color: Palette.primary_text, marginBottom: 8 },
  fact: { fontSize: 16, color: Ink.soft },
  missing: { color: Ink.stop },
  cabys: { flexDirection: 'row', alignItems: 'center', minHeight: 44 },
  prices: { marginBottom: 14 },
  heading: { gap: 8, marginBottom: 6 },
  headingText: { fontSize: 15, fontWeight: '600', color: Ink.soft },
  notice: {
    backgroundColor: Palette.alert_warning,
    borderColor: Palette.warning,
    borderWidth: 1,
    borderRadius: 8,
    padding: 10,
    marginBottom: 4,
  },
  noticeText: { fontSize: 14, color: '#4a3b00' },
  choice: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 48 },
  amount: { fontSize: 17, fontWeight: '600', color: Palette.primary_text },
  about: { gap: 4, borderTopWidth: 1, borderColor: Palette.divider, paddingTop: 12 },
});
