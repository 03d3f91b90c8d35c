import { makeAutoObservable, observableRef } from 'mobx';
import { addFirebaseNotificationToken } from '../api/home';
import type { Company } from '../api/session';
import { AppConfig, Edition } from '../core/config';
import { type FailureText, failureText } from '../core/failure';
import { router } from '../core/router';
import { getPermission, renewDaily, signOut, storedCompanies } from '../core/session';
import { demandUpdate, versionState } from '../core/versionCheck';
import { clearCache, pushToken } from '../platform/push';
import { Menu } from './menu/Menu';

const NO_COMPANY: FailureText = ['¡No tiene compañías asignadas!', 'Solicite al administrador que le asigne una'];

/** Whose home is the way from meter to meter, mostly without a signal. */
export const readsMeters = (): boolean =>
  AppConfig.COMPANY_TYPE_ID === Edition.WATER_UTILITY && getPermission('seemeasure');

/** What every opening of home checks before anybody works, and which company home shows. */
export class Home {
  loading = true;
  failure?: FailureText = undefined;
  companyIndex = 0;
  readonly menu = new Menu(() => this.company);
  /** "Menu" was tapped too early. */
  private menuWanted = false;

  constructor() {
    makeAutoObservable<this, 'menuWanted'>(
      this,
      { failure: observableRef, menu: false, menuWanted: false },
      { autoBind: true },
    );
  }

  get company(): Company | undefined {
    return storedCompanies()[this.companyIndex];
  }

  /** What stands in the way of working. */
  get trouble(): FailureText | undefined {
    return this.failure ?? (this.company ? undefined : NO_COMPANY);
  }

  selectCompany(index: number): void {
    this.companyIndex = index;
  }

  /**
   * It opens as soon as home knows that this version may work, or that nobody can say: the way to sell without a
   * connection is in it.
   */
  showMenu(): void {
    this.menuWanted = this.loading;
    if (this.loading) return;
    this.menu.show();
    // A tablet that is never switched off gets its daily token here; the next try may do better.
    renewDaily().catch(() => undefined);
  }

  start(): Promise<void> {
    void registerDevice();
    clearCache();
    return this.check();
  }

  async check(): Promise<void> {
    // Readers go on meanwhile, and also when nobody answers: an old version is still told to stop.
    this.loading = !readsMeters();
    this.failure = undefined;
    try {
      if ((await versionState()) !== 1) {
        // An old version does no more: whoever comes back from the store finds the same way out.
        while (true) await demandUpdate();
      }
      await renewDaily();
      this.finish();
    } catch (error) {
      this.finish(readsMeters() ? undefined : failureText(error));
    }
  }

  private finish(failure?: FailureText): void {
    this.failure = failure;
    this.loading = false;
    // Without another renewal of the token: the check has just made one, or failed to.
    if (this.menuWanted) this.menu.show();
    this.menuWanted = false;
  }

  async signOut(): Promise<void> {
    await signOut();
    router.replace('authtype');
  }
}

async function registerDevice(): Promise<void> {
  try {
    const token = await pushToken();
    if (token) await addFirebaseNotificationToken(1, AppConfig.COMPANY_TYPE_ID, 0, token);
  } catch {
    // Messages reach the device after the next start.
  }
}
