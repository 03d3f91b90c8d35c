/*
 * Checks zooming and moving by following single points of the picture into the frame.
 */
import { expect, it } from 'vitest';
import { moved, scaled, WHOLE } from './zoom';

const FRAME = { width: 400, height: 800 };

/** Where a point of the picture lies in the frame. */
const shown = ({ scale, x, y }: typeof WHOLE, point: { x: number; y: number }) => ({
  x: point.x * scale + x,
  y: point.y * scale + y,
});

it('keeps what is under the fingers there while the picture grows', () => {
  const at = { x: 50, y: -80 };
  const once = scaled(WHOLE, 2, at, FRAME);
  expect(shown(once, at)).toEqual(at);
  // `once` is { scale: 2, x: -50, y: 80 }, so these fingers lie on the picture's point (15, -35);
  // at scale 3 the picture moves to (-65, 115) to keep it there.
  const twice = scaled(once, 1.5, { x: -20, y: 10 }, FRAME);
  expect(twice.scale).toBe(3);
  expect(shown(twice, { x: (-20 - once.x) / 2, y: (10 - once.y) / 2 })).toEqual({ x: -20, y: 10 });
});

it('shows no empty room beside the picture, and the whole of it when it is small again', () => {
  const near = scaled(WHOLE, 2, { x: 200, y: 400 }, FRAME);
  // At scale 2 the picture can move half a frame each way: 200 and 400.
  expect(moved(near, { x: -9999, y: 9999 }, FRAME)).toEqual({ scale: 2, x: -200, y: 400 });
  expect(scaled(near, 0.1, { x: 0, y: 0 }, FRAME)).toMatchObject({ scale: 1 });
  // Limiting to 0 can give -0, which `toBe(0)` refuses.
  expect(Math.abs(scaled(near, 0.1, { x: 0, y: 0 }, FRAME).x)).toBe(0);
});
