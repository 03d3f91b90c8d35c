import { makeAutoObservable, runInAction } from 'mobx';
import { asRecord, UnexpectedAnswer } from '../../api/answers';
import { ConnectionError } from '../../api/request';
import { addMeasure, type MeasureState } from '../../api/water';
import { sleep } from '../../core/dates';
import { reportFailure } from '../../core/failure';
import { toast } from '../../platform/dialogs';
import { getReadingRows, noteSending, type ReadingRow, Sync, updateSync } from './store';

const STATES: Record<MeasureState, number> = {
  '0': Sync.REFUSED,
  '1': Sync.SAVED,
  exist_a_register: Sync.EXISTS,
  amount_is_zero: Sync.ZERO,
};

/** On their way at the same time; when so many fail one after the other, the line is dead. */
const AT_ONCE = 4;
const SHOWN = 3000;

/** Still to be sent, or once more. */
export const waits = ({ is_sync }: ReadingRow): boolean => is_sync === Sync.WAITS || is_sync === Sync.REFUSED;

/** Brings readings to the back end. It goes on when the screen that began it has closed. */
class Upload {
  state: 'idle' | 'running' | 'done' = 'idle';
  /** From 0 to 1. */
  progress = 0;
  /** Answers that were written down. */
  written = 0;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Nothing that was read may change while it is on its way, which is told. */
  refuses(): boolean {
    if (this.state === 'running') toast.warning('¡Las lecturas se están actualizando!', 'Espere a que termine');
    return this.state === 'running';
  }

  /** Sends what waits in a zone. */
  async run(zone_id: number, company_id: number): Promise<void> {
    if (this.refuses()) return;
    this.state = 'running';
    this.progress = 0;
    const sending = new Sending(company_id);
    let missing = 0;
    try {
      // The oldest first: a meter may have one of an earlier month, which must arrive before its next one.
      const queue = (await getReadingRows(zone_id)).filter(waits).reverse();
      missing = queue.length;
      const isSecond = ({ meter_number }: ReadingRow, position: number) =>
        queue.findIndex((other) => other.meter_number === meter_number) < position;
      const onAnswer = () => this.count(queue.length);
      await sending.run(
        queue.filter((one, position) => !isSecond(one, position)),
        onAnswer,
      );
      await sending.run(queue.filter(isSecond), onAnswer);
      missing -= sending.saved;
    } finally {
      runInAction(() => (this.state = missing ? 'idle' : 'done'));
    }
    if (missing) tellMissing(missing, sending.failure);
    else void this.hide();
  }

  private count(all: number): void {
    this.written += 1;
    this.progress += 1 / all;
  }

  private async hide(): Promise<void> {
    await sleep(SHOWN);
    if (this.state === 'done') runInAction(() => (this.state = 'idle'));
  }
}

function tellMissing(missing: number, failure: unknown): void {
  const advice = missing === 1 ? 'Una lectura no se ha guardado' : `${missing} lecturas no se han guardado`;
  if (failure) reportFailure(failure, advice);
  else toast.danger('¡Error al guardar!', advice);
}

class Sending {
  saved = 0;
  /** Why a reading did not arrive. */
  failure: unknown;
  private failedInARow = 0;

  constructor(private readonly company_id: number) {}

  async run(readings: readonly ReadingRow[], onAnswer: () => void): Promise<void> {
    const left = [...readings];
    const sendOn = async () => {
      while (this.failedInARow < AT_ONCE) {
        const next = left.shift();
        if (!next) return;
        if (await this.send(next)) onAnswer();
      }
    };
    await Promise.all(Array.from({ length: AT_ONCE }, sendOn));
  }

  /** True when there was a clear answer. */
  private async send(reading: ReadingRow): Promise<boolean> {
    const { zone_id, meter_number, measure, date, observation } = reading;
    try {
      await noteSending(reading);
      const answer = await addMeasure(zone_id, meter_number, this.company_id, measure, date, observation ?? '');
      const state = STATES[String(asRecord<{ state: MeasureState }>(answer, 'state').state) as MeasureState];
      if (state === undefined) throw new UnexpectedAnswer('unknown state');
      if ((await updateSync(reading, state)) !== Sync.REFUSED) this.saved += 1;
      this.failedInARow = 0;
      return true;
    } catch (error) {
      this.failure = error;
      if (error instanceof ConnectionError) this.failedInARow += 1;
      return false;
    }
  }
}

export const upload = new Upload();
