interface Size {
  width: number;
  height: number;
}

let whole: Size | undefined;

const isTyping = (): boolean => /^(INPUT|TEXTAREA)$/.test(globalThis.document?.activeElement?.tagName ?? '');

/**
 * The window's size, as it is without the keyboard. A browser makes the window lower for it: a small phone would seem
 * to be turned as soon as somebody types.
 */
export function withoutKeyboard<Window extends Size>(window: Window): Window {
  const keyboard = whole && isTyping() && window.width === whole.width && window.height < whole.height;
  if (!keyboard) whole = { width: window.width, height: window.height };
  return { ...window, ...whole };
}

/** No key reaches what lies behind a window, and whoever was typing there goes on after it. */
export const endTyping = (): void => undefined;
