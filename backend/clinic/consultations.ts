/*
 * Runs the medical side of an appointment: it opens the record for the doctor, stores what was
 * written, and lists the files of patients. The findings of one visit live on the appointment,
 * while personal data and medical history live on the customer and are shared by that customer's
 * visits. recordOf merges the two for reading and saveRecord splits them again. Ending a
 * consultation marks the appointment as done and has keepAppointmentBill pass its procedures to
 * the register.
 */
import { isSet, whole } from '../../src/api/answers';
import type {
  ConsultationRecord,
  HistoryItem,
  HistorySection,
  MedicalFile,
  Patient,
  VitalSigns,
} from '../../src/api/medical';
import { CIVIL_STATUS } from '../customer';
import { openDocument } from '../order';
import { keepPicture } from '../pictures';
import type { Appointment, Shop, StoredCustomer } from '../records';
import type { Routes } from '../route';
import { contains, page } from '../search';
import { IDENTIFICATION_TYPES } from '../seeds/people';
import { appointmentOf, keepAppointmentBill } from './appointments';

/**
 * The order matters: fileOf picks the sections by position, 0 to 5. A section without questions
 * starts with an empty list, and fileOf reads its entries as plain words instead of answers.
 */
const QUESTIONS: [name: string, questions: string][] = [
  ['Antecedentes heredofamiliares', 'Diabetes, Hipertensión, Cáncer, Cardiopatías, Enfermedad renal, Epilepsia'],
  ['Alergias', ''],
  ['Antecedentes patológicos', 'Cirugías, Hospitalizaciones, Fracturas, Transfusiones, Asma, Enfermedad tiroidea'],
  ['Antecedentes no patológicos', 'Fumado, Alcohol, Ejercicio, Café, Vacunas al día'],
  ['Antecedentes ginecobstétricos', 'Embarazos, Partos, Cesáreas, Abortos, Anticonceptivos'],
  ['Medicamentos', ''],
];

/**
 * Builds new objects on each call, so answers filled in for one patient can't show up with
 * another.
 */
export const emptyHistory = (): HistorySection[] =>
  QUESTIONS.map(([name, questions]) => ({
    name,
    content: questions
      ? questions.split(', ').map((question) => ({ name: question, is_selected: null, observation: '' }))
      : [],
  }));

export const noSigns = (): VitalSigns => ({
  height: '',
  weight: '',
  body_mass: '',
  temperature: '',
  glucose: '',
  systolic: '',
  diastolic: '',
  heart_rate: '',
  breathing_frequency: '',
  first_mestruation: null,
  last_mestruation: null,
  last_papanicolau: null,
  last_mammography: null,
  symptom: '',
});

const textOf = (value: unknown) => String(value ?? '');

/**
 * Puts a customer into the shape of the medical form: a birth day of 7 becomes "07", the year
 * becomes text, and what is missing becomes null, empty text or an empty list.
 */
export const patientOf = (client: StoredCustomer): Patient => ({
  name: client.name,
  identification_type: client.identification_type_id ?? null,
  identification: client.identification ?? '',
  birth_day: client.birth_day ? textOf(client.birth_day).padStart(2, '0') : null,
  birth_month: client.birth_month ?? null,
  birth_year: client.birth_year ? textOf(client.birth_year) : null,
  gender: client.gender ?? null,
  civil_status_id: client.civil_status_id ?? null,
  phone: client.phone ?? '',
  email: client.email ?? '',
  contacts: client.contacts ?? [],
  photo_url: client.photo_url ?? null,
});

/** The short form doesn't ask who is a firm: a "Cédula Jurídica" tells. */
const isPerson = ({ type_id, identification_type_id }: StoredCustomer): boolean =>
  type_id ? whole(type_id) === 1 : whole(identification_type_id) !== 2;

/** Firms among the customers pay, but are never ill. */
export const patientsOf = (shop: Shop, company_id: unknown): StoredCustomer[] =>
  shop.customers.filter((client) => client.company_id === whole(company_id) && isPerson(client));

/** What the doctor finds: the patient as known today, the history, and an empty page for today's findings. */
function recordOf(shop: Shop, appointment: Appointment): ConsultationRecord | undefined {
  const client = shop.customers.find(({ id }) => id === appointment.client_id);
  if (!client) return undefined;
  const { company_id, title, start_date } = appointment;
  // The first opening already stores a record on the appointment, with the booked services as the
  // first procedures. From then on keepAppointmentBill bills the procedures and no longer the
  // services. Later openings keep what is there.
  appointment.consultation ??= {
    information: { company_id },
    customer: patientOf(client),
    medical_history: [],
    consultation: noSigns(),
    diagnosis: { diagnostics: [], studies: [], procedures: appointment.services, prescriptions: [] },
  };
  // The later spreads win: current customer data replace the copy in the record, and the history
  // is the customer's own. appointment_id has to go out here, because saving finds the appointment
  // by it.
  return {
    ...appointment.consultation,
    information: {
      ...appointment.consultation.information,
      appointment_id: appointment.id,
      title,
      start_date,
    } as ConsultationRecord['information'],
    customer: { ...appointment.consultation.customer, ...patientOf(client) },
    medical_history: client.medical_history ?? emptyHistory(),
  };
}

