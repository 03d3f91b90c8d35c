import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Polygon } from 'react-native-svg';
import { isSet, whole } from '../../api/answers';
import type { RestaurantTable } from '../../api/table';
import { Palette } from '../../ui/palette';

interface Shape {
  /** In units of the plan. */
  width: number;
  height: number;
  /** How much wider than the box the name may be. */
  label: number;
  /** Its form, for the drawn width and height. */
  form?: (width: number, height: number) => ViewStyle;
}

const round = (_width: number, height: number): ViewStyle => ({ borderRadius: height / 2 });

/** By the number that the floor plan was drawn with. */
const SHAPES: Record<number, Shape> = {
  1: { width: 85, height: 65, label: 20 },
  2: { width: 70, height: 70, label: 20 },
  3: { width: 80, height: 70, label: 20, form: () => ({ transform: [{ skewX: '-15deg' }] }) },
  4: { width: 100, height: 70, label: 20, form: () => ({ borderRadius: 20 }) },
  5: { width: 95, height: 60, label: 20, form: (width) => ({ borderRadius: width / 2 }) },
  6: { width: 100, height: 70, label: 20 },
  7: { width: 70, height: 80.85, label: 20 },
  8: { width: 50, height: 50, label: 30, form: round },
  9: {
    width: 85,
    height: 60,
    label: 50,
    form: (width, height) => ({
      ...round(width, height),
      width: height,
      left: (width - height) / 2,
      transform: [{ scaleX: 2 }],
    }),
  },
  10: { width: 75, height: 75, label: 20, form: round },
};

/** A form that nobody knows is a dot. */
const UNKNOWN: Shape = { width: 0, height: 0, label: 10 };

export function dimensionsOf(type: unknown, scale: number): Shape {
  const shape = SHAPES[whole(type)];
  return shape
    ? { ...shape, width: shape.width * scale, height: shape.height * scale }
    : { ...UNKNOWN, width: 1, height: 1 };
}

const HEXAGON = 7;
const FRAME = 3;
const EDGE = 1.5;

interface Props {
  table: RestaurantTable;
  scale: number;
  framed: boolean;
  children?: ReactNode;
}

/** A table as it stands in the room: green when free, amber when somebody sits there. */
export function TableShape({ table, scale, framed }: Props) {
  const { width, height, form } = dimensionsOf(table.type, scale);
  const color = isSet(table.has_order) ? Palette.warning : Palette.success;
  if (whole(table.type) === HEXAGON) {
    return (
      <Svg width={width + 2 * FRAME} height={height + 2 * FRAME} style={styles.hexagon}>
        {framed && <Polygon points={hexagon(width + 2 * FRAME, height + 2 * FRAME, 0)} fill={Palette.main} />}
        <Polygon points={hexagon(width, height, FRAME)} fill={color} stroke={Palette.background} strokeWidth={EDGE} />
      </Svg>
    );
  }
  return (
    <View
      style={[
        { position: 'absolute', width, height, backgroundColor: color },
        form?.(width, height),
        width > 1 && (framed ? styles.framed : styles.apart),
      ]}
    />
  );
}

/** A point at the top and one at the bottom, each a quarter of the width high. */
const hexagon = (width: number, height: number, from: number): string =>
  [
    [width / 2, 0],
    [width, width / 4],
    [width, height - width / 4],
    [width / 2, height],
    [0, height - width / 4],
    [0, width / 4],
  ]
    .map(([x, y]) => `${x + from},${y + from}`)
    .join(' ');

const styles = StyleSheet.create({
  hexagon: { position: 'absolute', left: -FRAME, top: -FRAME },
  framed: { borderWidth: FRAME, borderColor: Palette.main },
  // Seen only where two tables touch.
  apart: { borderWidth: EDGE, borderColor: Palette.background },
});
