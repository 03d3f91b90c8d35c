/*
 * Paints letters as round-ended strokes on a plain ground and returns the result as PNG bytes.
 * linesOf turns the text into line segments in pixels, distance measures how far a pixel lies from
 * one of them, and the smallest distance decides how much ink that pixel gets. Finished pictures
 * stay in a map, so a text and hue asked for again are not drawn again.
 */
import UPNG from 'upng-js';

const SIZE = 128;
const PEN = 5;
/** From one point of a letter to the next. */
const STEP = 8;

/** Strokes of each letter through points (column, row) of a grid of 5 by 7. */
const LETTERS: Record<string, string> = {
  A: '062046 1434',
  B: '06003041423303 3344453606',
  C: '4130100105163645',
  D: '06003041453606',
  E: '40000646 0333',
  F: '400006 0333',
  G: '41301001051636454323',
  H: '0006 4046 0343',
  I: '2026',
  J: '4045361605',
  K: '0006 400346',
  L: '000646',
  M: '0600234046',
  N: '06004640',
  O: '103041453616050110',
  P: '06003041423303',
  Q: '103041453616050110 2446',
  R: '06003041423303 2346',
  S: '413010010213334445361605',
  T: '0040 2026',
  U: '000516364540',
  V: '002640',
  W: '0016233640',
  X: '0046 4006',
  Y: '002340 2326',
  Z: '00400646',
  0: '103041453616050110',
  1: '112026',
  2: '01103041420646',
  3: '01103041423313 334445361605',
  4: '36300444',
  5: '400003334445361605',
  6: '4130100105163645443303',
  7: '004016',
  8: '13020110304142331304051636454433',
  9: '0516364541301001021343',
};

type Line = [x: number, y: number, right: number, down: number];

function linesOf(letters: string): Line[] {
  // A letter spans 4 columns and a gap 2, hence the step of 6 per place. Two letters span 10
  // columns, so the first starts at 64 - 5 * 8 = 24 and the second ends at 104.
  const wide = letters.length * 4 + (letters.length - 1) * 2;
  return [...letters].flatMap((letter, place) =>
    (LETTERS[letter] ?? '').split(' ').flatMap((stroke) => {
      const points = (stroke.match(/../g) ?? []).map(([column, row]) => [
        SIZE / 2 + (place * 6 - wide / 2 + Number(column)) * STEP,
        SIZE / 2 + (Number(row) - 3) * STEP,
      ]);
      // `before` counts from 0 while the slice starts at the second point, so it is the index of
      // the preceding point. A character without strokes yields no lines.
      return points.slice(1).map(([x, y], before): Line => {
        const [fromX, fromY] = points[before];
        return [fromX, fromY, x - fromX, y - fromY];
      });
    }),
  );
}

function distance(x: number, y: number, [fromX, fromY, right, down]: Line): number {
  // Two equal points in a row would divide by zero here, so a stroke must not repeat a point.
  const along = ((x - fromX) * right + (y - fromY) * down) / (right * right + down * down);
  const near = Math.min(1, Math.max(0, along));
  return Math.sqrt((x - fromX - near * right) ** 2 + (y - fromY - near * down) ** 2);
}

function colour(hue: number, saturation: number, light: number): number[] {
  const reach = saturation * Math.min(light, 1 - light);
  return [0, 8, 4].map((shift) => {
    const turn = (shift + hue / 30) % 12;
    return 255 * (light - reach * Math.max(-1, Math.min(turn - 3, 9 - turn, 1)));
  });
}

const drawn = new Map<string, Buffer>();

/** Two letters on a coloured ground, as a picture of the kind that people upload. */
export function drawnPicture(letters: string, hue: number): Buffer {
  const key = `${letters} ${hue}`;
  const known = drawn.get(key);
  // Callers share this buffer: writing to it would change later answers.
  if (known) return known;
  const lines = linesOf(letters);
  const [ground, ink] = [colour(hue, 0.45, 0.82), colour(hue, 0.55, 0.32)];
  const pixels = new Uint8Array(SIZE * SIZE * 4);
  for (let place = 0; place < SIZE * SIZE; place++) {
    const [x, y] = [place % SIZE, Math.floor(place / SIZE)];
    const far = lines.reduce((nearest, line) => Math.min(nearest, distance(x, y, line)), SIZE);
    // Full ink up to 4.5 pixels, none from 5.5, and a blend between them that smooths the edge: at
    // 5 the share is 0.5.
    const share = Math.min(1, Math.max(0, PEN + 0.5 - far));
    pixels.set([...ground.map((from, part) => from + (ink[part] - from) * share), 255], place * 4);
  }
  const picture = Buffer.from(UPNG.encode([pixels.buffer], SIZE, SIZE, 0));
  drawn.set(key, picture);
  return picture;
}
