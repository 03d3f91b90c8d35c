import { drawnPicture } from './drawnPicture';
import type { Shop } from './records';
import { stylePicture } from './stylePictures';

const MIMES: [start: string, type: string][] = [
  ['iVBOR', 'image/png'],
  ['R0lGOD', 'image/gif'],
  ['UklGR', 'image/webp'],
];

/** Keeps an uploaded picture and gives it a name. It comes as base64, some forms put it into quotes; without one the old name stays. */
export function keepPicture(shop: Shop, kind: string, picture: unknown, old?: unknown): string | null {
  const content = String(picture ?? '').replace(/^"|"$/g, '');
  if (!content) return String(old ?? '').trim() || null;
  const name = `${kind}-${shop.nextId()}.png`;
  shop.pictures.set(name, content);
  return name;
}

interface PictureFile {
  content: string | Buffer;
  type: string;
}

/** An uploaded picture as it came; for any other name one is drawn. */
export function pictureFile(shop: Shop, path: string): PictureFile {
  const uploaded = shop.pictures.get(decodeURIComponent(path.split('/').pop() ?? ''));
  if (!uploaded) return picture(path);
  const type = MIMES.find(([start]) => uploaded.startsWith(start))?.[1] ?? 'image/jpeg';
  return { content: Buffer.from(uploaded, 'base64'), type };
}

/** A drawn picture for any uploaded file: the same name always gives the same colour and letters. */
function picture(path: string): PictureFile {
  const name = decodeURIComponent(path.split('/').pop() ?? '').replace(/\.\w+$/, '');
  const style = path.includes('/style/') && stylePicture(name);
  if (style) return { content: style, type: 'image/svg+xml; charset=utf-8' };
  const letters = name
    .normalize('NFD')
    .split(/[-_ ]/)
    .slice(0, 2)
    .map((word) => word.slice(0, 1).toUpperCase())
    .join('');
  let hue = 0;
  for (const letter of name) hue = (hue * 31 + letter.charCodeAt(0)) % 360;
  return { content: drawnPicture(letters, hue), type: 'image/png' };
}
