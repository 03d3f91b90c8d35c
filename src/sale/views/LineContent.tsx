/*
 * Writes out a bill line: picture and name, then quantity, discount and total in columns, then the
 * observation and chosen options. It only reads the line and the sale, and handles no touch, so
 * whoever places it decides what a tap does. `CartColumns` is shared with the headings and the bin
 * outside this component, so a width changed there moves all of them together.
 */
import { StyleSheet, Text, View } from 'react-native';
import { decimal, isSet, whole } from '../../api/answers';
import type { SaleLine } from '../../api/pos';
import { currencyFormat, getQuantity } from '../../core/money';
import { quantityText } from '../../core/shown';
import { late } from '../../ui/late';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { Sale } from '../Sale';
import { lineAmount } from '../totals';
import { pictureOf } from './itemView';

interface Props {
  line: SaleLine;
  sale: Sale;
}

/**
 * The rate is applied before formatting, because the result is text: an amount of 1,000 at a
 * `cartRate` of 0.5 is written from 500. It is exported so that the spoken label of a line can
 * name the same total.
 */
export const lineTotal = (line: SaleLine, { priceList, money }: Sale): string =>
  currencyFormat(lineAmount(line, priceList) * money.cartRate);

/** What a line of a bill says, in the cart and where the bill is split. It draws itself again when that changes. */
export const LineContent = late(function LineContent({ line, sale }: Props) {
  // Compared as a number, since the percentage may not be stored as one. At 0 or below the column
  // shows a faint "0%" instead of staying empty, which keeps the columns filled alike.
  const discounted = decimal(line.discount_percent) > 0;
  return (
    <>
      <View style={styles.top}>
        <Picture {...pictureOf(line)} size={34} style={styles.picture} />
        <View style={CommonStyles.fill}>
          <Text style={styles.name} numberOfLines={2}>
            {line.name}
          </Text>
          {sale.needsCabys && <Cabys code={line.cabys_code} />}
        </View>
      </View>
      <View style={CommonStyles.row}>
        <Text style={[styles.quantity, CartColumns.quantity]}>{quantityText(line.quantity)}</Text>
        <Text style={[styles.discount, CartColumns.discount, discounted && styles.discounted]}>
          {discounted ? getQuantity(line.discount_percent) : 0}%
        </Text>
        <View style={[CommonStyles.row, styles.amount, CartColumns.amount]}>
          <Text style={styles.total} numberOfLines={1}>
            {lineTotal(line, sale)}
          </Text>
          <Text style={styles.taxed}>{whole(line.apply_iva) ? 'G' : 'E'}</Text>
        </View>
      </View>
      {line.observation !== '' && <Text style={CommonStyles.note}>Observaciones: {line.observation}</Text>}
      <ChosenOptions line={line} />
    </>
  );
});

/**
 * A code that is missing or only spaces counts as none: it gives "No definido" in the warning
 * colour, and "  " is treated just as undefined is.
 */
const Cabys = ({ code }: { code: string }) => (
  <Text style={[CommonStyles.note, !code?.trim() && styles.missing]} numberOfLines={1}>
    Cabys: {code?.trim() || 'No definido'}
  </Text>
);

const ChosenOptions = ({ line }: { line: SaleLine }) => {
  // Flattens the groups into one list and gives each option the colour of its group, as the option
  // is drawn away from it. Two groups with 2 and 1 applied options give 3 entries. The options are
  // copied, so the line itself isn't changed.
  const chosen = line.modifiers.flatMap(({ color, options }) =>
    options.filter(({ apply }) => isSet(apply)).map((option) => ({ ...option, color })),
  );
  // Without this a line with no options would still get an empty row.
  if (chosen.length === 0) return null;
  return (
    <View style={styles.options}>
      {chosen.map(({ id, color, name, quantity }) => (
        <View key={`${color}${id}`} style={[CommonStyles.row, styles.option]}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text style={[CommonStyles.note, styles.optionName]}>
            {name} (X{quantity})
          </Text>
        </View>
      ))}
    </View>
  );
};

/** The widths that the lines share with the headings above them. */
export const CartColumns = StyleSheet.create({
  quantity: { flex: 2.5 },
  discount: { flex: 2 },
  amount: { flex: 4.5 },
  bin: { width: 44 },
});

/**
 * `discounted` must follow `discount` in the style array to replace its faint colour. An option is
 * at most as wide as its row and its name may shrink, so a long name wraps instead of running out
 * of the line.
 */
const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  picture: { borderRadius: 6 },
  name: { fontSize: 16, fontWeight: '600', color: Palette.primary_text },
  missing: { color: Ink.stop },
  quantity: { fontSize: 17, fontWeight: 'bold' },
  discount: { fontSize: 16, color: Ink.faint },
  discounted: { fontWeight: 'bold', color: '#9a3412' },
  // A long amount grows over the free room at its left; it is never cut off.
  amount: { justifyContent: 'flex-end', gap: 6 },
  total: { fontSize: 17, fontWeight: '600', flexShrink: 0 },
  taxed: {
    fontSize: 11,
    fontWeight: 'bold',
    color: Ink.soft,
    backgroundColor: '#dfe3e6',
    borderRadius: 4,
    paddingHorizontal: 4,
    paddingVertical: 1,
  },
  options: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 10 },
  option: { gap: 4, maxWidth: '100%' },
  optionName: { flexShrink: 1 },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
