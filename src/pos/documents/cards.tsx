import { StyleSheet, Text, View } from 'react-native';
import { decimal } from '../../api/answers';
import type { DeviceRepairRow } from '../../api/deviceRepair';
import type { ConsultationRow } from '../../api/medical';
import type { OrderRow } from '../../api/order';
import type { ProformRow } from '../../api/proform';
import type { RepairOrderRow } from '../../api/repairOrder';
import { getPermission } from '../../core/session';
import { amountOf, textOf } from '../../core/shown';
import { completed } from '../../sale/item';
import { withoutTaxes } from '../../sale/lines';
import type { Money } from '../../sale/Money';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Amounts, Client, Fact } from './DocumentCard';
import { KINDS } from './kinds';

/** What a card says of its document. */
export interface CardText<Row> {
  icon: IconName;
  title: (row: Row) => string;
  note: (row: Row) => string;
  content: (row: Row, money: Money) => React.ReactNode;
}

const upper = (value: unknown): string => String(value ?? '').toUpperCase();

const totals = ({
  subtotal,
  total_tax,
  total,
  currency,
}: Pick<OrderRow, 'subtotal' | 'total_tax' | 'total' | 'currency'>) => (
  <Amounts
    symbol={currency}
    rows={[
      ['Subtotal: ', subtotal],
      ['Impuestos: ', total_tax],
      ['Total: ', total],
    ]}
  />
);

/** A cart that was kept, by whom. */
const kept = (row: OrderRow | ProformRow, label: string, name: string | null) => (
  <>
    <Client name={row.client_name} />
    <Fact icon="account-tie" label={label} value={upper(name)} />
    {totals(row)}
  </>
);

const orders: CardText<OrderRow> = {
  icon: 'clipboard-text-outline',
  title: ({ id }) => `Orden No.${id}`,
  note: ({ date }) => `Fecha: ${textOf(date)}`,
  content: (row) => kept(row, 'VENDEDOR: ', row.seller_name),
};

const proforms: CardText<ProformRow> = {
  icon: 'file-document-edit-outline',
  title: ({ proform_number }) => `Proforma No.${proform_number}`,
  note: ({ date }) => `Fecha: ${textOf(date)}`,
  content: (row) => kept(row, 'CAJERO: ', row.cashier_name),
};

const repairOrders: CardText<RepairOrderRow> = {
  icon: 'car-wrench',
  title: ({ order_number }) => `Orden No.${order_number}`,
  note: ({ date }) => `Fecha: ${textOf(date)}`,
  content: ({ client_name, brand, model, style, year, plaque, color, total_service, total_product, currency }) => (
    <>
      <Fact icon="account" label="Cliente: " value={client_name} missing="No definido" />
      <View style={styles.vehicle}>
        <Detail icon="car" text={[brand, model, style].map(upper).filter(Boolean).join(' ')} />
        <Detail icon="calendar" text={upper(year)} />
        <Detail icon="card-text-outline" text={upper(plaque)} />
        <View style={CommonStyles.row}>
          <Icon name="spray" size={18} color={Ink.faint} />
          <View style={[styles.paint, { backgroundColor: color ?? undefined }]} />
        </View>
      </View>
      <Amounts
        symbol={currency}
        rows={[
          ['Servicios: ', total_service],
          ['Productos: ', total_product],
          ['Total: ', (decimal(total_service) || 0) + (decimal(total_product) || 0)],
        ]}
      />
    </>
  ),
};

const Detail = ({ icon, text }: { icon: IconName; text: string }) => (
  <View style={[CommonStyles.row, styles.detail]}>
    <Icon name={icon} size={18} color={Ink.faint} />
    <Text style={styles.detailText}>{text}</Text>
  </View>
);

const consultations: CardText<ConsultationRow> = {
  icon: 'doctor',
  title: ({ id }) => `Consulta #${id}`,
  // Only who may take a consultation off the list sees its day.
  note: ({ date }) => (getPermission(KINDS.consultations.removal.needs ?? '') ? date : ''),
  content: ({ client_name, responsable_name, total }, money) => (
    <>
      <Fact icon="account" label="Paciente: " value={client_name} missing="No Definido" />
      <Fact icon="stethoscope" label="Responsable: " value={responsable_name} />
      <Amounts symbol={money.symbol} rows={[['Total: ', decimal(total) * money.rate]]} />
    </>
  ),
};

/** The lines' own prices: neither discounts nor add-ons count here. */
function amountsOf({ products }: DeviceRepairRow) {
  let [net, gross] = [0, 0];
  for (const line of (products ?? []).map(completed)) {
    const quantity = amountOf(line.quantity);
    gross += quantity * amountOf(line.price);
    net += quantity * amountOf(withoutTaxes(line.price, line));
  }
  return { net, gross };
}

const deviceRepairs: CardText<DeviceRepairRow> = {
  icon: 'tools',
  title: ({ id }) => `Orden No.${id}`,
  note: ({ title }) => title || 'Sin título',
  content(row) {
    const { net, gross } = amountsOf(row);
    return (
      <>
        <Fact icon="account" label="CLIENTE: " value={upper(row.customer_name)} missing="NO DEFINIDO" />
        <Fact icon="account-hard-hat" label="RESPONSABLE: " value={upper(row.responsable_name)} />
        {totals({ subtotal: net, total_tax: gross - net, total: gross, currency: row.currency_symbol })}
      </>
    );
  },
};

export const CARDS = {
  orders,
  proforms,
  repair_orders: repairOrders,
  consultations,
  device_repair_orders: deviceRepairs,
} as const;

const styles = StyleSheet.create({
  vehicle: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 2, alignItems: 'center' },
  detail: { gap: 6, minHeight: 24 },
  detailText: { fontSize: 14, fontWeight: '600' },
  paint: {
    width: 15,
    height: 15,
    marginLeft: 6,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: Palette.divider,
  },
});
