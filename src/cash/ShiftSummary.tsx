/*
 * Lays out the totals of a shift as foldable sections beside or above the cash expected in the
 * drawer. The amounts and their grouping come from sectionsOf() and drawerOf(); here they are only
 * arranged. Both go through Rows, so a section and the drawer card look alike but for size and
 * footer. The only state is which sections are open.
 */
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { OpenRegister, ShiftTotals } from '../api/cash';
import { Icon } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { drawerOf, knownAmount, type Section, sectionsOf } from './shift';

interface Props {
  cash: OpenRegister;
  data: ShiftTotals;
  rate: number;
}

/** What the shift has brought: five folded sections, and what should lie in the drawer. */
export function ShiftSummary({ cash, data, rate }: Props) {
  const { wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  // The later paddingBottom wins over the general padding of 12: with a bottom inset of 34 the
  // content ends 50 above the edge, clear of the system's bar.
  const room = [styles.room, { paddingBottom: 16 + bottom }];
  // Sections are remembered by title, so titles must differ. As the totals are not part of this
  // state, open sections stay open when another currency is chosen.
  const [unfolded, setUnfolded] = useState<string[]>([]);
  // Works on the latest state, so quick taps do not undo each other: from ['A'], pressing 'B'
  // gives ['A', 'B'], and pressing 'A' then leaves ['B'].
  const toggle = (title: string) =>
    setUnfolded((now) => (now.includes(title) ? now.filter((other) => other !== title) : [...now, title]));
  const sections = sectionsOf(data).map((section) => (
    <Fold key={section.title} section={section} open={unfolded.includes(section.title)} onPress={toggle} />
  ));
  // The rate is needed here alone; the sections are built from the totals without it.
  const drawer = (
    <View style={styles.card}>
      <Text style={styles.title} accessibilityRole="header">
        Efectivo Caja
      </Text>
      <Rows {...drawerOf(cash, data, rate)} footer="Venta efectivo" large />
    </View>
  );
  // On a narrow screen everything shares one scroll, with the drawer at the end.
  if (!wide) {
    return (
      <ScrollView contentContainerStyle={room}>
        {sections}
        {drawer}
      </ScrollView>
    );
  }
  // Side by side, what should be in the drawer stays in sight.
  return (
    <View style={styles.sideBySide}>
      <ScrollView style={CommonStyles.fill} contentContainerStyle={room}>
        {sections}
      </ScrollView>
      <ScrollView style={CommonStyles.fill} contentContainerStyle={room}>
        {drawer}
      </ScrollView>
    </View>
  );
}

interface FoldProps {
  section: Section;
  open: boolean;
  /**
   * Gets the title back, so that one toggle serves every section.
   */
  onPress: (title: string) => void;
}

/**
 * Holds no state of its own: `open` comes from the summary, and the rows of a folded section are
 * not rendered at all.
 */
const Fold = ({ section, open, onPress }: FoldProps) => (
  <View style={styles.section}>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={section.title}
      aria-expanded={open}
      onPress={() => onPress(section.title)}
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

/**
 * Amount and total are compared with undefined, so a zero is still drawn, while a row without an
 * amount shows its label alone. Labels serve as keys and must differ within one section. A row
 * that heads others is larger and bold; `large` enlarges the remaining rows without making them
 * bold.
 */
const Rows = ({ rows, total, footer, large }: Omit<Section, 'title'> & { footer: string; large?: boolean }) => (
  <>
    {rows.map(({ label, amount, heads }) => (
      <View key={label} style={styles.row}>
        <Text style={[heads || large ? styles.text : styles.note, heads && styles.bold]}>{label}</Text>
        {amount !== undefined && (
          <Text style={[heads || large ? styles.text : styles.note, styles.amount, heads && styles.bold]}>
            {knownAmount(amount)}
          </Text>
        )}
      </View>
    ))}
    {total !== undefined && (
      <View style={[styles.row, styles.total]}>
        <Text style={CommonStyles.textBold}>{footer}</Text>
        <Text style={[CommonStyles.textBold, styles.amount]}>{knownAmount(total)}</Text>
      </View>
    )}
  </>
);

/**
 * The hidden overflow of a section clips the pressed header to the rounded corners.
 */
const styles = StyleSheet.create({
  room: { padding: 12 },
  sideBySide: { flex: 1, flexDirection: 'row' },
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
