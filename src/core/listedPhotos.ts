import type { PickedPhoto } from '../platform/photos';
import { pictureAddress } from './installation';
import { quoted } from './Photo';

/** A stored picture of a record whose pictures are all sent with it. */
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
