import { beforeEach, expect, it } from 'vitest';
import { Signature } from './signature';

const UPRIGHT = { width: 300, height: 150 };
const SIDEWAYS = { width: 400, height: 150 };

let signature: Signature;

beforeEach(() => {
  signature = new Signature();
  signature.attach(async () => 'picture');
});

function stroke(x: number, canvas = UPRIGHT): string {
  signature.begin({ x, y: 50 }, canvas);
  signature.extend({ x: x + 10, y: 60 }, canvas);
  signature.end();
  return signature.strokes.at(-1)?.path.split('l')[0] ?? '';
}

it('gives a picture only of what was written and is still there', async () => {
  expect(await signature.export()).toBeNull();
  signature.toggleEraser();
  stroke(10);
  expect(await signature.export()).toBeNull();
  signature.toggleEraser();
  stroke(10);
  expect(await signature.export()).toBe('picture');
  signature.undo();
  expect(await signature.export()).toBeNull();
});

it('takes up the pen again when everything is cleared', () => {
  signature.toggleEraser();
  signature.clear();
  stroke(10);
  expect(signature.drawn).toBe(true);
});

it('keeps every stroke in sight while the device is turned', () => {
  expect(stroke(100)).toBe('M100 50');
  // More room beside the first stroke, none above it: the scale stays.
  expect(stroke(380, SIDEWAYS)).toBe('M380 50');
  // Back on the narrow canvas all is drawn smaller, and the finger is followed there.
  expect(signature.paper).toEqual(SIDEWAYS);
  expect(stroke(150)).toBe('M200 66.7');
});
