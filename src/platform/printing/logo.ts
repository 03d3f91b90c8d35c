import { decode } from 'jpeg-js';
import UPNG from 'upng-js';
import type { Pixels } from './bytes';

/** A receipt doesn't wait longer for its logo. */
const PATIENCE = 3000;
/** Megapixels of a JPEG; a phone would stand still for many seconds over a photograph. */
const LARGEST = 1;

const logos = new Map<string, Pixels>();

/** Fetched once; without a connection, or when it is neither PNG nor JPEG, the receipt goes out without it. */
export async function fetchLogo(address: string): Promise<Pixels | undefined> {
  const known = logos.get(address);
  if (known) return known;
  const aborting = new AbortController();
  const timer = setTimeout(() => aborting.abort(), PATIENCE);
  try {
    const response = await fetch(address, { signal: aborting.signal });
    const logo = readPicture(await response.arrayBuffer());
    logos.set(address, logo);
    return logo;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}

function readPicture(file: ArrayBuffer): Pixels {
  const png = new Uint8Array(file)[0] === 0x89;
  const { width, height, data } = png ? readPng(file) : decode(file, { useTArray: true, maxResolutionInMP: LARGEST });
  return { width, height, data: new Uint8ClampedArray(data) };
}

function readPng(file: ArrayBuffer) {
  const image = UPNG.decode(file);
  return { width: image.width, height: image.height, data: UPNG.toRGBA8(image)[0] };
}
