import { AppConfig } from '../core/config';

/** What this edition calls those it serves. */
export const person = (): string => (AppConfig.COMPANY_TYPE_ID === 3 ? 'paciente' : 'cliente');

/** The same at the beginning of a text. */
export const Person = (): string => (AppConfig.COMPANY_TYPE_ID === 3 ? 'Paciente' : 'Cliente');
