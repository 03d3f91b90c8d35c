import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { openWindow } from './windows';

/** Told by whatever draws windows. One that stays open in a scene below the visible one covers nothing. */
export function useWindow(open: boolean): void {
  const scene = useContext(NavigationContext);
  useEffect(() => (open ? openWindow(() => scene?.isFocused() !== false) : undefined), [open, scene]);
}
