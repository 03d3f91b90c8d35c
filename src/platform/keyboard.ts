import { Keyboard } from 'react-native';

interface Size {
  width: number;
  height: number;
}

/** The window's size, as it is without the keyboard. A phone's keyboard lies over the window. */
export const withoutKeyboard = <Window extends Size>(window: Window): Window => window;

/**
 * What is typed while something is being sent would be lost with it. A hand scanner shows no keyboard, and its field keeps
 * the cursor for the next customer.
 */
export const endTyping = (): void => {
  if (Keyboard.isVisible()) Keyboard.dismiss();
};
