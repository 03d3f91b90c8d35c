import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { decode } from 'jpeg-js';
import UPNG from 'upng-js';
import { within } from '../patience';
import type { Pixels } from './bytes';

/** A receipt doesn't wait longer for its logo. */
const PATIENCE = 3000;
/** Megapixels that are read here; a phone would stand still for many seconds over a photograph. */
const LARGEST = 1;
/** More dots than any paper gives to a logo. */
const WIDTH = 400;

const logos = new Map<string, Pixels>();

/** Fetched once. Without a connection, or when it is no picture, the receipt goes out without it. */
export const fetchLogo = async (address: string): Promise<Pixels | undefined> =>
  logos.get(address) ?? within(PATIENCE, load(address));

async function load(address: string): Promise<Pixels> {
  const response = await fetch(address);
  const file = await response.arrayBuffer();
  const logo = readPicture(file) ?? readPng(await shrink(address));
  logos.set(address, logo);
  return logo;
}

/** Nothing when it is large or of a rare kind. */
function readPicture(file: ArrayBuffer): Pixels | undefined {
  if (isPng(file)) return megapixels(file) > LARGEST ? undefined : readPng(file);
  try {
    const { width, height, data } = decode(file, { useTArray: true, maxResolutionInMP: LARGEST });
    return { width, height, data: new Uint8ClampedArray(data) };
  } catch {
    return undefined;
  }
}

const isPng = (file: ArrayBuffer) => new Uint8Array(file)[0] === 0x89;

/** A PNG names its width and height before its dots. */
function megapixels(file: ArrayBuffer): number {
  const head = new DataView(file);
  return (head.getUint32(16) * head.getUint32(20)) / 1e6;
}

function readPng(file: ArrayBuffer): Pixels {
  const image = UPNG.decode(file);
  return { width: image.width, height: image.height, data: new Uint8ClampedArray(UPNG.toRGBA8(image)[0]) };
}

/** Done by the device itself, which reads every kind of picture, and quickly. */
async function shrink(address: string): Promise<ArrayBuffer> {
  const image = await ImageManipulator.manipulate(address).resize({ width: WIDTH }).renderAsync();
  const { base64 = '' } = await image.saveAsync({ base64: true, format: SaveFormat.PNG });
  return Uint8Array.from(atob(base64), (character) => character.charCodeAt(0)).buffer;
}
