import { isSet, whole } from '../../api/answers';
import type { Reservation } from '../../api/reservation';
import { AppConfig, Edition } from '../../core/config';
import { currentUser } from '../../core/session';
import { Ink } from '../../ui/palette';

export type State = 'cancelled' | 'finished' | 'started' | 'confirmed' | 'pending';

export function stateOf({ is_active, is_confirm, is_started, is_done }: Reservation): State {
  if (isSet(is_done)) return 'finished';
  if (!isSet(is_active)) return 'cancelled';
  if (isSet(is_started)) return 'started';
  return isSet(is_confirm) ? 'confirmed' : 'pending';
}

interface Sign {
  text: string;
  color: string;
  /** Laid over the whole row: nothing more happens to it. */
  stamp?: boolean;
}

/** How a state is told; nothing is said of one that still waits. */
export const SIGNS: Record<State, Sign | undefined> = {
  cancelled: { text: 'Cancelada', color: Ink.stop, stamp: true },
  finished: { text: 'Finalizada', color: Ink.go, stamp: true },
  started: { text: 'En Proceso', color: '#9a5b00' },
  confirmed: { text: 'Confirmada', color: Ink.go },
  pending: undefined,
};

const isPractice = () => AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR;

/** Only the doctor whose patient it is opens a consultation. */
export const isOwnConsultation = ({ responsable_id }: Reservation): boolean =>
  isPractice() && whole(currentUser()?.id) === whole(responsable_id);
