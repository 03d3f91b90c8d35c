/*
 * Keeps the appointments of a shop and hands what was done in them to the register as documents of
 * the kind 'consultations'. An appointment is booked by save, moved on by its flags (confirmed,
 * started, done) and shown in a calendar of fifteen days. The bill made by keepAppointmentBill
 * carries the number of its appointment, so both are found by the same id. The handlers therefore
 * work on two stores: shop.appointments for the calendar, shop.documents for what waits to be
 * paid.
 */
import { decimal, isSet, whole } from '../../src/api/answers';
import type { Reservation, ReservationDays, ServiceLine } from '../../src/api/reservation';
import { dateText } from '../../src/core/dates';
import { clientOf, documentRows } from '../documents';
import { documentLine, lineOf } from '../lines';
import { dropDocument, openDocument } from '../order';
import type { Appointment, Shop } from '../records';
import type { Body, Routes } from '../route';

export const appointmentOf = (shop: Shop, wanted: unknown): Appointment | undefined =>
  shop.appointments.find(({ id }) => id === whole(wanted));

/** "24/12/2026 9:30 AM" */
function shown(date: string): string {
  const [day, time = '00:00'] = date.split(' ');
  const [hours, minutes] = time.split(':');
  // Hour 0 and hour 12 both leave 0 after the division and become 12: "00:15" is shown as 12:15
  // AM, "13:05" as 1:05 PM.
  const hour = Number(hours) % 12 || 12;
  return `${day.split('-').reverse().join('/')} ${hour}:${minutes} ${Number(hours) < 12 ? 'AM' : 'PM'}`;
}

/**
 * Joins an appointment with the names and pictures of its company, responsible user and customer;
 * a missing one gives empty text or null instead of failing. The consultation is left out of the
 * row. Dates go out twice: readable, and under a leading underscore as stored.
 */
function rowOf(shop: Shop, appointment: Appointment): Reservation {
  const { consultation: _consultation, client_id, start_date, end_date, ...same } = appointment;
  const company = shop.companies.find(({ id }) => id === appointment.company_id);
  const responsible = shop.users.find(({ id }) => id === appointment.responsable_id);
  const client = shop.customers.find(({ id }) => id === client_id);
  return {
    ...same,
    company_name: company?.name ?? '',
    company_photo_url: company?.photo_url ?? null,
    company_currency: company?.currency ?? '₡',
    responsable_name: responsible?.name ?? '',
    responsable_photo_url: responsible?.photo_url ?? null,
    customer_id: client_id,
    customer_name: client?.name ?? '',
    customer_identification: client?.identification ?? '',
    customer_phone: client?.phone ?? '',
    customer_email: client?.email ?? '',
    customer_photo_url: client?.photo_url ?? null,
    start_date: shown(start_date),
    end_date: shown(end_date),
    _start_date: start_date,
    _end_date: end_date,
    creation_date: shown(appointment.creation_date),
  };
}

/** The week before the day asked for, and the one after it. */
function agendaOf(shop: Shop, { date, company_id }: Body): ReservationDays {
  const [year, month, day] = String(date).split('-').map(Number);
  // Date carries days outside the month over: for 2026-03-03 the first day is 3 - 7 = -4, which is
  // 24 February, and the last is 10 March.
  const days = Array.from({ length: 15 }, (_, position) => dateText(new Date(year, month - 1, day - 7 + position)));
  // filter makes a new array, so sorting leaves the shop's own order alone. Stored dates run from
  // year to second, so comparing them as text sorts them by time. Cancelled appointments are not
  // filtered out.
  const own = shop.appointments
    .filter((appointment) => appointment.company_id === whole(company_id))
    .sort((one, other) => one.start_date.localeCompare(other.start_date));
  return Object.fromEntries(
    days.map((key) => [
      key,
      own.filter(({ start_date }) => start_date.startsWith(key)).map((appointment) => rowOf(shop, appointment)),
    ]),
  );
}

