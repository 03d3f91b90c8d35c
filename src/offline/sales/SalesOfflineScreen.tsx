/*
 * Shows the sales made without a connection, with a filter, a menu for each sale and a button that
 * uploads many at once. One `SalesOffline` is created with the screen and handed to the parts
 * below, which hold no data of their own beyond whether the upload menu is open. Taps call its
 * methods, and the results come back through its list and its transfer, which `ListView` and
 * `TransferDialog` are given.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isOnCredit } from '../../api/codes';
import { currencyFormat } from '../../core/money';
import { useBackButton } from '../../platform/backButton';
import { CheckBox } from '../../ui/CheckBox';
import { renderDropdownRow } from '../../ui/DropdownRenderers';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { ListView } from '../../ui/ListView';
import { Ink } from '../../ui/palette';
import { type MenuChoice, RowMenu } from '../../ui/RowMenu';
import { Options, SelectField } from '../../ui/SelectField';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { DocumentCard, type Stamp } from '../DocumentCard';
import { TransferDialog } from '../transfer/TransferDialog';
import { type Inputs, OPTIONS, type Run, SalesOffline, type StoredSale } from './SalesOffline';

export default function SalesOfflineScreen(inputs: Inputs) {
  // The function form creates the object on the first render only. Inputs that change later do not
  // reach it, so another company needs a newly mounted screen.
  const [sales] = useState(() => new SalesOffline(inputs));
  // `void` drops the promise, because an effect may return nothing but a cleanup function.
  useEffect(() => void sales.start(), [sales]);
  // Goes through the same `sales.back` as the arrow in the header, so neither way leaves the
  // screen during a transfer.
  useBackButton(() => {
    sales.back();
    return true;
  });
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Ventas sin conexión" onBack={sales.back}>
        <SyncButton sales={sales} />
      </HeaderBar>
      <Filters sales={sales} />
      <ListView
        list={sales.list}
        keyOf={({ id }) => id}
        renderRow={(sale) => <SaleRow sale={sale} sales={sales} />}
        icon="receipt-text-remove-outline"
        empty="No hay ventas registradas"
      />
      <TransferDialog transfer={sales.transfer} />
    </View>
  );
}

/**
 * `onSelect` gives back a position in this array, so the names and their runs have to stay
 * together in one entry.
 */
const RUNS: { name: string; run: Run }[] = [
  { name: 'Sincronizar todas las facturas', run: 'all' },
  { name: 'Sincronizar facturas de contado', run: 'cash' },
  { name: 'Sincronizar facturas de crédito', run: 'credit' },
];

/**
 * The menu is mounted only while `open` is true. No entry is marked as chosen, since each one
 * starts an action and is not a setting.
 */
function SyncButton({ sales }: { sales: SalesOffline }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <HeaderButton label="Sync" icon="cloud-sync-outline" onPress={() => setOpen(true)} />
      {open && (
        <Options
          title="Sincronizar"
          items={RUNS}
          index={null}
          renderRow={renderDropdownRow}
          onClose={() => setOpen(false)}
          onSelect={(position) => void sales.uploadAll(RUNS[position].run)}
        />
      )}
    </>
  );
}

/**
 * Reads `list.filter` inside an `observer`, so a choice redraws it. The two boxes disappear for a
 * `fixed` option, whose query pays no attention to them.
 */
const Filters = observer(function Filters({ sales: { list } }: { sales: SalesOffline }) {
  const { wide } = useShape();
  const { option, show_sync, show_deleted } = list.filter;
  return (
    <View style={[styles.filters, wide && styles.wide]}>
      <View style={wide && styles.option}>
        <SelectField
          icon="filter-outline"
          placeholder="Facturas"
          items={OPTIONS}
          index={option}
          onSelect={(position) => void list.choose({ option: position })}
        />
      </View>
      {!OPTIONS[option].fixed && (
        <>
          <CheckBox
            label="Mostrar facturas sincronizadas"
            checked={show_sync}
            onPress={() => void list.choose({ show_sync: !show_sync })}
          />
          <CheckBox
            label="Mostrar facturas anuladas"
            checked={show_deleted}
            onPress={() => void list.choose({ show_deleted: !show_deleted })}
          />
        </>
      )}
    </View>
  );
});

/**
 * The order of the checks matters: a voided sale shows "Anulada" even if it was synchronised, and
 * an upload without an answer counts only for an active sale not yet synchronised. A sale that was
 * not sent gets no stamp.
 */
function stampOf({ is_active, is_sync, is_sent }: StoredSale): Stamp | undefined {
  if (!is_active) return { text: 'Anulada', color: Ink.stop };
  if (is_sync) return { text: 'Sincronizada', color: Ink.go };
  return is_sent ? { text: 'Por confirmar', color: '#8a5200' } : undefined;
}

function SaleRow({ sale, sales }: { sale: StoredSale; sales: SalesOffline }) {
  // An amount missing in the store is shown as zero, in the currency of the sale.
  const money = (amount: number | null) => `${sales.symbolOf(sale)} ${currencyFormat(amount ?? 0)}`;
  const credit = isOnCredit(sale.payment_type_id);
  // Shown for credit sales only. A balance of 120 appears in the stop colour; 0 or -5 both appear
  // as zero in the go colour.
  const owed = sale.current_credit_balance ?? 0;
  // The same condition by which `SalesOffline` selects sales for upload. Voiding, uploading and
  // printing are offered only while it holds; the details can be seen at any time.
  const open = sale.is_active === 1 && sale.is_sync === 0;
  const title = `No. ${sale.id} - ${credit ? 'Crédito' : 'Contado'}`;
  // An entry that does not apply becomes `false` and keeps its place in the array, which is why
  // the type allows it.
  const entries: (MenuChoice | false)[] = [
    { label: 'Ver detalles', icon: 'file-document-outline', onPress: () => sales.view(sale) },
    open && { label: 'Anular', icon: 'cancel', danger: true, onPress: () => void sales.void(sale) },
    open && { label: 'Sincronizar', icon: 'cloud-upload-outline', onPress: () => void sales.upload(sale) },
    open && { label: 'Imprimir', icon: 'printer-outline', onPress: () => sales.print(sale) },
  ];
  return (
    <DocumentCard
      title={title}
      date={sale.date ?? ''}
      client_name={sale.client_name}
      notes={[`Compañía: ${sales.inputs.company.name}`]}
      amounts={[
        { label: 'Subtotal:', text: money(sale.subtotal) },
        { label: 'Descuento:', text: money(sale.discount) },
        { label: 'IVA:', text: money(sale.total_tax) },
        ...(credit ? [{ label: 'Saldo', text: money(Math.max(0, owed)), color: owed > 0 ? Ink.stop : Ink.go }] : []),
      ]}
      total={money(sale.total)}
      stamp={stampOf(sale)}
      menu={<RowMenu title={title} entries={entries} />}
    />
  );
}

/**
 * `wide` and `option` come into play together when `useShape` reports a wide screen: the filter
 * stands beside the boxes, 320 wide but able to shrink.
 */
const styles = StyleSheet.create({
  filters: { backgroundColor: 'white', paddingHorizontal: 12, paddingTop: 10, paddingBottom: 4 },
  wide: { flexDirection: 'row', alignItems: 'flex-start', columnGap: 20 },
  option: { width: 320, flexShrink: 1 },
});
