import { useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  View,
} from 'react-native';
import { Icon } from './Icon';
import { Ink } from './palette';

/** Points that a list may lack to its end and still be seen whole. */
const SLACK = 8;

/** For a list that may end between two of its rows and would look complete: whether it goes on below. */
export function useMoreBelow() {
  const [more, setMore] = useState(false);
  const place = useRef({ height: 0, content: 0, top: 0 });
  const note = (change: Partial<typeof place.current>) => {
    const { height, content, top } = Object.assign(place.current, change);
    setMore(height > 0 && content - top - height > SLACK);
  };
  const list = {
    scrollEventThrottle: 50,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => note({ height: nativeEvent.layout.height }),
    onContentSizeChange: (_width: number, content: number) => note({ content }),
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => note({ top: nativeEvent.contentOffset.y }),
  };
  /** Half a page further down. */
  const next = () => place.current.top + place.current.height / 2;
  return { more, list, next };
}

/** Lies over the lower edge of the list. */
export const MoreBelow = ({ visible }: { visible: boolean }) =>
  visible ? (
    <View style={styles.edge} pointerEvents="none">
      <Icon name="chevron-double-down" size={20} color={Ink.soft} />
    </View>
  ) : null;

const styles = StyleSheet.create({
  edge: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    paddingVertical: 3,
    backgroundColor: 'rgba(255, 255, 255, 0.88)',
    boxShadow: '0 -2px 6px rgba(0, 0, 0, 0.15)',
  },
});
