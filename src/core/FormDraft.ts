import { reaction } from 'mobx';
import { type PickedPhoto, pendingPhoto, pickPhoto } from '../platform/photos';
import type { Changes, Form } from './Form';
import { draftPlace, dropDrafts, keptDrafts } from './formDrafts';

/** Milliseconds after which something typed is on the device. */
const PAUSE = 300;

/** What stands beside the fields: the place that a photo was being taken for, and a save without an answer. */
const TAKING = '(taking)';
const SENT = '(sent)';

/** A save without an answer: what stood in the form, and the alike records that were there before a new one. */
interface Unanswered<Sent> {
  /** 0 for a new record. */
  id: number;
  there: readonly number[];
  values: Sent;
}

export interface Kept<Values, Place, Sent> {
  fields: Changes<Values>;
  photo?: { place: Place; photo: PickedPhoto };
  sent?: Unanswered<Sent>;
}

/**
 * What was filled in of a form, on the device until it is saved or given up. Each field is kept by itself: a letter that
 * is typed doesn't write all the photos again.
 */
export class FormDraft<Values extends object, Place extends object = object, Sent extends Partial<Values> = Values> {
  private ends: (() => void)[] = [];
  private taking = false;

  constructor(
    private readonly form: Form<Values>,
    private readonly kind: string,
    /** 0 for a new record. */
    private readonly id: number,
    private readonly fields: readonly (keyof Values & string)[],
  ) {}

  private place(name: string) {
    const write = draftPlace(this.kind, `${this.id} ${name}`);
    // Without room on the device the form serves until the app ends.
    return (content: object | undefined) => write(content).catch(() => undefined);
  }

  start(): void {
    this.ends = this.fields.map((field) => {
      const write = this.place(field);
      return reaction(
        () => this.form.values[field],
        () => void write(this.form.changeOf(field)),
        { delay: PAUSE },
      );
    });
  }

  /** What an earlier run of the app has left of this form. */
  async kept(): Promise<Kept<Values, Place, Sent> | undefined> {
    const drafts = await keptDrafts<never>(this.kind).catch(() => []);
    const own = drafts.filter(({ id }) => id.startsWith(`${this.id} `));
    if (own.length === 0) return undefined;
    const named = Object.fromEntries(own.map(({ id, content }) => [id.slice(id.indexOf(' ') + 1), content]));
    const { [TAKING]: place, [SENT]: sent, ...fields } = named as Record<string, never>;
    const photo = place && (await pendingPhoto().catch(() => undefined));
    void this.place(TAKING)(undefined);
    return { fields: fields as object, sent, photo: photo && { place, photo } };
  }

  /** A photo for a place of the form, which is known again when the app ends behind the camera. */
  async pickPhoto(place: Place): Promise<PickedPhoto | undefined> {
    if (this.taking) return undefined;
    this.taking = true;
    const write = this.place(TAKING);
    void write(place);
    const photo = await pickPhoto();
    void write(undefined);
    this.taking = false;
    return photo;
  }

  /** Before it goes out: whoever saves again after an end of the app must know what may have been stored. */
  keepSent(sent: Unanswered<Sent> | undefined): Promise<void> {
    // By now the form has seen the record as it is: other fields may count as changed.
    if (sent) for (const field of this.fields) void this.place(field)(this.form.changeOf(field));
    return this.place(SENT)(sent);
  }

  /** It was saved or given up. */
  end(): void {
    for (const end of this.ends) end();
    void dropDrafts(this.kind, `${this.id} `).catch(() => undefined);
  }
}
