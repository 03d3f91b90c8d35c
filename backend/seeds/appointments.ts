import type { ConsultationRecord, HistoryItem } from '../../src/api/medical';
import type { ServiceLine } from '../../src/api/reservation';
import { dateText } from '../../src/core/dates';
import { keepAppointmentBill } from '../clinic/appointments';
import { emptyHistory, patientOf } from '../clinic/consultations';
import type { Appointment, Shop, StoredCustomer } from '../records';

const REASONS: Record<number, string[]> = {
  3: [
    'Control de presión',
    'Dolor lumbar',
    'Control prenatal',
    'Gripe y fiebre',
    'Revisión de exámenes',
    'Certificado',
  ],
};
const ERRANDS = ['Entrega a domicilio', 'Visita técnica', '', 'Revisión', 'Asesoría'];

const FINDINGS: [diagnosis: string, study: string, medicine: string, indications: string][] = [
  ['Hipertensión arterial', 'Perfil lipídico', 'Enalapril 20 mg', 'Una tableta cada 12 horas'],
  ['Lumbalgia mecánica', 'Radiografía de columna lumbar', 'Ibuprofeno 400 mg', 'Una tableta cada 8 horas, con comida'],
  ['Embarazo de 24 semanas', 'Ultrasonido obstétrico', 'Ácido fólico 5 mg', 'Una tableta al día'],
  [
    'Infección respiratoria alta',
    'Hemograma completo',
    'Acetaminofén 500 mg',
    'Una tableta cada 6 horas si hay fiebre',
  ],
];

function recordOf(company_id: number, position: number, client: StoredCustomer, services: ServiceLine[]) {
  const [title, study, medicine, indications] = FINDINGS[position % FINDINGS.length];
  const height = 152 + (position % 36);
  const weight = 54 + ((position * 3) % 45);
  const record: ConsultationRecord = {
    information: { company_id },
    customer: patientOf(client),
    medical_history: [],
    consultation: {
      height: String(height),
      weight: `${weight}.5`,
      body_mass: ((weight + 0.5) / (height / 100) ** 2).toFixed(2),
      temperature: position % 4 === 3 ? '38.4' : '36.6',
      glucose: position % 3 ? '96' : '',
      systolic: String(110 + ((position * 7) % 45)),
      diastolic: String(70 + ((position * 3) % 25)),
      heart_rate: '78',
      breathing_frequency: '16',
      first_mestruation: null,
      last_mestruation: client.gender === 2 ? '2026-11-28' : null,
      last_papanicolau: null,
      last_mammography: null,
      symptom: position % 5 ? 'Molestias desde hace una semana, sin fiebre.' : '',
    },
    diagnosis: {
      diagnostics: [{ title, observation: position % 2 ? 'Control en un mes.' : '' }],
      studies: [{ title: study, observation: 'En ayunas' }],
      procedures: services,
      prescriptions: [{ name: medicine, quantity: '30', observation: indications }],
    },
  };
  return record;
}

/** Those of several years know more of a patient than those of yesterday. */
function addHistories(shop: Shop, company_id: number): void {
  const patients = shop.customers.filter((client) => client.company_id === company_id);
  patients.forEach((client, position) => {
    Object.assign(client, {
      birth_day: 1 + (position % 28),
      birth_month: 1 + (position % 12),
      birth_year: 1941 + ((position * 13) % 80),
      civil_status_id: 1 + (position % 5),
    });
    if (position % 3 === 2) return;
    const history = emptyHistory();
    const answers = history[0].content as HistoryItem[];
    Object.assign(answers[position % answers.length], { is_selected: 1, observation: 'Madre y abuela materna' });
    Object.assign(answers[(position + 1) % answers.length], { is_selected: 0 });
    history[1].content = position % 2 ? ['Penicilina', 'Mariscos'] : [];
    history[5].content = position % 4 ? ['Losartán 50 mg'] : [];
    client.medical_history = history;
    client.contacts = position % 5 ? [{ name: 'Marta Solís Vargas', phone: '8811-2233' }] : [];
  });
}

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
  const clients = shop.customers.filter((client) => client.company_id === company_id);
  const titles = REASONS[shop.edition] ?? ERRANDS;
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
      title: titles[index % titles.length],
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
}
