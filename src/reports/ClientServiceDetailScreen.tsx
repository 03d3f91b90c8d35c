/*
 * Shows the orders of one waiter as a table between a header and a bar of totals, from its inputs
 * alone and without a request. Heading and orders go through the same Cells, which keeps their
 * columns aligned. Position ties a text to its column: it picks the style from COLUMNS and decides
 * which cell a narrow screen leaves out.
 */
import { memo } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import type { Currency } from '../api/pos';
import type { ServiceChargeOrder, WaiterServiceSummary } from '../api/report';
import { moneyText, shortAmount, textOf } from '../core/shown';
import { useBackButton } from '../platform/backButton';
import { HeaderBar } from '../ui/HeaderBar';
import { leave } from '../ui/leave';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { LARGEST } from '../ui/TabStrip';
import { serviceTotals } from './ClientService';
import { Totals } from './Totals';

interface Inputs {
  item: WaiterServiceSummary;
  /** Its symbol. */
  base_currency: string;
  currencies: Currency[];
}

/** One waiter's orders with the service charge of each. */
export default function ClientServiceDetailScreen({ item, base_currency, currencies }: Inputs) {
  const { wide } = useShape();
  useBackButton(leave);
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title={item.user_name} onBack={leave} />
      <Cells head wide={wide} texts={['Orden', 'Fecha', 'Total Orden', 'Servicio (%)', 'Servicio']} />
      <FlatList
        data={item.order_list}
        contentContainerStyle={styles.rows}
        keyExtractor={(_order, position) => String(position)}
        renderItem={({ item: order }) => <Order order={order} wide={wide} />}
      />
      <Totals
        opened={false}
        currencies={serviceTotals(currencies, item.order_list)}
        lines={[{ label: 'Total:', symbol: base_currency, amount: item.total_service_tax }]}
      />
    </View>
  );
}

/**
 * Memoised, so a row is drawn again when its order object or wide changes and not at each render
 * of the screen.
 */
const Order = memo(function Order({ order, wide }: { order: ServiceChargeOrder; wide: boolean }) {
  // Written in the currency of the order; the Total line under the table uses the base currency
  // instead.
  const amount = (value: unknown) => moneyText(order.currency_symbol, value);
  return (
    <Cells
      wide={wide}
      texts={[
        textOf(order.id),
        textOf(order.date),
        amount(order.total),
        `${shortAmount(order.percent_service_tax)}%`,
        amount(order.total_service_tax),
      ]}
    />
  );
});

/** The order's total finds room only on a wide screen. */
const TOTAL = 2;

/**
 * The texts must follow the order of COLUMNS and carry the order's total at index 2 even when it
 * is not shown. With wide false the cells 0, 1, 3 and 4 remain and keep their own styles.
 */
const Cells = ({ texts, wide, head }: { texts: string[]; wide: boolean; head?: boolean }) => (
  <View style={[styles.row, head && styles.head]}>
    {texts.map(
      (text, column) =>
        (wide || column !== TOTAL) && (
          <Text
            // biome-ignore lint/suspicious/noArrayIndexKey: the columns never move
            key={column}
            maxFontSizeMultiplier={LARGEST}
            style={[styles.cell, COLUMNS[column], wide && styles.wide, head && styles.headText]}
          >
            {text}
          </Text>
        ),
    )}
  </View>
);

const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  // The last row can be scrolled out from under the tab of the totals.
  rows: { paddingBottom: 40 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 48,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  head: { backgroundColor: Palette.light },
  headText: { fontWeight: 'bold', color: Ink.soft },
  cell: { flex: 1, fontSize: 14, color: Palette.primary_text },
  wide: { fontSize: 17 },
  date: { flex: 1.9 },
  end: { textAlign: 'right' },
  amount: { flex: 1.7, textAlign: 'right' },
});

/**
 * Runs parallel to the five texts of a row. The flex shares on a wide screen are 1, 1.9, 1.7, 1
 * and 1.7, together 7.3; without the total they come to 5.6, and the other cells widen to fill its
 * place. It has to follow styles, which it reads as the module loads.
 */
const COLUMNS = [undefined, styles.date, styles.amount, styles.end, styles.amount];
