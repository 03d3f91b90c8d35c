import { useRef, useState } from 'react';
import { type GestureResponderHandlers, PanResponder } from 'react-native';

/** Points that a finger moves sideways before it is no tap, and before it turns a page. */
const BEGUN = 16;
const TURNED = 60;

/** Turns to the next page (1) or the one before (-1), by a finger drawn over the view. Lists go on scrolling. */
export function useSwipe(onSwipe: (way: 1 | -1) => void): GestureResponderHandlers {
  const latest = useRef(onSwipe);
  latest.current = onSwipe;
  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      onMoveShouldSetPanResponder: (_event, { dx, dy }) => Math.abs(dx) > BEGUN && Math.abs(dx) > 2 * Math.abs(dy),
      onPanResponderRelease: (_event, { dx, dy }) => {
        if (Math.abs(dx) > TURNED && Math.abs(dx) > 2 * Math.abs(dy)) latest.current(dx < 0 ? 1 : -1);
      },
    }),
  );
  return panHandlers;
}
