/*
 * Drives Groups with the brands kind against a test backend, without a screen. Each test opens a
 * list, writes in drafts and answers the dialogs by pressing their labels. Troubles pushed to the
 * bench delay or lose single answers, which shows what happens to drafts and rows when a save or a
 * load goes wrong.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { Brand } from '../../api/brand';
import { dialogs } from '../../platform/dialogs';
import { brands } from '../brands';
import { type Draft, Groups } from './Groups';

const bench = testBackend(5);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * Starts with the company at index 0 and waits for its list, since addGroup does nothing without
 * rows.
 */
async function open(bound = false) {
  const groups = new Groups(brands, 0, bound);
  await groups.list.start();
  return groups;
}

const rows = (groups: Groups<Brand>) => groups.list.rows as Brand[];
/**
 * New rows have the id 0, so there is one key for them. The cast hides that the draft may be
 * undefined, which some tests check for.
 */
const newGroup = (groups: Groups<Brand>) => groups.draftOf('group', 0) as Draft;

/**
 * The work must be started but not awaited by the caller: it can't end before its question is
 * answered here.
 */
async function answer(label: string, work: Promise<unknown>): Promise<void> {
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  press(label);
  await work;
}

it('writes one new brand at a time, and keeps what was typed when it could not be saved', async () => {
  const groups = await open();
  await groups.addGroup();
  await groups.save(newGroup(groups));
  expect(newGroup(groups).missing).toBe(true);
  newGroup(groups).setName('Nokia');
  // Typing has cleared the mark of the empty name. Asking for a second new brand sets it again to
  // point at the row, although a name is there.
  await answer('Aceptar', groups.addGroup());
  expect([newGroup(groups).name, newGroup(groups).missing]).toEqual(['Nokia', true]);

  bench.trouble.push({ path: 'brand/addBrand', answer: 'lost', times: 1 });
  await groups.save(newGroup(groups));
  expect(newGroup(groups).name).toBe('Nokia');
  newGroup(groups).setName('Motorola');
  await groups.save(newGroup(groups));
  expect([newGroup(groups), lastToast(), rows(groups).at(-1)?.name]).toEqual([
    undefined,
    '¡Marca guardada correctamente!',
    'Motorola',
  ]);
  // Nokia was stored although its answer got lost. The second try has to rename that brand to
  // Motorola, not add another one beside it.
  expect(rows(groups).map(({ name }) => name)).not.toContain('Nokia');
});

it('takes back a name that a save without an answer has stored', async () => {
  const groups = await open();
  const [brand] = rows(groups);
  groups.edit('group', brand, null);
  const draft = groups.draftOf('group', brand.id) as Draft;
  draft.setName('Otra');
  bench.trouble.push({ path: 'brand/addBrand', answer: 'lost', times: 1 });
  await groups.save(draft);
  // Compared with the row the draft began from, nothing is changed now, yet "Otra" is what is
  // stored. The save has to send the old name all the same.
  draft.setName(brand.name);
  await groups.save(draft);
  expect(rows(groups).map(({ name }) => name)).toEqual(expect.arrayContaining([brand.name]));
  expect(rows(groups).map(({ name }) => name)).not.toContain('Otra');
});

it('makes a brand once whose answer was a report of an error after it was stored', async () => {
  const groups = await open();
  const before = rows(groups).length;
  const ask = globalThis.fetch;
  // The real request is awaited before its answer is exchanged, so the brand is stored and just
  // the report of it is wrong.
  const broken = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const response = await ask(...request);
    return String(request[0]).includes('brand/addBrand') ? Response.json({ message: 'Server Error' }) : response;
  });
  await groups.addGroup();
  newGroup(groups).setName('Oppo');
  for (const _tries of [1, 2]) await groups.save(newGroup(groups));
  broken.mockRestore();
  groups.cancel(newGroup(groups));
  // Cancelling a draft in doubt loads the list again without waiting for it, so the new row
  // appears a little later.
  await idle();
  expect(rows(groups).slice(before)).toMatchObject([{ name: 'Oppo' }]);
  await answer('Eliminar', groups.remove('group', rows(groups)[before]));
});

