/*
 * Turns the place of a finger into a level from 0 to 100 and reports it; the parent holds the
 * value and passes it back to move the thumb. A touch first notes where the slider begins, its
 * moves then decide between drawing and scrolling, and its release counts as a tap if the finger
 * hardly moved. Screen readers go through step instead.
 */
import { useRef, useState } from 'react';
import { PanResponder, StyleSheet, View } from 'react-native';
import { Palette } from './palette';
import { shadow } from './styles';

interface Props {
  label: string;
  /** From 0 to 100. */
  value: number;
  /**
   * Gets fractions too, and is called at every move while the thumb is drawn.
   */
  onChange: (value: number) => void;
}

/** Points that a finger may move and still be tapping. */
const TAP = 6;
/**
 * The thumb's centre travels the width less this, which set and the styles both reckon with.
 */
const THUMB = 28;

/** Sets a level, by a tap or by drawing it along. A finger that only scrolls the page past it changes nothing. */
export function Slider({ label, value, onChange }: Props) {
  const [width, setWidth] = useState(0);
  // The pan responder kept in the ref is that of the first render; through this it finds the
  // present width and onChange.
  const latest = useRef({ width, onChange });
  latest.current = { width, onChange };
  const finger = useRef(
    (() => {
      let left = 0;
      let drawing = false;
      const set = (pageX: number) => {
        const room = latest.current.width - THUMB;
        // With a width of 228 and left at 20, a finger at 84 gives (84 - 20 - 14) / 200, a level
        // of 25. Beyond the ends it is held to 0 or 100.
        const share = (pageX - left - THUMB / 2) / room;
        if (room > 0) latest.current.onChange(100 * Math.min(1, Math.max(0, share)));
      };
      return PanResponder.create({
        onStartShouldSetPanResponder: () => true,
        onPanResponderGrant: ({ nativeEvent: { pageX, locationX } }) => {
          // Holds because the track and thumb take no touches: locationX is then measured from the
          // slider itself.
          left = pageX - locationX;
          drawing = false;
        },
        onPanResponderMove: ({ nativeEvent }, { dx, dy }) => {
          // Once true it stays so until the next touch, even if the finger strays up or down.
          drawing ||= Math.abs(dx) > TAP && Math.abs(dx) > Math.abs(dy);
          if (drawing) set(nativeEvent.pageX);
        },
        onPanResponderRelease: ({ nativeEvent }, { dx, dy }) => {
          if (!drawing && Math.hypot(dx, dy) <= TAP) set(nativeEvent.pageX);
        },
        // A scrolling parent may take the touch until drawing has begun; no release follows then,
        // so the value stays.
        onPanResponderTerminationRequest: () => !drawing,
      });
    })(),
  ).current;
  const step = (change: number) => onChange(Math.min(100, Math.max(0, value + change)));
  return (
    <View
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      accessibilityValue={{ min: 0, max: 100, now: Math.round(value) }}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) => step(nativeEvent.actionName === 'increment' ? 5 : -5)}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.slider, IN_BROWSER]}
      {...finger.panHandlers}
    >
      <View style={styles.track} pointerEvents="none">
        <View style={[styles.level, { width: `${value}%` }]} />
      </View>
      <View style={[styles.thumb, { left: (Math.max(0, width - THUMB) * value) / 100 }]} pointerEvents="none" />
    </View>
  );
}

// The page scrolls under a finger that moves up or down, and nothing is selected.
const IN_BROWSER = { touchAction: 'pan-y', userSelect: 'none', cursor: 'pointer' } as object;

/**
 * The track's margins let the level end under the thumb's centre: at 50 in a width of 228 both are
 * at 114.
 */
const styles = StyleSheet.create({
  slider: { height: 48, justifyContent: 'center' },
  track: {
    height: 8,
    borderRadius: 4,
    marginHorizontal: THUMB / 2,
    backgroundColor: Palette.divider,
    overflow: 'hidden',
  },
  level: { height: '100%', backgroundColor: Palette.main },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    borderWidth: 3,
    borderColor: Palette.main,
    backgroundColor: 'white',
    ...shadow,
  },
});
