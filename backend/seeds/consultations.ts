/*
 * Gives a clinic's patients their histories and their visits. Both kinds of seed go by the
 * position of a patient in the list and not by chance, so the same position yields the same
 * complaint and figures. recordOf builds one full consultation, which addCourses uses as a base
 * and partly overwrites for patients who return over four years. addHistories changes the
 * customers themselves, among them the birth year that recordOf reads, so it should run before
 * records are made.
 */
import { whole } from '../../src/api/answers';
import type { ConsultationRecord, HistoryItem } from '../../src/api/medical';
import type { ServiceLine } from '../../src/api/reservation';
import { addDays } from '../../src/core/calendar';
import { dateText } from '../../src/core/dates';
import { emptyHistory, noSigns, patientOf, patientsOf } from '../clinic/consultations';
import type { Shop, StoredCustomer } from '../records';

type Visit = [reason: string, diagnosis: string, study: string, medicine: string, indications: string];

/**
 * Shared by the table and the filter in visitOf, which compares the exact text.
 */
const PRENATAL = 'Control prenatal';
const VISITS: Visit[] = [
  ['Control de presión', 'Hipertensión arterial', 'Perfil lipídico', 'Enalapril 20 mg', 'Una tableta cada 12 horas'],
  [
    'Dolor lumbar',
    'Lumbalgia mecánica',
    'Radiografía de columna lumbar',
    'Ibuprofeno 400 mg',
    'Una tableta cada 8 horas, con comida',
  ],
  [PRENATAL, 'Embarazo de 24 semanas', 'Ultrasonido obstétrico', 'Ácido fólico 5 mg', 'Una tableta al día'],
  [
    'Gripe y fiebre',
    'Infección respiratoria alta',
    'Hemograma completo',
    'Acetaminofén 500 mg',
    'Una tableta cada 6 horas si hay fiebre',
  ],
  [
    'Revisión de exámenes',
    'Anemia ferropénica',
    'Ferritina',
    'Sulfato ferroso 300 mg',
    'Una tableta al día, en ayunas',
  ],
];

/**
 * Gender 2 chooses among all five visits, others among the four without the prenatal one. At
 * position 2 the first get the prenatal visit and the others 'Gripe y fiebre'.
 */
function visitOf({ gender }: StoredCustomer, position: number): Visit {
  const visits = VISITS.filter(([reason]) => gender === 2 || reason !== PRENATAL);
  return visits[position % visits.length];
}

/**
 * With the same client and position this is the reason that belongs to the record from recordOf,
 * so an appointment's title and its findings agree.
 */
export const reasonOf = (client: StoredCustomer, position: number): string => visitOf(client, position)[0];

/**
 * Position chooses the visit and most of the signs, while the client's id decides height and the
 * base weight. The services are put in as procedures without being copied.
 */
