/*
 * Checks how vital signs are marked, calculated and shown, and that a stored day stays the same
 * day in whatever time zone the device is. The cases stand in tables, and the dates are tried once
 * in each zone.
 */
import { afterEach, expect, it } from 'vitest';
import type { VitalSigns as Signs } from '../../api/medical';
import { dayOf, noonOf, shownDay } from './calendarDay';
import type { Sign } from './signTable';
import { markOf, readable, VitalSigns } from './VitalSigns';

const signs = (some: Partial<Signs>) => some as Signs;

// Pressure is marked by both figures together: 125 with 85 is a warning, but 135 with 75 and 118
// with 85 fit no common range and get no mark. What is no number gets none either.
it.each<[Sign, Partial<Signs>, string | undefined]>([
  ['body_mass', { body_mass: 24.22 }, 'ok'],
  ['body_mass', { body_mass: '25' }, 'warning'],
  ['body_mass', { body_mass: '31.25' }, 'alarm'],
  ['body_mass', { body_mass: '' }, undefined],
  ['temperature', { temperature: '37.1' }, 'ok'],
  ['temperature', { temperature: '37.5' }, 'warning'],
  ['temperature', { temperature: '36.2' }, 'warning'],
  ['temperature', { temperature: '40' }, 'alarm'],
  ['temperature', { temperature: '0.5' }, undefined],
  ['systolic', { systolic: '120', diastolic: '80' }, 'ok'],
  ['systolic', { systolic: '125', diastolic: '85' }, 'warning'],
  ['systolic', { systolic: '130', diastolic: '80' }, 'alarm'],
  ['systolic', { systolic: '135', diastolic: '75' }, undefined],
  ['systolic', { systolic: '118', diastolic: '85' }, undefined],
  ['heart_rate', { heart_rate: '60' }, 'ok'],
  ['heart_rate', { heart_rate: '59.5' }, 'warning'],
  ['heart_rate', { heart_rate: '101' }, 'alarm'],
  ['heart_rate', { heart_rate: '0' }, 'alarm'],
  ['heart_rate', { heart_rate: null }, undefined],
  ['heart_rate', { heart_rate: '80 a 90' }, undefined],
  ['glucose', { glucose: '400' }, undefined],
])('marks %s of %j as %s', (sign, found, mark) => {
  expect(markOf(sign, signs(found))).toBe(mark);
});

// Height is in centimetres: 70 / (1.70 × 1.70) = 24.22, and 81 / (1.80 × 1.80) = 25, without
// needless decimals.
it.each([
  ['170', '70', '24.22'],
  ['180', '81', '25'],
  ['160', '80', '31.25'],
  ['170', '70,5', '24.39'],
  ['', '70', ''],
  ['0', '70', ''],
  ['170', '', ''],
  ['uno setenta', '70', ''],
  ['170', '70 a 72', ''],
])('a height of "%s" and a weight of "%s" make a body mass of "%s"', (height, weight, mass) => {
  // Starts with a body mass already there, so that an unusable height or weight has to clear it
  // and can't just leave the old one standing.
  const vital = new VitalSigns(signs({ height: '150', weight: '50', body_mass: '22.22' }));
  vital.set('height', height);
  vital.set('weight', weight);
  expect(vital.text('body_mass')).toBe(mass);
});

it('shows numbers in their usual form, and every other text as it stands', () => {
  // A fraction gets at least two decimals, and a third is kept; a whole number gets none.
  const found = [37.1, '37.1', '170.0', '0', '36.625', '37,1', ' ', null, '80 a 90', 'NaN', '12-3'];
  expect(found.map(readable)).toEqual([
    '37.10',
    '37.10',
    '170',
    '0',
    '36.625',
    '37.10',
    '',
    '',
    '80 a 90',
    'NaN',
    '12-3',
  ]);
  // A value being typed isn't padded: it reads '36.5', where the stored 37.1 would read '37.10'.
  const vital = new VitalSigns(signs({ temperature: 37.1 }));
  vital.set('temperature', '36,5');
  expect([vital.text('temperature'), vital.signs.temperature]).toEqual(['36.5', '36.5']);
});

const zone = process.env.TZ;
afterEach(() => {
  process.env.TZ = zone;
});

it.each(['America/Costa_Rica', 'UTC', 'Asia/Tokyo', 'Pacific/Honolulu', 'Pacific/Auckland', 'America/Santiago'])(
  'keeps a day the same day in %s',
  (device) => {
    // Set before the dates below are made, because their parts are read in the device's zone.
    process.env.TZ = device;
    // At six in the evening and later the day has already ended elsewhere; one day begins without a midnight.
    for (const picked of [new Date(2026, 11, 23, 18, 0), new Date(2026, 11, 23, 23, 59), new Date(2026, 11, 23)]) {
      expect(noonOf(picked)).toBe('2026-12-23T12:00:00.000Z');
    }
    // 01:30 UTC on the 7th is 19:30 on the 6th in Costa Rica. Midnight sharp must not be moved
    // likewise, or it would fall on the 5th; a text without a Z keeps the day that is written.
    for (const stored of [
      '2026-09-06T12:00:00.000Z',
      // Picked in the evening, and stored by the clock of Greenwich.
      '2026-09-07T01:30:00.000Z',
      '2026-09-06T00:00:00.000000Z',
      '2026-09-06 18:30:00',
      '2026-09-06',
      '06-09-2026',
      '06/09/2026',
    ]) {
      expect([shownDay(stored), noonOf(dayOf(stored) as Date)]).toEqual(['06-09-2026', '2026-09-06T12:00:00.000Z']);
    }
    // 31 February rolls over to 3 March, and as 3 is not 31 there is no day. The zero date fails
    // in the same way.
    expect([null, '', ' ', 'hace dos años', '0000-00-00', '31-02-2026'].map((text) => dayOf(text))).toEqual(
      Array(6).fill(null),
    );
    expect(['0000-00-00', '0000-00-00 00:00:00', ' hace dos años'].map(shownDay)).toEqual(['', '', 'hace dos años']);
  },
);
