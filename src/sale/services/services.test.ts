/*
 * Drives the picker against the test back end, from loading a list to the item that is handed
 * over, and checks the arithmetic of booked lines. Before each test a user signs in and a list of
 * services is loaded in which at least one has no code. Tests that need another country or
 * catalogue replace the shared picker and start it again.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { Product } from '../../api/pos';
import { COSTA_RICA } from '../../core/config';
import { dialogs } from '../../platform/dialogs';
import { type Booked, durationText, minutesOf, totalOf, withService } from './booked';
import { ItemChoice } from './ItemChoice';
import { productsAndServices, services } from './offers';

const bench = testBackend(3, { numbersAsTexts: true });
const picked = vi.fn();
let choice: ItemChoice;
/**
 * Looks at the rows of the current picker when called, so it also works after a test has replaced
 * it.
 */
const bare = () => choice.items.rows?.find(({ cabys }) => !cabys) as Product;

beforeEach(async () => {
  picked.mockClear();
  await bench.signIn();
  const bookable = bench.shop.products.filter(({ company_id, is_service }) => company_id === 1 && is_service);
  // Has to happen before the list starts, or the loaded rows would still carry the code.
  bookable[0].cabys = null;
  choice = new ItemChoice(services({ id: 1, country_id: COSTA_RICA }), picked);
  await choice.items.start();
});

it('lists services alone, and takes one tap', async () => {
  const [first, second] = choice.items.rows?.filter(({ cabys }) => cabys) ?? [];
  // Both picks start before either has finished; the second must be ignored, so the callback gets
  // one call with the first service.
  await Promise.all([choice.pick(first), choice.pick(second)]);
  expect(picked.mock.calls).toEqual([[first]]);
  expect(choice.items.rows?.every(({ is_service }) => Number(is_service) === 1)).toBe(true);
});

it('gives a service its code before it can be chosen', async () => {
  // Not awaited yet, because this pick ends only after its question is answered; the press is
  // repeated until it stops throwing.
  const asked = choice.pick(bare());
  await vi.waitFor(() => press('Agregar'));
  await asked;
  const { id } = choice.item as Product;
  choice.giveCode(bench.shop.cabys[3]);
  // Only the id is passed, so the code that the callback receives has to come from what the picker
  // itself holds.
  await choice.pick({ id } as Product);
  expect(picked.mock.calls[0][0]).toMatchObject({ id, cabys: { code: bench.shop.cabys[3].code } });
  expect(bench.shop.products.find((product) => product.id === Number(id))?.cabys).toBe(bench.shop.cabys[3]);
});

it('never books a code that could not be stored', async () => {
  const service = bare();
  choice.item = service;
  // Loses one answer, and late, so that the pick below starts while the code is still being
  // stored.
  bench.trouble.push({ path: 'cabys/addCabysCode', answer: 'drop', delay: 20, times: 1 });
  choice.giveCode(bench.shop.cabys[3]);
  // The row shows the new code at once, before the back end has answered.
  expect(choice.items.rows?.find(({ id }) => id === service.id)?.cabys).toBeTruthy();
  // Left unawaited: it ends in a question that nobody answers here.
  void choice.pick(service);
  await idle();
  expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');
  expect(dialogs.question?.title).toBe('¡Este servicio no posee código cabys!');
  expect(picked).not.toHaveBeenCalled();
});

it('asks for no code in another country', async () => {
  choice = new ItemChoice(services({ id: 1, country_id: 10 }), picked);
  await choice.items.start();
  await choice.pick(bare());
  expect(picked).toHaveBeenCalledTimes(1);
});

it('reckons with quantities and durations as the back end sends them', () => {
  const line: Booked = { id: '7', price: '10.00', quantity: '2', duration_time: '00:45:00' };
  // The ids '7' and 7 are the same service, so its quantity goes from '2' to 3, while the line
  // with id 8 keeps its text.
  const lines = withService([line, { ...line, id: 8, price: 5, duration_time: '12:00' }], { ...line, id: 7 });
  expect(lines.map(({ quantity }) => quantity)).toEqual([3, '2']);
  expect(withService([{ ...line, quantity: '' }], line)).toMatchObject([{ quantity: 1 }]);
  // 3 × 10 and 2 × 5 make 40.
  expect(totalOf(lines)).toBe(40);
  // 3 × 45 minutes are 135, and 2 × 12 hours are 1440.
  expect(lines.map(minutesOf)).toEqual([135, 1440]);
  expect(lines.map(durationText)).toEqual(['00:135', '1 días 00:00']);
  // Texts that do not begin like a time count as no minutes instead of spreading NaN into a sum.
  expect([null, '', 'dos horas'].map((duration_time) => minutesOf({ ...line, duration_time }))).toEqual([0, 0, 0]);
});

it('offers products page by page, and asks for a code only where bills are electronic', async () => {
  const setting = bench.shop.settings.get(1);
  if (!setting) throw new Error('no settings');
  for (const is_electronic_billing_enabled of [1, 0]) {
    Object.assign(setting, { is_electronic_billing_enabled });
    // A new picker for each round, since an offer keeps the settings that it loaded first.
    choice = new ItemChoice(productsAndServices({ id: 1, country_id: COSTA_RICA }), picked);
    await choice.items.start();
    await choice.items.next();
    // Two pages of 50 without a repeated id: the page that came with the settings must not be
    // fetched again as the second.
    expect(new Set(choice.items.rows?.map(({ id }) => id)).size).toBe(100);
    void choice.pick(bare());
    await idle();
    // The question of the first round stays open, so one title in the second round means that
    // nothing new was asked.
    expect(dialogs.questions.map(({ title }) => title)).toEqual(['¡Este ítem no posee código cabys!']);
  }
  expect(picked).toHaveBeenCalledTimes(1);
  expect(bench.requests.at(-1)?.body).toMatchObject({ search: '', page: 1, items: 50, allow_negative_products: '0' });
});

it('tells of a first page that does not come, and asks for it again', async () => {
  choice = new ItemChoice(productsAndServices({ id: 1, country_id: COSTA_RICA }), picked);
  bench.trouble.push({ path: 'product/getProductsPosIndex', answer: 'drop', times: 1 });
  await choice.items.start();
  expect([choice.items.failed, lastToast()]).toEqual([true, '¡Error de conexión! / Revisa tu conexión a internet']);
  // The failed request left no settings behind, so this start asks for the same first page again.
  await choice.items.start();
  expect(choice.items.rows).toHaveLength(50);
});
