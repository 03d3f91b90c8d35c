/*
 * Checks that KeyboardRoom's bottom padding follows the top edge of the keyboard, measured against
 * where the view itself ends in the window.
 */
import { expect, jest, test } from '@jest/globals';
import { act, render } from '@testing-library/react-native';
import { DeviceEventEmitter, StyleSheet, View, type ViewStyle } from 'react-native';
import { KeyboardRoom } from '../src/ui/KeyboardRoom';

const keyboard = (event: string, screenY: number) =>
  act(() => void DeviceEventEmitter.emit(event, { duration: 0, endCoordinates: { screenY } }));

test('a form ends where the keyboard begins, whatever stands above it', () => {
  const { root, UNSAFE_getByType } = render(<KeyboardRoom foot={20}>{null}</KeyboardRoom>);
  const room = () => StyleSheet.flatten<ViewStyle>(root.props.style).paddingBottom;
  // Below a header and the choice of a company, down to the end of the window.
  const { measureInWindow } = UNSAFE_getByType(View).instance as View;
  // The view ends at 108 + 736 = 844. A keyboard from 544 covers 844 - 544 = 300, which replaces
  // the foot of 20 instead of adding to it; at 844 it covers nothing.
  jest.mocked(measureInWindow).mockImplementation((tell) => tell(0, 108, 390, 736));
  expect(room()).toBe(20);
  keyboard('keyboardDidShow', 544);
  expect(room()).toBe(300);
  keyboard('keyboardDidHide', 844);
  expect(room()).toBe(20);
});
