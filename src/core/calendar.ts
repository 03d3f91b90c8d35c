import { createAtom } from 'mobx';
import { dateText, getDate, momentIn } from './dates';

/** Names of the months and days as calendars write them. */
export const MONTHS = [
  'Enero',
  'Febrero',
  'Marzo',
  'Abril',
  'Mayo',
  'Junio',
  'Julio',
  'Agosto',
  'Septiembre',
  'Octubre',
  'Noviembre',
  'Diciembre',
];
/** From Sunday on. */
export const SHORT_DAYS = ['Dom', 'Lun', 'Mar', 'Mié', 'Jue', 'Vie', 'Sáb'];

/** The day that the text names, wherever the device is. */
const dayOf = (text: string): Date => {
  const [year, month, day] = text.split('-').map(Number);
  return new Date(year, month - 1, day);
};

export const weekday = (text: string): string => SHORT_DAYS[dayOf(text).getDay()];

export function addDays(text: string, days: number): string {
  const date = dayOf(text);
  date.setDate(date.getDate() + days);
  return dateText(date);
}

/** The same day of another month, or the last one of a shorter month. */
export function addMonths(text: string, months: number): string {
  const date = dayOf(text);
  const last = new Date(date.getFullYear(), date.getMonth() + months + 1, 0);
  return dateText(new Date(last.getFullYear(), last.getMonth(), Math.min(date.getDate(), last.getDate())));
}

/** The seven days around a day, from Monday on. */
export function weekOf(text: string): string[] {
  const monday = addDays(text, -((dayOf(text).getDay() + 6) % 7));
  return Array.from({ length: 7 }, (_, day) => addDays(monday, day));
}

/** The weeks that a day's month touches. */
export function monthOf(text: string): string[][] {
  const month = text.slice(0, 7);
  const weeks = [weekOf(`${month}-01`)];
  for (let next = addDays(weeks[0][0], 7); next.startsWith(month); next = addDays(next, 7)) weeks.push(weekOf(next));
  return weeks;
}

let ticking: ReturnType<typeof setInterval>;

/** What shows the day is drawn again within a minute after midnight: screens stay open for days. */
const minutes = createAtom(
  'minutes',
  () => {
    ticking = setInterval(() => minutes.reportChanged(), 60_000);
  },
  () => clearInterval(ticking),
);

/** Today on the device. */
export function deviceDate(): string {
  minutes.reportObserved();
  return getDate();
}

/** Today where the company is, whatever zone the device is set to. */
export function companyDate({ country_id }: { country_id: unknown }): string {
  minutes.reportObserved();
  return momentIn(country_id).slice(0, 10);
}

/** A row of an agenda. A day without anything has one too. */
export interface DayRow<Item> {
  day: string;
  /** The day's own number stands beside it. */
  first: boolean;
  item: Item | null;
}

export const dayRows = <Item>(days: readonly string[], itemsOf: (day: string) => readonly Item[]): DayRow<Item>[] =>
  days.flatMap<DayRow<Item>>((day) => {
    const items = itemsOf(day);
    return items.length
      ? items.map((item, position) => ({ day, first: position === 0, item }))
      : [{ day, first: true, item: null }];
  });
