import { File, Paths } from 'expo-file-system';
import { fileName } from './sharingName';

/** Opens the system's share sheet for a PDF, given as base64 text. An e-mail starts with its title and receiver. */
export async function sharePdf(pdf: string, title: string, email?: string | null): Promise<void> {
  const file = new File(Paths.cache, fileName(title));
  file.write(pdf, { encoding: 'base64' });
  // Its import alone asks for the native half: it waits until somebody shares.
  const { default: Share } = await import('react-native-share');
  await Share.open({
    url: file.uri,
    type: 'application/pdf',
    title,
    subject: title,
    ...(email && { email }),
    failOnCancel: false,
  });
}
