/*
 * Runs the price list screen and its editor against a test back end, from the tap to the stored
 * row. The tests drive the models without drawing anything, answer the questions with press, and
 * look at the requests sent, the rows of the shop and the last toast. Several of them have an
 * answer fail or get lost, to see that a second try neither doubles a list nor turns one back.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { indexPos } from '../../api/pos';
import type { PriceListRow } from '../../api/priceList';
import { dialogs } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import type { PriceListEditor } from './PriceListEditor';
import { PriceLists } from './PriceLists';

const bench = testBackend();
/**
 * The bodies of the saves in the order they went out. An expected [] shows that the check stopped
 * the form before any request.
 */
const sent = () =>
  bench.requests.filter(({ path }) => path === 'priceList/addPriceList').map(({ body }) => body as PriceListRow);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * The first load also brings the companies, which an editor takes over when it is opened.
 */
async function open() {
  const lists = new PriceLists();
  await lists.list.start();
  return lists;
}

const names = (lists: PriceLists) => lists.list.rows?.map(({ name }) => name);

it('wants a kind, and of a percent list a number', async () => {
  const lists = await open();
  lists.add();
  // The methods can be taken off the editor because it binds them to itself.
  const { form, setKind, addList } = lists.editor as PriceListEditor;
  await addList();
  expect(form.marks).toEqual({ name: expect.any(String), company_index: expect.any(String), kind: true });
  form.set('name', 'Socios');
  form.set('company_index', 0);
  setKind('percent');
  form.set('percent', 'diez');
  await addList();
  expect([form.marks, sent()]).toEqual([{ percent: 'Debe de escribir el porcentaje' }, []]);
  // A new list starts as a reduction, so 150 comes to -150, which is below -100. Turned into an
  // increase, the same 150 goes out.
  form.set('percent', '150');
  await addList();
  expect([form.marks, sent()]).toEqual([{ percent: 'No puede disminuir más del 100%' }, []]);
  form.set('remove_percent', 0);
  await addList();
  expect(sent()).toMatchObject([{ percent: '150', remove_percent: 0 }]);
});

it('shows the company that a new list belongs to, so that it is changed there', async () => {
  const lists = await open();
  lists.add();
  const { form, setKind, addList } = lists.editor as PriceListEditor;
  form.set('name', 'Socios');
  // Position 1 is the company with id 2, which is what the request must name.
  form.set('company_index', 1);
  setKind('percent');
  form.set('percent', '7,5');
  // The refused save leaves the editor open with its values and the filter still at 0. It is the
  // second try that moves the list to position 1.
  bench.trouble.push({ path: 'priceList/addPriceList', answer: 'error', times: 1 });
  await addList();
  expect([lists.editor?.form.values.name, lists.list.filter.company_index]).toEqual(['Socios', 0]);
  await addList();
  expect(sent().at(-1)).toEqual({
    id: 0,
    name: 'Socios',
    company_id: 2,
    apply_value: 0,
    apply_percent: 1,
    percent: '7.5',
    remove_percent: 1,
  });
  expect([lists.editor, lists.list.filter.company_index, names(lists)?.at(-1)]).toEqual([null, 1, 'Socios']);

  // Reads the lists through the request of the point of sale, where a deactivated one must no
  // longer be offered.
  const offered = async () => (await indexPos(2, 1)).price_list.map(({ name }) => name);
  expect(await offered()).toContain('Socios');
  const change = lists.activate(lists.list.rows?.at(-1) as PriceListRow);
  await vi.waitFor(() => expect(dialogs.question?.message).toContain('facturar'));
  press('Desactivar');
  await change;
  expect([lastToast(), lists.list.rows?.at(-1)?.is_enable]).toEqual(['¡Cambio realizado correctamente!', 0]);
  expect(await offered()).not.toContain('Socios');
});

it('stays deactivated when the answer got lost and somebody tries again', async () => {
  const lists = await open();
  const [list] = lists.list.rows as PriceListRow[];
  bench.trouble.push({ path: 'priceList/activatePriceList', answer: 'lost', times: 1 });
  // Both tries start from the same old row, which still says active. The request turns a list
  // over, so sending it a second time would set is_enable back to 1.
  for (const tries of [1, 2]) {
    const change = lists.activate(list);
    press('Desactivar');
    await change;
    // The reload after a lost answer is not awaited by activate, so the test gives it time to end.
    await idle();
    const stored = bench.shop.price_lists.find(({ id }) => id === list.id);
    expect([tries, stored?.is_enable, lists.list.rows?.[0].is_enable]).toEqual([tries, 0, 0]);
  }
  expect(lastToast()).toBe('¡Cambio realizado correctamente!');
});

it('changes nothing of a list that is saved untouched', async () => {
  const lists = await open();
  const [list] = lists.list.rows as PriceListRow[];
  const saveAs = async (fields: Partial<PriceListRow>) => {
    const stored = bench.shop.price_lists.find(({ id }) => id === list.id);
    // Object.assign changes the stored row itself and returns it, so the editor opens on the
    // values just put there.
    lists.edit(Object.assign(stored as PriceListRow, fields));
    await lists.editor?.addList();
  };
  // Three decimals are more than the back end keeps when it saves. An untouched percentage must go
  // out as it stands, and a null one as '' instead of '0'.
  await saveAs({ percent: '12.125' });
  await saveAs({ percent: null as never, apply_value: 1, apply_percent: 0 });
  expect(sent()).toMatchObject([
    { id: list.id, percent: '12.125', remove_percent: 1, apply_percent: 1 },
    { id: list.id, percent: '', apply_value: 1 },
  ]);
});

it('tells those who may not edit or delete', async () => {
  const lists = await open();
  const [list] = lists.list.rows as PriceListRow[];
  // With an empty list of permissions both ways end in a warning, before an editor or a question
  // is opened.
  preferences.set({ permission: [] });
  lists.edit(list);
  expect([lists.editor, lastToast()]).toEqual([null, '¡No tiene permisos para editar la lista de precios!']);
  await lists.remove(list);
  expect(lastToast()).toBe('¡No tiene permisos para eliminar la lista de precios!');
});

it('makes a list once, also when the first answer got lost, and shows it to whoever gives up then', async () => {
  const lists = await open();
  const of = (company: number) => bench.shop.price_lists.filter(({ company_id }) => company_id === company);
  const before = of(1).length;
  lists.add();
  const { form, setKind, addList } = lists.editor as PriceListEditor;
  form.set('name', 'Vecinos');
  form.set('company_index', 0);
  setKind('percent');
  // The back end keeps two decimals.
  form.set('percent', '7,125');
  // Both tries are stored though their answers get lost. The second has another name and must
  // still land on the list that the first one made, so a single row follows the ones counted
  // before.
  for (const name of ['Vecinos ', 'Vecinas']) {
    bench.trouble.push({ path: 'priceList/addPriceList', answer: 'lost', times: 1 });
    form.set('name', name);
    await addList();
  }
  expect(of(1).slice(before)).toMatchObject([{ name: 'Vecinas', percent: '7.13' }]);
  // The form is in doubt after the lost answers, so closing the panel loads the lists again.
  lists.close();
  await idle();
  expect(names(lists)?.at(-1)).toBe('Vecinas');
});
