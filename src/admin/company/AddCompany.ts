/*
 * Holds the state behind the form that makes or edits a company. The constructor fills the form
 * from the record, or from blanks, and the list of types adds the chosen type once it has loaded.
 * The form keeps that type as a position in the list, while the back end deals in ids, so it is
 * translated on reading and again on sending. Saving checks the fields, sends them through one
 * Attempt, keeps the returned companies in the preferences and goes back to the list.
 */
import { makeAutoObservable } from 'mobx';
import { asList, isDone } from '../../api/answers';
import { addCompany, getCompanies } from '../../api/company';
import { type Choice, getCompanyType } from '../../api/reference';
import type { Company as CompanyRecord } from '../../api/session';
import { Attempt } from '../../core/Attempt';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { searched } from '../../core/listed';
import { isAlike } from '../../core/merged';
import { Photo } from '../../core/Photo';
import { positionOf } from '../../core/positions';
import { router } from '../../core/router';
import { validateEmail } from '../../core/text';
import { tell, toast } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import { renewOwn } from '../people/ownRecord';
import { Company, company } from './words';

/**
 * Its keys decide which texts are read from a record and sent, and their order is the order in the
 * body. A new text field starts here.
 */
const EMPTY = {
  name: '',
  trade_name: '',
  ced_juridical: '',
  main_phone: '',
  second_phone: '',
  cell_phone: '',
  email: '',
  address: '',
  company_web: '',
  social_reason: '',
  trade_number: '',
  invoice_prefix: '',
  invoice: '1',
  invoice_legend: '',
};

type Texts = typeof EMPTY;

/** The record has some texts under other names than the back end takes them. */
const READ_AS: Partial<Record<keyof Texts, keyof CompanyRecord>> = {
  trade_name: 'short_name',
  company_web: 'website',
  social_reason: 'social_reazon',
};

/**
 * Goes by the form's keys: company_web, for one, is read from the record's website. A missing or
 * null value becomes an empty text, and a number becomes its digits.
 */
const textsOf = (record: CompanyRecord): Texts =>
  Object.fromEntries(
    Object.keys(EMPTY).map((key) => [
      key,
      String(record[READ_AS[key as keyof Texts] ?? (key as keyof CompanyRecord)] ?? ''),
    ]),
  ) as Texts;

interface Values extends Texts {
  /** Position in the list of types. */
  company_type: number | null;
}

/**
 * The tab with all the fields that are checked.
 */
const GENERAL = 0;

/** Makes a company, or corrects one. */
export class AddCompany {
  readonly form: Form<Values>;
  readonly photo: Photo;
  readonly types: Load<Choice[]>;
  tab_index = GENERAL;
  /**
   * One for the screen's whole life, so that a repeated save goes through the same attempt.
   */
  private readonly record = new Attempt();

  constructor(readonly company: CompanyRecord | null) {
    this.photo = new Photo(company?.photo_url);
    // The second argument marks what is wrong: true for a blank name or an unchosen type. An email
    // may be left blank, but what is written must be valid.
    this.form = new Form<Values>(
      { ...(company ? textsOf(company) : EMPTY), company_type: null },
      ({ name, company_type, email }) => ({
        name: !name.trim(),
        company_type: company_type === null,
        email: !!email.trim() && !validateEmail(email),
      }),
      company ? { read: (sent) => this.read(company, sent) } : undefined,
    );
    this.types = new Load(() => this.getCompanyType());
    makeAutoObservable<this, 'record'>(
      this,
      { form: false, photo: false, types: false, company: false, record: false },
      { autoBind: true },
    );
  }

  private async getCompanyType(): Promise<Choice[]> {
    const types = asList<Choice>(await getCompanyType());
    // The position can't be known before the list has come, so the type enters the form here and
    // not in the constructor.
    this.form.load({ company_type: positionOf(types, this.company?.company_type_id) });
    return types;
  }

