import { UnexpectedAnswer } from '../api/answers';
import { type CashRegisterStatus, registerState } from '../api/cash';
import type { Company } from '../api/session';
import { ask, tell } from '../platform/dialogs';
import { reportFailure } from './failure';
import { router, watchScene } from './router';
import { companyIndex, getPermission } from './session';
import { passesUnsentSales } from './unsentSales';

interface Options {
  /** What a company without a register asks of those who may create one. */
  question?: string;
  /** Called before another scene opens. */
  onLeave?: () => void;
}

/**
 * Hands over the company's open register. Where there is none, or it is closed, it offers to mend that and
 * hands over nothing. `status` is the running `getCashStatus`, with whatever the screen shows until it answers.
 */
export async function checkRegister(
  status: Promise<CashRegisterStatus>,
  company: Company,
  { question = 'Debe crear la caja para continuar', onLeave }: Options = {},
): Promise<CashRegisterStatus | undefined> {
  const stays = watchScene();
  const cash = await status.catch(reportFailure);
  // Whoever asked may be selling for another company by now, or have signed out.
  if (cash === undefined || !stays()) return;
  const state = registerState(cash);
  if (state === 'open') return cash;
  if (state === 'unknown') reportFailure(new UnexpectedAnswer('register expected'));
  if (state === 'none') await offerRegister(company, question, onLeave);
  if (state === 'closed' && (await ask('¡Caja cerrada!', '¿Desea abrir caja?', 'Abrir Caja'))) {
    onLeave?.();
    if (await passesUnsentSales('Abrir Caja', company)) router.open('openCash', { cash, company });
  }
}

async function offerRegister(company: Company, question: string, onLeave?: () => void): Promise<void> {
  const title = '¡No posee cajas en esta compañía!';
  if (!getPermission('seecash')) await tell(title, 'No tiene permisos para acceder a crear cajas');
  else if (await ask(title, question, 'Crear Caja')) {
    onLeave?.();
    router.open('cash', { company_index: companyIndex(company) });
  }
}

/** What the register entries of the menus offer when the register is open. */
export async function offerClosing(company: Company, onLeave?: () => void): Promise<void> {
  if (!(await ask('¡Caja abierta!', '¿Desea cerrar caja?', 'Cerrar Caja'))) return;
  onLeave?.();
  if (await passesUnsentSales('Cerrar Caja', company)) router.open('closeCash', { company_id: company.id });
}
