/*
 * Finds the store pages of the running edition by its company type. Both links are built once,
 * when the module loads.
 */
import { AppConfig } from './config';

interface Store {
  name: string;
  slug: string;
  /** The edition's page in each store. */
  android: string;
  ios: string;
}

/**
 * The slug ends the Android package name, so changing it changes the link; iOS goes by number
 * alone.
 */
const edition = (name: string, slug: string, ios: string): Store => ({
  name,
  slug,
  android: `https://play.google.com/store/apps/details?id=cr.tarvelo.${slug}`,
  ios: `https://apps.apple.com/app/id${ios}`,
});

const EDITIONS: Record<number, Store> = {
  0: edition('Tarvelo POS', 'pos', '6500000000'),
  1: edition('Tarvelo Taller', 'taller', '6500000001'),
  3: edition('Tarvelo Médico', 'medico', '6500000003'),
  5: edition('Tarvelo Electrónica', 'electronica', '6500000005'),
  7: edition('Tarvelo Restaurante', 'restaurante', '6500000007'),
  10: edition('Tarvelo Ferretería', 'ferreteria', '6500000010'),
  11: edition('Tarvelo Factura', 'factura', '6500000011'),
  12: edition('Tarvelo Acueducto', 'acueducto', '6500000012'),
  16: edition('Tarvelo Lavacar', 'lavacar', '6500000016'),
};

/**
 * A type without an entry, such as 2, gets entry 0, so there is a result for every number.
 */
export const currentEdition = (): Store => EDITIONS[AppConfig.COMPANY_TYPE_ID] ?? EDITIONS[0];
