/*
 * Lists the dates and measurements of a consultation with their labels, for the screens that show
 * them and for joining two versions of a record. The types of the field names are derived from the
 * same table, so a sign is whatever vital sign is neither a date nor the symptom.
 */
import type { VitalSigns } from '../../api/medical';
import type { IconName } from '../../ui/Icon';

/**
 * `as const` keeps the field names literal; without it `DateField` would be any string, and `Sign`
 * would exclude every field.
 */
export const DATES = [
  { field: 'first_mestruation', label: 'Fecha de la primera mestruación' },
  { field: 'last_mestruation', label: 'Fecha de la última mestruación' },
  { field: 'last_papanicolau', label: 'Fecha del último Papanicolau' },
  { field: 'last_mammography', label: 'Fecha de la última Mastografía' },
] as const;

export type DateField = (typeof DATES)[number]['field'];
export type Sign = Exclude<keyof VitalSigns, DateField | 'symptom'>;

interface SignRow {
  field: Sign;
  /** The second figure of a pair. */
  and?: Sign;
  label: string;
  icon: IconName;
  unit: string;
}

/**
 * The order here is the order on the screen. Systolic and diastolic share a row, and read together
 * like 120/80.
 */
export const SIGNS: SignRow[] = [
  { field: 'height', label: 'Altura', icon: 'human-male-height', unit: 'cm' },
  { field: 'weight', label: 'Peso', icon: 'scale-bathroom', unit: 'kg' },
  { field: 'body_mass', label: 'Masa corporal', icon: 'human', unit: 'kg/m2' },
  { field: 'temperature', label: 'Temperatura', icon: 'thermometer', unit: '°C' },
  { field: 'glucose', label: 'Guclosa', icon: 'diabetes', unit: 'mg/dl' },
  { field: 'systolic', and: 'diastolic', label: 'Presión arterial', icon: 'gauge', unit: 'mmHg' },
  { field: 'heart_rate', label: 'Frecuencia cardiaca', icon: 'heart-pulse', unit: 'l/m' },
  { field: 'breathing_frequency', label: 'Frecuencia respiratoria', icon: 'stethoscope', unit: 'r/m' },
];
