import { makeAutoObservable, observableShallow, runInAction } from 'mobx';
import { isDone } from '../api/answers';
import { ask, toast, waiting } from '../platform/dialogs';
import { reportFailure } from './failure';
import { router } from './router';
import type { Returned } from './scenes';

/** What is wrong with a field: a text says it, `true` only marks it. */
export type Marks<Values> = Partial<Record<keyof Values, string | boolean>>;

interface Save<Answer> {
  /** What the wait dialog says. */
  title: string;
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
 */
export class Form<Values extends object> {
  values: Values;
  marks: Marks<Values> = {};
  /** Refused tries so far: at each one the screen scrolls to the first mark. */
  attempts = 0;
  locked = false;

  constructor(
    values: Values,
    /** Names what can't be saved as it is. */
    private readonly check: (values: Values) => Marks<Values> = () => ({}),
  ) {
    this.values = values;
    makeAutoObservable<this, 'check'>(
      this,
      { values: observableShallow, marks: observableShallow, check: false },
      { autoBind: true },
    );
  }

  /** Fills the form with a record that has arrived. */
  load(values: Partial<Values>): void {
    Object.assign(this.values, values);
    this.marks = {};
  }

  /** A change takes the field's mark away. */
  set<Key extends keyof Values>(key: Key, value: Values[Key]): void {
    this.values[key] = value;
    delete this.marks[key];
  }

  /** Marks all that is wrong. True when nothing is. */
  passes(): boolean {
    const marks = Object.entries(this.check(this.values)).filter(([, mark]) => mark);
    this.marks = Object.fromEntries(marks) as Marks<Values>;
    if (marks.length) this.attempts += 1;
    return marks.length === 0;
  }

  /** The answer when it was saved. Otherwise the form stays as it is, and can be sent again. */
  async save<Answer>({ title, send, saved = isDone, refused, failed = reportFailure }: Save<Answer>) {
    if (this.locked) return undefined;
    this.locked = true;
    toast.clear();
    try {
      const answer = await waiting(title, send);
      if (saved(answer)) return answer;
      this.unlock();
      refused?.(answer);
    } catch (error) {
      this.unlock();
      failed(error);
    }
    return undefined;
  }

  /** Only for a form that stays open after it was saved. */
  unlock(): void {
    runInAction(() => (this.locked = false));
  }

  /** Never while it is being saved, and otherwise only after a question. */
  async mayLeave(title = '¿Está seguro de regresar?', action = 'Regresar'): Promise<boolean> {
    if (this.locked) return false;
    const sure = await ask(title, 'Si aun no ha guardado perderá los cambios realizados', action);
    return sure && !this.locked;
  }

  /** "Atras" and the device's back button. */
  async leave(record?: Returned): Promise<void> {
    if (await this.mayLeave()) router.back(record);
  }
}
