import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { reportFailure } from '../../core/failure';
import { store } from '../store/store';
import type { Row } from '../store/tables';

/** The row of the device's own print dialog, which takes over when no receipt printer is in use. */
const PAGES = 0;

/** The printers that the device knows, and which of them prints the tickets. */
export class PrinterChoice {
  printers: Row<'printer'>[] | null = null;

  constructor() {
    makeAutoObservable(this, { printers: observableRef }, { autoBind: true });
  }

  async load(): Promise<void> {
    try {
      const printers = await store.all<Row<'printer'>>('SELECT * FROM printer WHERE id > 0');
      runInAction(() => (this.printers = printers));
    } catch (error) {
      reportFailure(error);
    }
  }

  /** At most one is in use. */
  async choose(id: number, on: boolean): Promise<void> {
    try {
      await store.run('UPDATE printer SET in_use = (id = ?)', [on ? id : PAGES]);
      await this.load();
    } catch (error) {
      reportFailure(error);
    }
  }
}
