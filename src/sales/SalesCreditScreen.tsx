/*
 * Shows a credit sale with its recorded payments. Everything comes from the sale row passed in:
 * the screen fetches nothing and works out no balances. The sale's own details are the header of
 * the list and scroll away with it, while the balance still owed sits in a footer outside the list
 * and stays in view. The payments are formatted in the currency of the sale.
 */
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Value } from '../api/pos';
import type { SaleBalance, SaleRow } from '../api/salesHistory';
import { router } from '../core/router';
import { moneyText } from '../core/shown';
import { EmptyState } from '../ui/EmptyState';
import { HeaderBar } from '../ui/HeaderBar';
import { Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { Letterhead } from './Letterhead';
import { Line } from './SaleCard';

/** The payments made on a credit sale, and what is still owed. */
export default function SalesCreditScreen({ sale }: { sale: SaleRow }) {
  // The safe area at the bottom is added to the footer's own padding, so the balance stays clear
  // of the system's gesture bar: an inset of 34 gives 48 in total.
  const { bottom } = useSafeAreaInsets();
  // Handed to each payment because its amounts are formatted with the sale's currency, not one
  // read from the payment.
  const { currency } = sale;
  // A missing payment list is treated as an empty one, and the empty state then appears below the
  // sale's details. Keys come from the payment ids, which must be unique within a sale.
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Abonos" onBack={() => router.back()} />
      <FlatList
        data={sale.sale_balance_list ?? []}
        keyExtractor={({ id }) => String(id)}
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          <View style={styles.card}>
            <Letterhead {...sale} />
            <View style={styles.block}>
              <Text style={CommonStyles.textBold}>Factura No. {sale.sale_invoice_number}</Text>
              <Text style={styles.text}>Fecha: {sale.sale_date}</Text>
              <Line label="Cliente: " text={sale.client_name} inFull />
              <Text style={styles.text}>Pago inicial: {moneyText(currency, sale.sale_initial_payment)}</Text>
              <Text style={styles.text}>Total: {moneyText(currency, sale.sale_total)}</Text>
            </View>
          </View>
        }
        ListEmptyComponent={<EmptyState icon="hand-coin-outline" text="No hay abonos registrados" />}
        renderItem={({ item }) => <Payment payment={item} currency={currency} />}
      />
      <View style={[styles.footer, { paddingBottom: 14 + bottom }]}>
        <Text style={styles.footerText}>Saldo: {moneyText(currency, sale.sale_current_credit_balance)}</Text>
      </View>
    </View>
  );
}

/**
 * One payment as a card: its number and date, the amounts by means of payment, then the balance
 * before, the amount paid and the balance after. Those last three are shown as recorded, none
 * being computed from the others, so a mismatch in the data would be visible here.
 */
function Payment({ payment, currency }: { payment: SaleBalance; currency: string }) {
  const { wide } = useShape();
  // A plain function that returns elements, not a component: it is called directly, so defining it
  // anew at each render doesn't make React remount the rows. It must not use hooks.
  const row = (label: string, amount: Value, bold = false) => (
    <View style={CommonStyles.spread}>
      <Text style={[styles.text, bold && styles.bold]}>{label}</Text>
      <Text style={[styles.text, bold && styles.bold]}>{moneyText(currency, amount)}</Text>
    </View>
  );
  // On a wide screen the two groups of amounts share one row equally. Otherwise this is undefined,
  // which React Native ignores in a style array, and the groups stack.
  const half = wide ? styles.half : undefined;
  return (
    <View style={styles.card}>
      <View style={[CommonStyles.spread, styles.block, styles.line]}>
        <Text style={styles.bold}># {payment.id}</Text>
        <Text style={styles.text}>{payment.date}</Text>
      </View>
      <View style={[styles.block, styles.line, wide && styles.halves]}>
        <View style={[styles.rows, half]}>
          {row('Total efectivo:', payment.cash_amount)}
          {row('Total tarjeta:', payment.card_amount)}
        </View>
        <View style={[styles.rows, half]}>
          {row('Total cheque:', payment.amount_check)}
          {row('Total transacción:', payment.amount_transaction)}
        </View>
      </View>
      <View style={[styles.block, wide && styles.right]}>
        {row('Saldo anterior:', payment.last_balance, true)}
        {row('Total abono:', payment.payment, true)}
        {row('Saldo restante:', payment.new_balance, true)}
      </View>
    </View>
  );
}

/**
 * The list content grows to fill the screen, which gives the empty state room when there are few
 * contents. Width is capped at 900 and centred, so cards don't stretch across a tablet.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 1, padding: 10, gap: 10, alignSelf: 'center', width: '100%', maxWidth: 900 },
  card: { backgroundColor: 'white', borderRadius: 8 },
  block: { padding: 14, gap: 4 },
  line: { borderBottomWidth: 1, borderBottomColor: Palette.divider },
  rows: { gap: 4 },
  halves: { flexDirection: 'row', gap: 32 },
  half: { flex: 1 },
  right: { width: '50%', alignSelf: 'flex-end', paddingLeft: 16 },
  text: { fontSize: 15 },
  bold: { fontSize: 15, fontWeight: 'bold' },
  footer: { backgroundColor: Palette.footer, paddingTop: 14, paddingHorizontal: 16 },
  footerText: { color: 'white', fontSize: 20, fontWeight: 'bold', textAlign: 'right' },
});
