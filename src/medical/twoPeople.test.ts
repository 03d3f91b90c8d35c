/*
 * Describes two forms, an appointment and a consultation, to the shared twoPeople test. For both
 * it tells how to open and save the screen, what one person changes ("mine") and what another does
 * ("theirs"), how to read what the backend holds, and how that looks with both changes in it. The
 * two sets of changes touch different fields, so neither has to give way to the other.
 */
import { expect } from 'vitest';
import type { Appointment } from '../../backend/records';
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { deleteCustomer } from '../api/customer';
import { getMedicalConsultation } from '../api/medical';
import type { Product } from '../api/pos';
import { deleteReservation, getReservations, type Reservation } from '../api/reservation';
import { addDays } from '../core/calendar';
import { getDate } from '../core/dates';
import { minutesOf } from '../sale/services/booked';
import { Booking } from './agenda/Booking';
import { later } from './agenda/moment';
import { DoctorsFindings } from './consultation/DoctorsFindings';
import { DIAGNOSTICS } from './consultation/findings';
import { MedicalConsultation, type OpenConsultation } from './consultation/MedicalConsultation';
import { VitalSigns } from './consultation/VitalSigns';

const bench = testBackend(3);

/**
 * Looked up afresh at every call, so it follows what the backend holds at that moment and is
 * undefined once no started appointment is left.
 */
const visit = () => bench.shop.appointments.find(({ company_id, is_started }) => company_id === 1 && is_started);
/**
 * The cast holds once the consultation has loaded, which is why open awaits start() before it
 * hands the screen over.
 */
const recordOf = ({ consultation }: MedicalConsultation) => (consultation.value as OpenConsultation).record;

/**
 * Works on the diagnosis of the screen's own record, so what store() adds is there when endConsult
 * saves. edit() has to come first, as it provides the form that the name is typed into.
 */
function diagnose(screen: MedicalConsultation, name: string): void {
  const findings = new DoctorsFindings(recordOf(screen).diagnosis);
  findings.edit(DIAGNOSTICS);
  findings.editing?.form.set('name', name);
  findings.store();
}

/** As it stood before it was changed. */
let weight = '';

const DAY = addDays(getDate(), 40);
const booked = () =>
  bench.shop.appointments.findLast(({ company_id, is_started }) => company_id === 1 && !is_started) as Appointment;

twoPeople(bench, {
  appointment: form({
    // The reservation is fetched the way the agenda does it, by day, and then picked by id; the
    // day is the part of start_date before the space.
    async open() {
      const { id, start_date } = booked();
      const [day] = start_date.split(' ');
      const reservation = (await getReservations(day, 1))[day].find((row) => row.id === id) as Reservation;
      return new Booking({ company_index: 0, date: null, reservation });
    },
    save: (screen) => screen.save(),
    mine(screen) {
      screen.form.set('observation', 'Trae exámenes');
      // A copy with an id and a duration of its own, so the shop's product stays as it is and the
      // appointment grows by two hours.
      screen.selectService({ ...bench.shop.products[0], id: 9001, duration_time: '02:00' } as Product);
    },
    // Further away than one answer about the agenda tells.
    theirs: ({ setStartDay }) => setStartDay(DAY),
    stored() {
      const { start_date, end_date, services, observation } = booked();
      // The end is checked against the start plus the minutes of all services. It fits only if the
      // added service was counted from the moved day, which takes both persons' changes.
      const minutes = services.reduce((sum, line) => sum + minutesOf(line), 0);
      return { observation, day: start_date.slice(0, 10), lasts: end_date === later(start_date, minutes) };
    },
    both: { observation: 'Trae exámenes', day: DAY, lasts: true },
    remove: () => deleteReservation(booked().id, 0, DAY, 1),
  }),
  consultation: form({
    async open() {
      const screen = new MedicalConsultation(visit()?.id ?? 0);
      await screen.consultation.start();
      return screen;
    },
    save: (screen) => screen.endConsult(),
    mine(screen) {
      const { consultation } = recordOf(screen);
      // Kept before it is overwritten, because back() needs it to undo the change.
      weight = String(consultation.weight);
      new VitalSigns(consultation).set('weight', '70');
      diagnose(screen, 'Asma');
    },
    back(screen) {
      new VitalSigns(recordOf(screen).consultation).set('weight', weight);
      const { diagnosis } = recordOf(screen);
      diagnosis.diagnostics = diagnosis.diagnostics.filter(({ title }) => title !== 'Asma');
    },
    theirs(screen) {
      const signs = new VitalSigns(recordOf(screen).consultation);
      for (const [sign, value] of [
        ['systolic', '185'],
        ['diastolic', '110'],
        ['height', '170'],
      ] as const) {
        signs.set(sign, value);
      }
      diagnose(screen, 'Gripe');
      // The same position that stored() reads as medical_history[1], so the two indexes must stay
      // in step.
      const allergies = screen.consultation.value?.written[1];
      allergies?.type('Látex');
      allergies?.add();
    },
    // The body mass shows that the two changes met: 70 kg from one person and 170 cm from the
    // other give 70 / 1.7² = 24.22, which neither could reach alone.
    async stored() {
      const { consultation } = await getMedicalConsultation(visit()?.id ?? 0);
      if (!consultation) return consultation;
      const { medical_history, diagnosis } = consultation;
      const titles = diagnosis.diagnostics.map(({ title }) => title);
      return { ...consultation.consultation, allergies: medical_history[1].content, titles };
    },
    both: {
      systolic: '185',
      diastolic: '110',
      height: '170',
      weight: '70',
      body_mass: '24.22',
      allergies: expect.arrayContaining(['Látex']),
      titles: expect.arrayContaining(['Gripe', 'Asma']),
    },
    remove: () => deleteCustomer(visit()?.client_id ?? 0, null, '', 1, 0),
  }),
});
