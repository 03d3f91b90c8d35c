import { decimal, whole } from '../api/answers';
import { COSTA_RICA } from './config';

const THIRTY_DAYS = 30 * 24 * 60 * 60 * 1000;
/** Costa Rica is six hours behind UTC all year. */
export const COSTA_RICA_TIME = -6 * 60 * 60 * 1000;
const two = (value: number) => String(value).padStart(2, '0');

/** A local calendar date, YYYY-MM-DD. */
export const dateText = (date: Date): string =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

/**
 * What the clock shows where a company is, YYYY-MM-DD HH:MM:SS, whatever zone the device is set to. Of other countries
 * than Costa Rica nothing is known: there the device's own time counts.
 */
export function momentIn(country_id: unknown): string {
  const now = new Date();
  if (whole(country_id) === COSTA_RICA) {
    return new Date(now.getTime() + COSTA_RICA_TIME).toISOString().slice(0, 19).replace('T', ' ');
  }
  return `${dateText(now)} ${two(now.getHours())}:${two(now.getMinutes())}:${two(now.getSeconds())}`;
}

let country = (): unknown => COSTA_RICA;

/** Tells in which country the person works. */
export function worksIn(asked: () => unknown): void {
  country = asked;
}

export const getDate = (): string => momentIn(country()).slice(0, 10);
export const getTime = (): string => momentIn(country()).slice(11);

const daysFromNow = (time: number): string => dateText(new Date(Date.parse(`${getDate()}T12:00`) + time));
export const getStartDate = (): string => daysFromNow(-THIRTY_DAYS);
export const getEndDate = (): string => daysFromNow(THIRTY_DAYS);
export const getThisMonth = (today = getDate()): string => `${today.slice(0, 7)}-01`;

/** The Monday on or before today. */
export function getMonday(today = getDate()): string {
  const noon = new Date(`${today}T12:00`);
  noon.setDate(noon.getDate() - ((noon.getDay() + 6) % 7));
  return dateText(noon);
}

/** DD/MM/YYYY; any text that is not a plain date comes back as it is. */
export const dateFormat = (text: string): string => text.replace(/^(\d{4})-(\d{2})-(\d{2})$/, '$3/$2/$1');

export function timeFormat(text: string): string {
  const [hours, minutes] = text.split(':');
  const hour = whole(hours);
  return `${hour % 12 || 12}:${minutes} ${hour < 12 ? 'AM' : 'PM'}`;
}

export function getYear(back = 100): { id: number; name: string }[] {
  const current = new Date().getFullYear();
  return Array.from({ length: back + 1 }, (_, age) => ({ id: current - age, name: String(current - age) }));
}

interface Duration {
  days: number | string;
  hours: number | string;
  minutes: number | string | undefined;
}

const padded = (value: number) => (value < 10 ? `0${value}` : value);

/** "50 30" is two days, two hours and thirty minutes. */
export function timeToString(text: string): Duration {
  const [hours, minutes] = text.split(' ');
  const days = Math.trunc(decimal(hours) / 24);
  return { days: padded(days), hours: padded(decimal(hours) - 24 * days), minutes };
}

/** The time of one unit, HH:MM, for a quantity of them; minutes are not carried into hours. */
export function stringToTime(quantity: number | string, text: string): Duration {
  const [hours, minutes] = text.split(':').map((piece) => whole(piece) * whole(quantity));
  const days = Math.trunc(hours / 24);
  return { days: padded(days), hours: padded(hours - 24 * days), minutes: padded(minutes) };
}

export const sleep = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));
