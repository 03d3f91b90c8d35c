import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { together } from '../core/shown';
import { Ink } from '../ui/palette';
import { CommonStyles } from '../ui/styles';
import { TornEdge } from '../ui/TornEdge';

/** The frame of one row of a report. */
export const Card = ({ children }: { children: ReactNode }) => (
  <View style={[styles.place, styles.card]}>{children}</View>
);

/** The same for an invoice, torn off above and below. */
export const PaperCard = ({ children }: { children: ReactNode }) => (
  <View style={styles.place}>
    <TornEdge />
    <View style={styles.paper}>{children}</View>
    <TornEdge lower />
  </View>
);

interface FactProps {
  label: string;
  value: ReactNode;
  /** Something that should be there and is not. */
  missing?: boolean;
}

/** "Etiqueta: valor", in one text so that long ones wrap. */
export const Fact = ({ label, value, missing }: FactProps) => (
  <Text style={styles.fact}>
    {label}
    <Text style={[styles.value, missing && styles.missing]}>
      {missing ? 'No definido' : typeof value === 'string' ? together(value) : value}
    </Text>
  </Text>
);

const styles = StyleSheet.create({
  // A drawn shadow under each of thousands of cards would cost the scrolling its smoothness.
  card: { padding: 12, borderRadius: 10, backgroundColor: 'white' },
  place: { flexGrow: 1, marginTop: 10, marginHorizontal: 8 },
  paper: { flexGrow: 1, paddingHorizontal: 12, paddingVertical: 6, backgroundColor: 'white' },
  fact: { fontSize: 15, lineHeight: 22, color: Ink.faint },
  value: { color: CommonStyles.text.color },
  missing: { color: Ink.stop },
});
