import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';
import { BackHandler } from 'react-native';

/** The device's back button, while the caller's scene is the visible one. `true` means that the press was handled. */
export function useBackButton(handler: () => boolean): void {
  const scene = useContext(NavigationContext);
  const latest = useRef(handler);
  latest.current = () => (scene?.isFocused() ?? true) && handler();
  useEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => latest.current());
    return () => subscription.remove();
  }, []);
}
