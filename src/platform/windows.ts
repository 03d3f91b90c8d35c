import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';

/** One for each open window: whether its scene is the visible one. */
const windows = new Set<() => boolean>();

/** Told by whatever draws windows. One that stays open in a scene below the visible one covers nothing. */
export function useWindow(open: boolean): void {
  const scene = useContext(NavigationContext);
  useEffect(() => {
    if (!open) return;
    const isInSight = () => scene?.isFocused() !== false;
    windows.add(isInSight);
    return () => void windows.delete(isInSight);
  }, [open, scene]);
}

/** Whether a window lies over the visible scene. */
export const hasWindow = (): boolean => [...windows].some((isInSight) => isInSight());
