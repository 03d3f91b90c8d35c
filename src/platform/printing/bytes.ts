import ReceiptPrinterEncoder from '@point-of-sale/receipt-printer-encoder';
import gbk from 'iconv-lite/encodings/tables/cp936.json';
import { COLON } from './colon';
import type { Paper } from './paper';
import { qrSquares } from './qr';

/** Dots on black and white paper, as a decoded picture has them: red, green, blue and opacity of each. */
export interface Pixels {
  width: number;
  height: number;
  data: Uint8ClampedArray;
}

/** Every printer keeps the western European letters in this code page, under the same number. */
const CODE_PAGE = 'cp850';
const LINES_TO_TEAR = 4;
const CUT = [0x1d, 0x56, 1];
const LOGO_HEIGHT = 200;

/** What a receipt printer is sent for a paper. */
export function encodePaper({ columns, narrow, lines }: Paper, logo?: Pixels): Uint8Array {
  const encoder = new ReceiptPrinterEncoder({ printerModel: narrow ? 'pos-5890' : 'pos-8360', newline: '\n' });
  const font = columns > encoder.columns ? 'B' : 'A';
  encoder.initialize().codepage(CODE_PAGE);
  if (logo) {
    const scale = Math.min((encoder.printableWidth * 0.6) / logo.width, LOGO_HEIGHT / logo.height);
    const size = { width: Math.ceil(logo.width * scale), height: Math.ceil(logo.height * scale) };
    encoder
      .align('center')
      .image(logo, { ...size, algorithm: 'atkinson' })
      .align('left');
  }
  encoder.font(font);
  for (const { text, bold = false, tall = false, qr } of lines) {
    if (qr) {
      const code = drawn(qr);
      encoder
        .align('center')
        .image(code, { width: code.width, height: code.height, algorithm: 'threshold' })
        .align('left');
      continue;
    }
    encoder.bold(bold).height(tall ? 2 : 1);
    for (const piece of text.split(/(₡|[\u2e80-\uffff]+)/)) {
      if (piece === '₡') encoder.raw(COLON[font]);
      else if (piece >= '\u2e80') encoder.raw(chinese(piece));
      else encoder.text(piece);
    }
    encoder.newline();
  }
  // The encoder's own cut would be followed by one more line.
  return Uint8Array.from([...encoder.bold(false).height(1).newline(LINES_TO_TEAR).encode(), ...CUT]);
}

/** Dots of a printer for one square of a code: eight, so that any code is as wide as pictures must be. */
const SQUARE = 8;

/** A code as a picture, since not every printer can make one by itself. */
function drawn(text: string): Pixels {
  const { side, dark } = qrSquares(text);
  const width = side * SQUARE;
  const data = new Uint8ClampedArray(width * width * 4).fill(255);
  for (const [x, y] of dark) {
    for (let row = y * SQUARE; row < (y + 1) * SQUARE; row++) {
      for (let dot = x * SQUARE; dot < (x + 1) * SQUARE; dot++)
        data.fill(0, (row * width + dot) * 4, (row * width + dot) * 4 + 3);
    }
  }
  return { width, height: width, data };
}

let codes: Map<string, number> | undefined;

/** Two bytes for each character, between the commands that switch a printer to them and back. */
function chinese(text: string): number[] {
  codes ??= readCodes();
  const bytes = Array.from(text).flatMap((character) => {
    const code = codes?.get(character) ?? 0xa3bf;
    return [code >> 8, code & 0xff];
  });
  return [0x1c, 0x26, ...bytes, 0x1c, 0x2e];
}

/** Each row of the table gives a first code, then texts of consecutive characters and the lengths of plain runs. */
function readCodes(): Map<string, number> {
  const found = new Map<string, number>();
  for (const [start, ...parts] of gbk as [string, ...(string | number)[]][]) {
    let code = Number.parseInt(start, 16);
    let last = 0;
    for (const part of parts) {
      const characters =
        typeof part === 'string' ? part : String.fromCharCode(...Array.from({ length: part }, (_, n) => last + 1 + n));
      for (const character of characters) found.set(character, code++);
      last = characters.charCodeAt(characters.length - 1);
    }
  }
  return found;
}
