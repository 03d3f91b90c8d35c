/** The other forms of a letter, as names are written with them. */
const ACCENTED: Record<string, string> = { a: 'áàâäã', c: 'ç', e: 'éèêë', i: 'íìîï', n: 'ñ', o: 'óòôöõ', u: 'úùûü' };

/** Between two words there may be others, as in the search with a connection. */
const WILDCARDS: Record<string, string> = { '%': '*', ' ': '*', _: '?' };

function formsOf(letter: string): string {
  if (letter in WILDCARDS) return WILDCARDS[letter];
  const forms = letter + (ACCENTED[letter] ?? '');
  return /[\p{L}*?[]/u.test(letter) ? `[${forms}${forms.toUpperCase()}]` : letter;
}

/**
 * What was typed as a pattern for GLOB, to be found anywhere. LIKE alone would take "azucar" and "AZÚCAR" for other
 * words than "Azúcar". "%" and "_" stand for any letters.
 */
export const anywhere = (typed: string): string => `*${Array.from(plain(typed.trim()), formsOf).join('')}*`;

/** Without accents and capitals. */
export const plain = (text: string): string => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** The same search in plain texts that are in memory. */
export function finder(typed: string): RegExp {
  const words = plain(typed.trim()).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
  return new RegExp(words.replace(/[% ]/g, '.*').replaceAll('_', '.'));
}
