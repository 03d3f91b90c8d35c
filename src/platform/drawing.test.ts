/*
 * Draws on a Drawing without any screen and checks the strokes it keeps and the pictures it
 * orders. No component makes pictures here, so each test plays that part itself: it takes an order
 * from the shared list and calls done. An order leaves the list only when its promise settles, so
 * a test has to answer or time out whatever it asked for, or the next one would find it at
 * orders[0].
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { Drawing } from './drawing';
import { orders } from './drawingPictures';

const UPRIGHT = { width: 300, height: 150 };
const SIDEWAYS = { width: 400, height: 150 };

let drawing: Drawing;

beforeEach(() => {
  drawing = new Drawing();
});

/**
 * Returns where the stroke starts in the sheet's own measure: "M10 50l0.1 0Q..." is cut at the
 * first "l" and leaves "M10 50".
 */
function stroke(x: number, canvas = UPRIGHT): string {
  drawing.begin({ x, y: 50 }, canvas);
  drawing.extend({ x: x + 10, y: 60 }, canvas);
  drawing.end();
  return drawing.strokes.at(-1)?.path.split('l')[0] ?? '';
}

/** What is asked for, answered with the number of strokes. */
async function picture(): Promise<string | null> {
  // The order is placed before export first waits, so it can be answered on the next line. With
  // nothing drawn there is no order, and the null comes through.
  const made = drawing.export();
  orders[0]?.done(`${orders[0].sheet.strokes.length} strokes`);
  return made;
}

it('gives a picture only of what was drawn and is still there', async () => {
  expect(await picture()).toBeNull();
  drawing.toggleEraser();
  stroke(10);
  expect(await picture()).toBeNull();
  drawing.toggleEraser();
  stroke(10);
  expect(await picture()).toBe('2 strokes');
  drawing.undo();
  expect(await picture()).toBeNull();
});

it('takes a long line back as a whole, however it is kept', () => {
  stroke(10);
  drawing.begin({ x: 0, y: 0 }, UPRIGHT);
  // A thousand curves far exceed the 2000 letters of one path, so the line is stored in pieces
  // marked goesOn, which undo removes together.
  for (let x = 0; x < 1000; x += 1) drawing.extend({ x: x % 300, y: x % 7 }, UPRIGHT);
  drawing.end();
  expect(drawing.strokes.length).toBeGreaterThan(2);
  drawing.undo();
  expect(drawing.strokes).toHaveLength(1);
});

it('takes up the pen again when everything is cleared', () => {
  drawing.toggleEraser();
  drawing.clear();
  stroke(10);
  expect(drawing.drawn).toBe(true);
});

it('gives what stood there when it was asked for, the stroke under the finger included', async () => {
  drawing.begin({ x: 10, y: 10 }, UPRIGHT);
  const made = drawing.export();
  drawing.clear();
  stroke(20);
  const next = drawing.export();
  // Both are taken before either is answered, because a settled order is removed from the list.
  const [first, second] = orders;
  second.done('second');
  first.done(first.sheet.strokes[0].path);
  expect(await made).toMatch(/^M10 10/);
  expect(await next).toBe('second');
  expect(orders).toHaveLength(0);
});

it('begins a stroke once the canvas is measured, however early the finger comes', async () => {
  const NONE = { width: 0, height: 0 };
  drawing.begin({ x: 5, y: 5 }, NONE);
  drawing.extend({ x: 10, y: 10 }, NONE);
  drawing.extend({ x: 20, y: 20 }, UPRIGHT);
  drawing.extend({ x: 30, y: 30 }, UPRIGHT);
  drawing.end();
  expect(drawing.strokes).toMatchObject([{ path: expect.stringMatching(/^M20 20/) }]);
  const made = drawing.export();
  expect(orders[0].sheet.size).toEqual(UPRIGHT);
  orders[0].done('');
  await made;
});

it('says so when no picture could be made', async () => {
  vi.useFakeTimers();
  stroke(10);
  // The expectation is attached before the clock runs, so the rejection already has a handler when
  // it comes.
  const made = expect(drawing.export()).rejects.toThrow('no picture');
  await vi.runAllTimersAsync();
  await made;
  vi.useRealTimers();
});

it('keeps every stroke in sight while the device is turned', () => {
  expect(stroke(100)).toBe('M100 50');
  // More room beside the first stroke, none above it: the scale stays.
  expect(stroke(380, SIDEWAYS)).toBe('M380 50');
  // Back on the narrow canvas all is drawn smaller, and the finger is followed there.
  expect(drawing.paper).toEqual(SIDEWAYS);
  // The scale is min(300 / 400, 150 / 150) = 0.75, so x is 150 / 0.75 = 200 and y is 50 / 0.75 =
  // 66.7.
  expect(stroke(150)).toBe('M200 66.7');
});

it('measures strokes on the picture below, wherever that lies on the canvas', () => {
  drawing.setUnderlay({ width: 600, height: 200, shapes: null });
  // Half as large, in the middle of the height.
  expect(drawing.placeOn(UPRIGHT)).toEqual({ left: 0, top: 25, width: 300, height: 100, scale: 0.5 });
  // x is 30 / 0.5 = 60, and y is (50 - 25) / 0.5 = 50.
  expect(stroke(30)).toBe('M60 50');
  // As wide on the screen as the pen is.
  expect(drawing.strokes[0].width).toBe(10);
  // The stroke set a room of 600 by 300, but the picture's size goes first.
  expect(drawing.paper).toMatchObject({ width: 600, height: 200 });
});
