import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { AppConfig } from '../core/config';
import { EmptyState } from '../core/EmptyState';
import { Icon, type IconName } from '../core/Icon';
import { LoadingSpinner } from '../core/LoadingSpinner';
import { Picture } from '../core/Picture';
import { Palette } from '../core/palette';
import { currentUser, getPermission } from '../core/session';
import { useShape } from '../core/shape';
import { CommonStyles } from '../core/styles';
import { CartColumns, CartLine } from './CartLine';
import { CartTotals } from './CartTotals';
import type { Pos } from './Pos';
import { TableName } from './TableName';
import { TornEdge } from './TornEdge';
import { payButton } from './tabs';

/** The cart: for whom, what, how much, and the one button that goes on. */
export const PosInvoicePanel = ({ pos }: { pos: Pos }) => (
  <View style={styles.panel}>
    <CartHeader pos={pos} />
    <CartLines pos={pos} />
    <CartTotals pos={pos} />
    <CartFooter pos={pos} />
  </View>
);

const CartHeader = observer(function CartHeader({ pos }: { pos: Pos }) {
  const { company, restaurant } = pos;
  const { table } = restaurant.order;
  return (
    <>
      {!table && <TornEdge />}
      <View style={[styles.header, !!table && styles.tableHeader]}>
        <Picture
          folder={UploadPaths.COMPANY_URL}
          file={company.photo_url}
          fallback={AppConfig.COMPANY_TYPE_ID === 3 ? 'hospital-building' : 'store'}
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

const Cashier = () => (
  <View style={[CommonStyles.row, styles.cashier]}>
    <Icon name="account-tie" size={18} color="#5f6368" />
    <Text style={CommonStyles.note} numberOfLines={1}>
      {currentUser()?.name}
    </Text>
  </View>
);

const CustomerField = observer(function CustomerField({ pos }: { pos: Pos }) {
  const { customer, selectCustomer } = pos.sale.cart;
  const editable = getPermission('editcustomer');
  const name = customer?.name ?? '';
  return (
    <View style={CommonStyles.row}>
      <View style={[styles.customer, !editable && styles.locked]}>
        <TextInput
          accessibilityLabel="Cliente"
          placeholder={AppConfig.COMPANY_TYPE_ID === 3 ? 'Nombre del paciente' : 'Nombre del cliente'}
          placeholderTextColor="#757575"
          value={name}
          editable={editable}
          onChangeText={(text) => selectCustomer({ id: 0, ...customer, name: text })}
          style={styles.customerName}
        />
        {name.trim() !== '' && (
          <SmallButton
            icon="close-circle"
            label="Quitar cliente"
            color="#5f6368"
            onPress={() => selectCustomer(null)}
          />
        )}
      </View>
      <SmallButton icon="account-plus" label="Seleccionar cliente" color="#2e7d32" onPress={pos.showCustomers} />
    </View>
  );
});

interface SmallButtonProps {
  icon: IconName;
  label: string;
  color: string;
  onPress: () => void;
}

const SmallButton = ({ icon, label, color, onPress }: SmallButtonProps) => (
  <Pressable accessibilityRole="button" accessibilityLabel={label} onPress={onPress} style={styles.smallButton}>
    <Icon name={icon} size={24} color={color} />
  </Pressable>
);

const CartLines = observer(function CartLines({ pos }: { pos: Pos }) {
  const list = useRef<ScrollView>(null);
  const shown = useRef(0);
  const { cart } = pos.sale;
  /** A new line comes into view; any other change leaves the list where the cashier looks. */
  const showNewLine = () => {
    if (cart.lines.length > shown.current) list.current?.scrollToEnd({ animated: false });
    shown.current = cart.lines.length;
  };
  const services = AppConfig.COMPANY_TYPE_ID === 11;
  if (cart.loading) return <LoadingSpinner />;
  if (cart.lines.length === 0) {
    return (
      <View style={CommonStyles.fill}>
        <EmptyState
          icon={services ? 'briefcase-outline' : 'cart-outline'}
          text={services ? 'No hay servicios para facturar' : 'No hay productos para facturar'}
        />
      </View>
    );
  }
  return (
    <>
      <View style={styles.columns}>
        <Text style={[styles.column, CartColumns.quantity]}>Cant</Text>
        <Text style={[styles.column, CartColumns.discount]}>Desc</Text>
        <Text style={[styles.column, CartColumns.amount, { textAlign: 'right' }]}>Total</Text>
        <View style={CartColumns.bin} />
      </View>
      <ScrollView
        ref={list}
        style={CommonStyles.fill}
        keyboardShouldPersistTaps="handled"
        onContentSizeChange={showNewLine}
      >
        {cart.lines.map((line, position) => (
          <CartLine key={line.count} line={line} shaded={position % 2 === 1} pos={pos} />
        ))}
      </ScrollView>
    </>
  );
});

const CartFooter = observer(function CartFooter({ pos }: { pos: Pos }) {
  const { height } = useShape();
  const button = payButton(pos.tab, pos.restaurant.order.table?.name);
  return (
    <View style={[styles.footer, height < 500 && styles.low]}>
      <FooterAction icon="trash-can-outline" lines={['Borrar', 'Factura']} onPress={pos.clear} />
      {button ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={button.title}
          aria-busy={pos.payment.checkingRegister}
          disabled={pos.payment.checkingRegister}
          onPress={() => pos.press(button.mode)}
          style={({ pressed }) => [styles.pay, (pressed || pos.payment.checkingRegister) && CommonStyles.pressed]}
        >
          {pos.payment.checkingRegister ? (
            <ActivityIndicator color="white" />
          ) : (
            <Icon name={button.icon} size={26} color="white" />
          )}
          <Text style={styles.payText} numberOfLines={2}>
            {button.title}
          </Text>
        </Pressable>
      ) : (
        <View style={CommonStyles.fill} />
      )}
      {isSet(pos.sale.setting?.allow_quick_product_pos) && (
        <FooterAction icon="plus-circle-outline" lines={['Agregar', 'Item']} onPress={pos.entry.showQuickItem} />
      )}
    </View>
  );
});

const FooterAction = ({ icon, lines, onPress }: { icon: IconName; lines: string[]; onPress: () => void }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={lines.join(' ')}
    onPress={onPress}
    style={({ pressed }) => [styles.footerAction, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={24} color="white" />
    {lines.map((line) => (
      <Text key={line} style={styles.footerText}>
        {line}
      </Text>
    ))}
  </Pressable>
);

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: 'white' },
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
  customer: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    height: 42,
    borderWidth: 1,
    borderColor: Palette.divider,
    borderRadius: 8,
    paddingLeft: 10,
    backgroundColor: 'white',
  },
  locked: { backgroundColor: Palette.light },
  customerName: { flex: 1, minWidth: 0, fontSize: 16, height: 40, color: Palette.primary_text },
  smallButton: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  columns: { flexDirection: 'row', paddingHorizontal: 10, paddingVertical: 4, backgroundColor: Palette.light },
  column: { fontSize: 13, fontWeight: '600', color: '#424242' },
  footer: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 8, backgroundColor: Palette.footer },
  low: { paddingVertical: 2 },
  footerAction: { minWidth: 60, minHeight: 56, alignItems: 'center', justifyContent: 'center' },
  footerText: { color: 'white', fontSize: 12, lineHeight: 14 },
  pay: {
    flex: 1,
    minHeight: 56,
    borderRadius: 12,
    flexDirection: 'row',
    gap: 10,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    backgroundColor: '#2e7d32',
  },
  payText: { color: 'white', fontSize: 19, fontWeight: 'bold', flexShrink: 1, textAlign: 'center' },
});
