import { useCallback, useRef, useState } from 'react';
import { Dimensions, type LayoutChangeEvent, Platform, useWindowDimensions, type View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { withoutKeyboard } from '../platform/keyboard';

/** A browser's window is its screen: people try the phone's size there by making it narrow. */
const screen = () => (Platform.OS === 'web' ? withoutKeyboard(Dimensions.get('window')) : Dimensions.get('screen'));

interface Size {
  width: number;
  height: number;
  scale: number;
}

/** The shape of the whole screen, read afresh at every call. */
export const Orientation = {
  isPortrait: ({ width, height }: Size = screen()) => height >= width,
  isLandscape: ({ width, height }: Size = screen()) => width >= height,
  isTablet: ({ width, height, scale }: Size = screen()) => Math.max(width, height) * scale >= (scale < 2 ? 1000 : 1900),
  isPhone: (size: Size = screen()) => !Orientation.isTablet(size),
};

export interface Shape {
  /** Between the device's own margins. */
  width: number;
  height: number;
  landscape: boolean;
  /** The device is a tablet, however it is held. */
  tablet: boolean;
  /** Room for two columns: a tablet, or any device held sideways. */
  wide: boolean;
  /** A phone held sideways: rows must be few and tight. */
  low: boolean;
}

/** The screen's shape for the one who draws; a turn of the device draws again. */
export function useShape(): Shape {
  const { width, height } = useWindowDimensions();
  const { left, right } = useSafeAreaInsets();
  const whole = withoutKeyboard({ width, height });
  const landscape = !Orientation.isPortrait();
  const tablet = Math.min(whole.width, whole.height) >= 600;
  return { width: width - left - right, height, landscape, tablet, wide: tablet || landscape, low: whole.height < 500 };
}

/** Higher than what the keyboard leaves of a phone held sideways, lower than any phone without it. */
const CRAMPED = 260;

/** For a view as high as the room there is: true while only the field being typed in should stay. */
export function useCramped(): [boolean, (event: LayoutChangeEvent) => void] {
  const [cramped, setCramped] = useState(false);
  return [cramped, ({ nativeEvent }) => setCramped(nativeEvent.layout.height < CRAMPED)];
}

/** What the view itself says is exact. A browser's event rounds, and may tell of more than there is. */
const widthOf = (view: Partial<View> | null, told: number): number =>
  Math.floor(view?.getBoundingClientRect?.().width ?? told);

/**
 * The room that a view has got from side to side, and what the view needs to tell it. It is known before the first
 * picture: what depends on it is painted at once, not one picture later.
 */
export function useWidth() {
  const [width, setWidth] = useState(0);
  const measured = useRef<Partial<View>>(null);
  const ref = useCallback((view: Partial<View> | null) => {
    measured.current = view;
    setWidth((before) => widthOf(view, before));
  }, []);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) =>
    setWidth(widthOf(measured.current, nativeEvent.layout.width));
  return { width, view: { ref, onLayout } };
}
