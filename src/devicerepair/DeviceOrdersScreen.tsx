/*
 * Shows the repair orders of a company as cards, each with a menu of what can be done to it. One
 * DeviceOrders object lives as long as the screen and is handed to the list and to each card. The
 * cards keep no state: a press calls a method of that object, which asks, sends and updates the
 * list. Entries name the permission they need, and adding is tied to one as well.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet } from '../api/answers';
import type { DeviceRepairOrder } from '../api/deviceRepair';
import { currencyFormat } from '../core/money';
import { router } from '../core/router';
import { getPermission } from '../core/session';
import { preloadPhotos } from '../platform/photos';
import { totalOf } from '../sale/services/booked';
import { ListScreen } from '../ui/ListScreen';
import { Ink, Palette } from '../ui/palette';
import { RowMenu } from '../ui/RowMenu';
import { CommonStyles, linesFor } from '../ui/styles';
import { DeviceOrders } from './DeviceOrders';

export default function DeviceOrdersScreen() {
  // The function form makes the object on the first render only; a plain `new` would build another
  // one at each render.
  const [orders] = useState(() => new DeviceOrders());
  useEffect(() => {
    // An order opens as it is listed where there is no line.
    router.preload('addDeviceOrder');
    preloadPhotos();
  }, []);
  // orders.add is passed without its object, which works because DeviceOrders binds its methods.
  return (
    <ListScreen
      title="Ordenes de reparación"
      onAdd={getPermission('adddevicerepair') && orders.add}
      cards
      list={orders.list}
      keyOf={({ id }) => id}
      icon="cellphone-cog"
      empty="No hay órdenes para mostrar"
      renderRow={(order) => <Card order={order} orders={orders} />}
    />
  );
}

const Card = ({ order, orders }: { order: DeviceRepairOrder; orders: DeviceOrders }) => {
  // A title of blanks becomes an empty string, and `||` then treats it like a missing one: the
  // card says "Sin título" and the menu shows the number.
  const title = order.title?.trim();
  // Decides both the label at the foot and the finish entry, which becomes false for a finished
  // order.
  const isDone = isSet(order.is_done);
  return (
    <View style={[CommonStyles.card, styles.card]}>
      <View style={[CommonStyles.fill, styles.body]}>
        <Text style={CommonStyles.textBold} numberOfLines={linesFor(3)}>
          No. {order.id} - {title || <Text style={styles.untitled}>Sin título</Text>}
        </Text>
        <Line label="Compañía" value={order.company_name} />
        <Line label="Cliente" value={order.customer_name} />
        <Line label="Responsale" value={order.responsable_name} />
        <View style={[CommonStyles.spread, styles.foot]}>
          <Text style={CommonStyles.textBold}>
            Total: {order.company_currency} {currencyFormat(totalOf(order.products ?? []))}
          </Text>
          {isDone && <Text style={styles.done}>Finalizada</Text>}
        </View>
      </View>
      <RowMenu
        title={title || `No. ${order.id}`}
        entries={[
          {
            label: 'Ver Tareas',
            icon: 'format-list-checks',
            needs: 'editdevicerepair',
            // The 1 opens the order on its repairs; the edit entry below passes 0 for the general
            // data. Both fetch the list first, so the row shown here only lends its id.
            onPress: () => void orders.open(order, 1),
          },
          !isDone && {
            label: 'Finalizar orden',
            icon: 'check-circle-outline',
            needs: 'editdevicerepair',
            onPress: () => void orders.finishOrder(order),
          },
          {
            label: 'Editar orden',
            icon: 'pencil',
            needs: 'editdevicerepair',
            onPress: () => void orders.open(order, 0),
          },
          {
            label: 'Eliminar orden',
            icon: 'delete',
            needs: 'deletedevicerepair',
            danger: true,
            // The whole row goes along, because deleteOrder also looks at is_done when the order
            // turns out to be gone already.
            onPress: () => void orders.deleteOrder(order),
          },
        ]}
      />
    </View>
  );
};

/**
 * A null value renders as nothing, so the label stays and the cards keep the same lines.
 */
const Line = ({ label, value }: { label: string; value: string | null }) => (
  <Text style={styles.line} numberOfLines={linesFor(2)}>
    {label}: <Text style={styles.value}>{value}</Text>
  </Text>
);

/**
 * `done` needs the hidden overflow for its round corners: on iOS the background of a Text is
 * otherwise drawn square.
 */
const styles = StyleSheet.create({
  card: { flexGrow: 1, flexDirection: 'row', margin: 6, paddingLeft: 14 },
  body: { paddingVertical: 12, paddingRight: 10, gap: 4 },
  foot: { flexWrap: 'wrap', columnGap: 12, rowGap: 4 },
  untitled: { color: Ink.faint },
  line: { fontSize: 15, color: Ink.faint },
  value: { color: Palette.primary_text },
  done: {
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: 14,
    fontWeight: 'bold',
    color: Ink.go,
    backgroundColor: Palette.alert_success,
  },
});
