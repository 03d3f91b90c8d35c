/*
 * Checks the plain functions behind the dashboard: which counters an edition has, how tenders add
 * up, where axis ticks fall and how slices are cut.
 */
import { afterEach, expect, it } from 'vitest';
import { AppConfig } from '../../core/config';
import { counters, tenders } from './cards';
import { axisTicks, slicePaths } from './chartShapes';

// The edition is a shared setting, so it goes back to 0 after each test.
afterEach(() => {
  AppConfig.COMPANY_TYPE_ID = 0;
});

it.each([
  [0, 'Citas, Clientes frecuentes, Ordenes enviadas a caja para facturar, Ventas a crédito'],
  [1, 'Citas, Clientes frecuentes, Ordenes finalizadas en el taller para facturar, Ventas a crédito'],
  [7, 'Ordenes actuales en mesas, Ventas a crédito'],
  [11, 'Citas, Clientes frecuentes'],
])('counts in edition %i: %s', (edition, shown) => {
  AppConfig.COMPANY_TYPE_ID = edition;
  expect(
    counters()
      .map(({ title, text }) => (title === 'Ordenes' ? text : title))
      .join(', '),
  ).toBe(shown);
});

// Texts must be added as numbers and null as zero: 100.50 + 1,000,000 + 50 gives 1,000,150.50 with
// the pending balance.
it('adds up the tenders, texts and gaps among them, with the pending balance of credit sales', () => {
  const totals = { cash: '100.50', card: 0, check: null as unknown as string, transaction: '1000000', pending: '50' };
  expect(tenders('₡', totals, true).total).toBe('Ha vendido: ₡ 1,000,150.50');
  const cash = tenders('₡', totals, false);
  expect([cash.lines.length, cash.lines[2].amount, cash.total]).toEqual([4, '₡ 0.00', 'Ha vendido: ₡ 1,000,100.50']);
});

it.each([
  [[], [0, 1]],
  [
    [0, 0],
    [0, 1],
  ],
  [
    [0.4, 3],
    [0, 1, 2, 3],
  ],
  [
    [1345678.5, 12],
    [0, 500000, 1000000, 1500000],
  ],
  [
    [-30, 100],
    [-50, 0, 50, 100],
  ],
])('puts round values beside bars of %j', (values, ticks) => {
  expect(axisTicks(values)).toEqual(ticks);
});

// Slices begin at the top and run clockwise. Three quarters need the large-arc flag and one
// quarter doesn't; the whole takes two arcs, as an arc that ends where it starts draws nothing.
it('cuts a pie: quarters end on its axes, the whole is a circle, nothing has no slice', () => {
  expect(slicePaths([3, 0, 1])).toEqual(['M0 0L0 -1A1 1 0 1 1 -1 0Z', null, 'M0 0L-1 0A1 1 0 0 1 0 -1Z']);
  expect(slicePaths([0, 5])).toEqual([null, expect.stringMatching(/^M0 -1A.*A.*Z$/)]);
  expect(slicePaths([0, 0])).toEqual([null, null]);
});
