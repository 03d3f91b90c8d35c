import { getDocumentAsync } from 'expo-document-picker';
import { toast } from './dialogs';
import type { PickedFile } from './pickFile';

/** One file of any kind. Nothing when the person thought better of it, or when it failed, which has been told. */
export async function pickFile(): Promise<PickedFile | undefined> {
  try {
    // Without `base64` the browser reads the file when it is sent, and not before.
    const { assets } = await getDocumentAsync({ base64: false });
    return assets?.[0].file;
  } catch {
    toast.danger('¡Error al seleccionar el archivo!', 'Intente nuevamente', 4000);
    return undefined;
  }
}
