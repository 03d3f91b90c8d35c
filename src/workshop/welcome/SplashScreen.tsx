/*
 * Shows the slides in a sideways pager, with arrows over it and a button that leaves for the
 * sign-in choice. The scroll position leads: arrows only scroll, `onScroll` works out the page
 * from the offset, and the page decides which arrows stand and what the button says. The measured
 * size of the screen gives each slide its width, and so the offset of each page.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { router } from '../../core/router';
import { Icon, type IconName } from '../../ui/Icon';
import { CommonStyles } from '../../ui/styles';
import { SLIDES } from './slides';
import { WelcomeSlide } from './WelcomeSlide';

const LAST = SLIDES.length - 1;
const leave = () => router.replace('authtype');

/** What the app does for a workshop, told before the first sign-in. */
export default function SplashScreen() {
  const pager = useRef<ScrollView>(null);
  // Both are 0 until the first layout, so the slides have no size before it.
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  const { bottom } = useSafeAreaInsets();
  const [page, setPage] = useState(0);
  // Carries the page into the effect below without being one of its dependencies. With `page`
  // among them, a swipe that reaches the next page would be cut short by a jump without animation.
  const shown = useRef(0);
  shown.current = page;
  // A turned device stays on its slide.
  useEffect(() => pager.current?.scrollTo({ x: shown.current * width, animated: false }), [width]);
  // Does not set the page itself; that follows from the scrolling. At a width of 400, going to
  // page 2 scrolls to 800.
  const go = (next: number) => pager.current?.scrollTo({ x: next * width, animated: true });
  return (
    <View style={styles.screen} onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}>
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={32}
        onScroll={({ nativeEvent: { contentOffset, layoutMeasurement } }) => {
          // In the moment of turning it stands between the slides of before.
          if (Math.round(layoutMeasurement.width) !== Math.round(width)) return;
          // The page changes halfway: at a width of 400, an offset of 590 is still page 1 and 610
          // is page 2. The bounds hold when the pager is pulled past an end, and `|| 1` avoids
          // dividing by a width of 0.
          setPage(Math.min(LAST, Math.max(0, Math.round(contentOffset.x / (width || 1)))));
        }}
      >
        {SLIDES.map((slide) => (
          <View key={slide.title} style={{ width, height }}>
            <WelcomeSlide {...slide} />
          </View>
        ))}
      </ScrollView>
      {page > 0 && <Arrow label="Anterior" icon="chevron-left" side="left" onPress={() => go(page - 1)} />}
      {page < LAST && <Arrow label="Siguiente" icon="chevron-right" side="right" onPress={() => go(page + 1)} />}
      <Pressable
        accessibilityRole="button"
        onPress={leave}
        style={({ pressed }) => [styles.skip, { bottom: bottom + 16 }, pressed && CommonStyles.pressed]}
      >
        <Text style={styles.skipText}>{page === LAST ? 'FINALIZAR' : 'OMITIR'}</Text>
      </Pressable>
    </View>
  );
}

interface ArrowProps {
  label: string;
  icon: IconName;
  side: 'left' | 'right';
  onPress: () => void;
}

/**
 * `side` becomes the style's key, so the same button sits 2 from the left or from the right edge.
 * The label is needed because the icon has no text to read out.
 */
const Arrow = ({ label, icon, side, onPress }: ArrowProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.arrow, { [side]: 2 }, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={44} color="white" />
  </Pressable>
);

/**
 * `skip` has no `bottom` here, as it depends on the device's inset: 34 gives 50.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'black' },
  arrow: { position: 'absolute', top: '30%', width: 48, height: 64, alignItems: 'center', justifyContent: 'center' },
  skip: {
    position: 'absolute',
    right: 16,
    minWidth: 104,
    minHeight: 44,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: 'white',
    borderRadius: 8,
  },
  skipText: { color: 'white', fontSize: 15, fontWeight: 'bold' },
});
