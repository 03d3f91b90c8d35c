/*
 * Shows the switches and amounts of a sale in a part that folds, above a total that doesn't.
 * Whether it is folded is kept by the caller: a tap on the total hands the opposite of what is
 * shown to `onFold`, and the new value comes back as `folds`. The pieces below are given the whole
 * sale and read its values themselves, so that a change redraws the piece that read it and not the
 * entire block.
 */
import { observer } from 'mobx-react-lite';
import { PixelRatio, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { COSTA_RICA } from '../../core/config';
import { getQuantity } from '../../core/money';
import { CheckBox } from '../../ui/CheckBox';
import { Icon } from '../../ui/Icon';
import { late } from '../../ui/late';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles, fitting } from '../../ui/styles';
import type { Sale } from '../Sale';

/** What the arrow and the edges take from the total, and what its label takes in letters of the usual size. */
const BESIDE_TOTAL = 62;
/**
 * Multiplied by the font scale of the device, since the label grows with it; the part above it is
 * a fixed width.
 */
const LABEL = 66;

interface Part {
  sale: Sale;
  /** Whether the sale can be freed from a part of its taxes. */
  exonerates: boolean;
}

/**
 * `Partial` lets a caller leave out `exonerates`, which then counts as true; `sale` is declared
 * again because it must stay required.
 */
interface Props extends Partial<Part> {
  sale: Sale;
  /** Undefined until the cashier has chosen. */
  folds: boolean | undefined;
  /**
   * Gets the state to change to. On a phone where nothing was chosen yet the detail is folded, so
   * the first tap passes false.
   */
  onFold: (folds: boolean) => void;
}

/** What applies to the whole sale, the amounts, and the total that is always in sight. */
export const CartTotals = observer(function CartTotals({ sale, folds, onFold, exonerates = true }: Props) {
  // The room for the digits of the total. Held sideways at a width of 800 and a font scale of 1,
  // it is 320 - 62 - 66 = 192; at a scale of 1.5 the label takes 99 and 159 are left.
  const { tablet, landscape, width } = useShape();
  const room = (landscape ? width * 0.4 : width) - BESIDE_TOTAL - LABEL * PixelRatio.getFontScale();
  // On a phone the lines need the room.
  const folded = folds ?? !tablet;
  // `??` above replaces only a missing choice, so a cashier's false stays false on a phone too.
  // The total stands outside the scrolled part, or it could be scrolled out of sight.
  return (
    <View style={styles.block}>
      {/* On a phone held sideways it is higher than its room. */}
      <ScrollView keyboardShouldPersistTaps="handled" style={styles.detail}>
        <Toggles sale={sale} folded={folded} exonerates={exonerates} />
        {!folded && <Amounts sale={sale} exonerates={exonerates} />}
      </ScrollView>
      <Pressable accessibilityRole="button" onPress={() => onFold(!folded)} style={styles.total}>
        {/* The amount beside it is read too. */}
        <View accessibilityLabel={`${folded ? 'Mostrar' : 'Ocultar'} detalle:`}>
          <Icon name={folded ? 'chevron-up' : 'chevron-down'} size={26} color={Ink.faint} />
        </View>
        <Text style={styles.totalLabel}>Total:</Text>
        <ToPay sale={sale} room={room} />
      </Pressable>
    </View>
  );
});

/** By itself, so that a tap on an item draws this text alone before anything else. */
const ToPay = observer(function ToPay({ sale, room }: { sale: Sale; room: number }) {
  // The size is worked out from the text and the room, so a longer total can be drawn smaller and
  // still keep to its one line.
  return (
    <Text
      style={[styles.totalAmount, { fontSize: fitting(sale.toPay, room, 25) }]}
      numberOfLines={1}
      testID="cart-total"
    >
      {sale.toPay}
    </Text>
  );
});

