/*
 * Stacks the parts of the cart from top to bottom. The panel itself observes nothing; totals and
 * footer are observers of their own, so folding the totals or a busy payment redraws just that
 * part.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isSet } from '../api/answers';
import { getPermission } from '../core/session';
import { CartFooter } from '../sale/views/CartFooter';
import type { LineRules } from '../sale/views/CartLine';
import { CartLines } from '../sale/views/CartLines';
import { CartTotals } from '../sale/views/CartTotals';
import { CartHeader } from './CartHeader';
import type { Pos } from './Pos';
import { payButton } from './tabs';

/**
 * entry and order are taken from pos once, while order.table is read at each call of canRemove.
 * The rules therefore follow a change of table as long as the order object itself is not replaced.
 */
const rulesOf = ({ entry, restaurant: { order } }: Pos): LineRules => ({
  open: entry.showLine,
  remove: entry.remove,
  canRemove: () => !order.table || getPermission('deleterestorderstotable'),
  isUnsent: order.isUnsent,
});

/** The cart: for whom, what, how much, and the one button that goes on. */
export function PosInvoicePanel({ pos }: { pos: Pos }) {
  // The initialiser runs on the first render only, so CartLines gets the same rules object each
  // time. A different pos would need a new mount.
  const [rules] = useState(() => rulesOf(pos));
  return (
    <View style={styles.panel}>
      <CartHeader pos={pos} />
      <CartLines sale={pos.sale} rules={rules} />
      <Totals pos={pos} />
      <Footer pos={pos} />
    </View>
  );
}

const Totals = observer(function Totals({ pos }: { pos: Pos }) {
  return <CartTotals sale={pos.sale} folds={pos.foldsTotals} onFold={pos.foldTotals} />;
});

const Footer = observer(function Footer({ pos }: { pos: Pos }) {
  // Without a button for this tab, pay is passed on empty. Otherwise the button's own mode goes
  // back to pos.press.
  const button = payButton(pos.tab, pos.restaurant.order.table?.name);
  return (
    <CartFooter
      onClear={() => void pos.leaving.erase()}
      pay={button && { ...button, busy: pos.isBusy, onPress: () => void pos.press(button.mode) }}
      add={
        isSet(pos.sale.setting?.allow_quick_product_pos) && {
          lines: ['Agregar', 'Item'],
          onPress: pos.entry.showQuickItem,
        }
      }
    />
  );
});

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: 'white' },
});
