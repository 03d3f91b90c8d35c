/** Letters that one view holds: a phone does not draw a text of megabytes. */
const PIECE = 2000;

/** The text unchanged, in pieces that end with a line or an element where there is one. */
export function piecesOf(xml: string): string[] {
  const pieces: string[] = [];
  let start = 0;
  while (start < xml.length) {
    const piece = xml.slice(start, start + PIECE);
    const last = start + PIECE >= xml.length;
    const line = last ? -1 : piece.lastIndexOf('\n');
    const end = last ? piece.length : line > 0 ? line : piece.lastIndexOf('>') + 1 || piece.length;
    pieces.push(piece.slice(0, end));
    // The end of a view is the end of a line already.
    start += line > 0 ? end + 1 : end;
  }
  return pieces;
}
