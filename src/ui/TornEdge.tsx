/*
 * Draws a row of white teeth on the background colour by filling a rectangle with one repeated SVG
 * triangle.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, Path, Pattern, Rect } from 'react-native-svg';
import { Palette } from './palette';

/**
 * View, drawing and pattern tile share it, so the teeth fill the edge exactly: each is 12 wide,
 * with its tip at the top and its base at the bottom.
 */
const HEIGHT = 6;

/** The upper end of a white strip of paper, or its lower one. */
export const TornEdge = ({ lower = false }: { lower?: boolean }) => (
  <View style={[styles.edge, lower && styles.lower]}>
    <Svg width="100%" height={HEIGHT}>
      <Defs>
        <Pattern id="teeth" width={12} height={HEIGHT} patternUnits="userSpaceOnUse">
          <Path d={`M0 ${HEIGHT}L6 0L12 ${HEIGHT}Z`} fill="white" />
        </Pattern>
      </Defs>
      <Rect width="100%" height={HEIGHT} fill="url(#teeth)" />
    </Svg>
  </View>
);

/**
 * Flipped upside down, the teeth point downwards and their white base meets the paper above.
 */
const styles = StyleSheet.create({
  edge: { height: HEIGHT, backgroundColor: Palette.background },
  lower: { transform: [{ scaleY: -1 }] },
});
