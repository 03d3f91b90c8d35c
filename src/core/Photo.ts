import { makeAutoObservable } from 'mobx';
import { type PickedPhoto, pickPhoto } from '../platform/photos';

/** A new picture between a pair of double quotes, as the back end takes it of most records. */
export const quoted = ({ base64 }: PickedPhoto): string => JSON.stringify(base64);

/** Shows a new picture from what is sent of it: the file that the camera wrote may be gone after a while. */
export const shownPhoto = (base64: string) => ({ uri: `data:image/jpeg;base64,${base64}` });

/** A record's picture: the stored one, until another is picked or taken. */
export class Photo {
  /** File name of the stored one, empty when there is none. */
  old_photo = '';
  picked: PickedPhoto | null = null;

  constructor(stored?: string | null) {
    this.old_photo = stored ?? '';
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async pick(): Promise<boolean> {
    const photo = await pickPhoto();
    if (photo) this.take(photo);
    return !!photo;
  }

  take(photo: PickedPhoto | null): void {
    this.picked = photo;
  }

  load(stored?: string | null): void {
    this.old_photo = stored ?? '';
    this.picked = null;
  }

  /** The stored one as it is by now: a new one takes its place. */
  follow(stored?: string | null): void {
    this.old_photo = stored ?? '';
  }

  /** The new picture as the back end takes it of categories, lounges and companies; nothing without one. */
  get bare(): string | undefined {
    return this.picked?.base64;
  }

  /** The same between a pair of double quotes, as it takes it of products, people, tables and users. */
  get quoted(): string | undefined {
    return this.picked ? quoted(this.picked) : undefined;
  }
}
