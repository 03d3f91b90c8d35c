/*
 * Describes a medical consultation and the calls that load, save and list it.
 * `getMedicalConsultation` brings one `ConsultationRecord`, a form edits it, and
 * `saveMedicalConsultation` sends the same structure back, so its types describe both directions.
 * Apart from that, `getMedicalConsultationPos` lists consultations for the register, while
 * `getMedicalFiles` and `getMedicalFile` serve for reading a patient's past ones.
 */
import type { Flag, Value } from './pos';
import type { Choice } from './reference';
import { request } from './request';
import type { ServiceLine } from './reservation';
import { RouteNames } from './routes';

/** A consultation that waits at the register. */
export type ConsultationRow = {
  id: number;
  client_name: string | null;
  responsable_name: string | null;
  /** In base currency. */
  total: Value;
  date: string;
};

export interface Contact {
  name: string;
  phone: string;
}

export interface Patient {
  name: string | null;
  identification_type: Value | null;
  identification: string | null;
  /** "01" to "31". */
  birth_day: Value | null;
  birth_month: Value | null;
  birth_year: Value | null;
  /** 1 male, 2 female. */
  gender: Value | null;
  civil_status_id: Value | null;
  phone: string | null;
  email: string | null;
  contacts: Contact[] | null;
  /** A file name; a new picture's base64 between double quotes. */
  photo_url: string | null;
  new_photo?: 1;
  old_photo?: string | null;
}

/** 1 yes, 0 no, anything else: nobody has asked. */
export interface HistoryItem {
  name: string;
  /**
   * Three states, so a plain truth test is not enough: it would merge 0 with null, and would take
   * the text "0" for a yes.
   */
  is_selected: Flag | null;
  observation: string | null;
}

/** Allergies and medicines hold texts, the other four questions. */
export interface HistorySection {
  name: string;
  /**
   * The element type doesn't follow from the section's type, so test each entry with `typeof`
   * before reading `is_selected`.
   */
  content: (HistoryItem | string)[] | null;
}

/** Measurements are texts as they were typed. */
export interface VitalSigns {
  height: Value | null;
  weight: Value | null;
  body_mass: Value | null;
  temperature: Value | null;
  glucose: Value | null;
  systolic: Value | null;
  diastolic: Value | null;
  heart_rate: Value | null;
  breathing_frequency: Value | null;
  /**
   * The spelling belongs to the data exchanged: a key renamed here would no longer match the
   * record that arrives.
   */
  first_mestruation: string | null;
  last_mestruation: string | null;
  last_papanicolau: string | null;
  last_mammography: string | null;
  symptom: string | null;
}

export interface Diagnostic {
  title: string;
  observation: string;
}

export type LabStudy = Diagnostic;
export type Procedure = ServiceLine;

export interface Prescription {
  name: string;
  quantity: string;
  observation: string;
}

export interface Diagnosis {
  diagnostics: Diagnostic[];
  studies: LabStudy[];
  procedures: Procedure[];
  prescriptions: Prescription[];
}

/** Travels back whole, with every field that it came with. */
export interface ConsultationRecord {
  /**
   * The company travels inside the record, which is why `saveMedicalConsultation` has no argument
   * for it.
   */
  information: { company_id: Value };
  customer: Patient;
  medical_history: HistorySection[];
  consultation: VitalSigns;
  diagnosis: Diagnosis;
}

export interface ConsultationSummary {
  id: number;
  title: string | null;
  responsable: string | null;
  date: string | null;
}

interface Named {
  name: string | null;
}

/**
 * Not interchangeable with `Patient`: the civil status is a text here instead of an id, and the
 * history comes as separate nullable lists instead of named sections.
 */
export interface MedicalFile {
  name: string | null;
  identification: string | null;
  identification_type: string | null;
  photo_url: string | null;
  birth_day: Value | null;
  birth_month: Value | null;
  birth_year: Value | null;
  gender: Value | null;
  civil_status: string | null;
  email: string | null;
  phone: string | null;
  medical_history: HistoryItem[] | null;
  alergies: Named[] | null;
  pathological_history: HistoryItem[] | null;
  non_pathological_history: HistoryItem[] | null;
  gynecological_history: HistoryItem[] | null;
  active_medicine: Named[] | null;
  consultations: ConsultationSummary[] | null;
}

/**
 * The two choice lists come along with the record, so `identification_type` and `civil_status_id`
 * can be shown by name without another request.
 */
export const getMedicalConsultation = request<
  { consultation: ConsultationRecord; identification_type: Choice[]; civil_status: Choice[] },
  [consult_id: Value]
>('medical/getMedicalConsultation', ['consult_id']);
/** 1 when it was saved. `end_consult` 1 closes the consultation. */
export const saveMedicalConsultation = request<
  unknown,
  [consultation: ConsultationRecord, date: string, end_consult: 0 | 1]
>('medical/saveMedicalConsultation', ['consultation', 'date', 'end_consult']);
export const getMedicalConsultationPos = request<ConsultationRow[], [company_id: number, search: string]>(
  RouteNames.GET_CONSULTATION_POS,
  ['company_id', 'search'],
);
/**
 * Callers give three arguments; the fourth field, `items`, is filled from `fixed`, so each call
 * asks for a page of 50 files.
 */
export const getMedicalFiles = request<MedicalFile[], [search: string, company_id: number, page: number]>(
  'medical/getMedicalFiles',
  ['search', 'company_id', 'page', 'items'],
  { fixed: { items: 50 } },
);
/** One consultation of a patient, to read. */
export const getMedicalFile = request<Pick<ConsultationRecord, 'consultation' | 'diagnosis'>, [id: number]>(
  'medical/getMedicalFile',
  ['id'],
);
