const SIGNS = /[!#$^&%*()+=\-[\]/{}|:<>?,@.]/g;
const PLAIN: Record<string, string> = { á: 'a', é: 'e', í: 'i', ó: 'o', ú: 'u', ñ: 'n' };

/** Without the accents and signs that nobody types in a search. */
export const strip = (text: string): string =>
  text
    .replace(SIGNS, '')
    .toLowerCase()
    .replace(/[áéíóúñ]/g, (letter) => PLAIN[letter]);

/** Whether two texts say the same, however the back end keeps blanks, capitals and accents. */
export const isSameText = (one: string | null | undefined, other: string | null | undefined): boolean =>
  strip((one ?? '').trim()) === strip((other ?? '').trim());

/** Whether a list element matches what was typed: the element's accents and signs don't count. */
export const compareString = (text: string | null | undefined, term: string): boolean =>
  strip(text ?? '').includes(term.toLowerCase());

const LOCAL = /^(?:[^\s@"<>()[\]\\,:.]+(?:\.[^\s@"<>()[\]\\,:.]+)*|"[^\r\n]+")$/;
const DOMAIN = /^(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-z\d-]+\.)+[a-z]{2,})$/i;

export function validateEmail(value: unknown): boolean {
  const text = String(value ?? '').trim();
  const at = text.lastIndexOf('@');
  return at > 0 && LOCAL.test(text.slice(0, at)) && DOMAIN.test(text.slice(at + 1));
}

/** One address or several, with whatever somebody types between them. */
export function validateEmails(text: string): boolean {
  const addresses = text.split(/[\s,;]+/).filter(Boolean);
  return addresses.length > 0 && addresses.every(validateEmail);
}

/** Up to two initials, for the small round picture of somebody without a photo. */
export const getAvatarWord = (name: string): string =>
  name
    .split(' ', 2)
    .map((piece) => piece.slice(0, 1).toUpperCase())
    .join('');

/** A few names for a message, and how many others there are. */
export function namesIn(names: readonly (string | null)[], most = 4): string {
  const more = names.length - most;
  const shown = more > 1 ? names.slice(0, most) : names;
  return shown.join(', ') + (more > 1 ? ` y ${more} más` : '');
}
