/*
 * Holds the form for a new or an existing user, from loading roles and companies to saving and
 * returning to the list. The roles and companies arrive together, and the form keeps the role as a
 * position in that list and the companies as ticked entries, which become ids and JSON text only
 * when sent. Saving goes through an Attempt, which is given a way to find users who match what was
 * sent, so a try whose answer got lost can be taken up again. Editing one's own user also renews
 * what the session keeps.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { asList, asRecord, isSet, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { Choice } from '../../api/reference';
import { addUser, addUserIndex, getUsers, type StaffUser } from '../../api/user';
import { Attempt } from '../../core/Attempt';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { searched } from '../../core/listed';
import { isAlike } from '../../core/merged';
import { Photo } from '../../core/Photo';
import { positionOf } from '../../core/positions';
import { router } from '../../core/router';
import { isSameText, validateEmail } from '../../core/text';
import { toast, waiting } from '../../platform/dialogs';
import { company } from '../company/words';
import { isOneself, keepOwn, renewOwn } from './ownRecord';

interface UserCompany {
  id: number;
  name: string;
  /**
   * Goes to the back end as this number, inside the JSON text of companies.
   */
  selected: 0 | 1;
}

interface Values {
  name: string;
  identification: string;
  phone: string;
  email: string;
  address: string;
  password: string;
  confirm_password: string;
  gender: Value;
  /** Position in the list of roles. */
  role_index: number | null;
  companies: UserCompany[];
}

const textsOf = (user: StaffUser | null) => ({
  name: user?.name ?? '',
  identification: user?.identification ?? '',
  phone: user?.phone ?? '',
  email: user?.email ?? '',
  address: user?.address ?? '',
  gender: user?.gender ?? 1,
});

/**
 * Gives every company an entry, ticked where the user belongs to it. With companies 3 and 7 and a
 * user of 7 the result is 0 and 1. A single company is ticked for anybody, even for a new user, as
 * there is nothing to choose.
 */
function companiesOf(user: StaffUser | null, companies: readonly Choice[]): UserCompany[] {
  const belongs = (id: number) =>
    companies.length === 1 || !!user?.companies?.some((own) => whole(own.id) === whole(id));
  return companies.map(({ id, name }) => ({ id, name, selected: belongs(id) ? 1 : 0 }));
}

/** Makes somebody who may sign in, or changes what such a person is and may do. */
export class AddUser {
  readonly form: Form<Values>;
  readonly photo: Photo;
  readonly roles: Load<Choice[]>;
  selected_all = false;
  /**
   * One for the life of the form: it has to remember between two presses of save whether the user
   * has been made.
   */
  private readonly record = new Attempt();
  /** What a new user was first sent with. */
  private first_password?: string = undefined;

  constructor(
    readonly user: StaffUser | null,
    /** Whose users the list shows. */
    private readonly company_index = 0,
  ) {
    this.photo = new Photo(user?.photo_url);
    // The rules tell what is wrong: true marks a field, a text marks it with a message. Passwords
    // are asked for only when there is no user yet, since an existing one is sent without.
    this.form = new Form<Values>(
      { ...textsOf(user), password: '', confirm_password: '', role_index: null, companies: [] },
      ({ name, role_index, email, password, confirm_password, companies }) => ({
        name: !name,
        role_index: role_index === null,
        email: !validateEmail(email),
        password: !user && !password,
        confirm_password: !user && (!confirm_password || password !== confirm_password),
        companies: !companies.some(({ selected }) => selected) && `Seleccione al menos una ${company()}`,
      }),
      user ? { read: (sent) => this.read(user, sent) } : undefined,
    );
    this.roles = new Load(() => this.index());
    makeAutoObservable<this, 'record' | 'company_index' | 'first_password'>(
      this,
      {
        form: false,
        photo: false,
        roles: false,
        user: false,
        record: false,
        company_index: false,
        first_password: false,
      },
      { autoBind: true },
    );
  }

