import { choose, toast } from './dialogs';

export interface PickedPhoto {
  /** For showing it on the device. */
  uri: string;
  base64: string;
}

/** Neither side of a picture is longer. */
const LONGEST = 500;

/** Fetches the code for it, so that a browser without a connection has it too. */
export const preloadPhotos = (): void =>
  void Promise.all([import('expo-image-picker'), import('expo-image-manipulator')]).catch(() => undefined);

/** A photo from the camera or the gallery, made small enough to be sent. Nothing when the person thought better of it. */
export async function pickPhoto(): Promise<PickedPhoto | undefined> {
  const source = await choose('Seleccione una foto', '', [
    { label: 'Cámara' },
    { label: 'Galería' },
    { label: 'Cancelar', kind: 'cancel' },
  ]);
  if (source === 2) return undefined;
  try {
    const { CameraType, ...camera } = await import('expo-image-picker');
    if (source === 0 && !(await camera.requestCameraPermissionsAsync()).granted) {
      toast.warning('¡Advertencia!', 'La cámara no tiene permiso');
      return undefined;
    }
    const open = source === 0 ? camera.launchCameraAsync : camera.launchImageLibraryAsync;
    const { canceled, assets } = await open({ mediaTypes: 'images', quality: 1, cameraType: CameraType.back });
    return canceled ? undefined : await shrink(assets[0]);
  } catch {
    // A picker that fails leaves the picture as it was.
    return undefined;
  }
}

async function shrink({ uri, width, height }: { uri: string; width: number; height: number }): Promise<PickedPhoto> {
  const { ImageManipulator, SaveFormat } = await import('expo-image-manipulator');
  const work = ImageManipulator.manipulate(uri);
  if (Math.max(width, height) > LONGEST) work.resize(width >= height ? { width: LONGEST } : { height: LONGEST });
  const image = await work.renderAsync();
  const saved = await image.saveAsync({ base64: true, compress: 0.85, format: SaveFormat.JPEG });
  return { uri: saved.uri, base64: saved.base64 ?? '' };
}
