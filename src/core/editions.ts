import { whole } from '../api/answers';
import { inkOnWhite } from '../ui/contrast';
import type { IconName } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';
import { AppConfig } from './config';

interface Edition {
  name: string;
  slug: string;
  /** The edition's page in each store. */
  android: string;
  ios: string;
}

const edition = (name: string, slug: string, ios: string): Edition => ({
  name,
  slug,
  android: `https://play.google.com/store/apps/details?id=cr.tarvelo.${slug}`,
  ios: `https://apps.apple.com/app/id${ios}`,
});

const EDITIONS: Record<number, Edition> = {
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

export const currentEdition = (): Edition => EDITIONS[AppConfig.COMPANY_TYPE_ID] ?? EDITIONS[0];

const MENU_ICONS: Record<number, IconName> = {
  1: 'cash-register',
  2: 'clipboard-text-outline',
  3: 'silverware-fork-knife',
  4: 'clipboard-text-outline',
  5: 'clipboard-text-outline',
  6: 'package-variant-closed',
  7: 'account-group',
  8: 'chart-bar',
  9: 'clipboard-text-outline',
  10: 'cog',
  11: 'key-variant',
  12: 'help-circle',
  13: 'calendar-month',
  14: 'printer',
  15: 'tow-truck',
  16: 'hospital-building',
  17: 'wrench',
  18: 'car-wash',
};

const COLORED = inkOnWhite(Palette.main);

export interface MenuIcon {
  name: IconName;
  color: string;
}

export const menuColor = (connected?: boolean): string => (connected ? COLORED : Ink.faint);

/** The drawing of a menu section, in the edition's colour, or grey without a connection. */
export function getMenuIcon(id: number | string, connected?: boolean): MenuIcon | undefined {
  const name = MENU_ICONS[whole(id)];
  return name && { name, color: menuColor(connected) };
}

const COMPANY_ICONS: Record<number, IconName> = { 1: 'garage', 3: 'hospital-building', 16: 'garage' };

/** The building before a company's name. */
export const getCompanyIcon = (): IconName => COMPANY_ICONS[AppConfig.COMPANY_TYPE_ID] ?? 'store';
