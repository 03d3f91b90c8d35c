/** A stored picture that isn't told within so many milliseconds may be any. */
const PATIENCE = 10_000;

/** Bytes of the picture in a base64 text, whatever stands around it. */
const bytesIn = (base64: string): number => Math.floor((base64.replace(/[^\w+/]/g, '').length * 3) / 4);

/** Bytes of a stored picture; nothing where the server doesn't say. */
async function bytesAt(address: string): Promise<number | undefined> {
  const end = new AbortController();
  const timer = setTimeout(() => end.abort(), PATIENCE);
  try {
    const { headers } = await fetch(address, { method: 'HEAD', credentials: 'omit', signal: end.signal });
    return Number(headers.get('Content-Length')) || undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}

/**
 * After a save without an answer: which of the `stored` pictures each of the `sent` ones has become, if any. Somebody else
 * may have added pictures meanwhile, and one that is taken for ours would keep ours from being sent: they are told apart
 * by their size.
 */
export async function arrivedPhotos<Picture>(
  sent: readonly string[],
  stored: readonly Picture[],
  addressOf: (picture: Picture) => string,
): Promise<(Picture | undefined)[]> {
  if (sent.length === 0) return [];
  const left = await Promise.all(
    stored.map(async (picture) => ({ picture, bytes: await bytesAt(addressOf(picture)) })),
  );
  const take = (bytes: number | undefined) => {
    const place = left.findIndex((other) => other.bytes === bytes);
    return place < 0 ? undefined : left.splice(place, 1)[0].picture;
  };
  const known = sent.map((base64) => take(bytesIn(base64)));
  // They arrive together. Without their sizes, only so many can be ours.
  const missing = known.filter((picture) => !picture).length;
  const unknown = left.filter(({ bytes }) => bytes === undefined).length;
  return unknown < missing ? known : known.map((picture) => picture ?? take(undefined));
}
