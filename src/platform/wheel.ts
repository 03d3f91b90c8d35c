import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Only browsers have a mouse wheel. */
export const useWheel = (
  _view: RefObject<View | null>,
  _onTurn: (turn: { by: number; pageX: number; pageY: number }) => void,
): void => undefined;
