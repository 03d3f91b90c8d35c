import { makeAutoObservable } from 'mobx';
import { pinAuthenticate } from '../api/session';
import { reportFailure } from '../core/failure';
import { router } from '../core/router';
import { storeSignIn } from '../core/session';
import { passesUnsentSales } from '../core/unsentSales';
import { toast, waiting } from '../platform/dialogs';

const LENGTH = 4;

/** Signs in with four digits; the fourth one sends them. */
export class Pin {
  digits = '';

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  type(digit: number): Promise<void> {
    if (this.digits.length === LENGTH) return Promise.resolve();
    this.digits += digit;
    return this.digits.length === LENGTH ? this.signIn() : Promise.resolve();
  }

  erase(): void {
    // On a low screen what was told of the last try lies over the keys of the next one.
    toast.clear();
    this.digits = this.digits.slice(0, -1);
  }

  private async signIn(): Promise<void> {
    const { digits } = this;
    toast.clear();
    try {
      const answer = await waiting('Iniciando Sesión', () => pinAuthenticate(digits));
      if (storeSignIn(answer, true)) {
        router.replace('home');
        void passesUnsentSales('Después');
      } else toast.danger('¡Error de autentificación!', 'Intente nuevamente');
    } catch (error) {
      reportFailure(error);
    }
  }
}
