import type { PaperLine } from '../platform/printing/paper';

// Text set in characters of one width: wrapped, aligned and in columns.

const WIDE = /[\u2e80-\ua4cf\uac00-\ud7a3\uf900-\ufaff\ufe30-\ufe4f\uff00-\uff60]/g;

/** Columns that a text takes; a Chinese character takes two. */
export const widthOf = (text: string): number => text.length + (text.match(WIDE)?.length ?? 0);

const blank = (columns: number): string => ' '.repeat(Math.max(0, columns));

export const toLeft = (text: string, width: number): string => text + blank(width - widthOf(text));
export const toRight = (text: string, width: number): string => blank(width - widthOf(text)) + text;

/** All but what printers have. Some signs of their own table are missing here: a printer would obey their numbers. */
const LACKING =
  /[^\s!-~¡-¦¨-¬®-µ·-ÿıƒ₡─│┌┐└┘├┤┬┴┼═║╔╗╚╝╠╣╦╩╬▀▄█░▒▓■\u3001-\u3017\u3041-\u3093\u30a1-\u30fe\u4e00-\u9fa5\uff01-\uff5e]/gu;

const SPELLED: Record<string, string> = { '€': 'EUR ', '←': '<-', '→': '->', '•': '-', '⁄': '/' };

/** Also "ő" is an "o" then, "™" a "TM", and "1⅛" is "1 1/8". */
const spelled = (sign: string): string =>
  SPELLED[sign] ?? sign.normalize('NFKD').replace(/(\d)⁄/, ' $1/').replace(LACKING, '');

/** A value as a printer can write it: typographic signs get their plain form, and what is not printable goes. */
export const plain = (value: unknown): string =>
  String(value ?? '')
    .normalize('NFC')
    .replace(/[“”«»″]/g, '"')
    .replace(/[‘’´′]/g, "'")
    .replace(/[‐-―−]/g, '-')
    .replace(LACKING, spelled)
    .replace(/[^\S\n]+/g, ' ')
    .trim();

/** Lines of at most the given width, broken between words; only a word longer than a line is broken itself, evenly. */
export function wrap(value: unknown, width: number): string[] {
  return plain(value)
    .split('\n')
    .flatMap((paragraph) => wrapParagraph(paragraph, width));
}

function wrapParagraph(paragraph: string, width: number): string[] {
  const lines: string[] = [];
  let line = '';
  for (const word of paragraph.split(' ')) {
    const longer = line ? `${line} ${word}` : word;
    if (widthOf(longer) <= width) {
      line = longer;
      continue;
    }
    if (line) lines.push(line);
    line = word;
    const even = Math.ceil(widthOf(word) / Math.ceil(widthOf(word) / width));
    while (widthOf(line) > width) {
      const piece = fitting(line, even);
      lines.push(piece);
      line = line.slice(piece.length);
    }
  }
  return line ? withLastLine(lines, line, width) : lines;
}

/** A last line of a letter or two takes the word before it along: "900 g" is read as one. */
function withLastLine(lines: string[], last: string, width: number): string[] {
  const before = lines.at(-1) ?? '';
  const gap = before.lastIndexOf(' ');
  if (last.length > 2 || gap < 0 || before.length - gap + last.length > width) return [...lines, last];
  return [...lines.slice(0, -1), before.slice(0, gap), `${before.slice(gap + 1)} ${last}`];
}

function fitting(word: string, width: number): string {
  let end = Math.min(word.length, width);
  while (end > 1 && widthOf(word.slice(0, end)) > width) end -= 1;
  return word.slice(0, end);
}

export const centred = (value: unknown, width: number): string[] =>
  wrap(value, width).map((line) => blank(Math.floor((width - widthOf(line)) / 2)) + line);

/** A label with its amount at the right edge, on a line of its own when it doesn't fit beside the label. */
export function amountRow(label: string, amount: string, width: number): string[] {
  const lines = wrap(label, width);
  const last = lines.pop() ?? '';
  if (widthOf(last) + widthOf(amount) < width) return [...lines, toLeft(last, width - widthOf(amount)) + amount];
  return [...lines, last, toRight(amount, width)];
}

/** The texts among the values, cleaned; the rest stands for nothing to show. */
export const filled = (...values: unknown[]): string[] =>
  values.map((value) => (value === false ? '' : plain(value))).filter((text) => text !== '');

/**
 * Printers have no colón sign: it is drawn, and a drawing has one height. Among tall digits stands the sign that they
 * do have, and that people write for it.
 */
const inTallLetters = (text: string): string => text.replaceAll('₡', '¢');

export const marked = (texts: string[], marks?: Omit<PaperLine, 'text'>): PaperLine[] =>
  texts.map((text) => ({ text: marks?.tall ? inTallLetters(text) : text, ...marks }));

export const ruled = (columns: number): PaperLine => ({ text: '-'.repeat(columns) });
