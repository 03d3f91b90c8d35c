import { makeAutoObservable, runInAction } from 'mobx';
import { UnexpectedAnswer } from '../../api/answers';
import type { RepairOrder } from '../../api/workshop/records';
import { ask } from '../../platform/dialogs';
import type { Drawing } from '../../platform/drawing';
import type { Sheet } from '../../platform/sheet';
import { noteStored, queueOfOrder, renewOrder } from '../order';
import type { Page } from './Reception';

interface Options {
  drawing: Drawing;
  /** Where the order holds the picture's address. */
  field: 'client_signature_photo' | 'straightening_painting_url';
  /** Puts the picture in the place of the one before, and answers its address. */
  upload: (order_id: number, image_hash: string, photo_url: string | null) => Promise<unknown>;
  /** The page begins empty once its picture is stored. */
  startsAnew?: boolean;
  /** Asked before a picture that was not drawn here is replaced. */
  question?: string;
}

interface Sent extends Pick<Sheet, 'strokes' | 'underlay'> {
  stored: Promise<boolean>;
  done?: boolean;
}

/** What is drawn on a page of the reception. The strokes stay on it until the back end has the picture of them. */
export class DrawnPicture implements Page {
  readonly drawing: Drawing;
  /** Address of the stored picture that may be replaced: it was drawn here, or the person wants another. */
  private own = '';
  /** An answer has not come: the picture that is there may be one of here, whatever its address. */
  private doubt = false;
  private sent?: Sent = undefined;
  private asking?: Promise<boolean> = undefined;

  constructor(
    private readonly order: RepairOrder,
    private readonly options: Options,
  ) {
    this.drawing = options.drawing;
    makeAutoObservable<this, 'order' | 'options' | 'sent' | 'asking'>(
      this,
      { drawing: false, order: false, options: false, sent: false, asking: false },
      { autoBind: true },
    );
  }

  private get stored(): string {
    return this.order[this.options.field] ?? '';
  }

  private get replaces(): boolean {
    return !this.options.question || this.doubt || this.stored === this.own;
  }

  /** A picture that somebody has drawn before: it is shown until a new one is begun. */
  get earlier(): string {
    const { strokes, running } = this.drawing;
    return this.replaces || running || strokes.length ? '' : this.stored;
  }

  /** The canvas is empty then. */
  drawAnew(): Promise<boolean> {
    this.asking ??= ask(this.options.question ?? '', 'El nuevo dibujo tomará el lugar del actual', 'Reemplazar').then(
      this.decide,
    );
    return this.asking;
  }

  private decide(replaces: boolean): boolean {
    if (replaces) this.own = this.stored;
    this.asking = undefined;
    return replaces;
  }

  shown(): void {
    const { drawing, sent, options } = this;
    if (options.startsAnew && sent?.done && sent.strokes === drawing.strokes) drawing.clear();
    if (drawing.strokes.length) return;
    // Whoever has rubbed out all of it sees what the order still has.
    this.own = '';
    this.doubt = false;
  }

  async save(): Promise<boolean> {
    const { drawing, sent } = this;
    drawing.end();
    const { drawn, strokes, underlay } = drawing;
    if (!drawn) return true;
    if (sent?.strokes === strokes && sent.underlay === underlay) return sent.stored;
    // Made of what stands there now, however long its turn takes to come.
    const picture = drawing.export();
    picture.catch(() => undefined);
    const next: Sent = { strokes, underlay, stored: this.send(picture) };
    this.sent = next;
    try {
      next.done = await next.stored;
      return true;
    } catch (error) {
      // The next way out of a page sends it again.
      if (this.sent === next) this.sent = undefined;
      throw error;
    }
  }

  private async send(picture: Promise<string | null>): Promise<boolean> {
    const { order, options } = this;
    if (options.question) await renewOrder(order);
    // Another device was quicker.
    if (!this.replaces && !(await this.drawAnew())) {
      this.drawing.clear();
      return true;
    }
    return queueOfOrder(order).add(() => this.store(picture));
  }

  private async store(picture: Promise<string | null>): Promise<boolean> {
    const { order, options } = this;
    const { field, upload } = options;
    runInAction(() => (this.doubt = true));
    const address = await upload(order.id, (await picture) ?? '', order[field] ?? null);
    if (!address || typeof address !== 'string') throw new UnexpectedAnswer('no picture');
    noteStored(order, { [field]: address });
    runInAction(() => {
      this.own = address;
      this.doubt = false;
    });
    return true;
  }
}
