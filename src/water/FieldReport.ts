import { makeAutoObservable } from 'mobx';
import { shownPhoto } from '../core/Photo';
import { PhotoSet } from '../core/PhotoSet';

/** What somebody saw or did on the spot: a note and photos. */
export class FieldReport {
  note = '';
  readonly photos = new PhotoSet();

  constructor() {
    makeAutoObservable(this, { photos: false }, { autoBind: true });
  }

  get isEmpty(): boolean {
    return !this.note.trim() && this.photos.photos.length === 0;
  }

  get pictures(): { uri: string }[] {
    return this.photos.photos.map(({ base64 }) => shownPhoto(base64));
  }

  write(note: string): void {
    this.note = note;
  }

  clear(): void {
    this.note = '';
    this.photos.clear();
  }
}
