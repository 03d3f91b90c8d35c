/** The name under which a phone starts the app. */
export const ENTRY = 'TarveloAppRN';

/** The nine editions by the number of the kind of company that each serves. */
export const Edition = {
  SHOP: 0,
  WORKSHOP: 1,
  DOCTOR: 3,
  REPAIR_SHOP: 5,
  RESTAURANT: 7,
  HARDWARE_STORE: 10,
  ONLINE_INVOICING: 11,
  WATER_UTILITY: 12,
  CAR_WASH: 16,
};

/** `country_id` of the country whose tax authority the app knows. */
export const COSTA_RICA = 47;

const edition = process.env.EXPO_PUBLIC_COMPANY_TYPE_ID ?? (globalThis as { COMPANY_TYPE_ID?: number }).COMPANY_TYPE_ID;

const picks = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, position) => ({
    id: first + position,
    name: String(first + position).padStart(2, '0'),
  }));

const MONTHS = 'Enero Febrero Marzo Abril Mayo Junio Julio Agosto Setiembre Octubre Noviembre Diciembre'.split(' ');

/** What a build fixes. The edition decides colours, menus and rules all over the app. */
export const AppConfig = {
  COMPANY_TYPE_ID: Number(edition ?? 0),
  /** Host of the app-version service; empty means that the back end's own host answers. */
  GET_UPDATE: process.env.EXPO_PUBLIC_VERSION_SERVICE ?? '',
  /** The tax authority's public taxpayer service. */
  TAXPAYER_SERVICE: process.env.EXPO_PUBLIC_TAXPAYER_SERVICE ?? '',
  /** The service that keeps the installation orders of one client firm. */
  INSTALLATION_SERVICE: process.env.EXPO_PUBLIC_INSTALLATION_SERVICE ?? '',
  QX_WHATSAPP: process.env.EXPO_PUBLIC_SUPPORT_WHATSAPP ?? '+50640001234',
  /** The video that explains CABYS codes. */
  CABYS_VIDEO: process.env.EXPO_PUBLIC_CABYS_VIDEO ?? 'https://www.youtube.com/results?search_query=c%C3%B3digo+cabys',
  database_name: 'darav.db',
  database_version: '1.0',
  database_displayname: 'SQLite Darav Database',
  database_size: 200000,
  days: picks(1, 31),
  months: MONTHS.map((name, position) => ({ id: position + 1, name })),
  hours: picks(0, 23),
  minutes: picks(0, 59),
};
