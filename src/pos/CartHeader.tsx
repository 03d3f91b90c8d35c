/*
 * Draws the strip above the cart: the company's picture, a line for the seller or the open table,
 * and the customer's name with its two buttons. Everything comes from the `pos` that is handed
 * down, and the only state held here is the name field and whether it has the focus. Typing goes
 * through a NameField that is tied to the cart, while removing or choosing a customer goes
 * straight to the cart or to `pos`. CartHeader and CustomerField are observers, so they redraw
 * when the observable values they read change.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, TextInput, View, type ViewStyle } from 'react-native';
import { whole } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { AppConfig, Edition } from '../core/config';
import { currentUser, getPermission } from '../core/session';
import { person } from '../customers/person';
import { TableName } from '../restaurant/orders/TableName';
import { NameField } from '../sale/views/NameField';
import { Icon, type IconName } from '../ui/Icon';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { CommonStyles, noOutline } from '../ui/styles';
import { TornEdge } from '../ui/TornEdge';
import type { Pos } from './Pos';

/** Who sells to whom, or the open table. */
export const CartHeader = observer(function CartHeader({ pos }: { pos: Pos }) {
  const { company, restaurant } = pos;
  // An open table changes three things at once: the torn edge goes, the background turns to the
  // footer colour, and the table's name takes the cashier's place.
  const { table } = restaurant.order;
  return (
    <>
      {!table && <TornEdge />}
      <View style={[styles.header, !!table && styles.tableHeader]}>
        <Picture
          folder={UploadPaths.COMPANY_URL}
          file={company.photo_url}
          fallback={AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR ? 'hospital-building' : 'store'}
          size={52}
          style={CommonStyles.imageContainer}
        />
        <View style={CommonStyles.fill}>
          {table ? <TableName restaurant={pos.restaurant} /> : <Cashier />}
          <CustomerField pos={pos} />
        </View>
      </View>
    </>
  );
});

/**
 * Not an observer: the user is read when CartHeader draws, and a change of user alone does not
 * redraw it. With nobody signed in the icon stays beside an empty text.
 */
const Cashier = () => (
  <View style={[CommonStyles.row, styles.cashier]}>
    <Icon name="account-tie" size={18} color={Ink.faint} />
    <Text style={[CommonStyles.note, styles.cashierName]} numberOfLines={1}>
      {currentUser()?.name}
    </Text>
  </View>
);

/**
 * The cross appears when there is text or a chosen customer. A text of two blanks with no customer
 * hides it, while an empty text with customer id 12 still shows it, so a customer without a name
 * can be taken off.
 */
const CustomerField = observer(function CustomerField({ pos }: { pos: Pos }) {
  const { cart } = pos.sale;
  // `selectCustomer` is called detached from the cart, so it must not depend on the `this` of the
  // call.
  const { customer, selectCustomer } = cart;
  const editable = getPermission('editcustomer');
  // The initializer runs on the first render only, so one NameField lives as long as this
  // component. Building it on each render would lose what it holds between keystrokes.
  const [field] = useState(() => new NameField(cart, cart.nameCustomer));
  // Drives the border colour and nothing else; the text itself lives in `field`.
  const [typing, setTyping] = useState(false);
  return (
    <View style={CommonStyles.row}>
      <View style={[styles.customer, typing && { borderColor: Ink.soft }, !editable && styles.locked]}>
        <TextInput
          accessibilityLabel="Cliente"
          placeholder={`Nombre del ${person()}`}
          placeholderTextColor={Ink.faint}
          value={field.text}
          editable={editable}
          onChangeText={field.type}
          onFocus={() => setTyping(true)}
          onBlur={() => {
            field.leave();
            setTyping(false);
          }}
          style={[styles.customerName, noOutline]}
        />
        {(field.text.trim() !== '' || whole(customer?.id) > 0) && (
          <SmallButton
            icon="close-circle"
            label="Quitar cliente"
            color={Ink.faint}
            onPress={() => selectCustomer(null)}
            style={styles.remove}
          />
        )}
      </View>
      <SmallButton
        icon="account-plus"
        label="Seleccionar cliente"
        color="white"
        onPress={pos.showCustomers}
        style={styles.choose}
      />
    </View>
  );
});

interface SmallButtonProps {
  icon: IconName;
  /**
   * Spoken by screen readers only, as the button draws just its icon.
   */
  label: string;
  color: string;
  onPress: () => void;
  style: ViewStyle;
}

/**
 * Later styles win: the caller's `style` overrides the common one, and the pressed look overrides
 * both.
 */
const SmallButton = ({ icon, label, color, onPress, style }: SmallButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.smallButton, style, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={24} color={color} />
  </Pressable>
);

/**
 * The heights belong together: the customer box is 44 high with a border of 1 above and below,
 * which leaves the 42 of the text input. `minWidth: 0` lets that input shrink beside the cross.
 */
const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 8,
    borderBottomWidth: 1,
    borderColor: Palette.divider,
  },
  tableHeader: { backgroundColor: Palette.footer },
  cashier: { gap: 4, marginBottom: 2 },
  cashierName: { flexShrink: 1 },
  customer: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    height: 44,
    borderWidth: 1,
    borderColor: Palette.divider,
    borderRadius: 8,
    paddingLeft: 10,
    backgroundColor: 'white',
  },
  locked: { backgroundColor: Palette.light },
  customerName: { flex: 1, minWidth: 0, height: 42, paddingVertical: 0, fontSize: 16, color: Palette.primary_text },
  smallButton: { height: 44, alignItems: 'center', justifyContent: 'center' },
  remove: { width: 44 },
  choose: { width: 52, marginLeft: 8, borderRadius: 8, backgroundColor: Ink.go },
});
