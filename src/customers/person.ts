import { AppConfig, Edition } from '../core/config';

/** What this edition calls those it serves. */
export const person = (): string => (AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR ? 'paciente' : 'cliente');

/** The same at the beginning of a text. */
export const Person = (): string => (AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR ? 'Paciente' : 'Cliente');
