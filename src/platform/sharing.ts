import { File, Paths } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';
import { fileName } from './sharingName';

/** Opens the system's share sheet for a PDF, given as base64 text. */
export async function sharePdf(pdf: string, title: string): Promise<void> {
  const file = new File(Paths.cache, fileName(title));
  file.write(pdf, { encoding: 'base64' });
  await shareAsync(file.uri, { mimeType: 'application/pdf', UTI: 'com.adobe.pdf', dialogTitle: title });
}
