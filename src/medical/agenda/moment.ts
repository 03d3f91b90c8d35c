/**
 * A moment is the text "YYYY-MM-DD HH:MM:SS", as the practice's own clock shows it. It is never turned into the
 * device's time: no zone can move an appointment.
 */
const pieces = (moment: string): [day: string, time: string] => {
  const [day, time = '00:00:00'] = moment.split(' ');
  return [day, time];
};

const asUtc = (moment: string) => new Date(`${moment.replace(' ', 'T')}Z`);

/** The back end's empty dates are no moment. Phones take "0000-00-00" for a day before our era; browsers don't. */
export const isMoment = (text: string | null): text is string => !!text && asUtc(text).getTime() > 0;

export const dayOf = (moment: string): string => pieces(moment)[0];
export const timeOf = (moment: string): string => pieces(moment)[1];

export const onDay = (moment: string, day: string): string => `${day} ${timeOf(moment)}`;
export const atTime = (moment: string, time: string): string => `${dayOf(moment)} ${time}`;

export const minutesBetween = (one: string, other: string): number =>
  (asUtc(other).getTime() - asUtc(one).getTime()) / 60_000;

export function later(moment: string, minutes: number): string {
  const date = asUtc(moment);
  date.setUTCMinutes(date.getUTCMinutes() + minutes);
  return date.toISOString().slice(0, 19).replace('T', ' ');
}
