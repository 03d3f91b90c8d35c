/*
 * Holds the state of the form that makes or corrects a provider. The constructor turns the stored
 * provider into form values; the row and agent methods replace whole lists in that form, and an
 * agent is written in an editor of its own first. `save` checks the form and, with several
 * companies, waits for `confirmCompanies` before `send` runs. `selected` is filled on the way
 * there and is read by `send` and `body`. After success the provider list takes the place of the
 * form.
 */
import { makeAutoObservable, observable, observableRef } from 'mobx';
import { isSet, whole } from '../../api/answers';
import { addProvider, type Provider, type ProviderForm } from '../../api/provider';
import type { Company } from '../../api/session';
import { Attempt } from '../../core/Attempt';
import { Form } from '../../core/Form';
import { isAlike } from '../../core/merged';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import { toast } from '../../platform/dialogs';
import { AgentEditor, type AgentRow, agentRows } from './agents';
import { currentProvider, findProviders } from './findProviders';

export type Row = Record<string, string>;

/** The lists that are written in place, each with an empty row. */
const EMPTY = {
  phones: { phone_number: '', extension: '' },
  accounts: { banking_entity: '', account_number: '' },
  emails: { email_address: '' },
};

export type ListName = keyof typeof EMPTY;

interface Values extends Record<ListName, Row[]> {
  company_name: string;
  ced_juridical: string;
  social_reason: string;
  /** Sells on credit. */
  provider_type: boolean;
  address: string;
  observation: string;
  agents: AgentRow[];
}

/**
 * Null gives the values of an empty form. Stored nulls become empty text because the fields work
 * with strings; `orNull` turns them back on sending. `known` lets agents who were seen before keep
 * their keys.
 */
const valuesOf = (provider: Provider | null, known: readonly AgentRow[] = []): Values => ({
  company_name: provider?.company_name ?? '',
  ced_juridical: provider?.ced_juridical ?? '',
  social_reason: provider?.social_reazon ?? '',
  provider_type: isSet(provider?.is_credit),
  address: provider?.address ?? '',
  observation: provider?.observation ?? '',
  phones: (provider?.phone_list ?? []).map(({ number, ext }) => ({ phone_number: number, extension: ext ?? '' })),
  accounts: (provider?.account_list ?? []).map(({ banking_entity, account_number }) => ({
    banking_entity,
    account_number,
  })),
  emails: (provider?.email_list ?? []).map(({ email }) => ({ email_address: email })),
  agents: agentRows(provider?.agent_list ?? [], known),
});

/** Where each row is told apart from the others of its list: none has an id. */
const KEYS = { phones: 'phone_number', accounts: 'account_number', emails: 'email_address', agents: 'key' };

/** All that says who a provider is. The back end keeps pictures under names of its own. */
const told = ({ agents, ...values }: Values) => ({
  ...values,
  agents: agents.map(({ name, email, phone }) => ({ name, email, phone })),
});

/** What came as null and is still empty goes back as null. */
const orNull = (text: string, stored: string | null | undefined): string | null =>
  text === '' && stored === null ? null : text;

/** Makes a provider, or corrects one. The list that opened it stands in its place, and comes back when it closes. */
export class AddProvider {
  readonly form: Form<Values>;
  readonly photo: Photo;
  tab = 0;
  editor: AgentEditor | null = null;
  /** The companies are being chosen, after which the provider is saved. */
  choosing = false;
  readonly selected = observable.set<number>();
  /**
   * One for the life of the form, so that saving again after a failure goes through the same
   * attempt.
   */
  private readonly record = new Attempt();
  /** As they were last seen in the lists. */
  private agents: readonly AgentRow[];

