import { makeAutoObservable, runInAction } from 'mobx';
import { refreshProductPos } from '../../api/pos';
import { offerNewStore } from '../../core/deviceStore';
import { reportFailure } from '../../core/failure';
import { router } from '../../core/router';
import { isBroken, isInUse, isPrivate } from '../../platform/database';
import { ask, tell, toast } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { PATIENCE, within } from '../../platform/patience';
import { downloadStore } from '../store/download';
import { refreshStore } from '../store/refresh';
import { OFFLINE_TABLES, openStore, store } from '../store/store';
import { Transfer } from '../transfer/Transfer';

/** From the tap in the menu until there is a store to sell from. */
export class Opening {
  readonly transfer = new Transfer();
  state: 'opening' | 'failed' | 'private' | 'tutorial' | 'downloading' | 'ready' = 'opening';
  /** Of the tutorial, from 0. */
  step = 0;

  constructor(private readonly company_id: number) {
    makeAutoObservable<this, 'company_id'>(this, { transfer: false, company_id: false }, { autoBind: true });
  }

  /** Only a store that is not there, or not complete, is downloaded: any other trouble keeps it as it is. */
  async open(): Promise<void> {
    this.enter('opening');
    // It may have been found out while something was sold. Who declines can still upload what is readable.
    const { broken } = store;
    try {
      if (broken && (await offerNewStore(OFFLINE_TABLES))) this.enter('tutorial');
      else await this.enterStore();
    } catch (error) {
      this.enter(isPrivate(error) ? 'private' : 'failed');
      if (isPrivate(error)) return;
      if (isInUse(error)) {
        toast.danger('¡Ya está facturando sin conexión en otra ventana!', 'Ciérrela e intente nuevamente');
      } else if (broken || !isBroken(error)) reportFailure(error);
      else await this.open();
    }
  }

  private async enterStore(): Promise<void> {
    if (!(await openStore())) this.enter('tutorial');
    else if (await this.completeCompany()) this.enter('ready');
    else this.leave();
  }

  private holds(table: 'company_download' | 'product_company'): Promise<unknown> {
    return store.first(`SELECT 1 FROM ${table} WHERE company_id = ?`, [this.company_id]);
  }

  /** The store may have been made before the company had any. A line that hangs holds up nobody who sells without them. */
  private async hasProducts(): Promise<boolean> {
    return !!(await within(PATIENCE, refreshProductPos(this.company_id)))?.products?.length;
  }

  /**
   * The person works for this company only since after the download, or its own was cut: not all of it is here. False
   * while that is so.
   */
  private async completeCompany(): Promise<boolean> {
    if (await this.holds('company_download')) {
      if (network.online && !(await this.holds('product_company')) && (await this.hasProducts()))
        await refreshStore('products', this.transfer);
      return true;
    }
    const wanted = await ask(
      '¡Esta compañía no tiene datos en el dispositivo!',
      'Se debe de tener una conexión a internet para descargarlos. Esto puede tardar varios minutos',
      'Descargar',
    );
    if (!wanted) return false;
    for (const group of ['settings', 'currencies', 'clients', 'products'] as const) {
      if (!(await refreshStore(group, this.transfer))) return false;
    }
    await store.run('INSERT INTO company_download (company_id) VALUES (?)', [this.company_id]);
    return true;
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
