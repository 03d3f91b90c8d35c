import { makeAutoObservable, observableShallow, runInAction } from 'mobx';
import { isDone } from '../api/answers';
import { ask, toast, waiting } from '../platform/dialogs';
import { RecordGone, reportFailure } from './failure';
import { type Joining, merged, settled, untouched } from './merged';
import { router, watchScene } from './router';
import type { Returned } from './scenes';

/** What is wrong with a field: a text says it, `true` only marks it. */
export type Marks<Values> = Partial<Record<keyof Values, string | boolean>>;

/** Where the record that a form changes is kept. Others change it too. */
export interface Source<Values> extends Joining {
  /**
   * The record as the back end has it now, in the form's terms; nothing when it was deleted. What it leaves out stays as
   * it stands here, and so does all of a record that is yet to be made: `{}`. After a save without an answer it may say
   * what was `sent`, and stand in its lists under that name.
   */
  read: (sent: Partial<Values>) => Promise<Partial<Values> | undefined>;
  /** The form was filled with the record itself, not with the row of a list, which may be from this morning. */
  fresh?: boolean;
}

export interface Change<Value = unknown> {
  before?: Value;
  mine: Value;
}

export type Changes<Values> = { [Key in keyof Values]?: Change<Values[Key]> };

/** What somebody else has changed leaves the record without something that it must have. */
class Incomplete extends Error {}

interface Save<Answer> {
  /** What the wait dialog says. */
  title: string;
  note?: string;
  send: () => Promise<Answer>;
  /** Whether the answer means that it was saved. */
  saved?: (answer: Answer) => boolean;
  /** Tells that the back end did not take it. */
  refused?: (answer: Answer) => void;
  /** Tells that the request failed, where the screen has words of its own for it. */
  failed?: (error: unknown) => void;
}

/**
 * What stands in a form, and what is wrong with it. It is saved once: from the accepted tap until a refusal or a
 * failure nothing can be sent again, and after a success never, because a new record would be made twice.
 *
 * Records are posted whole. With a `source`, a save lays what was changed here over the record as it is at that moment,
 * so that what somebody else has saved meanwhile stays.
 */
export class Form<Values extends object> {
  values: Values;
  marks: Marks<Values> = {};
  /** Refused tries so far: at each one the screen scrolls to the first mark. */
  attempts = 0;
  locked = false;
  /** What stands in it is stored: nothing would be lost with the page. */
  saved = false;
  /** The record as it came: whatever differs from it was changed here. */
  private loaded: Partial<Values>;
  /** What a person is at, or has changed since then, whatever it says by now: half a number may look like the old one. */
  private readonly touched = new Set<string>();
  /** The record as the last renewal has found it: what somebody was at by then is still to be shown. */
  private renewed: Partial<Values> = {};
  /** What went out since the last success: without an answer that anybody can read it may be stored. */
  private doubt: Partial<Values> = {};
  /** The record was found deleted. */
  private gone = false;
  private asking = false;
  /** Counts the looks at the stored record: only the latest tells how it is. */
  private looks = 0;

  constructor(
    values: Values,
    /** Names what can't be saved as it is. */
    private readonly check: (values: Values) => Marks<Values> = () => ({}),
    private readonly source?: Source<Values>,
  ) {
    this.values = values;
    this.loaded = { ...values };
    makeAutoObservable<
      this,
      'check' | 'source' | 'loaded' | 'touched' | 'renewed' | 'doubt' | 'gone' | 'asking' | 'looks'
    >(
      this,
      {
        values: observableShallow,
        marks: observableShallow,
        check: false,
        source: false,
        loaded: false,
        touched: false,
        renewed: false,
        doubt: false,
        gone: false,
        asking: false,
        looks: false,
      },
      { autoBind: true },
    );
  }

  /** Fills the form with a record that has arrived. */
  load(values: Partial<Values>): void {
    Object.assign(this.values, values);
    this.loaded = { ...this.loaded, ...values };
    for (const name of Object.keys(values)) this.touched.delete(name);
    this.renewed = {};
    this.marks = {};
  }

  /** Shows another record in place of the one that stood here. */
  fill(values: Values): void {
    this.looks += 1;
    this.values = values;
    this.loaded = { ...values };
    this.touched.clear();
    this.renewed = {};
    this.doubt = {};
    this.gone = false;
    this.marks = {};
  }

  private async catchUp(isOpen = false): Promise<void> {
    if (!this.source) return;
    this.looks += 1;
    const own = this.looks;
    const now = await this.source.read(this.doubt);
    if (own !== this.looks) return;
    this.gone = !now;
    if (!now) throw new RecordGone();
    this.join(now, isOpen);
  }

  /** Brings up to date whatever nobody has changed here; while it is being filled in, nothing that was touched. */
  private join(now: Partial<Values>, isOpen: boolean): void {
    const isTouched = (name: string) => this.touched.has(name);
    const stored = isOpen ? untouched(this.loaded, this.values, now, this.source, isTouched) : now;
    const before = settled(this.loaded, this.doubt, stored, this.source);
    runInAction(() => Object.assign(this.values, merged(before, this.values, stored, this.source)));
    this.loaded = { ...this.loaded, ...stored };
    this.renewed = isOpen ? now : {};
  }

