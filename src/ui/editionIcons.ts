/*
 * Looks up icon names for menu sections and for the type of company in fixed tables, and picks the
 * colour of the menu icons. An unknown section gives undefined, an unknown company type the icon
 * of a store.
 */
import { whole } from '../api/answers';
import { AppConfig } from '../core/config';
import { inkOnWhite } from './contrast';
import type { IconName } from './Icon';
import { Ink, Palette } from './palette';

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

/**
 * Reckoned once, at loading: the main colour, darkened as far as it needs to be readable on white.
 */
const COLORED = inkOnWhite(Palette.main);

export interface MenuIcon {
  name: IconName;
  color: string;
}

/**
 * Leaving out `connected` counts as having no connection and gives grey.
 */
export const menuColor = (connected?: boolean): string => (connected ? COLORED : Ink.faint);

/** The drawing of a menu section, in the edition's colour, or grey without a connection. */
export function getMenuIcon(id: number | string, connected?: boolean): MenuIcon | undefined {
  // The id may come as text, so it is turned into a number first: "7" finds 'account-group' just
  // as 7 does.
  const name = MENU_ICONS[whole(id)];
  return name && { name, color: menuColor(connected) };
}

const COMPANY_ICONS: Record<number, IconName> = { 1: 'garage', 3: 'hospital-building', 16: 'garage' };

/** The building before a company's name. */
export const getCompanyIcon = (): IconName => COMPANY_ICONS[AppConfig.COMPANY_TYPE_ID] ?? 'store';
