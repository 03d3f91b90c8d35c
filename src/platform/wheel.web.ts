import { type RefObject, useEffect, useRef } from 'react';
import type { View } from 'react-native';

/**
 * Hears the wheel, and two fingers on a touch pad, over a view; the page itself neither scrolls nor grows. `by` is above
 * 0 for a turn forwards.
 */
export function useWheel(
  view: RefObject<View | null>,
  onTurn: (turn: { by: number; pageX: number; pageY: number }) => void,
): void {
  const latest = useRef(onTurn);
  latest.current = onTurn;
  useEffect(() => {
    const element = view.current as unknown as HTMLElement | null;
    const hear = (event: WheelEvent) => {
      event.preventDefault();
      // A pinch on a touch pad comes as a turn with Ctrl, in smaller numbers.
      latest.current({ by: -event.deltaY * (event.ctrlKey ? 8 : 1), pageX: event.pageX, pageY: event.pageY });
    };
    element?.addEventListener('wheel', hear, { passive: false });
    return () => element?.removeEventListener('wheel', hear);
  }, [view]);
}
