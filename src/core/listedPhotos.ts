import type { ProductPhoto } from '../api/product';
import { tell, waiting } from '../platform/dialogs';
import type { PickedPhoto } from '../platform/photos';
import { arrivedPhotos } from './arrivedPhotos';
import { pictureAddress } from './installation';
import { quoted } from './Photo';

/** A picture of a record whose pictures are all sent with it. */
type ListedPhoto = Omit<ProductPhoto, 'id' | 'main'>;

/** A stored one. */
export const storedPhoto = (folder: string, name: string) => ({
  image: { uri: pictureAddress(folder, name) },
  name,
  photo_url: '',
  old_photo: name,
  is_active: 1 as const,
  new: 0 as const,
});

/** A new one. */
export const newPhoto = (photo: PickedPhoto) => ({
  image: { uri: photo.uri },
  name: '',
  photo_url: quoted(photo),
  old_photo: '',
  is_active: 1 as const,
  new: 1 as const,
});

/** After a save without an answer: the `stored` pictures that the `sent` ones have become. Each is taken once. */
export async function arrivals<Picture>(
  sent: readonly string[],
  stored: readonly Picture[],
  addressOf: (picture: Picture) => string,
) {
  // Whoever took another photo meanwhile would lose it.
  const arrived = sent.length ? await waiting('Revisando las fotos', () => arrivedPhotos(sent, stored, addressOf)) : [];
  const left = sent.flatMap((base64, place) => {
    const picture = arrived[place];
    return picture === undefined ? [] : [{ base64, picture }];
  });
  return {
    all: left.map(({ picture }) => picture),
    take(base64: string): Picture | undefined {
      const place = left.findIndex((other) => other.base64 === base64);
      return place < 0 ? undefined : left.splice(place, 1)[0].picture;
    },
  };
}

/**
 * The pictures of a form after a save without an answer: new ones that turn out to have arrived are stored ones from now
 * on, and aren't added a second time. `sent` is the list as it went out, `stored` has the names that the record has now.
 */
export async function settledPhotos<Shown extends ListedPhoto>(
  shown: readonly Shown[],
  sent: readonly ListedPhoto[],
  stored: readonly string[],
  folder: string,
): Promise<Shown[]> {
  const known = new Set(sent.map(({ old_photo }) => old_photo));
  const arrived = await arrivals(
    sent.filter((photo) => photo.new && photo.is_active).map(({ photo_url }) => photo_url),
    stored.filter((name) => !known.has(name)),
    (name) => pictureAddress(folder, name),
  );
  const wasDeleted = (photo: ListedPhoto) => !photo.new && !photo.is_active && !stored.includes(photo.old_photo);
  const gone = new Set(sent.filter(wasDeleted).map(({ old_photo }) => old_photo));
  if (shown.some(({ is_active, old_photo }) => is_active && gone.has(old_photo))) {
    // It stays until it is read: how the save ends is told at once.
    void tell('¡Advertencia!', 'Una foto que eliminó ya no se puede recuperar');
  }
  const given = new Set<string>();
  const settled = shown.map((photo) => {
    const name = photo.new ? arrived.take(photo.photo_url) : undefined;
    if (!name) return photo;
    given.add(name);
    return { ...photo, ...storedPhoto(folder, name), is_active: photo.is_active };
  });
  // An earlier run of the app has left the new one, and the record came with the stored one.
  return settled.filter((photo, place) => photo !== shown[place] || !given.has(photo.old_photo));
}
