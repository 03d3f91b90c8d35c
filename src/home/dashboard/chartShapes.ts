import { decimal } from '../../api/answers';
import type { NamedTotal } from '../../api/home';
import { Palette } from '../../ui/palette';

/** How an element of a chart is painted. The edition has seven colours; the next seven are their paler twins. */
export const paint = (position: number) => ({
  color: Palette.charts[position % Palette.charts.length],
  opacity: 1 / (1 + Math.floor(position / Palette.charts.length)),
});

/** Keeps the palest colours apart from the white card. */
export const EDGE = '#00000040';

export const sizes = (data: readonly NamedTotal[]): number[] => data.map(({ total }) => decimal(total) || 0);

/** The outline of each slice on a circle of radius 1, clockwise from the top; none for what has no size. */
export function slicePaths(values: readonly number[]): (string | null)[] {
  const total = values.reduce((sum, value) => sum + Math.max(0, value), 0);
  let turned = 0;
  return values.map((value) => {
    if (value <= 0) return null;
    const from = turned;
    turned += value / total;
    // An arc can't end where it begins.
    if (value === total) return 'M0 -1A1 1 0 1 1 0 1A1 1 0 1 1 0 -1Z';
    return `M0 0L${rim(from)}A1 1 0 ${value / total > 0.5 ? 1 : 0} 1 ${rim(turned)}Z`;
  });
}

const rim = (turn: number): string => {
  const angle = turn * 2 * Math.PI;
  return [Math.sin(angle), -Math.cos(angle)].map((place) => Number(place.toFixed(5))).join(' ');
};

/** Round values, 0 among them, between which all of these fit. */
export function axisTicks(values: readonly number[]): number[] {
  const low = Math.min(0, ...values);
  const high = Math.max(0, ...values);
  const rough = Math.max(1, (high - low) / 5);
  const power = 10 ** Math.floor(Math.log10(rough));
  const step = power * ([1, 2, 5].find((factor) => factor * power >= rough) ?? 10);
  const first = Math.floor(low / step);
  const last = Math.max(Math.ceil(high / step), first + 1);
  return Array.from({ length: last - first + 1 }, (_, position) => (first + position) * step);
}
