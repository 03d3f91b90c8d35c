import { compareStructural, makeAutoObservable, observableRef } from 'mobx';
import { shownPhoto } from '../core/Photo';
import { PhotoSet } from '../core/PhotoSet';

/** What a report said, its photos by their length. */
export interface Sent {
  note: string;
  photos: number[];
}

/** What somebody saw or did on the spot: a note and photos. */
export class FieldReport {
  note = '';
  readonly photos = new PhotoSet();

  constructor(
    /** What went out last about the same. Nothing that has arrived can be corrected. */
    public sent?: Sent,
  ) {
    makeAutoObservable(this, { photos: false, sent: observableRef }, { autoBind: true });
  }

  private get content(): Sent {
    return { note: this.note.trim(), photos: this.photos.photos.map(({ base64 }) => base64.length) };
  }

  /** It goes out as it stands there now. */
  noteSending(): void {
    this.sent = this.content;
  }

  /** Somebody has corrected it since it went out. */
  get isCorrected(): boolean {
    return !!this.sent && !compareStructural(this.sent, this.content);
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
}
