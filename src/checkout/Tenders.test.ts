/*
 * Checks how amounts spread over the four ways to pay as they are tapped and typed, and which
 * texts pass as amounts. A fresh sale of 100, with cash open, precedes each test; those that need
 * another total make their own.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { METHODS, Tenders } from './Tenders';

const paying = (total: number) => new Tenders({ expected: total, total });
let tenders: Tenders;

beforeEach(() => {
  tenders = paying(100);
});

/**
 * In the order of METHODS: "-" is a tender that is off, "empty" one that is ticked without an
 * amount.
 */
const amounts = () => METHODS.map((method) => (tenders.isTicked(method) ? tenders.amount(method) || 'empty' : '-'));

describe('a tender without an amount of its own takes what the others leave', () => {
  it.each<[string, () => void, string[]]>([
    ['cash, as a sale begins', () => undefined, ['100', '-', '-', '-']],
    ['one tap pays all by card', () => tenders.toggle('card'), ['-', '100', '-', '-']],
    [
      'half by card, the rest in cash',
      () => {
        // The tap puts card behind cash in the open list, so card takes the 100. Typing 49,5
        // removes it from that list, and cash, last again, takes 50.50.
        tenders.toggle('card');
        tenders.type('card', '49,5');
      },
      ['50.50', '49.5', '-', '-'],
    ],
    [
      'a third tender after two typed ones',
      () => {
        tenders.type('cash', '20');
        tenders.toggle('card');
        tenders.type('card', '30');
        tenders.toggle('check');
      },
      ['20', '30', '-', '50'],
    ],
    [
      'a tap too many gives the amount back',
      () => {
        tenders.toggle('card');
        tenders.toggle('card');
      },
      ['100', '-', '-', '-'],
    ],
    [
      'ticked with nothing left to pay: to be typed',
      () => {
        // Nothing is left after the 100, so the bank can't take a rest: it is ticked with an empty
        // text of its own.
        tenders.type('cash', '100');
        tenders.toggle('bank');
      },
      ['100', '-', 'empty', '-'],
    ],
    ['nothing', () => tenders.toggle('cash'), ['-', '-', '-', '-']],
  ])('%s', (_case, act, expected) => {
    act();
    expect(amounts()).toEqual(expected);
  });

  it('follows the total', () => {
    tenders.toggle('card');
    tenders.type('card', '40');
    // Three decimals in the total are rounded to cents for the field.
    expect(paying(87.456).amount('cash')).toBe('87.46');
  });
});

it('what costs nothing is paid in cash, or in the way that is tapped', () => {
  // Nothing is left to pay, yet cash stays ticked because nothing is typed. Validation looks at
  // typed amounts only, so the empty field passes.
  tenders = paying(0);
  expect([...amounts(), tenders.validate({ mayBeEmpty: false })]).toEqual(['empty', '-', '-', '-', true]);
  tenders.toggle('card');
  expect([...amounts(), tenders.validate({ mayBeEmpty: false })]).toEqual(['-', 'empty', '-', '-', true]);
});

it('tenders come to whole cents together', () => {
  tenders.type('cash', '100.1');
  tenders.type('card', '0.2');
  // In floating point 100.3 − 100 falls just short of 0.3, hence the rounding of the change as
  // well.
  expect([tenders.paid, tenders.change]).toEqual([100.3, 0.3]);
});

// A typed 0 is an amount, an empty text is not. "10,000" is refused rather than taken for ten or
// for ten thousand.
it.each([
  ['', false],
  ['12a', false],
  ['-50', false],
  ['1.2.3', false],
  ['10,000', false],
  ['0', true],
  [' 12. ', true],
  ['.5', true],
])('an amount of "%s" may be sent: %s', (text, right) => {
  tenders.type('cash', text);
  expect([tenders.validate({ mayBeEmpty: false }), tenders.isWrong('cash')]).toEqual([right, !right]);
});
