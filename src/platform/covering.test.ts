/*
 * Opens and closes a layer in a small tree of plain objects, and checks what is hidden while a
 * screen reader is on or off. The mocks keep the listener and the effect, so the test itself plays
 * the phone and React.
 */
import { expect, it, vi } from 'vitest';

const phone = vi.hoisted(() => ({
  tell: (_reads: boolean): void => undefined,
  effects: [] as (() => undefined | (() => void))[],
}));

vi.mock('./device', () => ({ isAndroid: true }));
vi.mock('react-native', () => ({
  AccessibilityInfo: {
    addEventListener: (_event: string, tell: (reads: boolean) => void) => {
      phone.tell = tell;
    },
    // Asked while the module loads, so the reader already counts as on when the layer opens.
    isScreenReaderEnabled: async () => true,
  },
}));
vi.mock('react', () => ({ useEffect: (effect: (typeof phone.effects)[number]) => phone.effects.push(effect) }));

/** The phone's road, in place of the browser's that a plain import gives here. */
const { useCovering }: typeof import('./covering') = await import(new URL('./covering.ts', import.meta.url).href);

class Part {
  parentElement: Part | null = null;
  hidden = false;
  constructor(readonly children: Part[] = []) {
    for (const child of children) child.parentElement = this;
  }
  setNativeProps = ({ importantForAccessibility }: { importantForAccessibility: string }) => {
    this.hidden = importantForAccessibility !== 'auto';
  };
}

it('hides all that lies behind a window from whoever has the screen read aloud', () => {
  const [header, list, layer, toasts] = [new Part(), new Part(), new Part(), new Part()];
  const [below, screen] = [new Part(), new Part([header, list, layer])];
  new Part([below, screen, toasts]);
  const hidden = () => [below, header, list, screen, layer, toasts].map((part) => part.hidden);
  useCovering({ current: layer } as never, true);
  const close = phone.effects[0]();
  // Going up from the layer, `header` and `list` come before it, and `below` comes before
  // `screen`; `toasts` is drawn later and stays.
  expect(hidden()).toEqual([true, true, true, false, false, false]);
  phone.tell(false);
  expect(hidden()).not.toContain(true);
  // On again before the closing, or the last check would pass without it.
  phone.tell(true);
  close?.();
  expect(hidden()).not.toContain(true);
});
