import type { ImagePickerAsset } from 'expo-image-picker';
import { choose, toast, waiting } from './dialogs';
import { renewPage } from './page';
import { RENEWED } from './unsavedWork';

export interface PickedPhoto {
  /** For showing it on the device. */
  uri: string;
  base64: string;
}

/** Neither side of a picture is longer. */
const LONGEST = 500;

/** Fetches the code for it, so that a browser without a connection has it too. */
export const preloadPhotos = (): void =>
  void Promise.all([import('expo-image-picker'), import('expo-image-manipulator'), import('upng-js')]).catch(
    () => undefined,
  );

let picking = false;

/**
 * A photo from the camera or the gallery, made small enough to be sent. Nothing when the person thought better of it,
 * and for the second tap of a double tap.
 */
export async function pickPhoto(): Promise<PickedPhoto | undefined> {
  if (picking) return undefined;
  picking = true;
  try {
    const photo = await takePhoto();
    // An old phone needs a second for it: nothing may be saved without the photo that was just taken.
    return photo && (await waiting('Obteniendo datos', () => shrink(photo)));
  } catch {
    void tellTrouble();
    return undefined;
  } finally {
    picking = false;
  }
}

/** In a browser a page that is older than the app can't have the code for photos. */
async function tellTrouble(): Promise<void> {
  const [title, text] = (await renewPage()) ? RENEWED : ['¡Ha sucedido un error inesperado!', 'Intente nuevamente'];
  toast.danger(title, text);
}

/** The photo that was being taken when the system ended the app: Android does so when the camera needs the room. */
export async function pendingPhoto(): Promise<PickedPhoto | undefined> {
  const { getPendingResultAsync } = await import('expo-image-picker');
  const result = await getPendingResultAsync();
  const photo = result && 'assets' in result ? result.assets?.[0] : undefined;
  return photo && shrink(photo);
}

async function takePhoto(): Promise<ImagePickerAsset | undefined> {
  const source = await choose('Seleccione una foto', '', [
    { label: 'Cámara' },
    { label: 'Galería' },
    { label: 'Cancelar', kind: 'cancel' },
  ]);
  if (source === 2) return undefined;
  const { CameraType, ...camera } = await import('expo-image-picker');
  if (source === 0 && !(await camera.requestCameraPermissionsAsync()).granted) {
    toast.warning('¡Advertencia!', 'La cámara no tiene permiso');
    return undefined;
  }
  const open = source === 0 ? camera.launchCameraAsync : camera.launchImageLibraryAsync;
  const { assets } = await open({ mediaTypes: 'images', quality: 1, cameraType: CameraType.back });
  return assets?.[0];
}

async function shrink({ uri, width, height, mimeType = '' }: ImagePickerAsset): Promise<PickedPhoto> {
  const { ImageManipulator, SaveFormat } = await import('expo-image-manipulator');
  const work = ImageManipulator.manipulate(uri);
  if (Math.max(width, height) > LONGEST) work.resize(width >= height ? { width: LONGEST } : { height: LONGEST });
  let image = await work.renderAsync();
  if (/png|webp|gif|svg/.test(mimeType)) {
    const { base64 = '' } = await image.saveAsync({ base64: true, format: SaveFormat.PNG });
    const white = await onWhite(base64);
    if (white) image = await ImageManipulator.manipulate(white).renderAsync();
  }
  const saved = await image.saveAsync({ base64: true, compress: 0.85, format: SaveFormat.JPEG });
  return { uri: saved.uri, base64: saved.base64 ?? '' };
}

/**
 * The address of the same PNG with a white ground: a JPEG has no transparent one, and would make it black. Nothing when
 * all of it is opaque, as in a photo: writing that anew would hold a phone up for seconds.
 */
async function onWhite(base64: string): Promise<string | undefined> {
  const { default: UPNG } = await import('upng-js');
  const image = UPNG.decode(Uint8Array.from(atob(base64), (character) => character.charCodeAt(0)).buffer);
  const dots = new Uint8Array(UPNG.toRGBA8(image)[0]);
  if (dots.every((value, at) => at % 4 < 3 || value === 255)) return undefined;
  const opaque = dots.map((value, at) => (at % 4 === 3 ? 255 : 255 - ((255 - value) * dots[at - (at % 4) + 3]) / 255));
  const file = new Uint8Array(UPNG.encode([opaque.buffer], image.width, image.height, 0));
  return `data:image/png;base64,${btoa(Array.from(file, (byte) => String.fromCharCode(byte)).join(''))}`;
}
