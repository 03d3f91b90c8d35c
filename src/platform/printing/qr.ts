import { toQR } from 'toqr';

/** Squares of white that a reader needs around the code. */
const MARGIN = 2;

/** The dark squares of a code, and how many make its side, margin included. */
export function qrSquares(text: string): { side: number; dark: [x: number, y: number][] } {
  const squares = toQR(text);
  const side = Math.sqrt(squares.length);
  const dark = Array.from(squares).flatMap((on, position): [number, number][] =>
    on ? [[(position % side) + MARGIN, Math.floor(position / side) + MARGIN]] : [],
  );
  return { side: side + 2 * MARGIN, dark };
}
