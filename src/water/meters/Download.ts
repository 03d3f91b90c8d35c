import { makeAutoObservable, runInAction } from 'mobx';
import { refuseReport, whole } from '../../api/answers';
import { getClientByZone, type ZoneOfSubscribers } from '../../api/water';
import { sleep } from '../../core/dates';
import { reportFailure } from '../../core/failure';
import { ask, tell, toast } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { replaceSubscribers } from './store';
import { tellStoreTrouble } from './trouble';
import { upload } from './Upload';

const SHOWN = 3000;
/** Nobody says beforehand how long the answer is: after so many bytes half of its way is shown. */
const HALF = 500_000;
/** The answer's part of the whole way. */
const ANSWER = 0.8;

/** Brings the zones of the reader, with their subscribers, onto the device. */
export class Download {
  open = false;
  /** From 0 to 1. */
  progress = 0;

  constructor(private readonly onReady: () => void) {
    makeAutoObservable<this, 'onReady'>(this, { onReady: false }, { autoBind: true });
  }

  async getClient(): Promise<void> {
    if (this.open || upload.refuses()) return;
    const sure = await ask(
      '¿Esta seguro de descargar la información de los abonados?',
      'Al descargar la información de los abonados puede perder las lecturas anteriores si estas no se ha actualizado',
      'Descargar',
    );
    if (!sure) return;
    if (!network.online) {
      return tell('¡No tiene conexión a internet!', 'Debe de tener conexión a internet para descargar la información');
    }
    toast.clear();
    this.tell(0);
    runInAction(() => (this.open = true));
    const ready = await this.fetch();
    if (ready) {
      this.onReady();
      await sleep(SHOWN);
    }
    runInAction(() => (this.open = false));
  }

  private tell(progress: number): void {
    this.progress = progress;
  }

  /** Nothing on the device changes before all of the answer is there. */
  private async fetch(): Promise<boolean> {
    let zones: ZoneOfSubscribers[] = [];
    try {
      const answer = await getClientByZone((bytes) => this.tell((ANSWER * bytes) / (bytes + HALF)));
      if (whole(answer) === 0) {
        toast.danger('¡Error de conexión!', 'Intente nuevamente');
        return false;
      }
      // Whatever names no zones says that there are none, unless it tells of an error.
      if (!Array.isArray(answer)) refuseReport(answer);
      else if (answer.every((zone) => whole(zone?.id))) zones = answer;
    } catch (error) {
      reportFailure(error);
      return false;
    }
    if (zones.length === 0) {
      void tell('¡No tiene zonas asignadas!', 'No tiene zonas asignadas para realizar lecturas');
      return false;
    }
    try {
      await replaceSubscribers(zones, (share) => this.tell(ANSWER + (1 - ANSWER) * share * 0.99));
    } catch (error) {
      void tellStoreTrouble(error);
      return false;
    }
    this.tell(1);
    return true;
  }
}