it('leads back to the model that is not saved yet', async () => {
  const groups = await open();
  const [first, second] = rows(groups);
  await groups.addMember(first);
  // Not awaited yet, because addMember goes on to mark the first draft only after its message is
  // closed.
  const adding = groups.addMember(second);
  await vi.waitFor(() => expect(dialogs.question?.message).toContain(first.name));
  press('Aceptar');
  await adding;
  // The second group is never opened: the set of open groups is replaced by the one that holds the
  // pending model.
  expect([[...groups.open], groups.newMember?.parent, groups.newMember?.missing]).toEqual([[first.id], first.id, true]);
});

it('shows a name only once it is saved', async () => {
  const groups = await open();
  const [brand] = rows(groups);
  const model = brand.models[0];
  groups.edit('member', model, brand.id);
  const draft = groups.draftOf('member', model.id) as Draft;
  draft.setName('Otro');
  groups.cancel(draft);
  // The draft has its own copy of the name, so there is nothing to undo in the list.
  expect([groups.draftOf('member', model.id), rows(groups)[0].models[0].name]).toEqual([undefined, model.name]);
});

it('asks before a new brand is lost to another company, and deletes in the company that is shown', async () => {
  const groups = await open();
  await groups.addGroup();
  await answer('Cancelar', groups.selectCompany(1));
  expect([groups.list.filter.company_index, newGroup(groups).missing]).toEqual([0, true]);
  // The mark from the refused change does not protect the draft. Its state consists of name,
  // picture and tries, all the same as when the load began, so the load removes it.
  await answer('Cambiar', groups.selectCompany(1));
  expect([groups.list.filter.company_index, newGroup(groups)]).toEqual([1, undefined]);

  // The list of company 0 does not arrive, so the choice stays at index 1 and the delete must
  // carry that company's id, 2.
  bench.trouble.push({ path: 'brand/getBrands', answer: 'drop', times: 1 });
  await groups.selectCompany(0);
  const [brand] = rows(groups);
  await answer('Eliminar', groups.remove('group', brand));
  expect(bench.requests.at(-1)).toMatchObject({
    path: 'brand/deleteBrand',
    body: { company_id: 2, brand_id: brand.id },
  });
  expect(rows(groups).some(({ id }) => id === brand.id)).toBe(false);
});

it('makes no brand in the company before while the list of the chosen one is on its way', async () => {
  const groups = await open();
  await groups.addGroup();
  newGroup(groups).setName('Nokia');
  bench.trouble.push({ path: 'brand/getBrands', delay: 60, times: 1 });
  const change = groups.selectCompany(1);
  await vi.waitFor(() => press('Cambiar'));
  await vi.waitFor(() => expect(groups.list.changing).toBe(true));
  // This save returns before it counts a try. A counted one would alter the draft's state and keep
  // the row alive in the other company.
  await groups.save(newGroup(groups));
  await change;
  expect([groups.list.filter.company_index, newGroup(groups)]).toEqual([1, undefined]);
  expect(bench.requests.some(({ path }) => path === 'brand/addBrand')).toBe(false);
});

it('keeps what is written while a search is on its way, also when it can not be saved', async () => {
  const groups = await open();
  const [brand] = rows(groups);
  await groups.addGroup();
  groups.edit('group', brand, null);
  const edited = groups.draftOf('group', brand.id) as Draft;
  bench.trouble.push({ path: 'brand/getBrands', delay: 60, times: 1 }, { path: 'brand/addBrand', answer: 'drop' });
  groups.list.setSearch(brand.name);
  newGroup(groups).setName('Nokia');
  await groups.save(edited);
  await vi.waitFor(() => expect([groups.list.searching, groups.list.shown]).toEqual([false, brand.name]));
  // Both drafts differ from what they were when the search set out, the new one by its name, the
  // edited one by its tries, 1 instead of 0. That is why the arriving list leaves them.
  expect([newGroup(groups).name, groups.draftOf('group', brand.id)]).toEqual(['Nokia', edited]);
});

it('does nothing before there is a list, and tells the scene below only when that wants to know', async () => {
  // The list is not started here, so there are no rows and addGroup returns at once.
  const groups = new Groups(brands, 0, true);
  await groups.addGroup();
  expect(newGroup(groups)).toBeUndefined();
  await answer('Regresar', groups.leave());
  await answer('Regresar', (await open()).leave());
  await idle();
  // The first two moves belong to the bound screen, the last one to the screen that was opened
  // without that flag.
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh_brand: 1 }], ['back']]);
});
