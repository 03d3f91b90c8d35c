/*
 * Fills a company's agenda from a week ago to two weeks ahead, and for a practice adds older
 * visits, histories and courses. Client, services and state of an appointment follow from its day
 * and position by remainders, not by chance, so the mix stays the same for the same stock of
 * records. Finished appointments of today and a few of yesterday also get a bill that waits for
 * payment.
 */
import { addDays, companyDate, weekday } from '../../src/core/calendar';
import { COSTA_RICA } from '../../src/core/config';
import { later } from '../../src/medical/agenda/moment';
import { keepAppointmentBill } from '../clinic/appointments';
import { patientsOf } from '../clinic/consultations';
import type { Appointment, Shop } from '../records';
import { addCourses, addHistories, reasonOf, recordOf } from './consultations';

const ERRANDS = ['Entrega a domicilio', 'Visita técnica', '', 'Revisión', 'Asesoría'];
const LONG_TITLE =
  'Revisión completa con entrega de resultados, explicación a la familia y plan para los próximos seis meses';

function titleOf(index: number, reason: string): string {
  if (index % 17 === 4) return LONG_TITLE;
  return index % 13 === 6 ? '' : reason;
}

const today = () => companyDate({ country_id: COSTA_RICA });

/**
 * Minutes count from midnight: 510 is half past eight.
 */
const at = (daysAhead: number, minutes: number): string => later(`${addDays(today(), daysAhead)} 00:00:00`, minutes);

/** An agenda in all states around today; a practice has a full one, and years behind it. */
export function addAppointments(shop: Shop, company_id: number, inWeek = 0): void {
  const practice = shop.edition === 3;
  if (practice) addHistories(shop, company_id);
  const services = shop.products.filter((product) => product.company_id === company_id && product.is_service === 1);
  const clients = practice
    ? patientsOf(shop, company_id)
    : shop.customers.filter((client) => client.company_id === company_id);
  // Without services there is nothing to book, and the remainder by their number below would find
  // no entry.
  if (services.length === 0) return;
  const add = (day: number, position: number, slot: number) => {
    // Day -1 at position 3 gives |-11 + 3| = 8, which makes a cancelled appointment, as 8 % 9 is
    // 8.
    const index = Math.abs(day * 11 + position);
    // Reaches positions 3 to 62, so the list must hold at least 63 clients.
    const client = clients[3 + ((index * 7) % 60)];
    // Most come for one thing, some for three, and a few haven't said.
    const number = index % 11 === 5 ? 0 : index % 7 === 3 ? 3 : 1;
    // Takes neighbouring services from the first 24 at most, starting over at the end of a short
    // list.
    const booked = Array.from({ length: number }, (_, next) => {
      const service = services[(index + next) % Math.min(services.length, 24)];
      return { ...service, quantity: 1, duration_time: '00:30:00', cabys_code: service.cabys?.code ?? '' };
    });
    const past = day < 0;
    const cancelled = index % 9 === 8;
    const start = 8 * 60 + slot * 30;
    const appointment: Appointment = {
      id: shop.nextId(),
      company_id,
      title: titleOf(index, practice ? reasonOf(client, index) : ERRANDS[index % ERRANDS.length]),
      responsable_id: company_id === 1 ? 1 + (index % 2) * 2 : 4,
      client_id: client.id,
      start_date: at(day, start),
      end_date: at(day, start + 30 * Math.max(1, number)),
      creation_date: at(day - 3, 600),
      observation: index % 6 === 5 ? 'Llega con acompañante; prefiere que la llamen antes de la cita.' : '',
      services: booked,
      is_active: cancelled ? 0 : 1,
      is_confirm: past || index % 3 === 1 ? 1 : 0,
      is_started: (past || (day === 0 && position < 2)) && !cancelled ? 1 : 0,
      is_done: (past || (day === 0 && position === 0)) && !cancelled ? 1 : 0,
    };
    // A visit that has begun but isn't done gets its record without services yet.
    if (practice && appointment.is_started) {
      appointment.consultation = recordOf(
        company_id,
        index,
        client,
        appointment.is_done ? booked : [],
        at(day, 0).slice(0, 10),
      );
    }
    shop.appointments.push(appointment);
    // What was done yesterday and today hasn't all been paid.
    if (appointment.is_done && (day === 0 || (day === -1 && position < 5))) keepAppointmentBill(shop, appointment);
  };
  // A wish for 100 a week is spread over six days: 17 a day, and two side by side.
  const perDay = inWeek ? Math.ceil(inWeek / 6) : practice ? 14 : 3;
  // So many work side by side that the last one goes home at five.
  const together = Math.ceil(perDay / 16);
  for (let day = -7; day <= 14; day++) {
    // Nobody comes on Sundays, but whoever tries the app on one sees a day at work.
    if (day !== 0 && weekday(addDays(today(), day)) === 'Dom') continue;
    for (let position = 0; position < perDay; position++) {
      const slot = Math.floor(position / together);
      // From the eighth slot on, two are skipped: slot 6 ends at 11:30 and the next starts at
      // 12:30. Slot 15 then starts at 16:30 and ends at five.
      add(day, position, slot + (slot > 6 ? 2 : 0));
    }
  }
  // One visit every 20 days, back to 1200 days ago.
  for (let visit = 1; practice && visit <= 60; visit++) add(-20 * visit, visit % 6, visit % 12);
  if (practice) addCourses(shop, company_id);
}
