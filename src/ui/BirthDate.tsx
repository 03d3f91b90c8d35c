import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Labelled } from './Field';

/** Lays out the choices of day, month and year, each of which may be unknown. */
export const BirthDate = ({ day, month, year }: Record<'day' | 'month' | 'year', ReactNode>) => (
  <Labelled label="Fecha de nacimiento">
    <View style={styles.row}>
      <View style={styles.day}>{day}</View>
      <View style={styles.month}>{month}</View>
      <View style={styles.year}>{year}</View>
    </View>
  </Labelled>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8, marginBottom: -14 },
  // "Noviembre" just fits on a phone.
  day: { flex: 10 },
  month: { flex: 17 },
  year: { flex: 12 },
});
