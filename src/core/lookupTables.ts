const UNITS: [name: string, abbreviation: string, plural_name: string | null][] = [
  ['Unidad', 'Unid', 'Unidades'],
  ['Kilo', 'Kl', 'Kilos'],
  ['Metro', 'm', 'Metros'],
  ['Litro', 'L', 'Litros'],
  ['Gramo', 'gr', 'Gramos'],
  ['Caja', 'cajas', 'Cajas'],
  ['Cartón', 'cartón', 'Cartones'],
  ['Centimetro', 'cm', 'Centimetros'],
  ['Pie', 'Pie', null],
];

/** Lists of the back end that a device needs without a connection too. */
export const OfflineLookupTables = {
  unit_type: UNITS.map(([name, abbreviation, plural_name], position) => ({
    id: position + 1,
    name,
    abbreviation,
    plural_name,
    unit_code: null,
  })),
  /** Those of Costa Rica. */
  identification_type: ['Cédula Física', 'Cédula Jurídica', 'DIMEX', 'NITE'].map((name, position) => ({
    id: position + 1,
    name,
    code: position + 1,
    country_id: 47,
  })),
};