/** What was done waits at the register: the procedures of a consultation, elsewhere the services that were booked. */
export function keepAppointmentBill(shop: Shop, appointment: Appointment): void {
  const { id, company_id, responsable_id, client_id, start_date, services, consultation } = appointment;
  const items = consultation ? consultation.diagnosis.procedures : services;
  // Dropped before the new one is added, so saving again replaces the bill instead of doubling it.
  // It also comes before the check for no items: a bill whose items were all removed disappears.
  dropDocument(shop, 'consultations', id);
  if (items.length === 0) return;
  shop.documents.push({
    id,
    company_id,
    kind: 'consultations',
    date: start_date,
    user_id: responsable_id,
    client_id,
    client_name: shop.customers.find((client) => client.id === client_id)?.name ?? null,
    discount_percent: 0,
    apply_service_tax: 0,
    currency_id: 29,
    lines: items.flatMap((item, position) => {
      // The catalogue knows the taxes; the price is the one that was agreed.
      const product = shop.products.find((candidate) => candidate.id === whole(item.id));
      // An item that is no longer in the catalogue gives no line, but the numbering follows the
      // items: with the second of three unknown, the lines are 1 and 3. An agreed price of 0
      // stands, while a quantity of 0 counts as 1.
      return product
        ? [lineOf({ ...product, price: item.price ?? product.price }, decimal(item.quantity) || 1, position + 1)]
        : [];
    }),
  });
}

/**
 * The sorting, the search by day and the readable form of a date rely on this layout.
 */
const isDate = (text: unknown) => /^\d{4}-\d{2}-\d{2} \d{2}:\d{2}:\d{2}$/.test(String(text));

function save(body: Body, shop: Shop): number {
  const known = appointmentOf(shop, body.id);
  const client = shop.customers.find(({ id }) => id === whole(body.client_id));
  // The number 0 asks for a new appointment; another number must belong to a stored one. A refusal
  // is answered with 0, success with the appointment's number.
  if (!client || !isDate(body.start_date) || !isDate(body.end_date) || (!known && whole(body.id) !== 0)) return 0;
  const fields = {
    company_id: whole(body.company_id),
    title: String(body.title ?? ''),
    responsable_id: whole(body.responsable_id),
    client_id: client.id,
    start_date: String(body.start_date),
    end_date: String(body.end_date),
    observation: String(body.observation ?? ''),
    services: (body.services as ServiceLine[] | undefined) ?? [],
  };
  // The flags, the creation date and a consultation already begun are not among the fields, so
  // they survive an edit.
  if (known) return Object.assign(known, fields).id;
  const now = new Date();
  const creation_date = `${dateText(now)} ${now.toTimeString().slice(0, 8)}`;
  const state = { is_active: 1, is_confirm: 0, is_started: 0, is_done: 0 };
  const added = { id: shop.nextId(), ...fields, ...state, creation_date };
  shop.appointments.push(added);
  return added.id;
}

export const appointments: Routes = {
  signedIn: {
    'reservation/getReservations': (body, shop) => agendaOf(shop, body),
    'reservation/addReservation': save,
    'reservation/getReservation'({ id }, shop) {
      // Reads the waiting bill, not the appointment, so one that has no open document is not
      // found.
      const waiting = openDocument(shop, 'consultations', id);
      if (!waiting) return { error: 'not_found' };
      return { id: waiting.id, services: waiting.lines.map(documentLine), ...clientOf(shop, waiting) };
    },
    'reservation/deleteReservation'(body, shop) {
      const { id, from, company_id } = body;
      // From the register (1) only the waiting bill goes and the appointment stays as it is.
      // Otherwise the appointment itself is cancelled, and the answer is the calendar.
      if (whole(from) === 1) {
        const state = dropDocument(shop, 'consultations', id);
        return { state, items: documentRows(shop, company_id, 'consultations') };
      }
      const appointment = appointmentOf(shop, id);
      // Cancelling is possible only before the start. The entry stays stored with is_active at 0.
      const state = !!appointment?.is_active && !appointment.is_started && !appointment.is_done;
      if (appointment && state) appointment.is_active = 0;
      return { state, items: agendaOf(shop, body) };
    },
    'reservation/confirmReservation'(body, shop) {
      const appointment = appointmentOf(shop, body.id);
      const state = !!appointment?.is_active && !appointment.is_done;
      if (appointment && state) appointment.is_confirm = 1;
      return { state, items: agendaOf(shop, body) };
    },
    'reservation/apiSendReservationEmail': ({ reservation_id }, shop) => (appointmentOf(shop, reservation_id) ? 1 : 0),
    'reservation/startReservation'({ id }, shop) {
      const appointment = appointmentOf(shop, id);
      if (!appointment || !isSet(appointment.is_active) || appointment.is_done) return 0;
      appointment.is_started = 1;
      return 1;
    },

    'medical/getMedicalConsultationPos': ({ company_id, search }, shop) =>
      documentRows(shop, company_id, 'consultations', search),
  },
};
