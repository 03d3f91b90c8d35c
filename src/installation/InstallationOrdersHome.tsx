/*
 * Shows an installer the installation orders between two dates and leads from there to a new
 * order, to the details of one or to its editing. One InstallationOrders object holds the list and
 * its date filter: the date fields change the filter through its setters, and ListView draws the
 * rows from its list. A page that closes hands its result to `orders.returned`. The editor is
 * opened with the id of the order to change, or with 0 for a new one.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { InstallationOrderSummary } from '../api/installation';
import { router } from '../core/router';
import { preloadPhotos } from '../platform/photos';
import { Button } from '../ui/Button';
import { DateField } from '../ui/DateField';
import { ListView } from '../ui/ListView';
import { useReturned } from '../ui/returned';
import { Facts } from '../ui/Section';
import { CommonStyles } from '../ui/styles';
import { InstallationOrders } from './InstallationOrders';

/** Home of those who install equipment at people's houses. */
export default function InstallationOrdersHome() {
  // The initializer function runs on the first render alone, so the object keeps its identity and
  // the effect below doesn't start the list again with each render.
  const [orders] = useState(() => new InstallationOrders());
  useEffect(() => {
    void orders.start();
    // On a roof there may be no signal for the code of a page.
    router.preload('addOrder', 'orderDetail');
    preloadPhotos();
  }, [orders]);
  // The editor goes back with `{ refresh: 1 }` after a save, and also when it is left while a save
  // is in doubt.
  useReturned<'home'>(orders.returned);
  return (
    <View style={CommonStyles.fill}>
      <Dates orders={orders} />
      <ListView
        list={orders.list}
        keyOf={({ id }) => id}
        icon="satellite-uplink"
        empty="No hay órdenes registradas"
        add={{ label: 'Agregar', onPress: () => router.open('addOrder', { id: 0 }) }}
        renderRow={(order) => <Card order={order} />}
      />
    </View>
  );
}

/**
 * An observer of its own, since the page around it is none: without it the fields would go on
 * showing the old dates after a change.
 */
const Dates = observer(function Dates({ orders }: { orders: InstallationOrders }) {
  const { start_date, end_date } = orders.list.filter;
  return (
    <View style={styles.dates}>
      <View style={CommonStyles.fill}>
        <DateField label="Desde" value={start_date} onChange={orders.setStartDate} />
      </View>
      <View style={CommonStyles.fill}>
        <DateField label="Hasta" value={end_date} onChange={orders.setEndDate} />
      </View>
    </View>
  );
});

const Card = ({ order }: { order: InstallationOrderSummary }) => (
  <View style={[CommonStyles.card, styles.card]}>
    <Facts
      facts={[
        { label: 'Número de orden', value: order.order_number, icon: 'clipboard-text-outline' },
        { label: 'Fecha y hora', value: String(order.created_at ?? '').toLowerCase(), icon: 'calendar-clock' },
        { label: 'Id del cliente', value: order.identification_client, icon: 'card-account-details-outline' },
        { label: 'Técnico', value: order.created_by, icon: 'account-hard-hat' },
      ]}
    />
    <View style={styles.buttons}>
      <Button
        label="Detalles"
        icon="eye-outline"
        kind="outline"
        onPress={() => router.open('orderDetail', { id: order.id })}
        style={CommonStyles.fill}
      />
      <Button
        label="Editar"
        icon="pencil"
        kind="outline"
        onPress={() => router.open('addOrder', { id: order.id })}
        style={CommonStyles.fill}
      />
    </View>
  </View>
);

/**
 * `marginTop: 'auto'` takes up the free height of a card that has grown, which keeps the buttons
 * at its lower edge.
 */
const styles = StyleSheet.create({
  dates: { flexDirection: 'row', gap: 12, paddingHorizontal: 12, paddingTop: 10, backgroundColor: 'white' },
  card: { flexGrow: 1, margin: 6 },
  buttons: { flexDirection: 'row', gap: 12, padding: 12, paddingTop: 4, marginTop: 'auto' },
});
