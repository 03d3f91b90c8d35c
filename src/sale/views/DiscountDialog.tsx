/*
 * Lets the cashier set one discount for the whole sale, as a percentage or as an amount. The state
 * is in `sale.discount`: the fields write what is typed there, and both the dialog's action and
 * the keyboard's submit call the same `apply`. The dialog's frame and its fields observe
 * separately, so typing redraws the fields without the frame.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { currencyFormat, getQuantity } from '../../core/money';
import { CheckBox } from '../../ui/CheckBox';
import { DialogCard } from '../../ui/DialogCard';
import { AmountField } from '../../ui/Field';
import { CommonStyles } from '../../ui/styles';
import type { Sale } from '../Sale';

/**
 * Each note is its own key in the list, so no two may be the same.
 */
const NOTES = [
  '• Si aplica descuento general, no aplicará el descuento por unidad.',
  '• Para aplicar un descuento por monto debe de tener items agregados a la factura.',
  '• Para cambiar el máximo de descuento debe configurarlo en el panel de control.',
];

export const DiscountDialog = observer(function DiscountDialog({ sale }: { sale: Sale }) {
  const { discount } = sale;
  return (
    <DialogCard
      visible={discount.open}
      title="Descuento General"
      onClose={discount.back}
      action={{ label: 'Aplicar', onPress: discount.apply }}
    >
      <Fields sale={sale} />
    </DialogCard>
  );
});

const Fields = observer(function Fields({ sale }: { sale: Sale }) {
  const { discount, money, cart } = sale;
  // The limit is written in the unit being typed: a maximum of 15 reads "15%" in one mode, and in
  // the other it is the cart's currency symbol with `maximumAmount`.
  const maximum = discount.byPercent
    ? `${getQuantity(discount.maximum)}%`
    : `${money.cartSymbol} ${currencyFormat(discount.maximumAmount)}`;
  // An amount can't be chosen while the cart has no lines. Whether the field can be edited hangs
  // on `maximum` in both modes, so a maximum of 0 closes it for amounts too.
  return (
    <>
      {NOTES.map((note) => (
        <Text key={note} style={[CommonStyles.note, styles.note]}>
          {note}
        </Text>
      ))}
      <View style={styles.modes}>
        <CheckBox label="Porcentaje" checked={discount.byPercent} onPress={() => discount.chooseMode(true)} />
        <CheckBox
          label="Monto"
          checked={!discount.byPercent}
          disabled={cart.lines.length === 0}
          onPress={() => discount.chooseMode(false)}
        />
      </View>
      <AmountField
        // Whoever changes between them goes on typing.
        key={String(discount.byPercent)}
        label={`Aplicar descuento: (Máximo: ${maximum})`}
        placeholder="Descuento general"
        prefix={discount.byPercent ? undefined : money.cartSymbol}
        icon={discount.byPercent ? 'percent-outline' : undefined}
        value={discount.typed}
        error={discount.error}
        editable={discount.maximum > 0}
        onChangeText={discount.type}
        onSubmitEditing={discount.apply}
        autoFocus
      />
    </>
  );
});

const styles = StyleSheet.create({
  note: { marginBottom: 4 },
  modes: { flexDirection: 'row', gap: 24, marginVertical: 8 },
});
