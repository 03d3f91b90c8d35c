import { makeAutoObservable, observableShallow } from 'mobx';
import { asList, asRecord, decimal, isSet, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { Choice } from '../../api/reference';
import { type FullSetting, getSettingByCompany, updateSetting } from '../../api/setting';
import { AppConfig, Edition } from '../../core/config';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { getQuantity } from '../../core/money';
import { router, watchScene } from '../../core/router';
import { storedCompanies } from '../../core/session';
import { isAmount, numericValue } from '../../core/typed';
import { ask, tell, toast } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';

interface Panel {
  company_index: number;
  setting: FullSetting;
  /** Its electronic documents are switched on. */
  bills: boolean;
  countries: Choice[];
}

export type PercentKey = 'percent_service_tax' | 'max_general_discount';

/** A percentage that can't be read would count as none at all in every sale. */
const unread = (percent: unknown): boolean => !isEmpty(percent) && !isAmount(String(percent));

const isEmpty = (value: unknown): boolean => value === null || value === undefined || value === '';

/** A percentage that was emptied is none: sales reckon with it. */
const settingOf = (values: FullSetting): FullSetting => ({
  ...values,
  percent_service_tax: isEmpty(values.percent_service_tax) ? 0 : values.percent_service_tax,
});

const LOSES_CHANGES = '¡Si no ha guardado podrá perder los cambios realizados!';

/** How a company sells: its whole record is changed here and sent back, what nobody here knows included. */
export class Settings {
  readonly panel: Load<Panel>;
  readonly form = new Form<FullSetting>(
    {} as FullSetting,
    (setting) => ({
      percent_service_tax: isSet(setting.apply_service_tax) && unread(setting.percent_service_tax),
      max_general_discount: unread(setting.max_general_discount),
    }),
    {
      fresh: true,
      read: async () => (await this.getSetting(this.company_index)).setting,
      amounts: ['percent_service_tax', 'max_general_discount'],
    },
  );
  picksCountry = false;
  /** What is being typed stays as it is typed; the back end's own numbers are shown tidily. */
  private typed: Partial<Record<PercentKey, string>> = {};
  private wanted: number;
  /** Last record that the back end has, of the company that the screen below sells for. */
  private known: FullSetting | null = null;
  /** Positions of the companies whose last save was no success: without a clear answer it may be stored. */
  private readonly doubts = new Set<number>();

  constructor(
    private readonly opened: number,
    /** A sale screen waits below and goes by what is saved here. */
    private readonly fromSale: boolean,
  ) {
    this.wanted = opened;
    this.panel = new Load(() => this.getSetting(this.wanted));
    makeAutoObservable<this, 'typed' | 'wanted' | 'known' | 'doubts' | 'opened' | 'fromSale'>(
      this,
      {
        panel: false,
        form: false,
        typed: observableShallow,
        wanted: false,
        known: false,
        doubts: false,
        opened: false,
        fromSale: false,
      },
      { autoBind: true },
    );
  }

  private async getSetting(company_index: number): Promise<Panel> {
    const answer = asRecord<Awaited<ReturnType<typeof getSettingByCompany>>>(
      await getSettingByCompany(storedCompanies()[company_index].id),
      'setting',
      'electronic_billing_data',
    );
    return {
      company_index,
      setting: asRecord<FullSetting>(answer.setting),
      bills: isSet(answer.electronic_billing_data.is_active),
      countries: asList<Choice>(answer.countries),
    };
  }

  async start(): Promise<void> {
    const panel = await this.panel.start();
    if (panel) this.show(panel);
  }

  private show({ company_index, setting }: Panel): void {
    this.form.fill({ ...setting });
    this.typed = {};
    if (company_index === this.opened) this.known = setting;
  }

  /** The company shown, and what was changed of it, stay until the other one's settings are there. */
  async selectCompany(position: number): Promise<void> {
    if ((position === this.company_index && this.ready) || this.form.locked) return;
    if (this.changed && !(await this.form.sure('¿Está seguro de cambiar de compañía?', LOSES_CHANGES, 'Cambiar')))
      return;
    this.wanted = position;
    await this.start();
    this.wanted = this.company_index;
  }

  private get changed(): boolean {
    const stored = this.panel.value?.setting;
    return !!stored && Object.entries(this.form.values).some(([key, value]) => String(value) !== String(stored[key]));
  }

  get company_index(): number {
    return this.panel.value?.company_index ?? this.opened;
  }

  get ready(): boolean {
    return this.panel.value !== null && !this.panel.loading;
  }

  get country(): string | undefined {
    const { country_id } = this.form.values;
    return this.panel.value?.countries.find(({ id }) => whole(id) === whole(country_id))?.name;
  }

  /** Only where no electronic documents are made: those name the seller's own company. */
  get sellsForOthers(): boolean {
    return AppConfig.COMPANY_TYPE_ID !== Edition.ONLINE_INVOICING && !this.panel.value?.bills;
  }

  isOn(key: string): boolean {
    return isSet(this.form.values[key]);
  }

  switch(key: string, on: boolean): void {
    this.form.set(key, on ? 1 : 0);
  }

  text(key: string): string {
    return String(this.form.values[key] ?? '');
  }

  setText(key: string, text: string): void {
    this.form.set(key, text);
  }

  percent(key: PercentKey): string {
    const value = this.form.values[key] as Value | null | undefined;
    const typed = this.typed[key];
    // Somebody else's may have come in its place.
    if (typed !== undefined && typed === String(value)) return typed;
    return isEmpty(value) ? '' : String(getQuantity(value as Value));
  }

  setPercentServiceTax(text: string): void {
    this.setPercent('percent_service_tax', numericValue(text));
  }

  setMaxGeneralDiscount(text: string): void {
    const typed = numericValue(text);
    if (typed === '' || typed === '.' || decimal(typed) <= 100) this.setPercent('max_general_discount', typed);
    else {
      toast.warning('¡Advertencia!', '¡No puede tener un descuento mayor al 100%!');
      this.setPercent('max_general_discount', '100', 100);
    }
  }

  private setPercent(key: PercentKey, text: string, value: Value = text): void {
    this.typed[key] = text;
    this.form.set(key, value);
  }

  async setTableGrid(on: boolean): Promise<void> {
    this.switch('show_table_grid', on);
    if (!on) return;
    const sure = await ask(
      '¿Esta seguro de usar el plano del salón?',
      'Para usar esta vista debe configurar el salon en el sistema web',
      'Aceptar',
    );
    if (!sure) this.switch('show_table_grid', false);
  }

  pickCountry(open: boolean): void {
    this.picksCountry = open;
  }

  setCountry({ id }: Choice): void {
    this.form.set('country_id', id);
  }

  async addChanges(): Promise<void> {
    const { form } = this;
    if (!this.ready || form.locked || !form.passes()) return;
    const company = storedCompanies()[this.company_index];
    const saved = await form.save({
      title: 'Guardando configuraciones',
      send: () => updateSetting(company.id, settingOf(form.values)),
      refused: () => toast.danger('¡Error al guardar la configuración!', 'Revisa tu conexión a internet'),
    });
    if (saved === undefined) {
      this.doubts.add(this.company_index);
      return;
    }
    this.doubts.delete(this.company_index);
    this.keep(this.company_index, settingOf(form.values));
    await tell('¡Configuración guardada con éxito!');
    await this.close();
  }

  /** What is stored: the sale screen sells by it, and choosers know the company's country. */
  private keep(company_index: number, setting: FullSetting): void {
    if (company_index === this.opened) this.known = setting;
    preferences.set({
      companies: storedCompanies().map((stored, position) =>
        position === company_index ? { ...stored, country_id: setting.country_id } : stored,
      ),
    });
  }

  async back(): Promise<void> {
    if (await this.form.sure('¿Está seguro de regresar?', LOSES_CHANGES, 'Regresar')) await this.close();
  }

  /**
   * The sale screen goes on with what the back end has of its own company, whatever was tried out here. After a save
   * without an answer it hears of that once it is known: nobody waits for it here.
   */
  private async close(): Promise<void> {
    const { fromSale, known, opened } = this;
    router.back(fromSale && known ? { refresh_setting: 1, setting: known } : undefined);
    const stillThere = watchScene();
    for (const company_index of this.doubts) {
      const panel = await this.getSetting(company_index).catch(() => null);
      if (!panel) continue;
      const { setting } = panel;
      this.keep(company_index, setting);
      if (fromSale && company_index === opened && stillThere()) router.refresh({ refresh_setting: 1, setting });
    }
  }
}
