import { decimal, whole } from '../api/answers';

const THIRTY_DAYS = 30 * 24 * 60 * 60 * 1000;
const two = (value: number) => String(value).padStart(2, '0');

/** A local calendar date, YYYY-MM-DD. */
export const dateText = (date: Date): string =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

export const getDate = (): string => dateText(new Date());

export function getTime(): string {
  const now = new Date();
  return `${two(now.getHours())}:${two(now.getMinutes())}:${two(now.getSeconds())}`;
}

export const getStartDate = (): string => dateText(new Date(Date.now() - THIRTY_DAYS));
export const getEndDate = (): string => dateText(new Date(Date.now() + THIRTY_DAYS));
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

export function getYear(): { id: number; name: string }[] {
  const current = new Date().getFullYear();
  return Array.from({ length: 101 }, (_, back) => ({ id: current - back, name: String(current - back) }));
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