export function recordOf(
  company_id: number,
  position: number,
  client: StoredCustomer,
  services: ServiceLine[],
  date: string,
) {
  const [, title, study, medicine, indications] = visitOf(client, position);
  // People keep their height, and about their weight.
  const height = 152 + (client.id % 36);
  // Position moves the weight by at most 2 kg. The text adds a half, and so does the body mass:
  // client 10 at position 0 is 162 cm and 84.5 kg, which gives 32.20.
  const weight = 54 + ((client.id * 3) % 45) + (position % 3);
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
      last_mestruation: client.gender === 2 && whole(client.birth_year) > 1975 ? addDays(date, -12) : null,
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
export function addHistories(shop: Shop, company_id: number): void {
  // The position in this list decides everything below, so another order of patients would give
  // them other histories.
  const patients = patientsOf(shop, company_id);
  patients.forEach((client, position) => {
    // Days stop at 28 so that they exist in every month. Years run from 1941 to 2004, and 64
    // patients in a row all get different ones because 13 and 64 share no factor.
    Object.assign(client, {
      birth_day: 1 + (position % 28),
      birth_month: 1 + (position % 12),
      birth_year: 1941 + ((position * 13) % 64),
      civil_status_id: 1 + (position % 5),
    });
    // Every third patient keeps the new birth date and civil status but gets no history or
    // contacts here.
    if (position % 3 === 2) return;
    // Sections are reached by index, so this depends on the order in which emptyHistory lists
    // them: the first holds items to tick, the second and sixth plain texts.
    const history = emptyHistory();
    const answers = history[0].content as HistoryItem[];
    // One item is answered with yes and the next with no; the others stay as emptyHistory made
    // them, so all states of an answer occur.
    Object.assign(answers[position % answers.length], { is_selected: 1, observation: 'Madre y abuela materna' });
    Object.assign(answers[(position + 1) % answers.length], { is_selected: 0 });
    history[1].content = position % 2 ? ['Penicilina', 'Mariscos'] : [];
    history[5].content = position % 4 ? ['Losartán 50 mg'] : [];
    client.medical_history = history;
    client.contacts = position % 5 ? [{ name: 'Marta Solís Vargas', phone: '8811-2233' }] : [];
  });
}

/** Those who come again and again, and what for. */
const COURSES: [title: string, months: number, changes: Course][] = [
  [
    'Control de presión',
    3,
    {
      finding: 'Hipertensión arterial esencial',
      advice: 'Dieta baja en sal y caminata diaria de 30 minutos.',
      studies: ['Perfil lipídico', 'Creatinina y electrolitos'],
      medicines: [
        ['Enalapril 20 mg', '180', 'Una tableta cada 12 horas'],
        ['Hidroclorotiazida 25 mg', '90', 'Media tableta cada mañana'],
      ],
      // Visit 1 is the latest, with 129 over 79. Visit 16, four years back, has 174 over 94.
      signs: (visit) => ({ systolic: String(126 + 3 * visit), diastolic: String(78 + visit) }),
    },
  ],
  [
    'Control de diabetes',
    4,
    {
      finding: 'Diabetes mellitus tipo 2',
      advice: 'Revisar los pies cada noche. Cita con nutrición.',
      studies: ['Hemoglobina glicosilada', 'Microalbuminuria'],
      medicines: [['Metformina 850 mg', '240', 'Una tableta con el desayuno y otra con la cena']],
      // From 117 at the latest visit up to 216 at the twelfth.
      signs: (visit) => ({ glucose: String(108 + 9 * visit) }),
    },
  ],
  [
    'Control de asma',
    6,
    {
      finding: 'Asma leve persistente',
      advice: 'Evitar humo y polvo; vacuna contra la influenza al día.',
      studies: ['Espirometría'],
      medicines: [['Salbutamol inhalador', '2', 'Dos inhalaciones si hay silbido, cada 6 horas']],
      signs: (visit) => ({ breathing_frequency: String(15 + (visit % 4)) }),
    },
  ],
];

/**
 * What stays the same through all visits of a course; only signs depends on the visit.
 */
interface Course {
  finding: string;
  advice: string;
  studies: string[];
  medicines: [name: string, quantity: string, observation: string][];
  /** The further back, the worse they were. */
  signs: (visit: number) => Partial<ConsultationRecord['consultation']>;
}

/**
 * Ends in a blank so that repeated copies join as sentences; trim takes the last blank away.
 */
const LONG = 'Refiere dolor que empieza por la tarde, cede con reposo y vuelve al subir gradas. ';

/** What people wrote where a figure was asked for, what was never filled in, and what came from an older program. */
const ODD: Partial<ConsultationRecord>[] = [
  { consultation: { ...noSigns(), heart_rate: '80 a 90', temperature: null, weight: 'no se deja pesar' } },
  { consultation: { ...noSigns(), height: 170, weight: '70.50', body_mass: 24.39, glucose: null, symptom: null } },
  { consultation: { ...noSigns(), last_mestruation: '28-11-2025', last_papanicolau: '2025-08-14T12:00:00.000Z' } },
  { diagnosis: { diagnostics: [], studies: [], procedures: [], prescriptions: [] } },
  {
    consultation: { ...noSigns(), symptom: LONG.repeat(20).trim() },
    diagnosis: {
      diagnostics: [{ title: LONG.repeat(3).trim(), observation: LONG.repeat(12).trim() }],
      studies: [],
      procedures: [],
      prescriptions: [
        { name: 'Ácido acetilsalicílico con recubrimiento entérico 100 mg', quantity: '1.5', observation: '' },
      ],
    },
  },
];

/** Four years of visits of the same patients, the last one some weeks ago. */
export function addCourses(shop: Shop, company_id: number): void {
  // The first 15 patients share three courses, five patients to each.
  const patients = patientsOf(shop, company_id).slice(0, 15);
  const now = new Date();
  patients.forEach((client, position) => {
    const [title, months, course] = COURSES[position % COURSES.length];
    // Counts back from now, so a course every 3 months has 16 visits and one every 6 months has 8.
    for (let visit = 1; visit <= 48 / months; visit++) {
      // Date accepts months below zero and rolls them into earlier years. Days run from 3 to 17,
      // which every month has, and each patient has a day of their own.
      const day = new Date(now.getFullYear(), now.getMonth() - months * visit, 3 + position);
      const start = `${dateText(day)} ${String(8 + (position % 8)).padStart(2, '0')}`;
      // The position is the patient's and not the visit's, so weight and the signs that the course
      // leaves alone stay equal from visit to visit.
      const record = recordOf(company_id, position, client, [], dateText(day));
      // Only the second visit of the first five patients is odd; beyond them ODD[position] is
      // undefined, and spreading that adds nothing.
      const odd = visit === 2 ? ODD[position] : undefined;
      // Order matters inside: the course's signs cover those of the record, and odd comes last,
      // replacing the whole consultation or diagnosis and not single fields. Its nested objects
      // are not copied, so each call of addCourses hands out the same ones.
      shop.appointments.push({
        id: shop.nextId(),
        company_id,
        title: odd ? '' : title,
        responsable_id: company_id === 1 ? 1 : 4,
        client_id: client.id,
        start_date: `${start}:00:00`,
        end_date: `${start}:30:00`,
        creation_date: `${start}:00:00`,
        observation: '',
        services: [],
        is_active: 1,
        is_confirm: 1,
        is_started: 1,
        is_done: 1,
        consultation: {
          ...record,
          consultation: { ...record.consultation, ...course.signs(visit) },
          diagnosis: {
            diagnostics: [{ title: course.finding, observation: course.advice }],
            studies: course.studies.map((study) => ({ title: study, observation: 'En ayunas' })),
            procedures: [],
            prescriptions: course.medicines.map(([name, quantity, observation]) => ({ name, quantity, observation })),
          },
          ...odd,
        },
      });
    }
  });
}