  /** Whoever opens the form sees what is stored now. Nobody waits for it: a save looks again. */
  async renew(): Promise<void> {
    if (this.locked || this.source?.fresh) return;
    const stillHere = watchScene();
    await this.catchUp(true).catch((error) => {
      if (error instanceof RecordGone && stillHere()) reportFailure(error);
    });
  }

  /**
   * What was changed here of a field: as it came, and as it stands. Nothing when nobody has touched it. What is typed back
   * after a save without an answer is a change too.
   */
  changeOf<Key extends keyof Values>(key: Key): Change<Values[Key]> | undefined {
    const [before, mine] = [this.loaded[key], this.values[key]];
    return before === mine && (this.doubt[key] ?? mine) === mine ? undefined : { before, mine };
  }

  /**
   * Lays changes that were kept over the record as it is now, or over what stood here of a new one. Whatever was touched
   * since stays. `sent` is what had gone out without an answer.
   */
  restore(changes: Changes<Values>, sent: Partial<Values> = {}, isNew = false): void {
    const untouched = Object.entries(isNew ? sent : {}).map(([key, value]) => [key, { before: value, mine: value }]);
    const all: [string, Change][] = Object.entries({ ...Object.fromEntries(untouched), ...changes });
    const kept = all.filter(([key]) => !this.changeOf(key as keyof Values));
    const side = (value: (change: Change, key: string) => unknown) =>
      Object.fromEntries(kept.map(([key, change]) => [key, value(change, key)])) as Partial<Values>;
    const [before, mine] = [side((change) => change.before), side((change) => change.mine)];
    if (isNew) {
      Object.assign(this.loaded, before);
      Object.assign(this.values, mine);
    } else {
      const now = side((_, key) => this.values[key as keyof Values]);
      Object.assign(this.values, merged(settled(before, sent, now, this.source), mine, now, this.source));
    }
    this.doubt = sent;
  }

  /**
   * The cursor stands in a field, or what it holds is open in a window: from now on a renewal leaves it. An empty field
   * can still be filled in.
   */
  touch(key: keyof Values): void {
    if (this.values[key] !== '') this.touched.add(key as string);
  }

  /** It was left. If it is as it was, it shows what is stored by now: whatever is typed from then on is a change. */
  release(key: keyof Values): void {
    if (this.touched.delete(key as string)) this.join(this.renewed, true);
  }

  /** A change takes the field's mark away. */
  set<Key extends keyof Values>(key: Key, value: Values[Key]): void {
    if (this.values[key] !== value) this.touched.add(key as string);
    this.values[key] = value;
    delete this.marks[key];
  }

  private get wrong() {
    return Object.entries(this.check(this.values)).filter(([, mark]) => mark);
  }

  /** Marks all that is wrong. True when nothing is. */
  passes(): boolean {
    const marks = this.wrong;
    this.marks = Object.fromEntries(marks) as Marks<Values>;
    if (marks.length) this.attempts += 1;
    return marks.length === 0;
  }

  /** The answer when it was saved. Otherwise the form stays as it is, and can be sent again. */
  async save<Answer>({ title, note, send, saved = isDone, refused, failed = reportFailure }: Save<Answer>) {
    if (this.locked) return undefined;
    this.locked = true;
    toast.clear();
    try {
      const work = async () => {
        const wasRight = this.wrong.length === 0;
        await this.catchUp();
        if (wasRight && !this.passes()) throw new Incomplete();
        this.doubt = { ...this.values };
        return send();
      };
      const answer = await waiting(title, work, note);
      if (saved(answer)) {
        this.doubt = {};
        this.loaded = { ...this.values };
        this.touched.clear();
        runInAction(() => (this.saved = true));
        return answer;
      }
      this.unlock();
      refused?.(answer);
    } catch (error) {
      this.unlock();
      this.gone ||= error instanceof RecordGone;
      if (error instanceof RecordGone) reportFailure(error);
      else if (error instanceof Incomplete) this.tellMissing();
      else failed(error);
    }
    return undefined;
  }

  private tellMissing(): void {
    const said = Object.values(this.marks).find((mark) => typeof mark === 'string') as string | undefined;
    toast.warning('¡Otra persona cambió este registro!', said ?? 'Complete lo que falta y guarde de nuevo', 6000);
  }

  /** Only for a form that stays open after it was saved. */
  unlock(): void {
    runInAction(() => {
      this.locked = false;
      this.saved = false;
    });
  }

  /** Asks one question at a time, whatever is tapped meanwhile, and none while it is being saved. */
  async sure(title: string, message: string, action: string): Promise<boolean> {
    if (this.asking || this.locked) return false;
    this.asking = true;
    const sure = await ask(title, message, action);
    this.asking = false;
    return sure && !this.locked;
  }

  /** Whether what was changed in it may be lost. */
  mayLeave(title = '¿Está seguro de regresar?', action = 'Regresar'): Promise<boolean> {
    return this.sure(title, 'Si aun no ha guardado perderá los cambios realizados', action);
  }

  /** The list below may be an old one: the last save had no answer that anybody can read, or the record is deleted. */
  get inDoubt(): boolean {
    return this.gone || Object.keys(this.doubt).length > 0;
  }

  /** "Atras" and the device's back button. */
  async leave(record: Returned | undefined = this.inDoubt ? { refresh: 1 } : undefined): Promise<void> {
    if (await this.mayLeave()) router.back(record);
  }
}
