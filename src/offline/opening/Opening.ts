import { makeAutoObservable, runInAction } from 'mobx';
import { reportFailure } from '../../core/failure';
import { router } from '../../core/router';
import { tell } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { downloadStore } from '../store/download';
import { openStore } from '../store/store';
import { Transfer } from '../transfer/Transfer';

/** From the tap in the menu until there is a store to sell from. */
export class Opening {
  readonly transfer = new Transfer();
  state: 'opening' | 'failed' | 'tutorial' | 'downloading' | 'ready' = 'opening';
  /** Of the tutorial, from 0. */
  step = 0;

  constructor() {
    makeAutoObservable(this, { transfer: false }, { autoBind: true });
  }

  /** Only a store that is not there, or not complete, is downloaded: any other trouble keeps it as it is. */
  async open(): Promise<void> {
    this.enter('opening');
    try {
      this.enter((await openStore()) ? 'ready' : 'tutorial');
    } catch (error) {
      this.enter('failed');
      reportFailure(error);
    }
  }

  private enter(state: Opening['state']): void {
    runInAction(() => (this.state = state));
    // Without a connection a browser could no longer fetch them.
    if (state === 'ready') router.preload('salesOffline', 'salesDetail');
  }

  turn(steps: 1 | -1): void {
    this.step += steps;
  }

  leave(): void {
    router.replace('home');
  }

  async download(): Promise<void> {
    if (this.state !== 'tutorial') return;
    if (!network.online) {
      await tell('¡Sin conexión a internet!', 'Debes de tener conexión a internet para continuar');
      this.leave();
      return;
    }
    this.enter('downloading');
    if (await downloadStore(this.transfer)) this.enter('ready');
    else this.leave();
  }
}
