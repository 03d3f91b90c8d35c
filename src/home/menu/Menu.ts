import { makeAutoObservable, runInAction } from 'mobx';
import { getCashStatus } from '../../api/cash';
import type { Company } from '../../api/session';
import { CompanyChoice } from '../../core/CompanyChoice';
import { AppConfig, Edition } from '../../core/config';
import { checkRegister, offerClosing } from '../../core/registerCheck';
import { router } from '../../core/router';
import { getPermission, signOut } from '../../core/session';
import { passesUnsentSales } from '../../core/unsentSales';
import { ask } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { directEntries, type MenuEntry, type MenuSection, menuSections, type Viewer } from './menuSections';

/** The side menu: where a person starts every task. */
export class Menu {
  visible = false;
  /** Title of the open section; at most one is open. */
  openSection?: string = undefined;
  /** "Facturar" shows its two ways, with and without a connection. */
  showsWaysToSell = false;
  askingRegister = false;
  readonly companies = new CompanyChoice();

  constructor(private readonly chosenCompany: () => Company | undefined) {
    makeAutoObservable<this, 'chosenCompany'>(this, { companies: false, chosenCompany: false }, { autoBind: true });
  }

  get connected(): boolean {
    return network.online;
  }

  private get viewer(): Viewer {
    return { edition: AppConfig.COMPANY_TYPE_ID, company: this.chosenCompany(), can: getPermission };
  }

  get sections(): MenuSection[] {
    return menuSections(this.viewer);
  }

  get directEntries(): MenuEntry[] {
    return directEntries(this.viewer);
  }

  get sells(): boolean {
    return !!this.chosenCompany() && getPermission('seepossale');
  }

  get sellsOffline(): boolean {
    return getPermission('seeoffline');
  }

  get keepsRegister(): boolean {
    return !!this.chosenCompany() && getPermission('seecash') && AppConfig.COMPANY_TYPE_ID !== Edition.ONLINE_INVOICING;
  }

  show(): void {
    this.visible = true;
  }

  /** The way to the sale screen is the same every time: a habitual tap on "Facturar" must not fold it away. */
  close(): void {
    this.visible = false;
    this.showsWaysToSell = false;
  }

  toggleSection(title: string): void {
    this.openSection = this.openSection === title ? undefined : title;
    // Whoever looks for the entry doesn't wait for the screen's code after the tap.
    const entries = this.sections.find((section) => section.title === this.openSection)?.entries ?? [];
    router.preload(...entries.flatMap(({ scene }) => scene ?? []));
    this.showsWaysToSell = false;
  }

  open(entry: MenuEntry): void {
    if (!entry.scene) return;
    // Home goes with the menu in it, and is made anew on the way back.
    if (!entry.replaces) this.close();
    router.follow(entry, entry.replaces ? 'replace' : 'open');
  }

  openProfile(): void {
    this.close();
    router.open('profile');
  }

  /** Sells at once, or asks how when the person may also sell without a connection. */
  sell(): void {
    if (this.sellsOffline) this.showsWaysToSell = !this.showsWaysToSell;
    else void this.sellOnline();
  }

  async sellOnline(): Promise<void> {
    if (!this.connected) return;
    const company = await this.companies.ask();
    if (!company) return;
    this.close();
    router.open('pos', { company });
  }

  async sellOffline(): Promise<void> {
    const company = await this.companies.ask();
    if (company) router.replace('offline', { company });
  }

  /** Opens or closes the register, whichever it needs. */
  async openRegister(): Promise<void> {
    if (!this.connected || this.askingRegister) return;
    this.askingRegister = true;
    const company = await this.companies.ask();
    if (!company) return this.stopAsking();
    const status = getCashStatus(company.id).finally(this.stopAsking);
    const open = await checkRegister(status, company, { question: '¿Desea crear caja?', onLeave: this.close });
    if (open) await offerClosing(company, this.close);
  }

  private stopAsking(): void {
    runInAction(() => {
      this.askingRegister = false;
    });
  }

  async signOut(): Promise<void> {
    if (!this.connected) return;
    if (!(await ask('¿Está seguro que desea cerrar sesión?', '', 'Cerrar Sesión'))) return;
    const leaves = await passesUnsentSales('Cerrar Sesión');
    this.close();
    if (!leaves) return;
    await signOut();
    router.replace(AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING ? 'login' : 'authtype');
  }
}
