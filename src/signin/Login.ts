/*
 * Holds the fields and flags of the sign-in form and of its recovery dialog as MobX state for the
 * screen to observe. signIn hands the server's answer to storeSignIn and opens home if that
 * accepts it; recover closes the dialog before it asks and tells the outcome in a toast. An
 * instance serves one visit, since nothing takes back leave().
 */
import { makeAutoObservable, runInAction } from 'mobx';
import { whole } from '../api/answers';
import { login, recoveryPassword } from '../api/session';
import { reportFailure } from '../core/failure';
import { router } from '../core/router';
import { storeSignIn } from '../core/session';
import { passesUnsentSales } from '../core/unsentSales';
import { toast, waiting } from '../platform/dialogs';

/** Signs in with e-mail and password, and asks for a new password. */
export class Login {
  email = '';
  password = '';
  remember = true;
  signingIn = false;
  recovering = false;
  recoveryEmail = '';
  private left = false;

  constructor() {
    // autoBind keeps `this` when the screen passes bare methods, such as login.signIn for a press
    // or login.leave as an effect's cleanup.
    makeAutoObservable(this, {}, { autoBind: true });
  }

  setEmail(text: string): void {
    this.email = text;
  }

  setPassword(text: string): void {
    this.password = text;
  }

  toggleRemember(): void {
    this.remember = !this.remember;
  }

  async signIn(): Promise<void> {
    if (this.signingIn) return;
    if (!this.email.trim() || !this.password.trim()) {
      toast.warning('¡Advertencia!', '¡Debe de registrar el correo y contraseña!');
      return;
    }
    this.signingIn = true;
    toast.clear();
    try {
      const answer = await login(this.email, this.password);
      if (this.left) return;
      if (storeSignIn(answer, this.remember)) {
        // Stays busy: the screen is about to go.
        router.replace('home');
        void passesUnsentSales('Después');
        return;
      }
      toast.danger('¡Error de autentificación!', 'Intente nuevamente');
    } catch (error) {
      if (!this.left) reportFailure(error);
    }
    // What follows an await runs outside the action that signIn started in, so this change needs
    // an action of its own.
    runInAction(() => {
      this.signingIn = false;
    });
  }

  /** Whoever went back meanwhile may be signing in as somebody else: a late answer no longer counts. */
  leave(): void {
    this.left = true;
  }

  showRecovery(): void {
    this.recovering = true;
  }

  hideRecovery(): void {
    this.recovering = false;
  }

  setRecoveryEmail(text: string): void {
    this.recoveryEmail = text.trim();
  }

  async recover(): Promise<void> {
    // Kept in a constant, so the message names the address that was asked about even if the field
    // changes meanwhile.
    const email = this.recoveryEmail;
    if (!email) {
      toast.warning('¡Advertencia!', '¡Debe de registrar el correo electrónico!');
      return;
    }
    // hideRecovery() follows with no await between, so a second tap stops here.
    if (!this.recovering) return;
    this.hideRecovery();
    toast.clear();
    try {
      const answer = await waiting('Enviando correo', () => recoveryPassword(email));
      if (whole(answer) === 1) toast.success('¡Correo confirmado!', '¡Por favor revise su bandeja de entrada!');
      else toast.danger(`¡El correo ${email} no existe!`, 'Intente nuevamente');
    } catch (error) {
      reportFailure(error);
    }
  }
}
