/*
 * Draws the card of a document in a list, and the pieces that fill such cards: a remove button,
 * single facts and a block of amounts. The card has two layers: a pressable body and, beside it in
 * the tree, a corner that floats above it. A tap in the corner is therefore no tap on the card. No
 * state is kept here; the caller says whether a card is chosen or loading.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { decimal } from '../../api/answers';
import { cents, currencyFormat } from '../../core/money';
import { person } from '../../customers/person';
import { Icon, type IconName } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { spoken } from '../../ui/spoken';
import { CommonStyles } from '../../ui/styles';

interface Props {
  icon: IconName;
  title: string;
  note: string;
  /** The cart holds it, or will in a moment. */
  chosen: boolean;
  /** Its lines are on their way. */
  loading?: boolean;
  /**
   * Stays active while the card is chosen or loading, so whoever handles it must cope with a
   * second tap.
   */
  onPress: () => void;
  /** In the corner: what else can be done with it. */
  corner?: ReactNode;
  /**
   * Drawn inside the pressable body, so a tap on it is a tap on the card. It also goes into the
   * label for screen readers.
   */
  children: ReactNode;
}

/** One document that waits to be billed; a tap puts it into the cart. */
export const DocumentCard = ({ icon, title, note, chosen, loading, onPress, corner, children }: Props) => (
  <View style={[CommonStyles.card, styles.card, chosen && styles.chosen]}>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken(title, note, children)}
      aria-selected={chosen}
      onPress={onPress}
      style={({ pressed }) => [styles.body, pressed && CommonStyles.pressed]}
    >
      <View style={[CommonStyles.row, styles.head]}>
        {loading ? (
          <ActivityIndicator size={30} color={Palette.main} />
        ) : (
          <Icon name={icon} size={30} color={Ink.soft} />
        )}
        <View style={CommonStyles.fill}>
          <Text style={CommonStyles.textBold}>{title}</Text>
          <Text style={CommonStyles.note}>{note}</Text>
        </View>
      </View>
      {children}
    </Pressable>
    <View style={styles.corner}>{corner}</View>
  </View>
);

interface RemoveProps {
  label: string;
  onPress: () => void;
}

/**
 * The button is 48 wide and sits 2 from the card's edge, so it reaches 50 inwards. The body's
 * padding of 10 and the head's 44 keep title and note 54 away; a wider button needs more padding
 * there.
 */
export const RemoveButton = ({ label, onPress }: RemoveProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.remove, pressed && CommonStyles.pressed]}
  >
    <Icon name="close-circle" size={26} color={Ink.stop} />
  </Pressable>
);

interface FactProps {
  icon: IconName;
  label: string;
  /** Nothing means that nobody said so. */
  value: string | null | undefined;
  missing?: string;
}

/**
 * An empty text counts as missing, just like null. Label and value share one outer Text, so the
 * limit of two lines holds for both together.
 */
export const Fact = ({ icon, label, value, missing = '' }: FactProps) => (
  <View style={[CommonStyles.row, styles.fact]}>
    <Icon name={icon} size={18} color={Ink.faint} />
    <Text style={styles.factText} numberOfLines={2}>
      {label}
      {value ? <Text style={styles.value}>{value}</Text> : <Text style={styles.missing}>{missing}</Text>}
    </Text>
  </View>
);

/** For whom a document is; clinics call them patients. */
export const Client = ({ name }: { name: string | null }) => (
  <Fact icon="account" label={`${person().toUpperCase()}: `} value={name?.toUpperCase()} missing="NO DEFINIDO" />
);

interface AmountsProps {
  symbol: string;
  /** The last one is the total. */
  rows: readonly [label: string, amount: unknown][];
}

/**
 * The labels serve as keys, so no two rows of one document may have the same label.
 */
export const Amounts = ({ symbol, rows }: AmountsProps) => (
  <View style={styles.amounts}>
    {rows.map(([label, amount], position) => {
      // With three rows, position 2 is the total; a single row is itself the total.
      const total = position === rows.length - 1;
      // An amount that comes out as NaN is turned into 0 before it reaches cents.
      return (
        <View key={label} style={CommonStyles.spread}>
          <Text style={total ? styles.total : styles.part}>{label}</Text>
          <Text style={total ? styles.total : styles.part}>
            {symbol}
            {currencyFormat(cents(decimal(amount) || 0))}
          </Text>
        </View>
      );
    })}
  </View>
);

/**
 * The left border is 8 wide whether a card is chosen or not, so choosing changes colours and moves
 * nothing. The body grows with its card, and the automatic top margin pushes the amounts to its
 * foot.
 */
const styles = StyleSheet.create({
  card: { flex: 1, margin: 5, borderLeftWidth: 8, borderLeftColor: Palette.divider, overflow: 'hidden' },
  chosen: { borderLeftColor: Palette.main, backgroundColor: '#f3f8fd' },
  body: { flexGrow: 1, padding: 10, gap: 4 },
  head: { gap: 10, minHeight: 44, paddingRight: 44 },
  corner: { position: 'absolute', top: 4, right: 2 },
  remove: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  fact: { gap: 6, minHeight: 24 },
  factText: { flex: 1, fontSize: 14, color: Ink.soft },
  value: { color: Palette.primary_text, fontWeight: '600' },
  missing: { color: Ink.stop, fontWeight: '600' },
  amounts: {
    marginTop: 'auto',
    paddingTop: 6,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
  part: { fontSize: 14, color: Ink.soft },
  total: { fontSize: 18, fontWeight: 'bold', color: Palette.primary_text },
});
