/*
 * Loads the signed-in person's record, lets them change their data and password in one form, and
 * switches the PIN on or off apart from it. A save first asks whether the address is taken, then
 * sends the profile and brings the session's copy up to date. The PIN has its own request and
 * takes effect without saving the form. A password sent without an answer is remembered until a
 * later save succeeds, so the person can be told that the new one may already hold.
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { asRecord, isSet, UnexpectedAnswer } from '../../api/answers';
import { getPin, type UserRecord, updateProfile, validateUser } from '../../api/user';
import { Form } from '../../core/Form';
import { Load } from '../../core/Load';
import { Photo } from '../../core/Photo';
import { router } from '../../core/router';
import { currentUser } from '../../core/session';
import { validateEmail } from '../../core/text';
import { toast } from '../../platform/dialogs';
import { keepOwn, readOwn } from './ownRecord';

const SHORTEST = 6;

/** Told to whoever has given it up meanwhile. */
const MAY_BE_NEW = 'Una respuesta se perdió: su contraseña puede ser ya la nueva';

const initial = {
  name: '',
  identification: '',
  email: '',
  phone: '',
  change_password: false,
  password: '',
  retry_password: '',
};

type Values = typeof initial;
type PasswordField = 'password' | 'retry_password';

/**
 * The password rules count only while change_password is on. Then five characters are refused and
 * six pass, and the repetition has to be there and equal.
 */
const wrong = ({ name, identification, email, change_password, password, retry_password }: Values) => ({
  name: !name,
  identification: !identification,
  email: !email,
  password: change_password && password.length < SHORTEST,
  retry_password: change_password && (!retry_password || retry_password !== password),
});

const textsOf = ({ name, identification, email, phone }: UserRecord) => ({
  name: name ?? '',
  identification: identification ?? '',
  email: email ?? '',
  phone: phone ?? '',
});

/** The signed-in person's own data, password and PIN. */
export class Profile {
  readonly form = new Form<Values>({ ...initial }, wrong, { fresh: true, read: () => this.read() });
  readonly photo = new Photo();
  readonly user: Load<UserRecord>;
  /** Its four digits are shown here alone, and kept nowhere. */
  pin = '';
  apply_pin = false;
  pin_loading = false;
  /** A new one went out without an answer. */
  private passwordInDoubt = false;

  constructor() {
    this.user = new Load(() => this.getUser());
    makeAutoObservable<this, 'passwordInDoubt'>(
      this,
      { form: false, photo: false, user: false, passwordInDoubt: false },
      { autoBind: true },
    );
  }

  private async getUser(): Promise<UserRecord> {
    const user = await readOwn();
    this.form.load(textsOf(user));
    this.photo.load(user.photo_url);
    runInAction(() => this.setPin(user.pin));
    return user;
  }

  /**
   * Unlike getUser, it hands the texts to the form to deal with and leaves the PIN alone.
   */
  private async read(): Promise<Partial<Values>> {
    const user = await readOwn();
    this.photo.follow(user.photo_url);
    return textsOf(user);
  }

  private setPin(pin: string | null | undefined): void {
    this.pin = pin ?? '';
    this.apply_pin = !!pin;
  }

  /** What is typed in the other fields stays: of the answer only the PIN counts. */
  async getPIN(on: boolean): Promise<void> {
    if (this.pin_loading) return;
    this.pin_loading = true;
    // Moves the switch at once; setPin puts it right when the outcome is known.
    this.apply_pin = on;
    try {
      const { pin } = asRecord<UserRecord>(await getPin(on));
      // Asked for a PIN and got none, or the other way round: handled below like a lost answer.
      if (!!pin !== on) throw new UnexpectedAnswer('the PIN did not change');
      runInAction(() => this.setPin(pin));
    } catch {
      // Only the answer may have got lost: who relied on a PIN that is gone could not sign in.
      const { pin } = await readOwn().catch(() => this);
      // What the record says decides. If a PIN was asked for and is there after all, it is shown
      // without an error. If the record cannot be read either, the PIN known before stands in for
      // it, and the switch falls back.
      if (!!pin !== on) toast.danger('¡Error al generar el PIN!', 'Intente nuevamente');
      runInAction(() => this.setPin(pin));
    } finally {
      runInAction(() => {
        this.pin_loading = false;
      });
    }
  }

