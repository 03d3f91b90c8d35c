import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import {
  CameraType,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { choose, toast } from './dialogs';

export interface PickedPhoto {
  /** For showing it on the device. */
  uri: string;
  base64: string;
}

/** Neither side of a picture is longer. */
const LONGEST = 500;

const OPTIONS = { mediaTypes: 'images', quality: 1, cameraType: CameraType.back } as const;

/** A photo from the camera or the gallery, made small enough to be sent. Nothing when the person thought better of it. */
export async function pickPhoto(): Promise<PickedPhoto | undefined> {
  const source = await choose('Seleccione una foto', '', [
    { label: 'Cámara' },
    { label: 'Galería' },
    { label: 'Cancelar', kind: 'cancel' },
  ]);
  if (source === 2) return undefined;
  try {
    if (source === 0 && !(await requestCameraPermissionsAsync()).granted) {
      toast.warning('¡Advertencia!', 'La cámara no tiene permiso');
      return undefined;
    }
    const { canceled, assets } = await (source === 0 ? launchCameraAsync : launchImageLibraryAsync)(OPTIONS);
    return canceled ? undefined : await shrink(assets[0]);
  } catch {
    // A picker that fails leaves the picture as it was.
    return undefined;
  }
}

async function shrink({ uri, width, height }: { uri: string; width: number; height: number }): Promise<PickedPhoto> {
  const work = ImageManipulator.manipulate(uri);
  if (Math.max(width, height) > LONGEST) work.resize(width >= height ? { width: LONGEST } : { height: LONGEST });
  const image = await work.renderAsync();
  const saved = await image.saveAsync({ base64: true, compress: 0.85, format: SaveFormat.JPEG });
  return { uri: saved.uri, base64: saved.base64 ?? '' };
}
