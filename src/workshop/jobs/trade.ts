import type { IconName } from '../../ui/Icon';

/** What tells the work on an order of one trade from another's. */
export interface Trade {
  /** The scenes that it opens. */
  scenes: {
    services: 'carRepair' | 'carwash';
    jobs: 'serviceItem' | 'serviceItemCarWash';
    parts: 'carPartsMain' | 'carPartsCarwash';
  };
  /** Of the services that are offered. */
  service_type: number;
  /** What whoever does the work is called: alone, together, and when there is nobody. */
  people: { one: string; more: string; none: string };
  /** Stands over an order without pictures. */
  picture: IconName;
  /** What is done on the vehicle. */
  work: string;
  /** What was only seen on it; without a name there is no such thing. */
  observation?: string;
}

export const WORKSHOP: Trade = {
  scenes: { services: 'carRepair', jobs: 'serviceItem', parts: 'carPartsMain' },
  service_type: 0,
  people: { one: 'Mecánico', more: 'Mecánicos', none: 'No hay mecánicos que mostrar' },
  picture: 'car-side',
  work: 'Reparación',
  observation: 'Observación',
};

/** Over those who are there. */
export function peopleWord({ people }: Trade, amount: number): string {
  if (amount === 0) return people.none;
  return amount === 1 ? people.one : people.more;
}
