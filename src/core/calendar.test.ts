/*
 * Checks the weeks of a month and the adding of months on plain date texts, above all where a
 * month or a year ends.
 */
import { expect, it } from 'vitest';
import { addMonths, monthOf, weekday } from './calendar';

it('weeks begin on Monday and hold the whole month', () => {
  const weeks = monthOf('2026-12-23');
  // December of 2026 begins on a Tuesday: 1 day of November, 31 of its own and 3 of January make
  // 35 days, or 5 weeks.
  expect([weeks.length, weeks[0][0], weeks.at(-1)?.at(-1)]).toEqual([5, '2026-11-30', '2027-01-03']);
  // February of 2027 begins on a Monday and fills four weeks.
  expect(monthOf('2027-02-10').map(([monday]) => monday)).toEqual([
    '2027-02-01',
    '2027-02-08',
    '2027-02-15',
    '2027-02-22',
  ]);
  expect(weekday('2026-12-23')).toBe('Mié');
});

it.each([
  ['2026-12-31', 2, '2027-02-28'],
  ['2026-01-31', -2, '2025-11-30'],
  ['2028-01-31', 1, '2028-02-29'],
  ['2028-02-29', 12, '2029-02-28'],
])('a month has its last day at most: %s and %i months are %s', (day, months, expected) => {
  expect(addMonths(day, months)).toBe(expected);
});
