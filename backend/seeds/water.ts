/*
 * Fills the water side of a shop with zones, subscribers, failure reports and orders to disconnect
 * or reconnect. Everything derives from a running position, with steps and remainders that spread
 * the cases, so only dates and ids differ between runs. The order in addWater matters: subscribers
 * need their zone, and reports and orders pick a subscriber and look up a user, so the users must
 * be in the shop beforehand.
 */
import type { FailureReport } from '../../src/api/water';
import { addDays } from '../../src/core/calendar';
import { dateText, getThisMonth } from '../../src/core/dates';
import type { Shop, StoredFailure, StoredOrderOfService, StoredSubscriber } from '../records';
import { TAXPAYERS } from './people';

const PLACES =
  `San Rafael Centro, Barrio Los Ángeles, El Higuerón, Calle Vieja, La Pradera, Alto de la Cruz, Bajo Los Murillo,
 Urbanización Vistas del Valle`.split(/,\s+/);
const LANDMARKS = `de la escuela, del salón comunal, de la plaza de deportes, de la ermita, del puente de hamaca,
 de la pulpería La Esquina`.split(/,\s+/);
const DIRECTIONS = ['al norte', 'al sur', 'al este', 'al oeste'];

const FAULTS = [
  'Fuga en la acera, frente al medidor. El agua corre hacia la calle y ya levantó parte del asfalto.',
  'Medidor con el vidrio quebrado',
  'Baja presión desde ayer en la tarde',
  'Tubo roto por una raíz, 10 metros antes de la entrada',
  'La llave de paso no cierra',
];

const daysAgo = (days: number): string => dateText(new Date(Date.now() - days * 24 * 60 * 60 * 1000));

/**
 * Position 5 lives 25 + 25 * 5 = 150 metres "al sur" of the sixth landmark.
 */
function subscriber(position: number, zone_id: number, place: string): StoredSubscriber {
  // The step of 37 shares no factor with the 228 taxpayers, so a name returns only after all have
  // had a meter.
  const { name, identification } = TAXPAYERS[(position * 37) % TAXPAYERS.length];
  const side = `${25 + 25 * (position % 12)} metros ${DIRECTIONS[position % 4]} ${LANDMARKS[position % LANDMARKS.length]}`;
  // A meter that was put in this month has not been read yet.
  const isNew = position % 29 === 28;
  return {
    zone_id,
    // Old meters begin with a zero.
    meter_number: position % 10 === 9 ? `0${41_000 + position}` : String(180_000 + position * 7),
    name,
    identification,
    address: `${place}, ${side}`,
    created_at: isNew ? null : `${addDays(getThisMonth(), -1 - (position % 4))} 09:${String(10 + (position % 50))}:00`,
    mether_cubic_actuality: isNew ? null : `${80 + ((position * 613) % 4_200)}.00`,
    nise: `SR-${String(10_001 + position)}`,
    // Taken out of service, but still on the list.
    is_removed: position % 23 === 22,
  };
}

const STATES: FailureReport['state_failure'][] = ['Pendiente', 'Pendiente', 'Trabajando', 'Finalizado'];

const about = ({ name, meter_number, address }: StoredSubscriber) => ({ client: name, meter_number, address });

/**
 * Needs at least one subscriber, as a remainder by zero finds none.
 */
function failureOf(shop: Shop, position: number): StoredFailure {
  const one = shop.water.subscribers[(position * 17 + 3) % shop.water.subscribers.length];
  const state_failure = STATES[position % STATES.length];
  // A pending report has nobody in charge, which is stored as id 0 and an empty name. Among the
  // others, positions 2 and 10 go to the first user and the rest to the fourth.
  const worker = state_failure === 'Pendiente' ? undefined : shop.users[position % 8 === 2 ? 0 : 3];
  return {
    ...about(one),
    id: shop.nextId(),
    company_id: 1,
    zone_id: one.zone_id,
    date: `${daysAgo(position % 6)} 14:${10 + position}:00`,
    state_failure,
    responsable_id: worker?.id ?? 0,
    responsable: worker?.name ?? '',
    description: FAULTS[position % FAULTS.length],
    images: Array.from({ length: position % 4 }, (_, photo) => ({ image: `fuga-${position}-${photo}.jpg` })),
  };
}

function orderOf(shop: Shop, position: number): StoredOrderOfService {
  const one = shop.water.subscribers[(position * 13 + 5) % shop.water.subscribers.length];
  // Every fifth order has a worker; the others keep id 0 and an empty name.
  const worker = position % 5 === 4 ? shop.users[3] : undefined;
  return {
    ...about(one),
    id: shop.nextId(),
    company_id: 1,
    nise: one.nise,
    zone_id: one.zone_id,
    responsable_id: worker?.id ?? 0,
    responsable: worker?.name ?? '',
  };
}

/** Zones of some 60 houses, or of 250 in a large utility, each read in the last days of the month before. */
export function addWater(shop: Shop, subscribers: number): void {
  const { water } = shop;
  const houses = subscribers > 1000 ? 250 : 60;
  // Rounding up gives the remainder its own zone: 130 subscribers make three zones, the last with
  // 10.
  const zones = Math.ceil(subscribers / houses);
  for (let zone = 0; zone < zones; zone++) {
    const place = PLACES[zone % PLACES.length];
    // After the eight place names the list starts over with a number, so the ninth zone is "San
    // Rafael Centro 2".
    const round = Math.floor(zone / PLACES.length);
    water.zones.push({ id: 31 + zone, name: round ? `${place} ${round + 1}` : place });
  }
  for (let position = 0; position < subscribers; position++) {
    // The index counts from the first zone in the list, so water.zones has to be empty when
    // addWater starts.
    const zone = water.zones[Math.floor(position / houses)];
    water.subscribers.push(subscriber(position, zone.id, zone.name));
  }
  water.failures = Array.from({ length: 12 }, (_, position) => failureOf(shop, position));
  water.disconnections = Array.from({ length: 9 }, (_, position) => orderOf(shop, position));
  // Starting at 20 keeps these positions apart from the 0 to 8 of the disconnections. With more
  // than 330 subscribers no index wraps round, and the two lists have no subscriber in common.
  water.reconnections = Array.from({ length: 6 }, (_, position) => orderOf(shop, position + 20));
}
