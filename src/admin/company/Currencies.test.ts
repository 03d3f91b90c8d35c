import { beforeEach, expect, it } from 'vitest';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import { type CompanyCurrency, deleteCurrency, getCurrencies } from '../../api/currency';
import { indexPos } from '../../api/pos';
import { dialogs } from '../../platform/dialogs';
import { Currencies, shownRate, type WorldCurrency } from './Currencies';

const bench = testBackend();

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

async function open() {
  const currencies = new Currencies();
  await currencies.list.start();
  bench.requests.length = 0;
  return currencies;
}

const row = ({ list }: Currencies, code: string) =>
  list.rows?.find(({ code_iso }) => code_iso === code) as CompanyCurrency;

it('offers the whole rate, so that saving it untouched changes nothing, and adds a currency to one company alone', async () => {
  const currencies = await open();
  await currencies.addCurrency({ id: 4, name: 'Peso colombiano', symbol: 'COP$', code_iso: 'COP' });
  currencies.edit(row(currencies, 'COP'));
  expect(currencies.rate.values.exchange_rate).toBe('0.1285');
  await currencies.updateCurrency();
  expect(row(currencies, 'COP').exchange_rate_inverse).toBe('0.1285');
  expect(currencies.currency).toBeNull();
  void currencies.list.choose({ company_index: 1 });
  await idle();
  expect(row(currencies, 'COP')).toBeUndefined();
});

it.each(['lost', 'garbled'] as const)('shows a currency that was added, though the answer is %s', async (answer) => {
  const currencies = await open();
  const euro = (await getCurrencies()).find(({ code_iso }) => code_iso === 'EUR') as WorldCurrency;
  bench.trouble.push({ path: 'currency/addCurrency', answer, times: 1 });
  bench.trouble.push({ path: 'currency/getCompanyCurrency', answer: 'drop', times: 1 });
  await currencies.addCurrency(euro);
  expect([row(currencies, 'EUR'), dialogs.toasts[0].kind]).toEqual([undefined, 'danger']);
  await currencies.addCurrency(euro);
  expect([row(currencies, 'EUR').name, lastToast()]).toEqual([euro.name, '¡Moneda agregada correctamente!']);
  await deleteCurrency(bench.shop.companies[0].id, euro.id);
});

it.each([
  ['540.00', '540'],
  ['540.456', '540.46'],
  ['0.0185', '0.0185'],
  [100, '100'],
  [null, '0'],
])('shows the rate %s as %s', (exchange_rate_inverse, shown) => {
  expect(shownRate({ exchange_rate_inverse } as CompanyCurrency)).toBe(shown);
});

it.each(['', '0', '0.00', '-5', 'doce', '1.000.5'])('refuses "%s" as a rate', async (typed) => {
  const currencies = await open();
  currencies.edit(row(currencies, 'USD'));
  currencies.rate.set('exchange_rate', typed);
  await currencies.updateCurrency();
  expect([currencies.rate.marks.exchange_rate, currencies.currency?.code_iso, bench.requests]).toEqual([
    true,
    'USD',
    [],
  ]);
});

it('leaves the base currency at 1, and lets one that was changed be put right', async () => {
  const currencies = await open();
  currencies.edit(row(currencies, 'CRC'));
  currencies.rate.set('exchange_rate', '510');
  await currencies.updateCurrency();
  expect([typeof currencies.rate.marks.exchange_rate, bench.requests]).toEqual(['string', []]);
  currencies.rate.set('exchange_rate', '1');
  await currencies.updateCurrency();
  expect(lastToast()).toBe('¡Moneda actualizada correctamente!');
});

it('changes the rate of the one company, at once for whoever sells there', async () => {
  const currencies = await open();
  void currencies.list.choose({ company_index: 1 });
  await idle();
  currencies.edit(row(currencies, 'USD'));
  currencies.rate.set('exchange_rate', '505.5');
  bench.trouble.push({ path: 'currency/updateCurrency', answer: 'drop', times: 1 });
  await currencies.updateCurrency();
  expect([currencies.currency?.code_iso, currencies.rate.values.exchange_rate]).toEqual(['USD', '505.5']);
  await currencies.updateCurrency();
  expect(lastToast()).toBe('¡Moneda actualizada correctamente!');
  const rates = await Promise.all(
    [1, 2].map(async (company) => (await indexPos(company, 1)).currencies.map(({ exchange_rate }) => exchange_rate)),
  );
  expect(rates.map(([, dollar]) => Math.round(100 / Number(dollar)) / 100)).toEqual([510, 505.5]);
});

it('shows the rate that is stored to whoever gives up after a lost answer', async () => {
  const currencies = await open();
  currencies.edit(row(currencies, 'USD'));
  currencies.rate.set('exchange_rate', '512');
  bench.trouble.push({ path: 'currency/updateCurrency', answer: 'lost', times: 1 });
  await currencies.updateCurrency();
  currencies.hideEditCurrency();
  await idle();
  expect(shownRate(row(currencies, 'USD'))).toBe('512');
  currencies.edit(row(currencies, 'USD'));
  bench.requests.length = 0;
  currencies.hideEditCurrency();
  expect(bench.requests).toEqual([]);
});

it('turns the switch of a currency that was put out of use, though the answer got lost', async () => {
  const currencies = await open();
  bench.trouble.push({ path: 'currency/selectCurrency', answer: 'lost', times: 1 });
  await currencies.selectCurrency(row(currencies, 'USD'), false);
  await idle();
  expect([dialogs.toasts[0].kind, row(currencies, 'USD').is_selected]).toEqual(['danger', 0]);
  await currencies.selectCurrency(row(currencies, 'USD'), true);
  expect(row(currencies, 'USD').is_selected).toBe(1);
});

it('leaves a switch as it was when the back end says no, and asks nothing about a currency that is there', async () => {
  const currencies = await open();
  await currencies.selectCurrency(row(currencies, 'USD'), false);
  expect([row(currencies, 'USD').is_selected, lastToast()]).toEqual([0, '¡Moneda seleccionada correctamente!']);
  await currencies.selectCurrency(row(currencies, 'COP') ?? row(currencies, 'CRC'), false);
  await currencies.selectCurrency(row(currencies, 'CRC'), false);
  expect([row(currencies, 'CRC').is_selected, lastToast()]).toEqual([
    1,
    '¡Error al seleccionar la moneda! / Intente nuevamente',
  ]);
  bench.requests.length = 0;
  await currencies.addCurrency(row(currencies, 'CRC') as WorldCurrency);
  expect([bench.requests, lastToast()]).toEqual([[], '¡Ya esta moneda ha sido seleccionada!']);
});

it('sends one change after the other, so that the last answer knows of all', async () => {
  const currencies = await open();
  const dollar = row(currencies, 'USD');
  bench.trouble.push({ path: 'currency/selectCurrency', delay: 40 });
  currencies.edit(dollar);
  const both = Promise.all([currencies.selectCurrency(dollar, false), currencies.updateCurrency()]);
  for (const _times of [1, 2]) await getCurrencies();
  expect(bench.requests.map(({ path }) => path)).not.toContain('currency/updateCurrency');
  await both;
  expect(bench.requests.at(-1)?.path).toBe('currency/updateCurrency');
});
