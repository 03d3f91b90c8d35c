/*
 * Draws one slide in layers: the ground over all of it, the picture in the middle, and the words
 * on a shade that darkens downwards. The words take the height they need and the middle gets the
 * rest; its measured height then sets the size of the picture.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { useShape } from '../../ui/shape';

/**
 * `ground` and `picture` are put straight inside an `Svg`, so they must be SVG elements, not
 * views.
 */
export interface Slide {
  title: string;
  body: string;
  /** Fills the slide, in the size of `GROUND`. */
  ground: ReactNode;
  /** Stands in its middle, 250 by 250. */
  picture: ReactNode;
}

/** A phone shows the middle of it. */
export const GROUND = { width: 1200, height: 800 };
/**
 * Both the side of the picture's own coordinates and its largest size on screen.
 */
const PICTURE = 250;

export function WelcomeSlide({ title, body, ground, picture }: Slide) {
  const { wide, low } = useShape();
  // Starts at 250, so the first drawing is 234 wide until the middle is measured. A height of 180
  // gives 164, a low screen stops at 150, and under 16 the picture shrinks to 0 instead of going
  // negative.
  const [room, setRoom] = useState(PICTURE);
  // Large letters leave it less.
  const size = Math.max(0, Math.min(low ? PICTURE * 0.6 : PICTURE, room - 16));
  // `slice` scales the ground until it covers the slide. On one of 400 by 800 the scale is 1, and
  // only x from 400 to 800 is seen.
  return (
    <View style={styles.slide}>
      <Svg
        style={StyleSheet.absoluteFill}
        width="100%"
        height="100%"
        viewBox={`0 0 ${GROUND.width} ${GROUND.height}`}
        preserveAspectRatio="xMidYMid slice"
        aria-hidden
      >
        {ground}
      </Svg>
      <View style={styles.middle} onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}>
        <View style={[styles.picture, { width: size, height: size, borderRadius: size / 3 }]}>
          <Svg width={size} height={size} viewBox={`0 0 ${PICTURE} ${PICTURE}`} aria-hidden>
            {picture}
          </Svg>
        </View>
      </View>
      <View style={[styles.words, wide ? styles.wide : styles.narrow]}>
        <Svg style={StyleSheet.absoluteFill} width="100%" height="100%" preserveAspectRatio="none" aria-hidden>
          <Defs>
            <LinearGradient id="shade" x1="0" y1="0" x2="0" y2="1">
              <Stop offset="0" stopColor="black" stopOpacity="0" />
              <Stop offset="0.5" stopColor="black" stopOpacity="0.6" />
              <Stop offset="1" stopColor="black" stopOpacity="1" />
            </LinearGradient>
          </Defs>
          <Rect width="100%" height="100%" fill="url(#shade)" />
        </Svg>
        <Text style={styles.title}>{title}</Text>
        <Text style={[styles.body, wide ? styles.wideBody : styles.narrowBody]}>{body}</Text>
      </View>
    </View>
  );
}

/**
 * The button starts 16 above the bottom and is 44 high. Without an inset it ends at 60, so the
 * padding of 70 leaves 10 between it and the text.
 */
const styles = StyleSheet.create({
  slide: { flex: 1, overflow: 'hidden' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  picture: { overflow: 'hidden', backgroundColor: 'white' },
  words: { paddingTop: 40, paddingHorizontal: 24 },
  // The button stands below the text.
  narrow: { paddingBottom: 70 },
  wide: { paddingBottom: 76 },
  title: { fontSize: 24, fontWeight: 'bold', textAlign: 'center', color: 'white' },
  body: { fontSize: 18, textAlign: 'justify', color: 'white' },
  wideBody: { marginHorizontal: 100, marginTop: 12, alignSelf: 'center' },
  narrowBody: { marginVertical: 24 },
});
