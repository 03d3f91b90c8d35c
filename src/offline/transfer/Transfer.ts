import { makeAutoObservable } from 'mobx';
import { tokenRefused } from '../../api/refusedToken';
import { ConnectionError } from '../../api/request';
import { steadyTime } from '../../core/clock';
import { isFull } from '../../platform/database';
import { choose } from '../../platform/dialogs';

export interface Step {
  /** What is said to be missing when it fails. */
  name: string;
  /** Tells how much of it is done, from 0 to 1. */
  work: (tell: (share: number) => void) => Promise<void>;
}

/** Another try alone would change nothing: the transfer ends, and this is told. */
export class Refused extends Error {
  constructor(
    readonly title: string,
    readonly text = 'Intente nuevamente',
  ) {
    super(title);
  }
}

/** A request that was given up may still be worked on: what isn't there until then will not come any more. */
const SETTLED = 2 * 60_000;
const START = steadyTime();
/** When things were sent since then. */
const sent = new Map<string, number>();

/** The date is for later runs of the app. */
export function noteSent(what: string): number {
  sent.set(what, steadyTime());
  return Date.now();
}

/** Whether something without an answer may still arrive. A clock that was put back doesn't make it any younger. */
export function mayArrive(what: string, date: number): boolean {
  const here = sent.get(what);
  if (here !== undefined) return steadyTime() - here < SETTLED;
  return Date.now() - date < SETTLED && steadyTime() - START < SETTLED;
}

/** What a person is told when a transfer fails. */
export const reasonOf = (error: unknown): [title: string, text: string] => {
  if (error instanceof ConnectionError) return ['¡Error de conexión!', 'Se ha perdido la conexión a internet'];
  if (isFull(error)) return ['¡No hay espacio en el dispositivo!', 'Libere espacio y continúe'];
  return ['¡Ha sucedido un error inesperado!', 'Intente nuevamente'];
};

/** Data on its way between the back end and this device, with its progress. One at a time. */
export class Transfer {
  title = '';
  note = '';
  /** From 0 to 1. */
  share = 0;
  running = false;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Does the steps in order. One that fails is told and begun again, until it is done or the person gives up. */
  async run(title: string, steps: readonly Step[]): Promise<boolean> {
    if (this.running) return false;
    this.begin(title);
    try {
      for (const [position, step] of steps.entries()) {
        const tell = (share: number) => this.tell((position + share) / steps.length);
        while (!(await this.passes(step, tell))) {
          if (!this.running) return false;
        }
        tell(1);
      }
      return true;
    } finally {
      this.end();
    }
  }

  begin(title: string, note = 'Espera por favor...'): void {
    this.title = title;
    this.note = note;
    this.share = 0;
    this.running = true;
  }

  tell(share: number): void {
    this.share = share;
  }

  end(): void {
    this.running = false;
  }

  private async passes({ name, work }: Step, tell: (share: number) => void): Promise<boolean> {
    try {
      await work(tell);
      return true;
    } catch (error) {
      if (error instanceof Refused) throw error;
      // The panel over every scene tells that the session is over; trying again would change nothing.
      if (tokenRefused()) {
        this.end();
        return false;
      }
      const [title, text] = reasonOf(error);
      const again = await choose(title, `${text}\nFalta: ${name}. ¿Intentar de nuevo?`, [
        { label: 'Cancelar', kind: 'cancel' },
        { label: 'Aceptar' },
      ]);
      if (again !== 1) this.end();
      return false;
    }
  }
}