  /**
   * Role and companies go into the form before the roles are handed to the Load, so whoever sees
   * roles.value also finds the companies filled in. Nothing else of the form is touched here.
   */
  private async index(): Promise<Choice[]> {
    const { user } = this;
    const answer = asRecord<Awaited<ReturnType<typeof addUserIndex>>>(await addUserIndex());
    const roles = asList<Choice>(answer.roles);
    const companies = asList<Choice>(answer.companies);
    this.form.load({ role_index: positionOf(roles, user?.role_id), companies: companiesOf(user, companies) });
    return roles;
  }

  /** What such a person is and may do by now: another administrator may have changed it. */
  private async read({ id, email, name }: StaffUser, sent: Partial<Values>): Promise<Partial<Values> | undefined> {
    const lists = this.form.values.companies.map(
      (company) => async (word: string, page: number) => asList<StaffUser>(await getUsers(word, company.id, page)),
    );
    // The id decides who it is; the words only serve to find the row. The address just sent comes
    // first, because the back end may have it already, then the former one, the name and an empty
    // word. Each company in the form has its own list to look in.
    const user = await searched(id, [sent.email || email || name, email || name, name, ''], lists);
    if (!user) return undefined;
    this.photo.follow(user.photo_url);
    return this.termsOf(user);
  }

  /**
   * Puts a record in the form's own terms, so that it can be compared with what is typed. It needs
   * the roles and the form's companies to be loaded, because positions and entries are worked out
   * against them. Passwords are not among the terms.
   */
  private termsOf(user: StaffUser): Partial<Values> {
    return {
      ...textsOf(user),
      role_index: positionOf(this.roles.value ?? [], user.role_id),
      companies: companiesOf(user, this.form.values.companies),
    };
  }

  /** Those who are what is being sent. */
  private find(): () => Promise<number[]> {
    // A copy, so the later search compares with what was sent and not with what has been typed
    // since.
    const sent = { ...this.form.values };
    // The search needs some company the user will be in, and the first ticked one will do.
    const company_id = sent.companies.find(({ selected }) => selected)?.id ?? 0;
    return async () =>
      asList<StaffUser>(await getUsers(sent.email.trim(), company_id, 0))
        .filter((user) => isAlike(sent, this.termsOf(user)))
        .map(({ id }) => id);
  }

  /** Both passwords are there and the same. */
  get validate_password(): boolean {
    const { password, confirm_password } = this.form.values;
    return !!password && password === confirm_password;
  }

  setPassword(field: 'password' | 'confirm_password', text: string): void {
    const { form } = this;
    form.set(field, text);
    const { password, confirm_password } = form.values;
    // Judged only once both are filled, so nobody is told of a difference before reaching the
    // second field. Changing either one judges again: "abc1" against "abc" is marked, and
    // completing the second clears the mark.
    if (password && confirm_password) form.marks.confirm_password = !this.validate_password;
  }

  setCompany(position: number): void {
    const { companies } = this.form.values;
    const on = !companies[position].selected;
    // One box cleared means not all are selected. Ticking the last box by hand does not set the
    // flag, so the next press on "all" still selects.
    if (!on) this.selected_all = false;
    this.form.set(
      'companies',
      companies.map((company, index) => (index === position ? { ...company, selected: on ? 1 : 0 } : company)),
    );
  }

  /**
   * Follows its own flag, not the boxes: the first press ticks all of them, the second clears all,
   * including those ticked by hand before.
   */
  selectAll(): void {
    this.selected_all = !this.selected_all;
    const selected = this.selected_all ? 1 : 0;
    this.form.set(
      'companies',
      this.form.values.companies.map((company) => ({ ...company, selected })),
    );
  }

  async leave(): Promise<void> {
    if (await this.form.mayLeave('¿Está seguro de salir?', 'Salir')) this.showList(this.company_index);
  }

  /** People who take a role or a company from themselves may not get back to where they could undo it. */
  private get warning(): string {
    // Compares the form with the record it was opened with. A user of companies 3 and 7 who clears
    // 7, or whose list no longer has it, gets the warning, and so does one with another role. For
    // anybody else the text is empty.
    const { user, form } = this;
    if (!user || !isOneself(user)) return '';
    const { role_index, companies } = form.values;
    const sameRole = role_index !== null && whole(this.roles.value?.[role_index].id) === whole(user.role_id);
    const kept = (user.companies ?? []).every(({ id }) =>
      companies.some((company) => whole(company.id) === whole(id) && isSet(company.selected)),
    );
    return sameRole && kept ? '' : 'Es su propio usuario: podría perder el acceso a lo que ahora usa';
  }

