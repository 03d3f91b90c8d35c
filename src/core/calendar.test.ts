import { expect, it } from 'vitest';
import { addMonths, monthOf, weekday } from './calendar';

it('weeks begin on Monday and hold the whole month', () => {
  const weeks = monthOf('2026-12-23');
  expect([weeks.length, weeks[0][0], weeks.at(-1)?.at(-1)]).toEqual([5, '2026-11-30', '2027-01-03']);
  // February of 2027 begins on a Monday and fills four weeks.
  expect(monthOf('2027-02-10').map(([monday]) => monday)).toEqual([
    '2027-02-01',
    '2027-02-08',
    '2027-02-15',
    '2027-02-22',
  ]);
  expect([weekday('2026-12-23'), addMonths('2026-12-31', 2), addMonths('2026-01-31', -2)]).toEqual([
    'Mié',
    '2027-02-28',
    '2025-11-30',
  ]);
});
