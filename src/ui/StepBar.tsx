/*
 * A row of numbered dots shows how far a sequence has come: steps before the present one get a
 * check, later ones stay grey. The parent holds the position, and a change of it scrolls the bar
 * and raises the tap shield. The measured width settles how wide a step is, and from that come the
 * letter size and the scroll target.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { PixelRatio, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon } from './Icon';
import { Ink, Palette } from './palette';
import { CommonStyles, fittingWords } from './styles';
import { raiseShield } from './TapShield';

interface Props {
  /**
   * The names serve as keys, so they must differ.
   */
  steps: readonly string[];
  /** Position of the one that is shown. */
  at: number;
  /** Where they can be entered in any order. */
  onSelect?: (position: number) => void;
}

/** Narrowest step with letters of the usual size: more than fit are drawn aside, the one that is shown in the middle. */
const LEAST = 62;

export function StepBar({ steps, at, onSelect }: Props) {
  const bar = useRef<ScrollView>(null);
  const [width, setWidth] = useState(0);
  const least = LEAST * PixelRatio.getFontScale();
  // Four steps in a width of 360 get 90 each. Eight would get 45, so they take 62 at the usual
  // letter size and the bar scrolls.
  const step = Math.max(least, width / steps.length);
  // All names are measured together, so that they share one size; 13 stands in until the width is
  // known.
  const fontSize = width ? fittingWords(steps.join(' '), step - 8, 13) : 13;
  // Begins at the present step, so the first showing raises no shield.
  const shown = useRef(at);
  // Each step is a page of its own: the second tap of a double tap is none of its business.
  useLayoutEffect(() => {
    // A layout effect runs before the new page is painted, so the shield is up in time.
    if (shown.current !== at) raiseShield();
    shown.current = at;
  }, [at]);
  useEffect(() => {
    // Step 4 of eight, at 62 each in a width of 360: its middle is at 279, less 180 scrolls to 99.
    if (width) bar.current?.scrollTo({ x: (at + 0.5) * step - width / 2, animated: true });
  }, [at, width, step]);
  // Each step draws half of the line to either neighbour. The half before the present dot is green
  // and the one after it isn't, so the colour ends at that dot.
  return (
    <ScrollView
      ref={bar}
      horizontal
      showsHorizontalScrollIndicator={false}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.bar}
      contentContainerStyle={styles.steps}
    >
      {steps.map((name, position) => (
        <Pressable
          key={name}
          role={onSelect && 'tab'}
          aria-label={name}
          aria-selected={position === at}
          disabled={!onSelect}
          onPress={() => position !== at && onSelect?.(position)}
          style={({ pressed }) => [styles.step, { minWidth: least }, pressed && CommonStyles.pressed]}
        >
          {position > 0 && <View style={[styles.way, styles.before, position <= at && styles.reached]} />}
          {position < steps.length - 1 && <View style={[styles.way, styles.after, position < at && styles.reached]} />}
          <View style={[styles.dot, position <= at && styles.reached]}>
            {position < at ? (
              <Icon name="check" size={18} color="white" />
            ) : (
              <Text style={styles.number}>{position + 1}</Text>
            )}
          </View>
          <Text style={[styles.name, { fontSize }, position === at && styles.current]} numberOfLines={2}>
            {name}
          </Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}

/**
 * The dot's centre lies 4 + 15 = 19 points down, and the line, 2 high from 18, runs through it.
 */
const DOT = 30;

const styles = StyleSheet.create({
  bar: { flexGrow: 0, flexShrink: 0 },
  steps: { minWidth: '100%' },
  step: { flex: 1, minHeight: 60, alignItems: 'center', gap: 4, paddingVertical: 4 },
  way: { position: 'absolute', top: 3 + DOT / 2, width: '50%', height: 2, backgroundColor: Palette.divider },
  before: { left: 0 },
  after: { right: 0 },
  dot: {
    width: DOT,
    height: DOT,
    borderRadius: DOT / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.faint,
  },
  reached: { backgroundColor: Ink.go },
  number: { color: 'white', fontWeight: 'bold', fontSize: 15 },
  name: { color: Ink.faint, textAlign: 'center' },
  current: { color: Palette.primary_text, fontWeight: 'bold' },
});
