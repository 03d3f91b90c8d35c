/*
 * Draws three dots that swell and shrink one after another. A single animated value runs from 0 to
 * 1 every 1.1 seconds, and each dot reads its own scale from it, so they can't drift apart.
 */
import { useEffect, useRef } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useNativeDriver } from './animation';
import { Palette } from './palette';

const DOTS = [0, 1, 2];

/** Fills its parent, on the parent's own ground, until the first data has arrived. */
export function LoadingSpinner() {
  const beat = useRef(new Animated.Value(0)).current;
  useEffect(() => {
    const loop = Animated.loop(Animated.timing(beat, { toValue: 1, duration: 1100, useNativeDriver }));
    loop.start();
    // Otherwise the endless loop would outlive the spinner.
    return () => loop.stop();
  }, [beat]);
  return (
    <View style={styles.container} accessibilityRole="progressbar" accessibilityLabel="Cargando">
      {DOTS.map((dot) => (
        <Animated.View key={dot} style={[styles.dot, { transform: [{ scale: bounce(beat, dot) }] }]} />
      ))}
    </View>
  );
}

const bounce = (beat: Animated.Value, dot: number) => {
  // Dot 2 starts at 0.3, is full at 0.55 and rests from 0.8. A start beyond 0.5 would put a point
  // past the closing 1, and the input range may not run backwards.
  const start = dot * 0.15;
  return beat.interpolate({
    inputRange: [0, start, start + 0.25, start + 0.5, 1],
    outputRange: [0.35, 0.35, 1, 0.35, 0.35],
  });
};

const styles = StyleSheet.create({
  container: {
    flex: 1,
    flexDirection: 'row',
    gap: 6,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: 26, height: 26, borderRadius: 13, backgroundColor: Palette.main },
});
