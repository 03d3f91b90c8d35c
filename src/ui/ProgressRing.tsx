/*
 * Draws a ring that fills clockwise from the top, with the percentage in its middle and all
 * measures taken from `size`.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { Ink, Palette } from './palette';

interface Props {
  /** From 0 to 1. */
  share: number;
  size?: number;
}

/** How far something is that takes its time. */
export function ProgressRing({ share, size = 120 }: Props) {
  // Rounded down, so that 100 is not shown early: 0.999 gives 99.
  const percent = Math.min(100, Math.floor(share * 100));
  const width = size / 12;
  // Half the stroke lies outside the circle's line, so at size 120 with a stroke of 10 the radius
  // is 55; 60 would be cut off.
  const radius = (size - width) / 2;
  // The dash is a part of this length, and the gap after it a whole round, so no second dash
  // appears.
  const round = 2 * Math.PI * radius;
  const ring = { cx: size / 2, cy: size / 2, r: radius, fill: 'none', strokeWidth: width };
  return (
    <View style={styles.ring} role="progressbar" aria-valuenow={percent} aria-valuemin={0} aria-valuemax={100}>
      <Svg width={size} height={size} aria-hidden>
        <Circle {...ring} stroke="#e3e6e8" />
        <Circle
          {...ring}
          stroke={Palette.main}
          strokeLinecap="round"
          strokeDasharray={`${(round * Math.max(1, percent)) / 100} ${round}`}
          transform={`rotate(-90 ${size / 2} ${size / 2})`}
        />
      </Svg>
      <Text style={[styles.percent, { fontSize: size / 5 }]}>{percent}%</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center' },
  percent: { position: 'absolute', fontWeight: 'bold', color: Ink.soft },
});
