import { getDocumentAsync } from 'expo-document-picker';
import { File as StoredFile } from 'expo-file-system';
import { toast } from './dialogs';

/** A picked file as a form takes it: the browser's own, or its content read from a phone's store. */
export type PickedFile = File | { name: string; type: string; size: number; bytes: () => Promise<Uint8Array> };

/** Documents and keys are much smaller; a film picked by mistake would not fit into the memory. */
const LARGEST = 20 * 1024 * 1024;

/** One file of any kind. Nothing when the person thought better of it, or when it failed, which has been told. */
export async function pickFile(): Promise<PickedFile | undefined> {
  try {
    const { canceled, assets } = await getDocumentAsync({ copyToCacheDirectory: true });
    if (canceled) return undefined;
    const [{ uri, name, mimeType = 'application/octet-stream', size = 0 }] = assets;
    const copy = new StoredFile(uri);
    try {
      if (size > LARGEST) return tooLarge();
      const content = await copy.bytes();
      return { name, type: mimeType, size: content.length, bytes: () => Promise.resolve(content) };
    } finally {
      // It may be a secret key: no copy of it stays on the device.
      copy.delete();
    }
  } catch {
    return failed();
  }
}

const tooLarge = () => void toast.danger('¡Error al seleccionar el archivo!', 'El archivo es demasiado grande', 4000);
const failed = () => void toast.danger('¡Error al seleccionar el archivo!', 'Intente nuevamente', 4000);
