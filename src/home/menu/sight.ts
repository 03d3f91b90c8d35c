import { useRef } from 'react';
import type {
  LayoutChangeEvent,
  LayoutRectangle,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
} from 'react-native';

/**
 * Keeps what was just opened in sight: opening one section closes another, and the rows below it move up.
 * All but `show` belongs to the list that scrolls.
 */
export function useSight() {
  const ref = useRef<ScrollView>(null);
  const seen = useRef({ top: 0, height: 0 }).current;
  return {
    ref,
    scrollEventThrottle: 50,
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      seen.top = nativeEvent.contentOffset.y;
    },
    onLayout({ nativeEvent }: LayoutChangeEvent) {
      seen.height = nativeEvent.layout.height;
    },
    show({ y, height }: LayoutRectangle) {
      const hidden = y + height - (seen.top + seen.height);
      const top = y < seen.top || height > seen.height ? y : seen.top + Math.max(0, hidden);
      if (top !== seen.top) ref.current?.scrollTo({ y: top });
    },
  };
}
