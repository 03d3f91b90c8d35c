/*
 * Draws the strips that keep a waiter informed about the open table while its cart can't be seen:
 * warnings to tap on, and a line with the table's name or its latest news. All of it is read from
 * one TableOrder inside observers, so the strips come and go with its state, and nothing is stored
 * here. Taps are passed back to that order.
 */
import { observer } from 'mobx-react-lite';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { TableOrder } from './TableOrder';

/** Tells of changes that no order has received yet. They are sent again by themselves; a tap does it at once. */
export const UnsentBand = observer(function UnsentBand({ order }: { order: TableOrder }) {
  // One band for each name with unsent changes, then one if products still lack an order. With
  // neither, the fragment is empty and takes no room. The name is the key, so it has to be unique
  // among the unsent.
  return (
    <>
      {order.changes.unsent.map(({ name, changes }) => (
        <Band
          key={name}
          label={`Enviar a ${name}`}
          text={`${name}: ${changes === 1 ? '1 cambio sin enviar' : `${changes} cambios sin enviar`}. Reintentando…`}
          icon="cloud-upload-outline"
          onPress={() => void order.changes.settled()}
        />
      ))}
      {order.lacksOrder && (
        <Band
          label={`Crear orden de ${order.name}`}
          text={`${order.name}: productos sin orden. Toque para crearla`}
          icon="alert-circle-outline"
          onPress={order.askForOrder}
        />
      )}
    </>
  );
});

/**
 * label is what a screen reader says in place of text, so it names what the tap does, while text
 * tells the state.
 */
interface BandProps {
  label: string;
  text: string;
  icon: IconName;
  onPress: () => void;
}

/**
 * Receives finished strings and reads nothing observable, so it needs no observer: UnsentBand
 * redraws it.
 */
const Band = ({ label, text, icon, onPress }: BandProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [CommonStyles.row, styles.band, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={22} color="white" />
    <Text style={styles.text}>{text}</Text>
  </Pressable>
);

/** Whose order grows with every tap, where the cart is out of sight. */
export const OpenTable = observer(function OpenTable({ order }: { order: TableOrder }) {
  // Without a table there is no line at all, and the reads of table.id below rely on this test.
  // News, while there is any, takes the place of the name; the spinner is independent of both and
  // may stand beside either.
  if (!order.table) return null;
  return (
    <View style={[CommonStyles.row, styles.table]}>
      <Icon name={order.table.id === 0 ? 'food-takeout-box-outline' : 'table-furniture'} size={18} color="white" />
      {order.news.text ? (
        <News text={order.news.text} lines={1} />
      ) : (
        <Text style={styles.tableName} numberOfLines={1}>
          {order.name}
        </Text>
      )}
      {order.arriving && <ActivityIndicator color="white" accessibilityLabel="Cargando la orden" />}
    </View>
  );
});

/** In the place of the table's name, for as long as it is new. */
export const News = ({ text, lines }: { text: string; lines: number }) => (
  <Text role="status" style={styles.news} numberOfLines={lines}>
    {text}
  </Text>
);

/**
 * news may shrink, since text in a row otherwise keeps its full width and would push the spinner
 * out.
 */
const styles = StyleSheet.create({
  band: { gap: 8, minHeight: 44, paddingHorizontal: 12, backgroundColor: Ink.stop },
  table: { gap: 6, justifyContent: 'center', paddingTop: 6, paddingHorizontal: 12, backgroundColor: Palette.footer },
  tableName: { color: 'white', fontSize: 15, fontWeight: '600' },
  news: { flexShrink: 1, fontSize: 14, lineHeight: 18, fontWeight: '600', color: '#b9f6ca' },
  text: { flex: 1, color: 'white', fontSize: 15, fontWeight: '600' },
});
