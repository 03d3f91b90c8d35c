/*
 * Checks how `Orientation` judges sizes that are handed to it, so no device is asked.
 */
import { expect, it, vi } from 'vitest';
import { Orientation } from './shape';

// Loaded by `shape` but not needed by `Orientation`, so an empty module will do.
vi.mock('react-native-safe-area-context', () => ({}));

// The longer side in pixels decides: 1920 reaches 1900, 1440 reaches the 1000 asked below scale 2,
// 1600 misses 1900.
it.each([
  { width: 540, height: 960, scale: 2, tablet: true },
  { width: 540, height: 960, scale: 1.5, tablet: true },
  { width: 360, height: 640, scale: 2.5, tablet: false },
])('takes $width × $height at $scale for a tablet: $tablet', ({ tablet, ...size }) => {
  expect(Orientation.isTablet(size)).toBe(tablet);
  expect(Orientation.isPhone(size)).toBe(!tablet);
});

it('holds a square screen for upright and sideways at once', () => {
  const square = { width: 700, height: 700, scale: 1 };
  expect([Orientation.isPortrait(square), Orientation.isLandscape(square)]).toEqual([true, true]);
});
