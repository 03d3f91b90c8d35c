/**
 * In a browser one touch of its own back or reload button ends the page: it asks first while there is work that would
 * be lost. Answers what ends the watch. Apps on a device can't be left like that.
 */
export function guardWork(exists: () => boolean): () => void {
  const ask = (event: Event) => {
    if (exists()) event.preventDefault();
  };
  globalThis.addEventListener?.('beforeunload', ask);
  return () => globalThis.removeEventListener?.('beforeunload', ask);
}
