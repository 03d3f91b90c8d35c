import { makeAutoObservable, runInAction } from 'mobx';
import { asRecord, UnexpectedAnswer } from '../../api/answers';
import { ConnectionError } from '../../api/request';
import { addMeasure, type MeasureState } from '../../api/water';
import { sleep } from '../../core/dates';
import { reportFailure } from '../../core/failure';
import { namesIn } from '../../core/text';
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
    toast.clear();
    this.state = 'running';
    this.progress = 0;
    const sending = new Sending(company_id);
    let ended = false;
    try {
      const queue = (await getReadingRows(zone_id)).filter(waits).reverse();
      await sending.run(queue, () => this.count(queue.length));
      ended = sending.left.length === 0 && sending.empty.length === 0;
    } finally {
      runInAction(() => (this.state = ended ? 'done' : 'idle'));
    }
    if (ended) void this.hide();
    else tellLeft(sending);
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

const metersOf = (readings: readonly ReadingRow[]): string =>
  namesIn([...new Set(readings.map((one) => one.meter_number))]);

function tellLeft({ left, empty, failure }: Sending): void {
  const count = left.length === 1 ? 'Una lectura no se ha guardado' : `${left.length} lecturas no se han guardado`;
  const told = [
    left.length > 0 && `${count}: ${metersOf(left)}`,
    empty.length > 0 && `Monto en 0, verificar medición: ${metersOf(empty)}`,
  ];
  const text = told.filter(Boolean).join('\n');
  if (failure) reportFailure(failure, text);
  else if (left.length > 0) toast.danger('¡Error al guardar!', text, 6000);
  else toast.warning('¡Advertencia!', text, 6000);
}

class Sending {
  /** The back end doesn't have them. */
  left: readonly ReadingRow[] = [];
  /** It has stored nothing of these either: they say the same as the reading before. */
  readonly empty: ReadingRow[] = [];
  /** Why a reading did not arrive. */
  failure: unknown;
  private failedInARow = 0;

  constructor(private readonly company_id: number) {}

  /** A meter may have a reading of an earlier round too: that must arrive before its next one. */
  async run(readings: readonly ReadingRow[], onAnswer: () => void): Promise<void> {
    this.left = readings;
    const numbers = [...new Set(readings.map(({ meter_number }) => meter_number))];
    const sendOn = async () => {
      while (this.failedInARow < AT_ONCE) {
        const number = numbers.shift();
        if (number === undefined) return;
        for (const reading of readings.filter(({ meter_number }) => meter_number === number)) {
          const answered = await this.send(reading);
          if (answered !== undefined) onAnswer();
          if (answered === undefined || answered === Sync.REFUSED) break;
        }
      }
    };
    await Promise.all(Array.from({ length: AT_ONCE }, sendOn));
  }

  /** What the back end says of it; nothing without a clear answer. */
  private async send(reading: ReadingRow): Promise<number | undefined> {
    const { zone_id, meter_number, measure, date, observation } = reading;
    try {
      const isFirst = await noteSending(reading);
      const answer = await addMeasure(zone_id, meter_number, this.company_id, measure, date, observation ?? '');
      const state = STATES[String(asRecord<{ state: MeasureState }>(answer, 'state').state) as MeasureState];
      if (state === undefined) throw new UnexpectedAnswer('unknown state');
      const written = await updateSync(reading, state, isFirst);
      if (written !== Sync.REFUSED) this.left = this.left.filter((one) => one !== reading);
      if (written === Sync.ZERO) this.empty.push(reading);
      this.failedInARow = 0;
      return state;
    } catch (error) {
      this.failure = error;
      if (error instanceof ConnectionError) this.failedInARow += 1;
      return undefined;
    }
  }
}

export const upload = new Upload();