  /** The company as the list has it now. */
  private async read(
    { id, ced_juridical, name }: CompanyRecord,
    sent: Partial<Values>,
  ): Promise<Partial<Values> | undefined> {
    // Looks first under the number being sent, since a save may already have changed it, then
    // under the old number, the name, and last an empty word. The id tells which company is meant.
    const stored = await searched(
      id,
      [sent.ced_juridical || ced_juridical || name, ced_juridical || name, name, ''],
      [async (word, page) => asList<CompanyRecord>(await getCompanies(word, page))],
    );
    if (stored) this.photo.follow(stored.photo_url);
    return stored && this.termsOf(stored);
  }

  /**
   * Puts a stored record into the form's own terms, with its type as a position, so that it can be
   * compared with what was typed.
   */
  private termsOf(stored: CompanyRecord): Values {
    return { ...textsOf(stored), company_type: positionOf(this.types.value ?? [], stored.company_type_id) };
  }

  /** Those that are what is being sent. */
  private find(): () => Promise<number[]> {
    // A copy, so that typing after this moment doesn't change what the stored companies are
    // compared with.
    const sent = { ...this.form.values };
    return async () =>
      asList<CompanyRecord>(await getCompanies(sent.name.trim(), 0))
        .filter((stored) => isAlike(sent, this.termsOf(stored)))
        .map(({ id }) => id);
  }

  selectTab(tab_index: number): void {
    this.tab_index = tab_index;
  }

  socialReasonAlert(): void {
    void tell(
      'Razón Social',
      'La razón social es la denominación por la cual se conoce colectivamente a una empresa. Se trata de un nombre oficial y legal que aparece en la documentación que permitió constituir a la persona jurídica en cuestión.',
    );
  }

  prefixAlert(): void {
    void tell(
      'Prefijo de número de factura',
      'El prefijo se agregara antes del la numeración del consecutivo de cada factura, de tal forma que si el prefijo es "000 001-" y el consecutivo de facturacion es 123, el resultado mostrado seria "000 001-123"\nNota: De no ser necesario el uso de prefijo, dejar este espacio en blanco.',
    );
  }

  back(): void {
    if (this.form.locked) return;
    // What was stored without an answer is offered from now on.
    if (this.form.inDoubt) void renewOwn().catch(() => undefined);
    router.replace('companies');
  }

  async addCompany(): Promise<void> {
    const { form } = this;
    // Without the list a chosen position couldn't be turned into an id, so nothing is sent until
    // it has loaded.
    if (!this.types.value || form.locked) return;
    if (!form.passes()) return this.selectTab(GENERAL);
    const saved = await form.save({
      title: `Guardando ${company()}`,
      // A new company goes in with id 0. The body is built inside the callback, with the id that
      // the attempt hands it.
      send: () =>
        this.record.save(this.company?.id ?? 0, this.find(), (company_id) =>
          addCompany(JSON.stringify(this.body(company_id))),
        ),
      saved: ({ state }) => isDone(state),
      refused: () => toast.danger(`¡Error al guardar la ${company()}!`, 'Intente nuevamente'),
    });
    // After a save that didn't succeed the screen stays open with its texts.
    if (!saved) return;
    // Without a company nobody could go on working.
    if (Array.isArray(saved.companies) && saved.companies.length) preferences.set({ companies: saved.companies });
    toast.success(`¡${Company()} guardada correctamente!`);
    router.replace('companies');
  }

  /** The keys in the back end's order; without a new picture its key is left out. */
  private body(company_id: number): object {
    const { company_type, ...texts } = this.form.values;
    const trimmed = Object.fromEntries(
      (Object.keys(EMPTY) as (keyof Texts)[]).map((key) => [key, texts[key].trim()]),
    ) as Texts;
    // Taken out so that they come before company_type_id and the remaining texts after it. At
    // position 2, the id sent is that of the third type in the list.
    const { name, trade_name, ced_juridical, ...rest } = trimmed;
    return {
      company_id,
      photo_url: this.photo.bare,
      old_photo: this.photo.old_photo,
      name,
      trade_name,
      ced_juridical,
      company_type_id: company_type === null ? null : this.types.value?.[company_type].id,
      ...rest,
    };
  }
}
