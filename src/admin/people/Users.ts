/*
 * Holds the state behind the staff list: the companies, the paged rows, and the form for one
 * person's new password. PagedList calls `load` for its pages; the first successful call also
 * fills `companies`, which later calls need to turn an index into a company id. Adding and editing
 * leave for another screen, while deleting and changing a password happen here, each after a check
 * of the right. `user` says whose password the form is for, and null means that none is being
 * changed.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { asList, asRecord, isDone, isSet } from '../../api/answers';
import type { Choice } from '../../api/reference';
import { deleteUser, getUsers, type StaffUser, updateUserPassword, userIndex } from '../../api/user';
import { askAndChange, deletion } from '../../core/change';
import { Form } from '../../core/Form';
import { reportFailure } from '../../core/failure';
import { PagedList } from '../../core/PagedList';
import { router } from '../../core/router';
import { getPermission } from '../../core/session';
import { toast } from '../../platform/dialogs';
import { isOneself } from './ownRecord';

const NO_PASSWORD = { password: '', confirm_password: '' };

/**
 * Gives the first complaint that applies, or false: "corta" typed twice has 5 characters and fails
 * on length, "secreta" typed twice passes.
 */
function wrong({ password, confirm_password }: typeof NO_PASSWORD) {
  const text =
    !password || !confirm_password
      ? '¡Debes de completar los campos de contraseña!'
      : password.length < 6
        ? '¡La contraseña debe tener como mínimo 6 dígitos!'
        : password !== confirm_password && '¡Las contraseñas deben de coincidir!';
  // The text goes to the second field alone and the first gets a bare mark, so the message appears
  // once.
  return { password: !!text, confirm_password: text };
}

/** Who works for each of the business's companies. */
export class Users {
  companies: Choice[] = [];
  readonly list: PagedList<StaffUser, { company_index: number }>;
  readonly password = new Form({ ...NO_PASSWORD }, wrong);
  /** Whose password is being changed. */
  user: StaffUser | null = null;

  constructor(company_index = 0) {
    this.list = new PagedList({
      items: 50,
      filter: { company_index },
      load: (search, page, filter) => this.load(search, page, filter.company_index),
      tellsFirstPage: true,
      onLastPage: () => toast.note('¡No hay mas usuarios que mostrar!'),
    });
    // `list` and `password` are left out of this object's own observables. The two references
    // notice replacement only: pushing into `companies` would redraw nothing. Binding lets the
    // screen pass `users.add` and `users.closePassword` bare.
    makeAutoObservable(
      this,
      { list: false, password: false, companies: observableRef, user: observableRef },
      { autoBind: true },
    );
  }

  /** The companies come with the first answer of all, and with them the first company's users. */
  private async load(search: string, page: number, company_index: number): Promise<StaffUser[]> {
    // An empty `companies` stands for "not asked yet". If the first request fails, it stays empty
    // and the next load begins here again.
    if (this.companies.length === 0) {
      const answer = asRecord<Awaited<ReturnType<typeof userIndex>>>(await userIndex());
      // Both lists are checked before either is used, so an answer with a bad user list does not
      // count as the first one.
      const [companies, users] = [asList<Choice>(answer.companies), asList<StaffUser>(answer.users)];
      runInAction(() => (this.companies = companies));
      // These users fit only the first company without a search. For index 1, or a search for
      // "karla", a second request follows at once; with no company at all there is no id to ask
      // with.
      if ((!search && company_index === 0) || companies.length === 0) return users;
    }
    // People may just have taken the company from themselves.
    const company = this.companies[company_index] ?? this.companies[0];
    return asList<StaffUser>(await getUsers(search, company.id, page));
  }

  add(): void {
    this.open(null);
  }

  edit(user: StaffUser): void {
    if (getPermission('edituser')) this.open(user);
    else toast.warning('¡No tiene permisos para editar el usuario!', '', 2000);
  }

  private open(user: StaffUser | null): void {
    // The index now chosen in the list goes along, not the one this object was made with.
    router.replace('addUser', { user, company_index: this.list.filter.company_index });
  }

  async remove(user: StaffUser): Promise<void> {
    if (!getPermission('deleteuser')) {
      toast.warning('¡No tiene permisos para eliminar el usuario!', '', 2000);
      return;
    }
    const answer = await askAndChange(
      {
        title: '¿Esta seguro de eliminar el usuario?',
        message: isOneself(user) ? 'Es su propio usuario: no podrá volver a ingresar' : user.name,
      },
      {
        wait: 'Eliminado el usuario',
        // After a refusal too: the list may be an old one, with somebody who is gone.
        send: async () => {
          // Only an answer that reads as 1 counts as deleted; isSet makes false of any other.
          const { state } = await deletion(this.list, user, async () => ({
            state: isSet(await deleteUser(user.id, user.photo_url)),
          }));
          await this.list.start();
          return isDone(state);
        },
      },
    );
    // Three outcomes: done, failed, and anything else, such as a cancelled question, which gets no
    // toast.
    if (answer) toast.success('¡Usuario eliminado con exito!');
    else if (answer === false) toast.danger('¡Error al eliminar el usuario!', 'Intente nuevamente');
  }

  /** The fields are empty each time: the last texts may have been another user's. */
  openPassword(user: StaffUser): void {
    if (!getPermission('editemailandpassword')) {
      toast.warning('¡No tiene permisos para cambiar la contraseña!', '', 2000);
      return;
    }
    // The form is emptied and unlocked before `user` is set, because setting `user` is what shows
    // the dialog.
    this.password.load(NO_PASSWORD);
    this.password.unlock();
    this.user = user;
  }

  closePassword(): void {
    this.password.load(NO_PASSWORD);
    this.user = null;
  }

  async resetPassword(): Promise<void> {
    const { user, password } = this;
    // The lock comes before the check of the fields, so a second tap during a save neither sends
    // again nor changes the marks.
    if (!user || password.locked || !password.passes()) return;
    const saved = await password.save({
      title: 'Cambiando contraseña',
      send: () => updateUserPassword(user.id, password.values.password),
      saved: isSet,
      refused: () => toast.danger('¡La contraseña no ha dido cambiada!', 'Intente nuevamente', 2000),
      failed: (error) => reportFailure(error, 'La contraseña puede haber cambiado: guárdela de nuevo'),
    });
    // Without a result the dialog stays open and the typed texts are kept for another try.
    if (saved === undefined) return;
    this.closePassword();
    toast.success('¡Contraseña cambiada con éxito!', '', 2000);
  }
}
