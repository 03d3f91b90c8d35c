import { decimal, whole } from '../../api/answers';
import type { Value } from '../../api/pos';
import { stringToTime } from '../../core/dates';

/** A service of the catalogue, and how many of it: booked for an appointment, or done in a consultation. */
export interface Booked {
  id: Value;
  price: Value;
  quantity: Value;
  duration_time?: string | null;
}

/** A service stands in the list once: chosen again, it counts one more. */
export function withService<Line extends Booked>(lines: readonly Line[], service: Line): Line[] {
  const known = lines.some(({ id }) => whole(id) === whole(service.id));
  if (!known) return [...lines, { ...service, quantity: 1 }];
  return lines.map((line) =>
    whole(line.id) === whole(service.id) ? { ...line, quantity: (whole(line.quantity) || 0) + 1 } : line,
  );
}

export const amountOf = ({ price, quantity }: Booked): number => (decimal(price) || 0) * (decimal(quantity) || 0);

export const totalOf = (lines: readonly Booked[]): number => lines.reduce((total, line) => total + amountOf(line), 0);

const isTime = (text: string) => /^\d+:\d+/.test(text);

/** Minutes that a line takes; a service without a duration takes none. */
export function minutesOf({ quantity, duration_time }: Booked): number {
  const text = (duration_time ?? '').trim();
  if (!isTime(text)) return 0;
  const [hours, minutes] = text.split(':').map(Number);
  return (hours * 60 + minutes) * (whole(quantity) || 0);
}

/** "1 días 02:30" */
export function durationText({ quantity, duration_time }: Booked): string {
  const text = (duration_time ?? '').trim();
  const { days, hours, minutes } = stringToTime(whole(quantity) || 0, isTime(text) ? text : '00:00');
  return `${whole(days) > 0 ? `${whole(days)} días ` : ''}${hours}:${minutes}`;
}
