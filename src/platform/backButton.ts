import { useEffect, useRef } from 'react';
import { BackHandler } from 'react-native';

/** The device's back button, while the caller is on screen. `true` means that the press was handled. */
export function useBackButton(handler: () => boolean): void {
  const latest = useRef(handler);
  latest.current = handler;
  useEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => latest.current());
    return () => subscription.remove();
  }, []);
}
