import { dateText } from '../../src/core/dates';
import { keepAppointmentBill } from '../clinic/appointments';
import { patientsOf } from '../clinic/consultations';
import type { Appointment, Shop } from '../records';
import { addCourses, addHistories, reasonOf, recordOf } from './consultations';

const ERRANDS = ['Entrega a domicilio', 'Visita técnica', '', 'Revisión', 'Asesoría'];

const at = (daysAhead: number, minutes: number): string => {
  const now = new Date();
  const day = dateText(new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysAhead));
  const two = (number: number) => String(number).padStart(2, '0');
  return `${day} ${two(Math.floor(minutes / 60))}:${two(minutes % 60)}:00`;
};

/** An agenda in all states around today; a practice has a full one, and years behind it. */
export function addAppointments(shop: Shop, company_id: number): void {
  const practice = shop.edition === 3;
  if (practice) addHistories(shop, company_id);
  const services = shop.products.filter((product) => product.company_id === company_id && product.is_service === 1);
  const clients = practice
    ? patientsOf(shop, company_id)
    : shop.customers.filter((client) => client.company_id === company_id);
  if (services.length === 0) return;
  const add = (day: number, position: number, slot: number) => {
    const index = Math.abs(day * 11 + position);
    const client = clients[3 + ((index * 7) % 60)];
    const booked = [services[index % Math.min(services.length, 24)]].map((service) => ({
      ...service,
      quantity: 1,
      duration_time: '00:30:00',
      cabys_code: service.cabys?.code ?? '',
    }));
    const past = day < 0;
    const cancelled = index % 9 === 8;
    const start = 8 * 60 + slot * 30;
    const appointment: Appointment = {
      id: shop.nextId(),
      company_id,
      title: practice ? reasonOf(client, index) : ERRANDS[index % ERRANDS.length],
      responsable_id: company_id === 1 ? 1 + (index % 2) * 2 : 4,
      client_id: client.id,
      start_date: at(day, start),
      end_date: at(day, start + 30),
      creation_date: at(day - 3, 600),
      observation: index % 6 === 5 ? 'Llega con acompañante; prefiere que la llamen antes de la cita.' : '',
      services: booked,
      is_active: cancelled ? 0 : 1,
      is_confirm: past || index % 3 === 1 ? 1 : 0,
      is_started: (past || (day === 0 && position < 2)) && !cancelled ? 1 : 0,
      is_done: (past || (day === 0 && position === 0)) && !cancelled ? 1 : 0,
    };
    if (practice && appointment.is_started) {
      appointment.consultation = recordOf(company_id, index, client, appointment.is_done ? booked : []);
    }
    shop.appointments.push(appointment);
    // What was done yesterday and today hasn't all been paid.
    if (appointment.is_done && (day === 0 || (day === -1 && position < 5))) keepAppointmentBill(shop, appointment);
  };
  const perDay = practice ? 14 : 3;
  for (let day = -7; day <= 14; day++) {
    // Nobody comes on Sundays.
    if (new Date(Date.now() + day * 24 * 60 * 60 * 1000).getDay() === 0) continue;
    for (let position = 0; position < perDay; position++) add(day, position, position + (position > 6 ? 2 : 0));
  }
  for (let visit = 1; practice && visit <= 60; visit++) add(-20 * visit, visit % 6, visit % 12);
  if (practice) addCourses(shop, company_id);
}
