/*
 * Drives the provider form and the provider list against a test back end, without drawing a
 * screen. The cases call the methods of `AddProvider` or `Providers` in the order a user would,
 * then check the requests that `bench` recorded, the last toast, or a page loaded afresh. A case
 * may also queue trouble for one path before it acts.
 */
import { beforeEach, expect, it } from 'vitest';
import { idle, lastToast, testBackend } from '../../../backend/testing';
import { getProviderPage, type Provider, type ProviderForm } from '../../api/provider';
import { storedCompanies } from '../../core/session';
import { AddProvider } from './AddProvider';
import { Providers } from './Providers';

const bench = testBackend();
const sent = () =>
  bench.requests.filter(({ path }) => path === 'provider/addProvider').map(({ body }) => body as ProviderForm);
/**
 * Loads the page anew, so the comparison is with what the back end holds and not with what the
 * form believes.
 */
const stored = async (id: number) => (await getProviderPage('', 1, 0)).find((row) => row.id === id);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

it('a provider saved untouched is the same, pictures of the agents included', async () => {
  const [provider] = await getProviderPage('roble', 1, 0);
  const screen = new AddProvider(provider, storedCompanies());
  await screen.save();
  await screen.confirmCompanies();
  expect([sent(), lastToast()]).toEqual([[], '¡Debe de seleccionar al menos una empresa!']);
  for (const { id } of storedCompanies()) screen.toggleCompany(id);
  // Two confirmations at once stand for a double press. The first sets `choosing` to false before
  // it waits for anything, so the second returns at its first check.
  await Promise.all([screen.confirmCompanies(), screen.confirmCompanies()]);
  expect(sent()).toHaveLength(1);
  expect('photo_url' in sent()[0]).toBe(false);
  expect(await stored(provider.id)).toEqual(provider);
  expect(bench.moves).toEqual([['replace provider', { company_index: 0 }]]);
});

it('an agent who was edited takes the own place again, a new one the last', async () => {
  const [provider] = await getProviderPage('roble', 1, 0);
  const screen = new AddProvider(provider, storedCompanies().slice(0, 1));
  screen.editAgent(0);
  screen.editor?.form.set('phone', '1234-5678');
  screen.keepAgent();
  screen.editAgent(null);
  // Without a name `keepAgent` only warns and leaves the editor open, which is why the name can be
  // set in the same one below.
  screen.keepAgent();
  expect(lastToast()).toBe('¡Debe de escribir un nombre!');
  screen.editor?.form.set('name', 'Rosa Vega');
  screen.keepAgent();
  await screen.save();
  const [edited, same, added] = JSON.parse(sent()[0].agents);
  // The edited agent at position 0 goes out as 0 + 1 = 1, without `photo_url` since no picture was
  // picked. The untouched second keeps the place it was loaded from, also 1, and an empty
  // `photo_url`. The new one has 0.
  expect([edited.index, 'photo_url' in edited, same.index, same.photo_url, added.index]).toEqual([1, false, 1, '', 0]);
  expect((await stored(provider.id))?.agent_list).toMatchObject([
    { ...provider.agent_list[0], phone: '1234-5678' },
    provider.agent_list[1],
    { name: 'Rosa Vega' },
  ]);
});

it.each([
  ['another one', (theirs: AddProvider) => theirs.removeRow('agents', 0), ['Otra']],
  ['this one', (theirs: AddProvider) => theirs.removeRow('agents', 1), [expect.any(String), 'Otra']],
])('an agent whose window is open is corrected, also when a colleague deletes %s', async (_, change, wanted) => {
  bench.renew();
  await bench.signIn('gerencia@tarvelo.cr');
  const [provider] = await getProviderPage('roble', 1, 0);
  const [mine, theirs] = [1, 2].map(() => new AddProvider(provider, storedCompanies().slice(0, 1)));
  mine.editAgent(1);
  change(theirs);
  await theirs.save();
  await mine.form.renew();
  // The editor was opened before the list changed underneath it. The name still has to land on
  // that same agent, or bring him back if he was the one deleted.
  mine.editor?.form.set('name', 'Otra');
  mine.keepAgent();
  await mine.save();
  expect((await stored(provider.id))?.agent_list.map(({ name }) => name)).toEqual(wanted);
});

it('a new provider whose first answer got lost is not made twice', async () => {
  const screen = new AddProvider(null, storedCompanies().slice(1));
  screen.form.set('company_name', 'Cafe Volcán ');
  bench.trouble.push({ path: 'provider/addProvider', answer: 'lost', times: 1 });
  await screen.save();
  screen.form.set('company_name', 'Café Volcán');
  await screen.save();
  const made = await getProviderPage('volcan', 2, 0);
  expect(made.map(({ company_name }) => company_name)).toEqual(['Café Volcán']);
});

it('a search after a failed start asks for the companies first', async () => {
  bench.trouble.push({ path: 'provider/index', answer: 'drop', times: 1 });
  const { list } = new Providers();
  await list.start();
  list.setSearch('pradera');
  await list.start();
  await idle();
  expect(list.rows?.map(({ company_name }: Provider) => company_name)).toEqual(['Lácteos La Pradera S.A.']);
});
