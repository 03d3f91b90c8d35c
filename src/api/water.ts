import { preferences } from '../platform/preferences';
import type { Value } from './pos';
import type { Choice } from './reference';
import { request, send } from './request';

export interface FailureReport {
  id: number;
  client: string | null;
  date: string | null;
  zone: string | null;
  meter_number: string | null;
  address: string | null;
  state_failure: 'Pendiente' | 'Trabajando' | 'Finalizado';
  responsable_id: Value | null;
  responsable: string | null;
  description: string | null;
  /** File names. */
  images: { image: string }[] | null;
}

/** A service to be cut off or connected again. */
export interface ConnectionOrder {
  id: number;
  nise: string | null;
  client: string | null;
  zone: string | null;
  meter_number: string | null;
  address: string | null;
  /** 0 while it is pending. */
  responsable_id: Value | null;
  responsable: string | null;
}

export interface PendingServices {
  failure: FailureReport[];
  service_disconection: ConnectionOrder[];
  service_reconection: ConnectionOrder[];
}

export interface Subscriber {
  meter_number: string | null;
  name: string | null;
  identification: string | null;
  address: string | null;
  /** Of the last reading. */
  created_at: string | null;
  mether_cubic_actuality: Value | null;
  nise: string | null;
}

export interface ZoneOfSubscribers extends Choice {
  clients: Subscriber[];
}

/** `photo_url` is the picture's base64 between double quotes, `image` tells where it lies on the device. */
export interface WorkPhoto {
  image: { uri: string };
  photo_url: string;
}

/** "exist_a_register": there is a reading already; "amount_is_zero": it is to be looked at again. */
export type MeasureState = '1' | '0' | 'exist_a_register' | 'amount_is_zero';

const field = { base: 'api_image' } as const;

/** 0 when there are none. */
export const getZones = () =>
  send<Choice[] | 0>('api/darav/darav_get_zones', { user_id: preferences.get<{ id: number }>('user')?.id }, field);
/** 0 is a failure; an empty list means that nobody gave the reader a zone. */
export const getClientByZone = (arriving?: (bytes: number) => void) =>
  send<ZoneOfSubscribers[] | 0>('api/darav/clients_by_zone', undefined, { ...field, arriving });
export const addMeasure = request<
  { state: MeasureState },
  [zone_id: number, meter_number: string, company_id: number, mether_cubic: Value, date: string, observation: string]
>(
  'api/darav/save_measurement',
  ['zone_id', 'meter_number', 'company_id', 'mether_cubic', 'date', 'observation'],
  field,
);
/** `zone_id` 0 for all. */
export const getServices = request<PendingServices, [date: string, company_id: number, zone_id: number]>(
  'api/darav/pending_service_client',
  ['date', 'company_id', 'zone_id'],
  field,
);
/** Above 0 when it was reported. */
export const addFailure = request<
  unknown,
  [
    nise: string,
    description: string,
    failure_address: string,
    type_client: number,
    employee_report: number,
    images: string[],
  ]
>(
  'api/darav/save_failure',
  ['nise', 'description', 'failure_address', 'type_client', 'employee_report', 'images'],
  field,
);

/** Whatever keeps the answer away counts as "not done". */
const orNot =
  <Arguments extends unknown[]>(ask: (...values: Arguments) => Promise<unknown>) =>
  (...values: Arguments): Promise<unknown> =>
    ask(...values).catch(() => 0);

export const startWorkFailure = orNot(
  request<unknown, [id: number, start_date: string]>('api/darav/start_work_failure', ['id', 'start_date'], field),
);
export const endWorkFailure = orNot(
  request<unknown, [id: number, end_date: string, observation: string, photos: WorkPhoto[]]>(
    'api/darav/end_work_failure',
    ['id', 'end_date', 'observation', 'photos'],
    field,
  ),
);

type Connection = [id: number, nise: string | null, date: string, observation: string, photos: WorkPhoto[]];
const CONNECTION = ['id', 'nise', 'date', 'observation', 'photos'];

export const reconnectionService = orNot(
  request<unknown, Connection>('api/darav/reconection_service', CONNECTION, field),
);
export const desconection_service = orNot(
  request<unknown, Connection>('api/darav/desconection_service', CONNECTION, field),
);
