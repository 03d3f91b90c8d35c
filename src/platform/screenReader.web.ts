import { type RefObject, useRef } from 'react';
import type { Text } from 'react-native';

/** Browsers say aloud by themselves what appears as an alert. */
export const useAnnounced = (_text: string | undefined): void => undefined;

/** The window itself takes the keys, and a reader with them. */
export const useReadFirst = (): RefObject<Text | null> => useRef<Text>(null);