  constructor(
    readonly provider: Provider | null,
    readonly companies: readonly Company[],
    /** Whose providers the list shows. */
    private readonly company_index = 0,
  ) {
    this.form = new Form(
      valuesOf(provider),
      ({ company_name }) => ({ company_name: company_name === '' }),
      provider ? { read: (sent) => this.read(provider, sent), keys: KEYS } : undefined,
    );
    // Taken from the form and not from a second `valuesOf`, which would hand out fresh keys:
    // agents with keys 1 and 2 would become 3 and 4 and no longer match.
    this.agents = this.form.values.agents;
    this.photo = new Photo(provider?.photo_url);
    // The fields marked false are either never reassigned or steer no drawing. `editor` is watched
    // by reference only, as it keeps its own state. Binding allows the methods to be passed on as
    // handlers.
    makeAutoObservable<this, 'record' | 'agents' | 'company_index'>(
      this,
      {
        form: false,
        photo: false,
        editor: observableRef,
        selected: false,
        provider: false,
        companies: false,
        record: false,
        agents: false,
        company_index: false,
      },
      { autoBind: true },
    );
  }

  /** The provider as its companies' lists have it now. */
  private async read(opened: Provider, sent: Partial<Values>): Promise<Values | undefined> {
    // Puts the company whose list is shown first: with companies 3, 5, 7 and index 1 the order is
    // 5, 3, 7. The filter drops the undefined entry that an index without a company gives.
    const shown = this.companies[this.company_index];
    const companies = [shown, ...this.companies.filter((company) => company !== shown)].filter(Boolean);
    const provider = await currentProvider(opened, companies);
    if (!provider) return undefined;
    this.photo.follow(provider.photo_url);
    // The rows just sent come before the older ones because `agentRows` takes the first match. An
    // agent renamed from Ana to Eva is thus found under the new name and keeps the key.
    const values = valuesOf(provider, [...(sent.agents ?? []), ...this.agents]);
    this.agents = values.agents;
    return values;
  }

  selectTab(tab: number): void {
    this.tab = tab;
  }

  addRow(list: ListName): void {
    // The empty row is copied, so that rows never share one object. Putting it first moves the
    // existing rows one position down.
    this.form.set(list, [{ ...EMPTY[list] }, ...this.form.values[list]]);
  }

  setRow(list: ListName, position: number, change: Row): void {
    const rows = this.form.values[list];
    // Builds a new list and a new row instead of writing into the old ones. A position outside the
    // list changes nothing.
    this.form.set(
      list,
      rows.map((row, index) => (index === position ? { ...row, ...change } : row)),
    );
  }

  removeRow(list: ListName | 'agents', position: number): void {
    const rows = this.form.values[list] as unknown[];
    this.form.set(list, rows.filter((_, index) => index !== position) as never);
  }

  editAgent(position: number | null): void {
    // Marks the list as in use for as long as the editor is open; `closeEditor` is the
    // counterpart. The editor remembers a position, so the row has to be still there when it is
    // kept.
    this.form.touch('agents');
    this.editor = new AgentEditor(position === null ? null : this.form.values.agents[position], position);
  }

  closeEditor(): void {
    this.editor = null;
    this.form.release('agents');
  }

  keepAgent(): void {
    const { editor } = this;
    const row = editor?.result();
    // `result` has already shown the warning when it gives nothing, and the editor stays open for
    // the name.
    if (!editor || !row) return;
    const { agents } = this.form.values;
    this.form.set(
      'agents',
      editor.position === null
        ? [...agents, row]
        : agents.map((agent, index) => (index === editor.position ? row : agent)),
    );
    // Comes after the list has the new row, since closing also releases the list.
    this.closeEditor();
  }

  /** The check mark: whoever works for several companies says which of them the provider belongs to. */
  async save(): Promise<void> {
    const { form, companies } = this;
    if (form.locked) return;
    // Only the company name is required. Having no company at all ends in the same warning, as
    // there would be nobody to save the provider for.
    if (!form.passes() || companies.length === 0) {
      this.tab = 0;
      toast.warning('¡Debe de llenar los campos requeridos!', '', 2000);
      return;
    }
    // Choices from an earlier save must not count again, neither in the dialog nor for a single
    // company.
    this.selected.clear();
    if (companies.length > 1) this.choosing = true;
    else {
      this.selected.add(companies[0].id);
      await this.send();
    }
  }

