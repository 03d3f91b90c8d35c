import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isSet } from '../api/answers';
import type { SaleLine } from '../api/pos';
import { AppConfig, Edition } from '../core/config';
import { EmptyState } from '../ui/EmptyState';
import { Icon, type IconName } from '../ui/Icon';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { CartHeader } from './CartHeader';
import { CartLine } from './CartLine';
import { CartTotals } from './CartTotals';
import { CartColumns } from './LineContent';
import { late } from './late';
import type { Pos } from './Pos';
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

const CartLines = late(function CartLines({ pos }: { pos: Pos }) {
  const list = useRef<FlashListRef<SaleLine>>(null);
  const shown = useRef(0);
  const lines = pos.sale.cart.lines.slice();
  /** A new line comes into view; any other change leaves the list where the cashier looks. */
  useEffect(() => {
    if (lines.length > shown.current) list.current?.scrollToEnd({ animated: false });
    shown.current = lines.length;
  }, [lines.length]);
  const services = AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING;
  if (pos.sale.cart.loading) return <LoadingSpinner />;
  if (lines.length === 0) {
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
      <View style={CommonStyles.fill}>
        <FlashList
          ref={list}
          data={lines}
          keyExtractor={({ count }) => String(count)}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item, index }) => <CartLine line={item} shaded={index % 2 === 1} pos={pos} />}
        />
      </View>
    </>
  );
});

const CartFooter = observer(function CartFooter({ pos }: { pos: Pos }) {
  const { low } = useShape();
  const { bottom } = useSafeAreaInsets();
  const edge = low ? 2 : 8;
  const button = payButton(pos.tab, pos.restaurant.order.table?.name);
  return (
    <View style={[styles.footer, { paddingBottom: bottom + edge, paddingTop: edge }]}>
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
        <Text style={styles.noRight}>No tiene permisos para facturar</Text>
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
  columns: { flexDirection: 'row', paddingHorizontal: 10, paddingVertical: 4, backgroundColor: Palette.light },
  column: { fontSize: 13, fontWeight: '600', color: Ink.soft },
  footer: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 8, backgroundColor: Palette.footer },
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
    backgroundColor: Ink.go,
  },
  noRight: { flex: 1, color: 'white', fontSize: 15, textAlign: 'center' },
  payText: { color: 'white', fontSize: 19, fontWeight: 'bold', flexShrink: 1, textAlign: 'center' },
});