/** Folded, what lowers the total stays in sight. */
const Toggles = observer(function Toggles({ sale, folded, exonerates }: Part & { folded: boolean }) {
  const { discount, exoneration } = sale;
  // The service charge adds to the total and is therefore hidden when folded, even while it is on.
  // A discount or exoneration that applies stays, but `exonerates` being false hides the
  // exoneration in either state. The pencils come only with a ticked box, as there is nothing to
  // edit before.
  return (
    <View style={styles.toggles}>
      {!folded && sale.showsServiceCharge && (
        <CheckBox
          label={`Imp de Serv (${getQuantity(sale.setting?.percent_service_tax ?? 0)}%)`}
          checked={sale.serviceCharge}
          onPress={sale.toggleServiceCharge}
        />
      )}
      {(discount.applies || !folded) && (
        <CheckBox
          label={`Desc General (${getQuantity(discount.percent ?? 0)}%)`}
          checked={discount.applies}
          onPress={discount.toggle}
        >
          {discount.applies && <Pencil label="Editar descuento general" onPress={discount.edit} />}
        </CheckBox>
      )}
      {exonerates && (exoneration.applies || !folded) && (
        <CheckBox
          label={`Exoneracion (${getQuantity(exoneration.percent)}%)`}
          checked={exoneration.applies}
          onPress={exoneration.toggle}
        >
          {exoneration.applies && <Pencil label="Editar exoneración" onPress={exoneration.edit} />}
        </CheckBox>
      )}
    </View>
  );
});

const Pencil = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable accessibilityRole="button" accessibilityLabel={label} onPress={onPress} style={styles.pencil}>
    <Icon name="pencil" size={22} color="#9a6200" />
  </Pressable>
);

const Amounts = late(function Amounts({ sale, exonerates }: Part) {
  // The amounts are read from `charged` and written by `showCharged`, so these rows do no
  // arithmetic of their own.
  const { money, charged, company, exempt } = sale;
  // `Number` lets an id that arrives as text pass the strict comparison, which would otherwise
  // fail and give the general label.
  const taxes = Number(company.country_id) === COSTA_RICA ? 'IVA:' : 'Impuestos:';
  return (
    <View style={styles.amounts}>
      <Amount label="Subtotal:" text={money.showCharged(charged.subtotal)} />
      <Amount label="Descuentos:" text={money.showCharged(charged.discount)} />
      {sale.showsServiceCharge && <Amount label="Imp de Serv:" text={money.showCharged(charged.service_tax)} />}
      <Amount label={taxes} text={money.showCharged(charged.taxes)} struck={exempt} />
      {exonerates && <Amount label="Exoneración:" text={money.showCharged(charged.exoneration_total)} />}
    </View>
  );
});

/**
 * Only the label is struck through; the amount beside it stays plain and readable.
 */
const Amount = ({ label, text, struck }: { label: string; text: string; struck?: boolean }) => (
  <View style={CommonStyles.spread}>
    <Text style={[styles.label, struck && styles.struck]}>{label}</Text>
    <Text style={styles.amount}>{text}</Text>
  </View>
);

/**
 * `detail` is as high as its content and gives way when there is less room, which is when it
 * scrolls. `block` must be able to shrink as well, or the scrolled part would never be pressed to.
 */
const styles = StyleSheet.create({
  block: {
    flexShrink: 1,
    borderTopWidth: 1,
    borderColor: Palette.divider,
    backgroundColor: '#fafbfb',
    paddingHorizontal: 12,
  },
  detail: { flexGrow: 0, flexShrink: 1 },
  toggles: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
  pencil: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  amounts: { gap: 2, paddingVertical: 2 },
  label: { fontSize: 15, color: Ink.soft },
  struck: { textDecorationLine: 'line-through' },
  amount: { fontSize: 15, fontWeight: '500' },
  total: { flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 48 },
  totalLabel: { fontSize: 20, fontWeight: 'bold' },
  totalAmount: { flex: 1, textAlign: 'right', fontWeight: 'bold' },
});
