const two = (value: number) => String(value).padStart(2, '0');

/** How a picked day is stored. Noon is on the same day nearly everywhere, whoever reads it. */
export const noonOf = (day: Date): string =>
  new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), 12)).toISOString();

/** Costa Rica's clock stands six hours behind, all year. */
const PRACTICE = 6 * 60 * 60 * 1000;

/** A moment lies on the day that it was at the practice. Midnight sharp is how a day without a time is sent. */
function dayText(text: string): string {
  const isMoment = /T\d.*Z$/.test(text) && !text.includes('T00:00:00');
  const time = isMoment ? Date.parse(text) : Number.NaN;
  return Number.isNaN(time) ? text : new Date(time - PRACTICE).toISOString();
}

/** The day in a stored date, however it is written; null when there is none. */
export function dayOf(stored: string | null): Date | null {
  const text = dayText((stored ?? '').trim());
  const [, year, month, date] = /^(\d{4})-(\d\d)-(\d\d)/.exec(text)?.map(Number) ?? [];
  const [, lastDate, lastMonth, lastYear] = /^(\d\d)[-/](\d\d)[-/](\d{4})/.exec(text)?.map(Number) ?? [];
  const day = new Date(year ?? lastYear, (month ?? lastMonth) - 1, date ?? lastDate);
  return day.getDate() === (date ?? lastDate) ? day : null;
}

/** DD-MM-YYYY; a text that is no date as it stands. */
export function shownDay(stored: string | null): string {
  const day = dayOf(stored);
  return day ? `${two(day.getDate())}-${two(day.getMonth() + 1)}-${day.getFullYear()}` : (stored ?? '').trim();
}
