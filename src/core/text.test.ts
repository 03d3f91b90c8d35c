/*
 * Checks the date, time and text helpers with tables of input and expected output. The clock is
 * faked around each test, because the Monday, the month and the list of years are worked out from
 * the current time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  dateFormat,
  getMonday,
  getStartDate,
  getThisMonth,
  getYear,
  stringToTime,
  timeFormat,
  timeToString,
} from './dates';
import { compareString, getAvatarWord, validateEmail, validateEmails } from './text';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// The first day is a Sunday, which belongs to the week begun six days earlier, across a leap day;
// the second crosses a year, and a Monday is its own.
it.each([
  ['2024-03-03T12:00', '2024-02-26'],
  ['2025-01-01T00:30', '2024-12-30'],
  ['2025-01-06T23:59', '2025-01-06'],
])('finds the Monday of %s', (now, monday) => {
  vi.setSystemTime(new Date(now));
  expect(getMonday()).toBe(monday);
});

it('gives the ranges and years that filters start with', () => {
  vi.setSystemTime(new Date('2024-12-17T09:00-06:00'));
  expect([getThisMonth(), getStartDate(), getYear().length, getYear()[0]]).toEqual([
    '2024-12-01',
    '2024-11-17',
    101,
    { id: 2024, name: '2024' },
  ]);
});

it.each([
  [dateFormat('2024-03-05'), '05/03/2024'],
  [dateFormat('2024-03-05 10:00:00'), '2024-03-05 10:00:00'],
  [timeFormat('00:05:00'), '12:05 AM'],
  [timeFormat('09:07:33'), '9:07 AM'],
  [timeFormat('12:30'), '12:30 PM'],
  [timeFormat('23:59:59'), '11:59 PM'],
])('writes %s', (text, expected) => expect(text).toBe(expected));

it('splits durations into days, hours and minutes', () => {
  expect(timeToString('50 30')).toEqual({ days: '02', hours: '02', minutes: '30' });
  // 250 hours are 10 days and 10 hours. Figures from ten on come back as numbers, smaller ones as
  // padded texts like "02", while the minutes stay as they were given.
  expect(timeToString('250 5')).toEqual({ days: 10, hours: 10, minutes: '5' });
  expect(stringToTime(3, '01:30')).toEqual({ days: '00', hours: '03', minutes: 90 });
  expect(stringToTime('2.9', '01:30:00')).toEqual({ days: '00', hours: '02', minutes: 60 });
});

// Only the element is stripped, the term is merely put in lower case: "cafe tarrazu" contains
// "cafe" but not "café", and a typed "(" finds nothing.
it.each([
  ['Café Tarrazú', 'cafe', true],
  ['Café Tarrazú', 'café', false],
  ['Llave (10 mm)', 'llave 10', true],
  ['Llave (10 mm)', '(', false],
  ['Piña', '', true],
  [null, '', true],
  [undefined, 'a', false],
])('matches %s with "%s": %s', (text, term, found) => expect(compareString(text, term)).toBe(found));

it.each([
  [' ana.mora@correo.co.cr ', true],
  ['"ana mora"@correo.cr', true],
  ['ana@[10.0.0.1]', true],
  ['ana', false],
  ['ana..mora@correo.cr', false],
  ['ana.@correo.cr', false],
  ['ana@correo', false],
  ['ana@correo.c', false],
  ['ana@correo.c0m', false],
  [null, false],
])('takes %s for an e-mail: %s', (value, valid) => expect(validateEmail(value)).toBe(valid));

it('takes the initials of the first two pieces', () => {
  // The split is at single blanks and keeps two pieces, so a double blank makes the second one
  // empty and leaves just "C".
  expect(['Casa Verde Norte', '', 'Casa  Verde'].map(getAvatarWord)).toEqual(['CV', '', 'C']);
});

// Separators alone leave an empty list, which `every` would accept; the check on its length is
// what refuses " ; ".
it.each([
  ['ana@tarvelo.cr; luis@tarvelo.cr,eva@tarvelo.cr', true],
  [' ana@tarvelo.cr ', true],
  ['ana@tarvelo.cr, luis', false],
  [' ; ', false],
])('takes "%s" for addresses: %s', (text, valid) => expect(validateEmails(text)).toBe(valid));
