import { observer } from 'mobx-react-lite';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { TableOrder } from './TableOrder';

/** Tells of changes that no order has received yet. They are sent again by themselves; a tap does it at once. */
export const UnsentBand = observer(function UnsentBand({ order }: { order: TableOrder }) {
  return order.unsent.map(({ name, changes }) => (
    <Pressable
      key={name}
      accessibilityRole="button"
      accessibilityLabel={`Enviar a ${name}`}
      onPress={() => void order.settled()}
      style={({ pressed }) => [CommonStyles.row, styles.band, pressed && CommonStyles.pressed]}
    >
      <Icon name="cloud-upload-outline" size={22} color="white" />
      <Text style={styles.text}>
        {name}: {changes === 1 ? '1 cambio sin enviar' : `${changes} cambios sin enviar`}. Reintentando…
      </Text>
    </Pressable>
  ));
});

/** Whose order grows with every tap, where the cart is out of sight. */
export const OpenTable = observer(function OpenTable({ order }: { order: TableOrder }) {
  if (!order.table) return null;
  return (
    <View style={[CommonStyles.row, styles.table]}>
      <Icon name={order.table.id === 0 ? 'food-takeout-box-outline' : 'table-furniture'} size={18} color="white" />
      <Text style={styles.tableName} numberOfLines={1}>
        {order.name}
      </Text>
    </View>
  );
});

const styles = StyleSheet.create({
  band: { gap: 8, minHeight: 44, paddingHorizontal: 12, backgroundColor: Ink.stop },
  table: { gap: 6, justifyContent: 'center', paddingTop: 6, paddingHorizontal: 12, backgroundColor: Palette.footer },
  tableName: { color: 'white', fontSize: 15, fontWeight: '600' },
  text: { flex: 1, color: 'white', fontSize: 15, fontWeight: '600' },
});