  async addUser(): Promise<void> {
    const { form } = this;
    // Without roles there is no role_id to send. The check by passes() below matters to send() as
    // well, which takes for granted that a role is chosen.
    if (!this.roles.value || form.locked) return;
    if (!form.passes()) {
      toast.warning('¡Debe de llenar los campos requeridos', '', 2000);
      return;
    }
    if (await form.sure('¿Está seguro de guardar los cambios?', this.warning, 'Guardar')) await this.saveUser();
  }

  private async saveUser(): Promise<void> {
    const saved = await this.form.save({
      title: 'Guardando usuario',
      // An id of 0 stands for a user still to be made. The method can be passed without its object
      // because autoBind ties it to this one.
      send: () => this.record.save(this.user?.id ?? 0, this.find(), this.send),
      saved: (answer) => whole(answer) > 0,
      refused: () => void this.tellRefusal(),
    });
    // Not saved: the form stays open with what was typed.
    if (saved === undefined) return;
    if (this.user && isOneself(this.user)) {
      const { name, identification, email, phone, companies } = this.form.values;
      keepOwn({ name, identification, email, phone });
      const own = companies.filter(({ selected }) => selected).map(({ id }) => whole(id));
      // Not waited for, and a failure is swallowed: the user is saved by now, whatever becomes of
      // the session's companies.
      void renewOwn(own).catch(() => undefined);
    }
    // A try without an answer has made the user already. Nobody's password changes by saving a form.
    const kept = this.record.isMade && this.form.values.password !== this.first_password;
    // Somebody first sent with one password, left without an answer and then saved with another
    // typed has kept the first; the longer toast says so.
    toast.success(
      '¡Usuario guardado con éxito!',
      kept ? 'La contraseña es la que digitó primero' : '',
      kept ? 6000 : 2000,
    );
    const { companies } = this.form.values;
    const { company_index } = this;
    // Returns to the company it came from if the user is in it, and otherwise to the first ticked
    // one: coming from 0 with only 1 and 2 ticked, the list opens on 1.
    this.showList(companies[company_index]?.selected ? company_index : companies.findIndex(({ selected }) => selected));
  }

  /** Mostly somebody else signs in with that address: then no other try can succeed. */
  private async tellRefusal(): Promise<void> {
    // Looks for the address in each company of the form, leaving out the user being edited, who
    // may of course have it. If a single search fails the answer counts as "not taken", and the
    // general message is shown.
    const { user, form } = this;
    const { email } = form.values;
    const isOther = (row: StaffUser) => isSameText(row.email, email) && whole(row.id) !== whole(user?.id);
    const people = form.values.companies.map(async ({ id }) => asList<StaffUser>(await getUsers(email.trim(), id, 0)));
    const taken = await waiting('Guardando usuario', () => Promise.all(people)).then(
      (lists) => lists.flat().some(isOther),
      () => false,
    );
    if (taken) runInAction(() => (form.marks.email = true));
    toast.danger(
      '¡Error al guardar el usuario!',
      taken ? 'El correo electrónico ya está en uso' : 'Intente nuevamente',
    );
  }

  private showList(company_index: number): void {
    router.replace('user', { company_index });
  }

  private async send(user_id: number): Promise<unknown> {
    const { confirm_password: _repeated, role_index, companies, password, ...values } = this.form.values;
    // Only a request that makes a user carries the password, so this is the one that counts. With
    // an id, be it of an edited user or of one made by an earlier try, an empty password goes out.
    if (!user_id) this.first_password = password;
    return addUser({
      ...values,
      password: user_id ? '' : password,
      old_photo: this.photo.old_photo,
      photo_url: this.photo.quoted,
      user_id,
      role_id: (this.roles.value as Choice[])[role_index as number].id,
      companies: JSON.stringify(companies),
    });
  }
}
