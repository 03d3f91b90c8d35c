import { fileName } from './sharingName';

/** A browser hands the PDF, given as base64 text, over as a download. */
export async function sharePdf(pdf: string, title: string, _email?: string | null): Promise<void> {
  const bytes = Uint8Array.from(atob(pdf), (character) => character.charCodeAt(0));
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([bytes], { type: 'application/pdf' }));
  link.download = fileName(title);
  link.click();
  URL.revokeObjectURL(link.href);
}
