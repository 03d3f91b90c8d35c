import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { OpenRegister, ShiftTotals } from '../api/cash';
import { currencyFormat } from '../core/money';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { drawerOf, type Section, sectionsOf } from './shift';

interface Props {
  cash: OpenRegister;
  data: ShiftTotals;
  rate: number;
}

/** What the shift has brought: five folded sections, and what should lie in the drawer. */
export function ShiftSummary({ cash, data, rate }: Props) {
  const { wide } = useShape();
  return (
    <View style={[styles.summary, wide && styles.sideBySide]}>
      <View style={wide && CommonStyles.fill}>
        {sectionsOf(data).map((section) => (
          <Fold key={section.title} section={section} />
        ))}
      </View>
      <View style={wide && CommonStyles.fill}>
        <View style={styles.card}>
          <Text style={styles.title} accessibilityRole="header">
            Efectivo Caja
          </Text>
          <Rows {...drawerOf(cash, data, rate)} footer="Venta efectivo" large />
        </View>
      </View>
    </View>
  );
}

function Fold({ section }: { section: Section }) {
  const [open, setOpen] = useState(false);
  return (
    <View style={styles.section}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={section.title}
        aria-expanded={open}
        onPress={() => setOpen(!open)}
        style={({ pressed }) => [styles.header, pressed && CommonStyles.pressed]}
      >
        <Text style={[CommonStyles.textBold, CommonStyles.fill]}>{section.title}</Text>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} color={Ink.faint} />
      </Pressable>
      {open && (
        <View style={styles.body}>
          <Rows {...section} footer="Total" />
        </View>
      )}
    </View>
  );
}

const Rows = ({ rows, total, footer, large }: Omit<Section, 'title'> & { footer: string; large?: boolean }) => (
  <>
    {rows.map(({ label, amount, heads }) => (
      <View key={label} style={styles.row}>
        <Text style={[heads || large ? styles.text : styles.note, heads && styles.bold]}>{label}</Text>
        {amount !== undefined && (
          <Text style={[heads || large ? styles.text : styles.note, styles.amount, heads && styles.bold]}>
            {currencyFormat(amount)}
          </Text>
        )}
      </View>
    ))}
    {total !== undefined && (
      <View style={[styles.row, styles.total]}>
        <Text style={CommonStyles.textBold}>{footer}</Text>
        <Text style={[CommonStyles.textBold, styles.amount]}>{currencyFormat(total)}</Text>
      </View>
    )}
  </>
);

const styles = StyleSheet.create({
  summary: { width: '100%', maxWidth: 1100, alignSelf: 'center', padding: 12, gap: 12 },
  sideBySide: { flexDirection: 'row', alignItems: 'flex-start' },
  section: { borderWidth: 1, borderColor: Palette.divider, borderRadius: 10, marginBottom: 8, overflow: 'hidden' },
  header: { flexDirection: 'row', alignItems: 'center', minHeight: 52, paddingHorizontal: 14 },
  body: { paddingHorizontal: 14, paddingBottom: 12 },
  card: { borderWidth: 1, borderColor: Palette.divider, borderRadius: 10, padding: 14 },
  title: { fontSize: 19, fontWeight: 'bold', marginBottom: 8 },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 12, paddingVertical: 5 },
  text: { fontSize: 17, color: Palette.primary_text },
  note: { fontSize: 15, color: Ink.soft },
  bold: { fontWeight: '600' },
  amount: { fontVariant: ['tabular-nums'] },
  total: { borderTopWidth: 1, borderTopColor: Palette.divider, marginTop: 6, paddingTop: 10 },
});
