import type { RefObject } from 'react';
import type { View } from 'react-native';

/** A device's own windows need nothing for it. */
export const useCovering = (_layer: RefObject<View | null>, _open: boolean): void => undefined;
