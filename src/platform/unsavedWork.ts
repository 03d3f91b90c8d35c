const works = new Set<() => boolean>();

/** Seen only while something unsent keeps a page from loading the newer version. */
export const RENEWED = [
  '¡Hay una versión nueva!',
  'Termine lo que tiene pendiente y abra la aplicación de nuevo',
] as const;

/** Something on the page would be lost with it. */
export const hasUnsavedWork = (): boolean => [...works].some((exists) => exists());

globalThis.addEventListener?.('beforeunload', (event) => {
  if (hasUnsavedWork()) event.preventDefault();
});

/**
 * In a browser one touch of its own back or reload button ends the page: it asks first while there is work that would
 * be lost. Answers what ends the watch. Apps on a device can't be left like that.
 */
export function guardWork(exists: () => boolean): () => void {
  works.add(exists);
  return () => void works.delete(exists);
}
