/*
 * Checks how modifier groups and their options are written and deleted, by comparing the screens'
 * models with what the test backend holds afterwards. Options are collected in the open form first
 * and reach the shop's products with the save of the whole group.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { press, testBackend } from '../../../backend/testing';
import type { ModifierRow } from '../../api/modifier';
import { dialogs } from '../../platform/dialogs';
import { AddModifier } from './AddModifier';
import { Modifiers } from './Modifiers';

const bench = testBackend(7);
/**
 * Looks in company 1 alone, so a group of the same name elsewhere does not count.
 */
const group = (name: string) =>
  bench.shop.modifiers.find((modifier) => modifier.name === name && modifier.company_id === 1);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

async function open() {
  const { list } = new Modifiers();
  await list.start();
  return list.rows as ModifierRow[];
}

it('an option reaches the dishes that have its group, and only by saving', async () => {
  const extras = (await open()).find(({ name }) => name === 'Extras') as ModifierRow;
  // A deep copy, since a shared option list would change along with the row and hide the
  // difference.
  const before = structuredClone(extras);
  const screen = new AddModifier(extras);
  screen.openOptionModal();
  screen.option.load({ name: 'Palmito', price: '1.2.3' });
  // A price with two points is refused and marked; the same option goes in later as "1,5" and is
  // stored as "1.50".
  screen.addOption();
  expect(screen.option.marks).toEqual({ price: true });
  screen.option.set('price', '1,5');
  screen.addOption();
  screen.removeOption(0);
  expect(extras).toEqual(before);

  // Two saves at once, as by a double tap, must lead back a single time.
  await Promise.all([screen.addModifier(), screen.addModifier()]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
  const dish = bench.shop.products.find(({ modifiers }) => modifiers.some(({ id }) => id === extras.id));
  // The first option was removed and Palmito added last, hence slice(1) and then the new one.
  expect(dish?.modifiers.find(({ id }) => id === extras.id)?.options).toMatchObject([
    ...before.modifier_option.slice(1),
    { name: 'Palmito', price: '1.50' },
  ]);
});

it('a new group needs a name and, of several companies, one', async () => {
  const screen = new AddModifier(null);
  await screen.addModifier();
  expect(screen.form.marks).toEqual({ name: true, company_index: true });
  screen.form.set('name', 'Salsas');
  screen.form.set('company_index', 0);
  await screen.addModifier();
  expect(group('Salsas')).toMatchObject({ color: '#F44336', options: [] });
});

it('a new group whose first answer got lost is not made twice', async () => {
  const screen = new AddModifier(null);
  // Another one has that name already.
  screen.form.load({ name: 'Extras', company_index: 0 });
  screen.openOptionModal();
  screen.option.load({ name: 'Hielo', price: '0' });
  screen.addOption();
  const before = bench.shop.modifiers.length;
  bench.trouble.push({ path: 'modifier/addModifier', answer: 'lost', times: 1 });
  await screen.addModifier();
  await screen.addModifier();
  // The new group shares its name with an older one, so the second try must find its own by more
  // than the name.
  expect(bench.shop.modifiers.slice(before).map(({ name }) => name)).toEqual(['Extras']);
});

it('a deleted group is gone from the list and from the dishes', async () => {
  const modifiers = new Modifiers();
  await modifiers.list.start();
  const [first] = modifiers.list.rows as ModifierRow[];
  // Awaited only after the press, because it stands still until its question is answered.
  const removal = modifiers.deleteModifier(first);
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  press('Eliminar');
  await removal;
  expect(modifiers.list.rows?.some(({ id }) => id === first.id)).toBe(false);
  expect(bench.shop.products.some((product) => product.modifiers.some(({ id }) => id === first.id))).toBe(false);
});
