import { PixelRatio } from 'react-native';

/** Widths of bold letters as parts of their height, in the widest of the usual typefaces. */
const widthOf = (letter: string): number => {
  if (/[iljIítf.,:;'()/|\-\s]/.test(letter)) return 0.4;
  if (/[mwMW%]/.test(letter)) return 1;
  return /[A-ZÁÉÍÓÚÑ]/.test(letter) ? 0.76 : 0.68;
};

const LINE = 1.18;

function linesOf(words: readonly number[], room: number): number {
  let lines = 1;
  let used = 0;
  for (const width of words) {
    if (used > 0 && used + width > room) {
      lines += 1;
      used = 0;
    }
    // A word that is wider than the tile goes on below.
    lines += Math.max(0, Math.ceil(width / room) - 1);
    used += Math.min(width, room) + 0.4;
  }
  return lines;
}

/** Tiles side by side: fewer where somebody reads large letters, so that the names grow too. */
export const tilesFor = (columns: number): number =>
  Math.max(Math.min(columns, 2), Math.round(columns / PixelRatio.getFontScale()));

/** The largest letters, down to the smallest that can be read, in which the whole name fits. */
export function lettersFor(name: string, width: number, height: number, largest: number, smallest = 8.5) {
  const scale = PixelRatio.getFontScale();
  const words = name.split(/[ \n]/).map((word) => [...word].reduce((sum, letter) => sum + widthOf(letter), 0));
  let size = largest;
  while (size > smallest) {
    const drawn = size * scale;
    if (linesOf(words, width / drawn) * Math.ceil(drawn * LINE) <= height) break;
    size -= 0.5;
  }
  return { fontSize: size, lineHeight: Math.ceil(size * LINE) };
}
