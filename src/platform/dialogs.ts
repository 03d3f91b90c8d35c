import { makeAutoObservable, observableShallow } from 'mobx';

export interface Choice {
  label: string;
  kind?: 'main' | 'cancel' | 'danger';
}

interface Question {
  title: string;
  message: string;
  choices: Choice[];
  answer: (index: number) => void;
}

interface Wait {
  title: string;
  /** In place of "Espera por favor...". */
  note?: string;
}

type ToastKind = 'danger' | 'warning' | 'success';

export interface Toast {
  id: number;
  kind: ToastKind;
  title: string;
  text: string;
  /** It says something about the screen alone, and ends with it. */
  passing: boolean;
}

/** What lies over every screen: at most one question, one waiting box and one toast, the latest. */
class Dialogs {
  questions: Question[] = [];
  waits: Wait[] = [];
  toasts: Toast[] = [];
  private lastToast = 0;

  constructor() {
    makeAutoObservable<this, 'lastToast'>(
      this,
      { questions: observableShallow, waits: observableShallow, toasts: observableShallow, lastToast: false },
      { autoBind: true },
    );
  }

  get question(): Question | undefined {
    return this.questions[0];
  }

  get wait(): string | undefined {
    return this.waits.at(-1)?.title;
  }

  get waitNote(): string | undefined {
    return this.waits.at(-1)?.note;
  }

  ask(title: string, message: string, choices: Choice[]): Promise<number> {
    return new Promise((resolve) => {
      const question: Question = {
        title,
        message,
        choices,
        answer: (index) => {
          if (this.close(question)) resolve(index);
        },
      };
      this.questions.push(question);
    });
  }

  /** False when it was closed already: the second tap of a double tap answers nothing. */
  private close(question: Question): boolean {
    const position = this.questions.indexOf(question);
    if (position < 0) return false;
    this.questions.splice(position, 1);
    return true;
  }

  startWait(wait: Wait): () => void {
    this.waits.push(wait);
    return () => this.endWait(wait);
  }

  private endWait(wait: Wait): void {
    const position = this.waits.indexOf(wait);
    if (position >= 0) this.waits.splice(position, 1);
  }

  show(kind: ToastKind, title: string, text: string, duration: number, passing = false): void {
    this.lastToast += 1;
    const toast = { id: this.lastToast, kind, title, text, passing };
    this.toasts = [toast];
    setTimeout(() => this.hide(toast.id), duration);
  }

  hide(id: number): void {
    if (this.toasts.some((toast) => toast.id === id)) this.toasts = this.toasts.filter((toast) => toast.id !== id);
  }

  hideAll(): void {
    this.toasts = [];
  }

  hidePassing(): void {
    if (this.toasts.some(({ passing }) => passing)) this.toasts = this.toasts.filter(({ passing }) => !passing);
  }
}

export const dialogs = new Dialogs();

/** Two buttons; a tap outside does nothing. True when the action was chosen. */
export async function ask(title: string, message: string, action: string, cancel = 'Cancelar'): Promise<boolean> {
  return (await dialogs.ask(title, message, [{ label: cancel, kind: 'cancel' }, { label: action }])) === 1;
}

export async function tell(title: string, message = '', button = 'Aceptar'): Promise<void> {
  await dialogs.ask(title, message, [{ label: button }]);
}

/** Any number of buttons; the position of the chosen one. */
export function choose(title: string, message: string, choices: Choice[]): Promise<number> {
  return dialogs.ask(title, message, choices);
}

/**
 * The screen takes no tap until the work ends, well or badly: what is billed or sent is what stood there at the tap that
 * began it. The title and its note, "Espera por favor..." without one, are seen only when that takes a moment.
 */
export async function waiting<T>(title: string, work: () => Promise<T>, note?: string): Promise<T> {
  const end = dialogs.startWait({ title, note });
  try {
    return await work();
  } finally {
    end();
  }
}

export const toast = {
  /** What was told of an attempt no longer counts when the next one begins. */
  clear: () => dialogs.hideAll(),
  /** Ends what was noted about a screen or a window that closes. */
  leave: () => dialogs.hidePassing(),
  /** About the screen alone, such as the end of its list. */
  note: (title: string, text = '') => dialogs.show('warning', title, text, 3000, true),
  danger: (title: string, text = '', duration = 3000) => dialogs.show('danger', title, text, duration),
  warning: (title: string, text = '', duration = 3000) => dialogs.show('warning', title, text, duration),
  success: (title: string, text = '', duration = 3000) => dialogs.show('success', title, text, duration),
};
