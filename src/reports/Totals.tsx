import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { moneyText, textOf } from '../core/shown';
import { Icon } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, fitting } from '../ui/styles';
import type { CurrencyTotal } from './sums';

interface Props {
  /** In each currency, unconverted; they can be folded away. */
  currencies?: readonly CurrencyTotal[];
  /** Always in sight. */
  lines: readonly { label: string; symbol: string; amount: unknown }[];
  opened?: boolean;
  /** What the amounts leave out. */
  note?: string;
}

/** The dark foot of a report. */
export function Totals({ currencies, lines, opened = true, note }: Props) {
  const { bottom } = useSafeAreaInsets();
  const { low } = useShape();
  // Held sideways, a phone needs the room for the rows.
  const [open, setOpen] = useState(opened && !low);
  return (
    <View style={[styles.foot, { paddingBottom: 10 + bottom }]}>
      {currencies && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Totales por moneda"
          aria-expanded={open}
          onPress={() => setOpen(!open)}
          style={({ pressed }) => [styles.tab, pressed && CommonStyles.pressed]}
        >
          <Icon name={open ? 'chevron-down' : 'chevron-up'} color="white" />
        </Pressable>
      )}
      {open &&
        currencies?.map(({ id, code_iso, symbol, amount }) => (
          <Line key={id} label={`Total en ${textOf(code_iso)}:`} text={moneyText(symbol, amount)} />
        ))}
      {lines.map(({ label, symbol, amount }) => (
        <Line key={label} label={label} text={moneyText(symbol, amount)} bold />
      ))}
      {note && <Text style={styles.note}>{note}</Text>}
    </View>
  );
}

function Line({ label, text, bold }: { label: string; text: string; bold?: boolean }) {
  const { width } = useShape();
  // An amount is never cut: where it has no room beside its label it stands below, and gets as small as it must.
  const fontSize = fitting(text, width - 44, 20);
  return (
    <View style={styles.line}>
      <Text style={[styles.text, bold && styles.bold]}>{label}</Text>
      <Text style={[styles.text, bold && styles.bold, styles.amount, bold && { fontSize }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  foot: { backgroundColor: Palette.footer, paddingHorizontal: 16, paddingTop: 10 },
  tab: {
    position: 'absolute',
    left: 0,
    top: -32,
    width: 64,
    height: 32,
    borderTopRightRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.footer,
  },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12, minHeight: 26 },
  text: { fontSize: 15, color: 'white' },
  bold: { fontSize: 18, fontWeight: 'bold' },
  note: { fontSize: 13, color: '#d3d7da' },
  amount: { marginLeft: 'auto', textAlign: 'right' },
});
