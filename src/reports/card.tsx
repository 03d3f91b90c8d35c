import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Ink } from '../ui/palette';
import { CommonStyles } from '../ui/styles';

/** The frame of one row of a report. */
export const Card = ({ children }: { children: ReactNode }) => <View style={styles.card}>{children}</View>;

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
    <Text style={[styles.value, missing && styles.missing]}>{missing ? 'No definido' : value}</Text>
  </Text>
);

const styles = StyleSheet.create({
  // A drawn shadow under each of thousands of cards would cost the scrolling its smoothness.
  card: {
    flexGrow: 1,
    marginTop: 10,
    marginHorizontal: 8,
    padding: 12,
    borderRadius: 10,
    backgroundColor: 'white',
  },
  fact: { fontSize: 15, lineHeight: 22, color: Ink.faint },
  value: { color: CommonStyles.text.color },
  missing: { color: Ink.stop },
});
