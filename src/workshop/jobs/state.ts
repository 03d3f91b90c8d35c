import { whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { IconName } from '../../ui/Icon';
import { Ink } from '../../ui/palette';

/** Stands for a service or a job that has no name. */
export const NAMELESS = 'Sin nombre';

export interface State {
  icon: IconName;
  word: string;
  color: string;
}

export const PENDING: State = { icon: 'clock-outline', word: 'Pendiente', color: Ink.faint };
export const WORKING: State = { icon: 'wrench-clock', word: 'Trabajando', color: '#9a5b00' };
export const FINISHED: State = { icon: 'check-circle', word: 'Finalizado', color: Ink.go };

/** How far a job is, or somebody's part in it. */
export function stateOf(status: Value): State {
  const id = whole(status);
  if (id === Is.STATUS_PENDING) return PENDING;
  return id === Is.STATUS_WORKING ? WORKING : FINISHED;
}