  /** Marked while it is typed; the back end has the last word about what an address is. */
  setEmail(text: string): void {
    this.form.set('email', text);
    this.form.marks.email = !validateEmail(text);
  }

  /**
   * Clears both fields in either direction. body() sends the password whatever the switch says, so
   * one typed and then given up must not stay behind.
   */
  changePassword(on: boolean): void {
    this.form.set('change_password', on);
    this.form.set('password', '');
    this.form.set('retry_password', '');
  }

  /**
   * An empty field is not marked while typing, but "abcde" is, being one short. Both marks are
   * worked out each time, as a change in the first field can break a repetition that was equal.
   */
  setPassword(field: PasswordField, text: string): void {
    const { form } = this;
    form.set(field, text);
    const { password, retry_password } = form.values;
    form.marks.password = password !== '' && password.length < SHORTEST;
    form.marks.retry_password = retry_password !== '' && retry_password !== password;
  }

  isRight(field: PasswordField): boolean {
    const { values, marks } = this.form;
    return values[field] !== '' && !marks[field];
  }

  async back(): Promise<void> {
    const { form } = this;
    // Before the record has arrived there is nothing to lose, so no question is asked.
    if (this.user.value && !(await form.mayLeave('¿Está seguro de salir?', 'Salir'))) return;
    // Refreshes the session's copy in the background; going back does not wait for it.
    if (form.inDoubt) void readOwn().then(keepOwn, () => undefined);
    if (this.passwordInDoubt) toast.warning('¡Advertencia!', MAY_BE_NEW, 6000);
    router.back();
  }

  async addProfile(): Promise<void> {
    const { form } = this;
    if (!this.user.value || form.locked || !form.passes()) return;
    const saved = await form.save({
      title: 'Guardando perfil',
      // A taken address ends the try here: the profile is not sent, and the refusal can name the
      // reason.
      send: async () => {
        const taken = await validateUser(form.values.email);
        return { taken, answer: taken ? null : await this.send() };
      },
      saved: ({ answer }) => isSet(answer?.state),
      refused: ({ taken }) =>
        taken
          ? toast.danger('¡El correo electrónico ya está en uso!')
          : toast.danger('¡Error al actualizar el perfil!', 'Intente nuevamente'),
      failed: () => toast.danger('¡Error de conexión!', 'Intente nuevamente'),
    });
    if (!saved) return;
    keepOwn({ ...form.values, ...saved.answer?.user });
    this.photo.load(currentUser()?.photo_url);
    // Worked out before the flag and the switch are reset below. If this save carried a password
    // itself, its answer settles the doubt; if it did not, the earlier one may still have got
    // through.
    const inDoubt = this.passwordInDoubt && !form.values.change_password;
    this.passwordInDoubt = false;
    this.changePassword(false);
    form.unlock();
    toast.success('¡Perfil actualizado correctamente!', inDoubt ? MAY_BE_NEW : '', inDoubt ? 6000 : 3000);
  }

  private send() {
    return updateProfile(JSON.stringify(this.body())).catch((error) => {
      // Once set it stays, even if a later try without a password fails too. The error is thrown
      // on so that the form still treats the save as failed.
      this.passwordInDoubt ||= this.form.values.change_password;
      throw error;
    });
  }

  private body(): object {
    const { name, identification, email, phone, change_password, password } = this.form.values;
    return {
      // Without a new picture the key is left out.
      photo_url: this.photo.quoted,
      id: this.user.value?.id,
      name,
      identification,
      email,
      phone,
      change_password: change_password ? 1 : 0,
      password,
      old_photo: this.photo.old_photo,
    };
  }
}
