/*
 * Draws a thin progress bar in which a short segment sweeps from left to right, over and over. The
 * room keeps its height at all times, while the moving part is mounted only when visible, so
 * mounting starts the loop and unmounting stops it. An animated value from 0 to 1 and the measured
 * width together give the segment's position.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useNativeDriver } from './animation';
import { Palette } from './palette';

const HEIGHT = 5;

/** Runs under a header while something is on its way; its room stays free without it. */
export const BusyLine = ({ visible }: { visible: boolean }) => (
  <View style={styles.room}>{visible && <Running />}</View>
);

function Running() {
  // Stays 0 until the first layout reports the real width; until then the segment has no width and
  // can't be seen.
  const [width, setWidth] = useState(0);
  const place = useRef(new Animated.Value(0)).current;
  useEffect(() => {
    const loop = Animated.loop(Animated.timing(place, { toValue: 1, duration: 1400, useNativeDriver }));
    loop.start();
    return () => loop.stop();
  }, [place]);
  // At a width of 300 the segment is 100 wide and runs from -100 to 300, so it starts and ends
  // wholly outside the ground, whose hidden overflow clips it. The jump back to the start is
  // therefore not seen.
  const translateX = place.interpolate({ inputRange: [0, 1], outputRange: [-width / 3, width] });
  return (
    <View
      role="progressbar"
      aria-label="Enviando"
      style={styles.ground}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      <Animated.View style={[styles.line, { width: width / 3, transform: [{ translateX }] }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  room: { height: HEIGHT },
  ground: { height: HEIGHT, overflow: 'hidden', backgroundColor: Palette.divider },
  line: { height: HEIGHT, backgroundColor: Palette.active },
});
