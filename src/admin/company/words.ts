/*
 * Names a company in Spanish, in lower case or capitalised, as the running edition calls it.
 */
import { AppConfig, Edition } from '../../core/config';

/** A doctor's companies are clinics. */
const isClinic = (): boolean => AppConfig.COMPANY_TYPE_ID === Edition.DOCTOR;
export const company = (): string => (isClinic() ? 'clínica' : 'compañía');
export const Company = (): string => (isClinic() ? 'Clínica' : 'Compañía');
