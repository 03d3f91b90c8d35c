import type { ReactNode } from 'react';
import { PixelRatio, StyleSheet, View } from 'react-native';
import { Labelled } from './Field';

/** "Noviembre" just fits on a phone. In large letters the parts go on below. */
const Part = ({ room, children }: { room: number; children: ReactNode }) => (
  <View style={{ flexGrow: room, flexShrink: 1, flexBasis: room * PixelRatio.getFontScale() }}>{children}</View>
);

/** Lays out the choices of day, month and year, each of which may be unknown. */
export const BirthDate = ({ day, month, year }: Record<'day' | 'month' | 'year', ReactNode>) => (
  <Labelled label="Fecha de nacimiento">
    <View style={styles.row}>
      <Part room={76}>{day}</Part>
      <Part room={128}>{month}</Part>
      <Part room={92}>{year}</Part>
    </View>
  </Labelled>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, marginBottom: -14 },
});
