import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { decimal } from '../../api/answers';
import { quantityText, textOf } from '../../core/shown';
import type { Totals } from '../../sale/totals';
import { CartColumns, LineContent } from '../../sale/views/LineContent';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { Icon } from '../../ui/Icon';
import { Overlay } from '../../ui/Overlay';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles, fittingWords } from '../../ui/styles';
import type { Row, SplitBill } from './SplitBill';

/** "Dividir cuenta": a tap moves one unit from what stays to what is paid now, and back. */
export const SplitBillDialog = ({ bill, visible }: { bill: SplitBill; visible: boolean }) => (
  <Overlay visible={visible} side="right" onClose={bill.leave}>
    <Page bill={bill} />
  </Overlay>
);

const Page = observer(function Page({ bill }: { bill: SplitBill }) {
  const { width, landscape, low } = useShape();
  const { bottom } = useSafeAreaInsets();
  const [index, setIndex] = useState(0);
  const rest = <Rest bill={bill} />;
  const chosen = <Chosen bill={bill} />;
  return (
    <View style={[styles.page, { width, paddingBottom: bottom }]} role="dialog" aria-label="Dividir cuenta">
      <HeaderBar title="Dividir cuenta" onBack={bill.leave} backIcon="close">
        <HeaderButton label="Facturar" icon="receipt-text-outline" onPress={bill.charge} />
      </HeaderBar>
      {landscape ? (
        <View style={styles.panes}>
          {rest}
          <View style={styles.between}>
            <Icon name="swap-horizontal" size={32} color={Ink.faint} />
          </View>
          {chosen}
        </View>
      ) : (
        <>
          <View style={styles.tabs} role="tablist">
            <Tab title="Lista productos" rows={bill.remaining} active={index === 0} onPress={() => setIndex(0)} />
            <Tab title="Lista seleccionados" rows={bill.selected} active={index === 1} onPress={() => setIndex(1)} />
          </View>
          {index === 0 ? rest : chosen}
        </>
      )}
      {!low && <Charge bill={bill} />}
    </View>
  );
});

/** The action once more, with what it asks for, where a thumb reaches it. */
const Charge = observer(({ bill }: { bill: SplitBill }) => (
  <Button
    label={`Facturar ${bill.sale.money.showCharged(bill.selectedTotals.total)}`}
    icon="receipt-text-outline"
    color={Ink.go}
    onPress={bill.charge}
    style={styles.charge}
  />
));

interface TabProps {
  title: string;
  rows: Row[];
  active: boolean;
  onPress: () => void;
}

/** What the edges of a tab and of its badge take, and a digit in that. */
const BESIDE = 38;
const DIGIT = 9;

function Tab({ title, rows, active, onPress }: TabProps) {
  const { width } = useShape();
  const units = String(quantityText(rows.reduce((sum, { line }) => sum + decimal(line.quantity), 0)));
  // Beside a weight a phone has room for smaller letters only.
  const fontSize = fittingWords(title, width / 2 - BESIDE - units.length * DIGIT, 14);
  return (
    <Pressable role="tab" aria-selected={active} aria-label={title} onPress={onPress} style={styles.tab}>
      <View style={[CommonStyles.row, styles.tabText]}>
        <Text style={[styles.tabTitle, { fontSize }, active && styles.activeTitle]} numberOfLines={2}>
          {title.toUpperCase()}
        </Text>
        {rows.length > 0 && <Text style={styles.badge}>{units}</Text>}
      </View>
      <View style={[styles.underline, active && { backgroundColor: Palette.main }]} />
    </Pressable>
  );
}

const Rest = observer(({ bill }: { bill: SplitBill }) => (
  <Card
    title="Lista de productos"
    bill={bill}
    rows={bill.remaining}
    totals={bill.remainingTotals}
    onPress={({ share }) => bill.take(share)}
  />
));

const Chosen = observer(({ bill }: { bill: SplitBill }) => (
  <Card
    title="Lista de seleccionados"
    bill={bill}
    rows={bill.selected}
    totals={bill.selectedTotals}
    onPress={({ share }) => bill.putBack(share)}
  />
));

interface CardProps {
  title: string;
  bill: SplitBill;
  rows: Row[];
  totals: Totals;
  onPress: (row: Row) => void;
}

