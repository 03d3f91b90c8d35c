/*
 * Answers the requests of people who read water meters and of those who work on failures,
 * disconnections and reconnections. All of it lives in `shop.water`: readings update the
 * subscriber they belong to, and finished work is added to `done` with its photos. A failure goes
 * from "Pendiente" over "Trabajando" to "Finalizado", each step checking the one before; an order
 * of service is carried out in a single step. Refusals come back as 0 or, for a reading, as a
 * state.
 */
import { decimal, whole } from '../src/api/answers';
import type { MeasureState, WorkPhoto } from '../src/api/water';
import { getDate, getTime } from '../src/core/dates';
import { keepPicture } from './pictures';
import type { Shop, StoredFailure, StoredOrderOfService, StoredSubscriber, User } from './records';
import type { Body, Routes } from './route';

const zoneName = ({ water }: Shop, zone_id: number): string => water.zones.find(({ id }) => id === zone_id)?.name ?? '';

/** Zones are given to those who read meters. */
const zonesOf = ({ water }: Shop, user: User) =>
  user.permission.some(({ slug }) => slug === 'seemeasure') ? water.zones : [];

const asAnswered = ({ zone_id: _zone, is_removed: _removed, ...subscriber }: StoredSubscriber) => subscriber;

/**
 * Someone without the permission for meters gets an empty list here, as `zonesOf` gives no zones.
 */
function clientsByZone(_body: Body, shop: Shop, user: User) {
  return zonesOf(shop, user).map((zone) => ({
    ...zone,
    clients: shop.water.subscribers.filter(({ zone_id }) => zone_id === zone.id).map(asAnswered),
  }));
}

const DAY = 24 * 60 * 60 * 1000;

/**
 * By month, the last day of one month and the first of the next are different rounds. Otherwise
 * the days between count, in either direction: 14 apart is the same round, 15 is not.
 */
const isSameRound = ({ water }: Shop, one: string, other: string): boolean =>
  water.takes_monthly
    ? one.slice(0, 7) === other.slice(0, 7)
    : Math.abs(Date.parse(one.slice(0, 10)) - Date.parse(other.slice(0, 10))) < 15 * DAY;

/** A meter is read once in a round; what it shows then is its last reading from the next download on. */
function saveMeasurement({ zone_id, meter_number, mether_cubic, date, observation }: Body, shop: Shop) {
  const state = (state: MeasureState) => ({ state });
  const { water } = shop;
  const subscriber = water.subscribers.find(
    (one) => one.zone_id === whole(zone_id) && one.meter_number === meter_number,
  );
  const measure = decimal(mether_cubic);
  if (!subscriber || subscriber.is_removed || !Number.isFinite(measure)) return state('0');
  // Asked before the amount is compared. A reading of 120 that is sent again would equal the last
  // reading by now and be answered with "amount_is_zero", although it is already registered.
  if (water.readings.some((one) => one.subscriber === subscriber && isSameRound(shop, one.date, String(date)))) {
    return state('exist_a_register');
  }
  // A meter without a last reading counts as 0, so a first reading of 0 is turned away too.
  if (measure === decimal(subscriber.mether_cubic_actuality ?? 0)) return state('amount_is_zero');
  water.readings.push({ subscriber, measure, date: String(date), observation: String(observation ?? '') });
  // Readings may arrive late. An older one is kept in `readings` but doesn't set the last reading
  // back. The dates are compared as texts, which needs them to begin with the year.
  if (String(date) >= (subscriber.created_at ?? '')) {
    subscriber.created_at = String(date);
    subscriber.mether_cubic_actuality = measure.toFixed(2);
  }
  return state('1');
}

