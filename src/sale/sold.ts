import { AppConfig, Edition } from '../core/config';

/** What this edition calls what it sells. */
export const sold = (): string => (AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING ? 'servicio' : 'producto');

/** The same at the beginning of a text. */
export const Sold = (): string => (AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING ? 'Servicio' : 'Producto');