function saveRecord(shop: Shop, appointment: Appointment, client: StoredCustomer, record: ConsultationRecord): void {
  // The two photo fields only steer the upload, so they are taken off before the patient is
  // written to the customer and into the record.
  const { new_photo, old_photo, ...patient } = record.customer;
  const photo_url = new_photo ? keepPicture(shop, 'paciente', patient.photo_url, old_photo) : patient.photo_url;
  // The form says identification_type where the customer has identification_type_id, and patientOf
  // reads the latter; without this line a changed type would be lost at the next opening. The
  // history goes to the customer so that the next visit starts from it.
  Object.assign(client, patient, {
    photo_url,
    identification_type_id: patient.identification_type,
    medical_history: record.medical_history,
  });
  appointment.consultation = { ...record, customer: { ...patient, photo_url } };
}

/**
 * Without a stored history this gives the blank questions of the section.
 */
const chosen = (client: StoredCustomer, section: number): HistoryItem[] =>
  ((client.medical_history ?? emptyHistory())[section]?.content ?? []) as HistoryItem[];

/**
 * Without a stored history this gives an empty list. The stored entries are plain texts and are
 * wrapped as objects with a name.
 */
const words = (client: StoredCustomer, section: number) =>
  ((client.medical_history?.[section]?.content ?? []) as string[]).map((name) => ({ name }));

function fileOf(shop: Shop, client: StoredCustomer): MedicalFile {
  const { birth_day, birth_month, birth_year, gender } = patientOf(client);
  // Only finished visits with a record count, newest first; filter has made a new array, so the
  // sort doesn't touch the shop's order.
  const visits = shop.appointments
    .filter(({ client_id, consultation, is_done }) => client_id === client.id && consultation && is_done)
    .sort((one, other) => other.start_date.localeCompare(one.start_date));
  return {
    name: client.name,
    identification: client.identification ?? '',
    identification_type:
      IDENTIFICATION_TYPES.find(({ id }) => id === whole(client.identification_type_id))?.name ?? null,
    photo_url: client.photo_url ?? null,
    birth_day,
    birth_month,
    birth_year,
    gender,
    civil_status: CIVIL_STATUS.find(({ id }) => id === whole(client.civil_status_id))?.name ?? null,
    email: client.email ?? '',
    phone: client.phone ?? '',
    medical_history: chosen(client, 0),
    alergies: words(client, 1),
    pathological_history: chosen(client, 2),
    non_pathological_history: chosen(client, 3),
    gynecological_history: chosen(client, 4),
    active_medicine: words(client, 5),
    consultations: visits.map(({ id, title, responsable_id, start_date }) => ({
      id,
      title,
      responsable: shop.users.find((user) => user.id === responsable_id)?.name ?? null,
      date: start_date.slice(0, 10).split('-').reverse().join('/'),
    })),
  };
}

export const consultations: Routes = {
  signedIn: {
    'medical/getMedicalConsultation'({ consult_id }, shop) {
      const appointment = appointmentOf(shop, consult_id);
      const consultation = appointment && recordOf(shop, appointment);
      if (!consultation) return { error: 'not_found' };
      return {
        consultation,
        identification_type: IDENTIFICATION_TYPES.map(({ id, name }) => ({ id, name })),
        civil_status: CIVIL_STATUS,
      };
    },
    'medical/saveMedicalConsultation'({ consultation, end_consult }, shop) {
      // The number comes back inside the record, where recordOf put it.
      const record = consultation as ConsultationRecord & { information: { appointment_id?: unknown } };
      const appointment = appointmentOf(shop, record?.information?.appointment_id);
      const client = shop.customers.find(({ id }) => id === appointment?.client_id);
      if (!appointment || !client || !record.customer || !record.diagnosis) return 0;
      // Must come before the billing below, which reads the procedures from the stored
      // consultation.
      saveRecord(shop, appointment, client, record);
      // Once paid, it is not billed again; while it waits, the register has what was last saved.
      const bills = appointment.is_done ? openDocument(shop, 'consultations', appointment.id) : isSet(end_consult);
      if (isSet(end_consult)) appointment.is_done = 1;
      if (bills) keepAppointmentBill(shop, appointment);
      return 1;
    },
    'medical/getMedicalFiles': ({ search, company_id, page: number, items }, shop) =>
      page(
        patientsOf(shop, company_id).filter((client) => contains(search, client.name, client.identification)),
        number,
        whole(items),
      ).map((client) => fileOf(shop, client)),
    'medical/getMedicalFile'({ id }, shop) {
      // The id is that of an appointment, as listed under consultations in a patient's file, not
      // that of the patient.
      const record = appointmentOf(shop, id)?.consultation;
      return record ? { consultation: record.consultation, diagnosis: record.diagnosis } : { error: 'not_found' };
    },
  },
};
