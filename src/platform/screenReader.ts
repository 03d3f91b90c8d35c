import { type RefObject, useEffect, useRef } from 'react';
import { AccessibilityInfo, type Text } from 'react-native';

/** Says aloud what appears without a touch, to whoever can't see it. */
export function useAnnounced(text: string | undefined): void {
  useEffect(() => {
    if (text) AccessibilityInfo.announceForAccessibility(text);
  }, [text]);
}

/** Milliseconds until a window has come in: a reader is not led to what still moves. */
const COMING_IN = 300;

/** For the title of a window or a page: a reader goes there, and no longer stays at what lies behind. */
export function useReadFirst(): RefObject<Text | null> {
  const title = useRef<Text>(null);
  useEffect(() => {
    const timer = setTimeout(() => {
      if (title.current) AccessibilityInfo.sendAccessibilityEvent(title.current, 'focus');
    }, COMING_IN);
    return () => clearTimeout(timer);
  }, []);
  return title;
}
