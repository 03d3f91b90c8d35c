import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';
import { watchBack } from './backPress';

/** The device's back button, while the caller's scene is the visible one. `true` means that the press was handled. */
export function useBackButton(handler: () => boolean): void {
  const scene = useContext(NavigationContext);
  const latest = useRef(handler);
  latest.current = () => (scene?.isFocused() ?? true) && handler();
  useEffect(() => watchBack(() => latest.current()), []);
}
