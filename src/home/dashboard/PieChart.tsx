/*
 * Draws a pie of named totals with a legend below that gives each name its colour and amount. The
 * slices and the legend both follow the order of the list, and the position alone picks the
 * colour, so the two match without a lookup. A total without a slice still has its row in the
 * legend, and its null path keeps the later positions in place.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import type { NamedTotal } from '../../api/home';
import { Palette } from '../../ui/palette';
import { CommonStyles, linesFor } from '../../ui/styles';
import { money } from './cards';
import { EDGE, paint, sizes, slicePaths } from './chartShapes';

interface Props {
  data: readonly NamedTotal[];
  currency: string;
  /** Side of the square that holds the pie and its legend. */
  side: number;
}

/** The pie's share of the square; it stays as large when elements come and go. */
const PIE = 0.62;

export function PieChart({ data, currency, side }: Props) {
  // The viewBox is 2.02 units wide, so dividing a stroke width by the diameter keeps it constant
  // on screen: 2 / diameter comes to about one pixel at any size. The side must therefore be above
  // zero.
  const diameter = side * PIE;
  return (
    <View style={[styles.square, { minHeight: side }]}>
      <Svg width={diameter} height={diameter} viewBox="-1.01 -1.01 2.02 2.02" aria-hidden>
        <Circle r={1} fill="#eceff1" />
        {slicePaths(sizes(data)).map(
          (path, position) =>
            path && (
              <Path
                // biome-ignore lint/suspicious/noArrayIndexKey: a slice is its place in the list
                key={position}
                d={path}
                fill={paint(position).color}
                fillOpacity={paint(position).opacity}
                stroke="white"
                strokeWidth={2.5 / diameter}
                strokeLinejoin="round"
              />
            ),
        )}
        <Circle r={1} fill="none" stroke={EDGE} strokeWidth={2 / diameter} />
      </Svg>
      <View style={styles.legend}>
        {data.map(({ name, total }, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: names may repeat
          <View key={position} style={styles.row}>
            <View style={styles.swatch}>
              <View style={[CommonStyles.fill, swatch(position)]} />
            </View>
            <Text style={styles.name} numberOfLines={linesFor(1)}>
              {name}
            </Text>
            <Text style={styles.amount}>{money(currency, total)}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * The opacity goes on the inner view, so that the swatch's border around it keeps its full
 * strength as the pie's edge does.
 */
const swatch = (position: number) => {
  const { color, opacity } = paint(position);
  return { backgroundColor: color, opacity };
};

/**
 * The swatch hides its overflow because the coloured view inside has square corners.
 */
const styles = StyleSheet.create({
  square: { alignItems: 'center', gap: 18 },
  legend: { width: '100%', maxWidth: 440 },
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 26, gap: 8 },
  swatch: { width: 16, height: 16, borderRadius: 4, borderWidth: 1, borderColor: EDGE, overflow: 'hidden' },
  name: { flex: 1, fontSize: 15, color: Palette.primary_text },
  amount: { fontSize: 15, fontWeight: '600', color: Palette.primary_text, fontVariant: ['tabular-nums'] },
});
