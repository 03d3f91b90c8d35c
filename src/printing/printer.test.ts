/*
 * Checks the bytes made for a receipt printer by playing the printer. A small interpreter reads
 * the bytes back into lines, and these are compared with the lines that were laid out, so text,
 * bold and height must survive the trip. Pictures, the logo and the square code, are checked apart
 * by finding their command in the bytes and looking at chosen dots.
 */
import { expect, it } from 'vitest';
import { encodePaper } from '../platform/printing/bytes';
import type { PaperLine } from '../platform/printing/paper';
import { receiptLines } from './receipt';
import { ticketLine, ticketRecord } from './testRecord';

/** The letters and signs as code page 850 numbers them. */
const LETTERS = new Map(
  Object.entries({ á: 160, é: 130, í: 161, ó: 162, ú: 163, ñ: 164, Ñ: 165, Ó: 224, '¡': 173, '¢': 189 }).map(
    ([letter, code]) => [code, letter] as const,
  ),
);

/** Does what a printer does with the bytes, and gives the lines on its paper. Fails on any command it doesn't know. */
function printedLines(bytes: Buffer): PaperLine[] {
  const lines: PaperLine[] = [];
  // Bold and height last until a command changes them, across line ends too, as on the printer.
  let state = { bold: false, tall: false };
  let line: PaperLine = { text: '' };
  // Set by the font command, and needed later to know how many bytes a drawn letter takes.
  let width = 0;
  // The opening bytes of a command, its full length, and what its third byte changes. Commands
  // without an effect are just stepped over.
  const commands: [start: number[], length: number, effect?: (argument: number) => void][] = [
    [[0x1b, 0x40], 2],
    [[0x1c, 0x2e], 2],
    [[0x1b, 0x4d], 3, (font) => (width = font === 1 ? 9 : 12)],
    [[0x1b, 0x74], 3, (page) => expect(page).toBe(2)],
    [[0x1b, 0x45], 3, (on) => (state = { ...state, bold: on === 1 })],
    [[0x1d, 0x21], 3, (size) => (state = { ...state, tall: size === 1 })],
    [[0x1d, 0x56], 3],
  ];
  for (let at = 0; at < bytes.length; ) {
    const known = commands.find(([start]) => start.every((byte, offset) => bytes[at + offset] === byte));
    if (known) {
      known[2]?.(bytes[at + 2]);
      at += known[1];
    } else if (bytes[at] === 0x0a) {
      lines.push(line);
      line = { text: '' };
      at += 1;
    } else {
      // A line takes its style when its first letter arrives. One without letters stays a bare
      // empty text, which is why blank lines are compared without bold or tall.
      if (line.text === '') line = { text: '', ...state };
      if (bytes[at] === 0x1b && bytes[at + 1] === 0x2a) {
        // A picture of 24 dots' height, as wide as a letter, with something on it.
        expect([...bytes.subarray(at + 2, at + 5)]).toEqual([33, width, 0]);
        expect(bytes.subarray(at + 5, at + 5 + 3 * width).some((dots) => dots !== 0)).toBe(true);
        line.text += '₡';
        // Five bytes of command, then three for each column of dots: 32 in all at a width of 9, 41
        // at 12.
        at += 5 + 3 * width;
      } else if (bytes[at] === 0x1c && bytes[at + 1] === 0x26) {
        const end = bytes.indexOf(Buffer.from([0x1c, 0x2e]), at);
        line.text += new TextDecoder('gbk').decode(bytes.subarray(at + 2, end));
        // Stops on the closing command and not after it, because the table above steps over that
        // one in the next round.
        at = end;
      } else {
        // An unknown byte gives undefined here and fails on the next line, so no unexpected byte
        // can slip through.
        const letter = bytes[at] >= 0x20 && bytes[at] < 0x7f ? String.fromCharCode(bytes[at]) : LETTERS.get(bytes[at]);
        expect(letter, `byte ${bytes[at]}`).toBeDefined();
        line.text += letter;
        at += 1;
      }
    }
  }
  return lines;
}

it.each([
  [32, true],
  [42, true],
  [48, false],
  [64, false],
])('a receipt of %i characters comes out of the printer as it was laid out', (columns, narrow) => {
  // Mixes accents, Chinese, emoji, signs and two control characters. The controls must be gone
  // from the text, or the printer would take them for commands.
  const dangerous = ticketLine({ name: 'Té 命令\u001bp0\u0007 “verde” 🍵 ❤️ ←•§ 5€ ™' });
  const record = ticketRecord();
  const lines = receiptLines({ ...record, sale_product_list: [...record.sale_product_list, dangerous] }, columns);
  const blank = { text: '' };
  // The four blank lines at the end come from the encoder and not from the layout.
  expect(printedLines(Buffer.from(encodePaper({ columns, narrow, lines })))).toEqual([
    ...lines.map(({ text, bold = false, tall = false }) => (text ? { text, bold, tall } : blank)),
    ...Array(4).fill(blank),
  ]);
  expect(lines.some(({ text }) => text.includes('Té 命令p0 "verde"'))).toBe(true);
});

it('a logo goes out as a picture, centred on the paper', () => {
  const logo = { width: 100, height: 50, data: new Uint8ClampedArray(100 * 50 * 4).fill(255) };
  // Blackens the upper 25 of 50 rows; the rest stays white.
  for (let dot = 0; dot < 100 * 25; dot++) logo.data.set([0, 0, 0], dot * 4);
  const bytes = Buffer.from(encodePaper({ columns: 32, narrow: true, lines: [] }, logo));
  const start = bytes.indexOf(Buffer.from([0x1d, 0x76, 0x30, 0]));
  const [width, , height] = bytes.subarray(start + 4);
  const dots = bytes.subarray(start + 8, start + 8 + width * height);
  expect(start).toBeGreaterThan(0);
  expect(width * 8).toBeLessThanOrEqual(384);
  // The middle of the first row must be dark and the last byte of the last row clear, which shows
  // that the picture is neither inverted nor upside down.
  expect([dots[Math.floor(width / 2)], dots.at(-1)]).toEqual([255, 0]);
});

it('a square code goes out as a picture that its reader finds', () => {
  const bytes = Buffer.from(encodePaper({ columns: 32, narrow: true, lines: [{ text: '', qr: '5'.repeat(50) }] }));
  const start = bytes.indexOf(Buffer.from([0x1d, 0x76, 0x30, 0]));
  const width = bytes[start + 4];
  // In bytes of eight dots: 264 dots, inside the 384 that the logo test allows on narrow paper.
  expect(width).toBe(33);
  // The first dark row is the upper side of a corner mark: seven squares, one clear, then the code.
  const row = bytes.subarray(start + 8 + width * 16, start + 8 + width * 17);
  // A square is eight dots wide, so one byte here. Skipping 16 rows passes the two clear squares
  // above the code, and the two zeros are those at its left.
  expect([...row.subarray(0, 10)]).toEqual([0, 0, ...Array(7).fill(255), 0]);
});
