import { isSet } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { ProductPhoto, ProductRow } from '../../api/product';
import { newPhoto, storedPhoto } from '../../core/listedPhotos';
import type { PickedPhoto } from '../../platform/photos';

export const isMain = ({ is_active, main }: ProductPhoto): boolean => is_active === 1 && isSet(main);

export const storedPhotos = (photos: ProductRow['photos']): ProductPhoto[] =>
  (photos ?? []).map(({ name, main }, position) => ({
    id: position + 1,
    ...storedPhoto(UploadPaths.PRODUCT_URL, name),
    main,
  }));

/** The first picture is the main one. */
export const withPhoto = (photos: readonly ProductPhoto[], photo: PickedPhoto): ProductPhoto[] => [
  ...photos,
  { ...newPhoto(photo), main: photos.length === 0 ? 1 : 0 },
];

export const withMain = (photos: readonly ProductPhoto[], position: number): ProductPhoto[] =>
  photos.map((photo, index) => ({ ...photo, main: index === position ? 1 : 0 }));

/** Marks a photo as deleted, or takes the mark away. The first that is left takes over from a deleted main one. */
export function toggled(photos: readonly ProductPhoto[], position: number): ProductPhoto[] {
  const wasMain = isSet(photos[position].main);
  const changed = photos.map(
    (photo, index): ProductPhoto =>
      index === position ? { ...photo, is_active: photo.is_active ? 0 : 1, main: 0 } : photo,
  );
  if (!wasMain) return changed;
  const next = changed.findIndex(({ is_active }, index) => index !== position && is_active === 1);
  return next < 0 ? changed : withMain(changed, next);
}

/**
 * The pictures as two people leave them: what the other has deleted is gone from the `stored` ones, and where each has
 * chosen a main one, the one that was chosen here counts.
 */
export function joinedPhotos(photos: readonly ProductPhoto[], stored: ProductRow['photos']): ProductPhoto[] {
  const kept = photos.filter((photo) => photo.new || stored?.some(({ name }) => name === photo.name));
  const theirs = stored?.find(({ main }) => isSet(main))?.name;
  const mains = kept.filter(isMain);
  const main = mains.find(({ name }) => name !== theirs) ?? mains[0] ?? kept.find(({ is_active }) => is_active);
  return main ? withMain(kept, kept.indexOf(main)) : kept;
}
