/** An EAN-13 code that begins with 0 is the 12 digits of a UPC-A code, and is stored that way. */
export const storedCode = (code: string): string => (code.length === 13 && code.startsWith('0') ? code.slice(1) : code);

/**
 * How a product that came from a list may have its code: with 12 or 13 digits, or, as spreadsheets leave it, without the
 * zeros before it.
 */
export function otherForms(code: string): string[] {
  const digits = /^0*([1-9]\d{6,})$/.exec(code)?.[1];
  if (!digits) return [];
  const forms = new Set([digits, digits.padStart(12, '0'), digits.padStart(13, '0')]);
  forms.delete(code);
  return [...forms];
}
