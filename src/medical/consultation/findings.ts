/*
 * Holds the wording, icons and keys of the lists in a diagnosis, so that one form and one row can
 * serve several kinds of finding. A `FindingKind` names its list by `key`, and a screen reads
 * `diagnosis[kind.key]` with it. The functions at the end hide that some findings have a title and
 * others a name.
 */
import type { Diagnosis, Diagnostic, Prescription } from '../../api/medical';
import { textOf } from '../../core/shown';
import type { IconName } from '../../ui/Icon';

export type Finding = Diagnostic | Prescription;

/** One of the lists that a doctor writes by hand. */
export interface FindingKind {
  /**
   * Procedures are left out because they are shown in rows of their own and aren't written by
   * hand.
   */
  key: Exclude<keyof Diagnosis, 'procedures'>;
  /** Of the whole list. */
  title: string;
  icon: IconName;
  empty: string;
  /** In its menu. */
  noun: string;
  /** Title of the form for one. */
  form: string;
  nameLabel: string;
  missing: string;
  noteLabel: string;
  notePlaceholder: string;
  removal: string;
}

export const DIAGNOSTICS: FindingKind = {
  key: 'diagnostics',
  title: 'Diagnósticos',
  icon: 'notebook-heart-outline',
  empty: '¡No hay diagnósticos registrados!',
  noun: 'diagnóstico',
  form: 'Diagnóstico',
  nameLabel: 'Título',
  missing: '¡Debe de escribir el título del diagnóstico!',
  noteLabel: 'Observaciones',
  notePlaceholder: 'Oservaciones',
  removal: '¿Esta seguro de borrar este diagnóstico?',
};

/**
 * The labels of the name and of the note, and the note's placeholder, come from `DIAGNOSTICS`;
 * changing them there changes them here.
 */
export const STUDIES: FindingKind = {
  ...DIAGNOSTICS,
  key: 'studies',
  title: 'Estudios de laboratorios',
  icon: 'microscope',
  empty: '¡No hay estudios registrados!',
  noun: 'estudio',
  form: 'Estudios de laboratorio',
  missing: '¡Debe de escribir el título del studio!',
  removal: '¿Esta seguro de borrar este estudio de laboratorio?',
};

export const PRESCRIPTIONS: FindingKind = {
  key: 'prescriptions',
  title: 'Receta de medicamentos',
  icon: 'pill',
  empty: '¡No hay recetas registradas!',
  noun: 'medicamento',
  form: 'Receta médica',
  nameLabel: 'Nombre del medicamento',
  missing: '¡Debe de escribir el nombre del medicamento!',
  noteLabel: 'Indicaciones',
  notePlaceholder: 'Indicaciones',
  removal: '¿Esta seguro de borrar esta receta médica?',
};

/**
 * Has no `key`, as `FindingKind` doesn't admit this list. `as const` keeps the icon a literal,
 * which an icon's type needs.
 */
export const PROCEDURES = {
  title: 'Procedimientos médicos',
  icon: 'doctor',
  empty: '¡No hay procedimientos registrados!',
} as const;

/**
 * Goes by the presence of the key and not by its value, so a prescription whose name is null isn't
 * searched for a title.
 */
export const nameOf = (finding: Finding): string => textOf('name' in finding ? finding.name : finding.title);

/** As its row shows it. */
export const headingOf = (finding: Finding): string =>
  'name' in finding ? `${textOf(finding.quantity)} ${nameOf(finding)}`.trim() : nameOf(finding);