function pendingServices({ company_id, zone_id }: Body, shop: Shop) {
  const { failures, disconnections, reconnections } = shop.water;
  // Without a zone, or with 0, the work of all zones is given. The zone's number is replaced by
  // its name in the answer.
  const wanted = <Work extends { company_id: number; zone_id: number }>(work: Work[]) =>
    work
      .filter((one) => one.company_id === whole(company_id) && (!whole(zone_id) || one.zone_id === whole(zone_id)))
      .map(({ company_id: _company, zone_id, ...one }) => ({ ...one, zone: zoneName(shop, zone_id) }));
  return {
    failure: wanted(failures),
    service_disconection: wanted(disconnections),
    service_reconection: wanted(reconnections),
  };
}

function saveFailure({ nise, description, failure_address, images }: Body, shop: Shop) {
  const { water } = shop;
  const subscriber = water.subscribers.find((one) => one.nise === nise);
  if (!subscriber || !description) return 0;
  const failure: StoredFailure = {
    id: shop.nextId(),
    company_id: 1,
    zone_id: subscriber.zone_id,
    client: subscriber.name,
    meter_number: subscriber.meter_number,
    address: String(failure_address),
    date: `${getDate()} ${getTime()}`,
    state_failure: 'Pendiente',
    responsable_id: 0,
    responsable: '',
    description: String(description),
    images: (images as string[]).map((image) => ({ image: keepPicture(shop, 'averia', image) ?? '' })),
  };
  // Put in front, so the newest failure comes first in `pendingServices`.
  water.failures.unshift(failure);
  return failure.id;
}

function startWork({ id }: Body, shop: Shop, user: User) {
  const failure = shop.water.failures.find((one) => one.id === whole(id));
  // Covers an unknown id as well as work already begun, so the first person to start keeps the
  // failure.
  if (failure?.state_failure !== 'Pendiente') return 0;
  Object.assign(failure, { state_failure: 'Trabajando', responsable_id: user.id, responsable: user.name });
  return 1;
}

const keepAll = (shop: Shop, photos: unknown) =>
  (photos as WorkPhoto[]).map(({ photo_url }) => ({ image: keepPicture(shop, 'trabajo', photo_url) ?? '' }));

function endWork({ id, observation, photos }: Body, shop: Shop, user: User) {
  const failure = shop.water.failures.find((one) => one.id === whole(id));
  // Only the one who started may finish. Sent a second time, the state is "Finalizado" already,
  // and `done` gets no second entry.
  if (failure?.state_failure !== 'Trabajando' || failure.responsable_id !== user.id) return 0;
  failure.state_failure = 'Finalizado';
  shop.water.done.push({ id: failure.id, observation: String(observation), images: keepAll(shop, photos) });
  return 1;
}

/**
 * Makes the handler for one kind of order. The list is given as a function because the shop is
 * known only when a request comes in.
 */
const carryOut =
  (orders: (shop: Shop) => StoredOrderOfService[]) =>
  ({ id, nise, observation, photos }: Body, shop: Shop, user: User) => {
    const order = orders(shop).find((one) => one.id === whole(id) && one.nise === nise);
    // A responsible person marks the order as carried out, so a repeated request gets 0 and
    // changes nothing.
    if (!order || order.responsable_id) return 0;
    Object.assign(order, { responsable_id: user.id, responsable: user.name });
    shop.water.done.push({ id: order.id, observation: String(observation), images: keepAll(shop, photos) });
    return 1;
  };

/**
 * The request for zones answers 0 in place of an empty list, unlike `clientsByZone`.
 */
export const water: Routes = {
  signedIn: {
    'api/darav/darav_get_zones': (_body, shop, user) => (zonesOf(shop, user).length ? zonesOf(shop, user) : 0),
    'api/darav/clients_by_zone': clientsByZone,
    'api/darav/save_measurement': saveMeasurement,
    'api/darav/pending_service_client': pendingServices,
    'api/darav/save_failure': saveFailure,
    'api/darav/start_work_failure': startWork,
    'api/darav/end_work_failure': endWork,
    'api/darav/desconection_service': carryOut(({ water }) => water.disconnections),
    'api/darav/reconection_service': carryOut(({ water }) => water.reconnections),
  },
};
