import { WorkshopConstants as Is } from '../api/workshop/constants';
import type { Trade } from '../workshop/jobs/trade';

/** How a car wash works on an order: whatever is done is a service, and those who do it are responsible for it. */
export const CAR_WASH: Trade = {
  scenes: { services: 'carwash', jobs: 'serviceItemCarWash', parts: 'carPartsCarwash' },
  service_type: Is.SERVICE_TYPE_REVIEW,
  people: { one: 'Responsable', more: 'Responsables', none: 'No hay responsables que mostrar' },
  picture: 'car-wash',
  work: 'Servicio',
};
