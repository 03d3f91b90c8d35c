/*
 * Shows the orders of one trade and status as searchable cards, with the actions that go with that
 * status. The screen makes one `OrderList` and keeps it while it is mounted; that object holds the
 * rows, whether cancelled orders are shown, and the vehicle intake behind the dialog. Each row
 * goes from there into `Card`, which builds its texts with `nameOf` and lays them out in `Line`s.
 * Presses go the other way: a card hands the order's id back to the same `OrderList`.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { RepairOrderListItem } from '../../api/workshop/records';
import type { SceneInputs } from '../../core/scenes';
import { amountText } from '../../core/shown';
import { preloadPhotos } from '../../platform/photos';
import { HeaderButton } from '../../ui/HeaderBar';
import { Icon, type IconName } from '../../ui/Icon';
import { ListScreen } from '../../ui/ListScreen';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { spoken } from '../../ui/spoken';
import { CommonStyles, linesFor } from '../../ui/styles';
import { numbered } from '../order';
import { OrderList, type Trade } from './OrderList';
import { VehicleIntakeDialog } from './VehicleIntakeDialog';

/** The orders of a workshop or a car wash, in progress or past. */
export const OrderListScreen = observer(function OrderListScreen({
  trade,
  status_id,
  title,
}: SceneInputs['reception'] & { trade: Trade }) {
  // The initializer runs on the first render only. A new `trade` or `status_id` on a mounted
  // screen would not reach the list; it takes a screen that is mounted anew.
  const [orders] = useState(() => new OrderList(trade, status_id));
  // Pending orders get the add button, any other status gets the switch to the cancelled ones; the
  // prop that doesn't apply is `false`.
  const pending = status_id === Is.ORDER_STATUS_PENDING;
  // A vehicle's photos are taken where there may be no signal.
  useEffect(preloadPhotos, []);
  // `addVehicle` and `toggleCancelled` are handed over as bare functions, so they must work
  // without `orders` in front of the call.
  return (
    <ListScreen
      title={title}
      onAdd={pending && orders.addVehicle}
      actions={!pending && <HeaderButton label="Canceladas" icon="delete" onPress={orders.toggleCancelled} />}
      search
      bar={orders.showsCancelled && <Text style={styles.cancelled}>Ordenes canceladas</Text>}
      cards
      list={orders.list}
      keyOf={({ id }) => id}
      icon="car"
      empty="No hay ordenes que mostrar"
      renderRow={(order) => <Card order={order} orders={orders} />}
    >
      <VehicleIntakeDialog intake={orders.intake} />
    </ListScreen>
  );
});

/**
 * Leaves out parts that are null, empty or '0', so that no separator stands beside a gap:
 * 'ABC-123', 'Toyota', null and '0' give 'ABC-123 - Toyota'. Without a vehicle the result is an
 * empty string. The plate has to stay first, because `Line` cuts it off the front by its length.
 */
const nameOf = ({ vehicle }: RepairOrderListItem): string =>
  [vehicle?.plaque, vehicle?.brand_name, vehicle?.model_name, vehicle?.year]
    .filter((part) => part && part !== '0')
    .join(' - ');

const Card = ({ order, orders }: { order: RepairOrderListItem; orders: OrderList }) => {
  // Made once, so that the heading, the spoken label and the menu's title name the order alike.
  const number = numbered('No. ', order);
  // The menu is a sibling of the `Pressable`, not its child, so a tap on it doesn't open the order
  // as well. It comes after it in order to lie on top.
  return (
    <View style={[CommonStyles.card, styles.card]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={spoken(`${number} ${nameOf(order)}`, order.step_description, order.client_name)}
        onPress={() => void orders.open(order.id)}
        style={({ pressed }) => [styles.body, pressed && CommonStyles.pressed]}
      >
        <View style={styles.head}>
          <Picture
            folder={UploadPaths.KORVESSA_STYLE}
            file={order.vehicle?.style_photo_url}
            fallback="car-side"
            size={56}
            style={CommonStyles.imageContainer}
          />
          <View style={CommonStyles.fill}>
            <Text style={CommonStyles.textBold} numberOfLines={linesFor(2)}>
              {number} - {order.step_description ?? ''}
            </Text>
            <Line icon="calendar" label="Fecha" value={order.created_at} />
          </View>
        </View>
        <View style={CommonStyles.columns}>
          <Line icon="car" label="Vehiculo" plate={order.vehicle?.plaque} value={nameOf(order)} />
          <Line icon="account" label="Cliente" value={order.client_name} />
          <Line icon="wrench" label="Servicio" value={amountText(order.total_repair_price)} />
          <Line icon="package-variant" label="Producto" value={amountText(order.total_product_price)} />
          <Line icon="account-edit" label="Creado Por" value={order.create_by_name} />
        </View>
      </Pressable>
      <View style={styles.menu}>
        <RowMenu
          title={number}
          entries={[
            { label: 'Detaller del vehículo', icon: 'car', onPress: () => void orders.openReception(order.id) },
          ]}
        />
      </View>
    </View>
  );
};

interface LineProps {
  icon: IconName;
  label: string;
  /**
   * With null the label stands alone, since React renders nothing for it.
   */
  value: string | null;
  /** What the value begins with: people look for a car by its plate. */
  plate?: string | null;
}

/**
 * Shows the plate in large type and then the rest of `value`, which must begin with exactly that
 * plate: 'ABC-123' has 7 characters, so 'ABC-123 - Toyota' goes on with ' - Toyota'. The full
 * width depends on `plate` not being undefined, so a vehicle whose plate is null still gets a row
 * to itself, while the lines that pass no plate keep the normal width.
 */
const Line = ({ icon, label, value, plate }: LineProps) => (
  <View style={[styles.line, plate !== undefined && styles.row]}>
    <Icon name={icon} size={18} color={Ink.faint} />
    <Text style={[CommonStyles.fill, styles.text]} numberOfLines={linesFor(2)}>
      {label}: {!!plate && <Text style={styles.plate}>{plate}</Text>}
      <Text style={styles.value}>{plate ? value?.slice(plate.length) : value}</Text>
    </Text>
  </View>
);

/**
 * `row` follows `line` in the style array, so its 100% replaces the 46%; in the other order it
 * would have no effect.
 */
const styles = StyleSheet.create({
  cancelled: {
    paddingHorizontal: 14,
    paddingVertical: 8,
    fontSize: 15,
    fontWeight: 'bold',
    textAlign: 'center',
    color: Ink.stop,
    backgroundColor: Palette.alert_danger,
  },
  card: { flex: 1, marginTop: 10, marginHorizontal: 8 },
  body: { flex: 1, padding: 12, gap: 8 },
  // The menu lies over the corner.
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingRight: 40 },
  menu: { position: 'absolute', top: 4, right: 0 },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    flexGrow: 1,
    flexBasis: '46%',
    minWidth: 230,
    paddingVertical: 2,
  },
  text: { fontSize: 15, color: Ink.faint },
  value: { color: Palette.primary_text },
  row: { flexBasis: '100%' },
  plate: { fontSize: 21, fontWeight: 'bold', color: Palette.primary_text },
});
