import { whole } from '../../api/answers';
import {
  type ConnectionOrder,
  desconection_service,
  endWorkFailure,
  type FailureReport,
  type PendingServices,
  reconnectionService,
  type WorkPhoto,
} from '../../api/water';

/** A failure, or a service to be cut off or connected: what all of them have, and what only some do. */
export type Work = Omit<ConnectionOrder, 'nise'> & Partial<FailureReport & ConnectionOrder>;

/** Each is also the scene that shows it. */
export type Kind = 'failure' | 'disconnection' | 'reconnection';

interface KindOfWork {
  /** Where the back end lists it. */
  list: keyof PendingServices;
  finish: (work: Work, date: string, observation: string, photos: WorkPhoto[]) => Promise<unknown>;
  finished: string;
}

export const KINDS: Record<Kind, KindOfWork> = {
  failure: {
    list: 'failure',
    finish: ({ id }, ...report) => endWorkFailure(id, ...report),
    finished: '¡Avería finalizada correctamente!',
  },
  disconnection: {
    list: 'service_disconection',
    finish: ({ id, nise = null }, ...report) => desconection_service(id, nise, ...report),
    finished: '¡Desconexión finalizada correctamente!',
  },
  reconnection: {
    list: 'service_reconection',
    finish: ({ id, nise = null }, ...report) => reconnectionService(id, nise, ...report),
    finished: '¡Reconexión finalizada correctamente!',
  },
};

/** An order of service has no state of its own: whoever carried it out stands in it. */
export const stateOf = ({ state_failure, responsable_id }: Work): string =>
  state_failure ?? (whole(responsable_id) ? 'Finalizado' : 'Pendiente');

export const isOpen = (work: Work): boolean => stateOf(work) !== 'Finalizado';