  toggleCompany(id: number): void {
    // `delete` says whether the id was there, so one call both removes it and decides if it must
    // be added.
    if (!this.selected.delete(id)) this.selected.add(id);
  }

  closeCompanies(): void {
    this.choosing = false;
  }

  async confirmCompanies(): Promise<void> {
    if (!this.choosing) return;
    if (this.selected.size === 0) {
      toast.warning('¡Debe de seleccionar al menos una empresa!', '', 2000);
      return;
    }
    // Happens before the wait, so that a second press finds `choosing` false and sends nothing.
    this.closeCompanies();
    await this.send();
  }

  private async send(): Promise<void> {
    const { provider, form } = this;
    // A set keeps the order of insertion, so this is the company that was ticked first. It is the
    // one searched when an earlier attempt has to be found again.
    const [company_id] = this.selected;
    const saved = await form.save({
      title: 'Guardando Proveedor',
      send: () => {
        // Read inside `send`, so each run compares and sends what the form holds at that moment.
        // `told` leaves out pictures and keys, which would differ between the form and the stored
        // provider.
        const sent = told(form.values);
        const findAgain = async () => {
          const found = await findProviders(sent.company_name, company_id);
          return found.filter((row) => isAlike(sent, told(valuesOf(row)))).map(({ id }) => id);
        };
        // 0 means a new provider. `body` has to use the id it is handed here and not
        // `provider?.id`, because an attempt may turn out to have been stored already and then
        // needs correcting, not making again.
        return this.record.save(provider?.id ?? 0, findAgain, (id) => addProvider(this.body(id)));
      },
      // Only a number above 0 counts as saved; an answer of 0 leads to the refusal toast.
      saved: (answer) => whole(answer) > 0,
      refused: () => toast.danger('¡Error al guardar proveedor!', 'Intente nuevamente', 2000),
    });
    // Without a saved answer the form stays open with all that was typed.
    if (saved === undefined) return;
    toast.success('¡Proveedor guardado con éxito!', '', 2000);
    const { companies, selected, company_index } = this;
    // Goes back to the same company's list if the provider belongs to it, else to the first
    // company in the list that was chosen. Opened from index 0 of companies 4 and 7 with only 7
    // ticked, it shows index 1.
    const shown = selected.has(companies[company_index]?.id);
    this.showList(shown ? company_index : companies.findIndex(({ id }) => selected.has(id)));
  }

  private showList(company_index: number): void {
    router.replace('provider', { company_index });
  }

  private body(provider_id: number): ProviderForm {
    const { provider, photo, form } = this;
    // The lists travel as JSON text and are therefore taken out of the plain values. All companies
    // are sent, each with `selected` 1 or 0, so an unticked one is named too. An agent's `key` has
    // meaning only here and is removed.
    const { phones, accounts, emails, agents, ...values } = form.values;
    return {
      provider_id,
      photo_url: photo.quoted,
      old_photo: photo.old_photo,
      company_name: values.company_name,
      ced_juridical: orNull(values.ced_juridical, provider?.ced_juridical),
      social_reason: orNull(values.social_reason, provider?.social_reazon),
      provider_type: values.provider_type ? 1 : 0,
      address: orNull(values.address, provider?.address),
      observation: orNull(values.observation, provider?.observation),
      companies: JSON.stringify(
        this.companies.map(({ id, photo_url, name, ced_juridical }) => ({
          id,
          photo_url,
          name,
          ced_juridical,
          selected: this.selected.has(id) ? 1 : 0,
        })),
      ),
      phones: JSON.stringify(phones),
      accounts: JSON.stringify(accounts),
      emails: JSON.stringify(emails),
      agents: JSON.stringify(agents.map(({ key: _key, ...agent }) => agent)),
    };
  }

  async leave(): Promise<void> {
    if (await this.form.mayLeave()) this.showList(this.company_index);
  }
}
