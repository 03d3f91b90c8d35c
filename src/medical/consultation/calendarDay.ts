import { COSTA_RICA_TIME } from '../../core/dates';

const two = (value: number) => String(value).padStart(2, '0');

/** How a picked day is stored. Noon is on the same day nearly everywhere, whoever reads it. */
export const noonOf = (day: Date): string =>
  new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), 12)).toISOString();

/** A moment lies on the day that it was at the practice. Midnight sharp is how a day without a time is sent. */
function dayText(text: string): string {
  const isMoment = /T\d.*Z$/.test(text) && !text.includes('T00:00:00');
  const time = isMoment ? Date.parse(text) : Number.NaN;
  return Number.isNaN(time) ? text : new Date(time + COSTA_RICA_TIME).toISOString();
}

/** The day in a stored date, however it is written; null when there is none. */
export function dayOf(stored: string | null): Date | null {
  const text = dayText((stored ?? '').trim()).replace(/^(\d\d)[-/](\d\d)[-/](\d{4})/, '$3-$2-$1');
  const [, year, month, date] = /^(\d{4})-(\d\d)-(\d\d)/.exec(text)?.map(Number) ?? [];
  const day = new Date(year, month - 1, date);
  return day.getDate() === date ? day : null;
}

/** DD-MM-YYYY; a text that is no date as it stands. The back end's empty date is none. */
export function shownDay(stored: string | null): string {
  const day = dayOf(stored);
  return day
    ? `${two(day.getDate())}-${two(day.getMonth() + 1)}-${day.getFullYear()}`
    : (stored ?? '').trim().replace(/^0000-00-00.*/, '');
}