const Card = ({ title, bill, rows, totals, onPress }: CardProps) => (
  <View style={[CommonStyles.card, styles.card]} role="group" aria-label={title}>
    <Title text={title} />
    <View style={styles.columns}>
      <Text style={[styles.column, CartColumns.quantity]}>Cant</Text>
      <Text style={[styles.column, CartColumns.discount]}>Desc</Text>
      <Text style={[styles.column, CartColumns.amount, { textAlign: 'right' }]}>Total</Text>
    </View>
    <FlatList
      data={rows}
      keyExtractor={({ share }) => String(share.position)}
      contentContainerStyle={styles.rows}
      ListEmptyComponent={<EmptyState icon="silverware-fork-knife" text="No hay productos para seleccionar" />}
      renderItem={({ item, index }) => (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${textOf(item.line.name)}, ${quantityText(item.line.quantity)}`}
          onPress={() => onPress(item)}
          style={({ pressed }) => [styles.row, index % 2 === 1 && styles.shaded, pressed && CommonStyles.pressed]}
        >
          <LineContent line={item.line} sale={bill.sale} />
        </Pressable>
      )}
    />
    <Amounts bill={bill} totals={totals} />
  </View>
);

/** On a phone held sideways the dishes need its room. */
const Title = ({ text }: { text: string }) => !useShape().low && <Text style={styles.title}>{text}</Text>;

const Amounts = observer(function Amounts({ bill, totals }: Pick<CardProps, 'bill' | 'totals'>) {
  const { low } = useShape();
  const { money, showsServiceCharge } = bill.sale;
  const rows: [string, number][] = [
    ['Subtotal:', totals.subtotal],
    ['Descuento:', totals.discount],
    ...(showsServiceCharge ? ([['Impuesto Servicio:', totals.service_tax]] as [string, number][]) : []),
    ['Impuestos:', totals.taxes],
    ...(totals.exoneration_total > 0 ? ([['Exoneración:', totals.exoneration_total]] as [string, number][]) : []),
  ];
  return (
    <View style={styles.amounts}>
      {(low ? [] : rows).map(([label, amount]) => (
        <View key={label} style={CommonStyles.spread}>
          <Text style={styles.part}>{label}</Text>
          <Text style={styles.part}>{money.showCharged(amount)}</Text>
        </View>
      ))}
      <View style={CommonStyles.spread}>
        <Text style={styles.total}>Total:</Text>
        <Text style={styles.total}>{money.showCharged(totals.total)}</Text>
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Palette.background },
  panes: { flex: 1, flexDirection: 'row' },
  charge: { margin: 8, marginTop: 0, minHeight: 56 },
  between: { justifyContent: 'center' },
  tabs: { flexDirection: 'row', backgroundColor: 'white' },
  tab: { flex: 1 },
  tabText: { flex: 1, minHeight: 48, gap: 8, justifyContent: 'center', paddingHorizontal: 8 },
  tabTitle: { flexShrink: 1, color: Ink.soft, textAlign: 'center' },
  activeTitle: { fontWeight: 'bold', color: Palette.primary_text },
  badge: {
    flexShrink: 0,
    minWidth: 26,
    lineHeight: 26,
    borderRadius: 13,
    paddingHorizontal: 7,
    overflow: 'hidden',
    textAlign: 'center',
    fontWeight: 'bold',
    color: 'white',
    backgroundColor: Ink.go,
  },
  underline: { height: 4 },
  card: { flex: 1, margin: 8, overflow: 'hidden' },
  title: { fontSize: 17, fontWeight: 'bold', textAlign: 'center', paddingVertical: 8 },
  columns: { flexDirection: 'row', paddingHorizontal: 10, paddingVertical: 4, backgroundColor: Palette.light },
  column: { fontSize: 13, fontWeight: '600', color: Ink.soft },
  rows: { flexGrow: 1 },
  row: {
    paddingHorizontal: 10,
    paddingVertical: 8,
    gap: 3,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
  shaded: { backgroundColor: '#f6f7f8' },
  amounts: { paddingHorizontal: 12, paddingVertical: 8, borderTopWidth: 1, borderColor: Palette.divider, gap: 2 },
  part: { fontSize: 15, color: Ink.soft },
  total: { fontSize: 20, fontWeight: 'bold' },
});
