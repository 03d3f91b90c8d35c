import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { SaleLine } from '../../api/pos';
import { AppConfig, Edition } from '../../core/config';
import { EmptyState } from '../../ui/EmptyState';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { late } from '../../ui/late';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { Sale } from '../Sale';
import { CartLine, type LineRules } from './CartLine';
import { CartColumns } from './LineContent';

const EmptyCart = () =>
  AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING ? (
    <EmptyState icon="briefcase-outline" text="No hay servicios para facturar" />
  ) : (
    <EmptyState icon="cart-outline" text="No hay productos para facturar" />
  );

const keys = new WeakMap<SaleLine, string>();
let made = 0;

/** Lines of an order may share a number, or have none: each is drawn for itself. */
function keyOf(line: SaleLine): string {
  const known = keys.get(line);
  if (known) return known;
  made += 1;
  const key = String(made);
  keys.set(line, key);
  return key;
}

/** What is being sold, line by line. */
export const CartLines = late(function CartLines({ sale, rules }: { sale: Sale; rules: LineRules }) {
  const list = useRef<FlashListRef<SaleLine>>(null);
  const shown = useRef(0);
  const lines = sale.cart.lines.slice();
  /** A new line comes into view; any other change leaves the list where the cashier looks. */
  useEffect(() => {
    if (lines.length > shown.current) list.current?.scrollToEnd({ animated: false });
    shown.current = lines.length;
  }, [lines.length]);
  const { loading } = sale.cart;
  const empty = loading || lines.length === 0;
  // The list stays while there is nothing in it: it scrolls a moment after it was told to, and must be there then.
  return (
    <>
      {!empty && (
        <View style={styles.columns}>
          <Text style={[styles.column, CartColumns.quantity]}>Cant</Text>
          <Text style={[styles.column, CartColumns.discount]}>Desc</Text>
          <Text style={[styles.column, CartColumns.amount, { textAlign: 'right' }]}>Total</Text>
          <View style={CartColumns.bin} />
        </View>
      )}
      <View style={CommonStyles.fill}>
        <FlashList
          ref={list}
          data={loading ? [] : lines}
          keyExtractor={keyOf}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item, index }) => <CartLine line={item} shaded={index % 2 === 1} sale={sale} rules={rules} />}
        />
        {empty && <View style={StyleSheet.absoluteFill}>{loading ? <LoadingSpinner /> : <EmptyCart />}</View>}
      </View>
    </>
  );
});

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', paddingHorizontal: 10, paddingVertical: 4, backgroundColor: Palette.light },
  column: { fontSize: 13, fontWeight: '600', color: Ink.soft },
});
