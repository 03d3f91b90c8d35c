/*
 * Plays through the editing of car wash packages against a test back end, from an empty package to
 * its sub-services, prices, taxes and styles. The tests act on the screens' own objects, then
 * compare three things: what the bench has stored, which moves between screens it has noted, and
 * the last toast. Failures are queued on the bench before the step that is to meet them. Much of
 * it is about trying again: a request that failed, or was stored without an answer, must neither
 * double a record nor lose what was typed.
 */
import { runInAction } from 'mobx';
import { beforeEach, expect, it } from 'vitest';
import type { StoredService } from '../../../backend/records';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { ServicePackage, SubService } from '../../api/workshop/records';
import { dialogs } from '../../platform/dialogs';
import { PackageEditor } from './PackageEditor';
import { PackageStyles } from './PackageStyles';
import { Packages } from './Packages';
import { SubServiceForm } from './SubServiceForm';

const bench = testBackend(16);

beforeEach(() => bench.signIn());

const TYPE = Is.SERVICE_TYPE_CARWASH;
const VAT = { id: 1, name: 'IVA' };
const RATE = { id: 8, name: 'Tarifa general 13%', percent: '13.00' };
const NEW: ServicePackage = { id: 0, name: '', service_type_id: TYPE, company_items: [], value: '' };
/**
 * The moves that closing a screen leaves behind: one step back, then the word to the screen below
 * that it must refresh. Tests that compare with it need bench.moves to hold nothing older.
 */
const CLOSED = [['back'], ['refresh', { refresh: 1 }]];

const menu = () => bench.shop.garage.services;
/**
 * Gives all matches and not just the first, so that a package stored twice shows up in the length.
 */
const named = (wanted: string) => menu().filter(({ name }) => name === wanted);
/**
 * Spoils one matching request, and the next one goes through. With drop and error nothing is
 * stored; with lost the back end stores the data and only its answer is missing.
 */
const fails = (path: string, answer: 'drop' | 'error' | 'lost') => bench.trouble.push({ path, answer, times: 1 });
/**
 * Looks for the path anywhere in the request written as JSON, so a longer path that contains it is
 * counted too.
 */
const sent = (path: string) => bench.requests.filter((request) => JSON.stringify(request).includes(path)).length;

/** What the last opened screen was given. */
const given = <Value>(key: string) => bench.moves.at(-1)?.[1]?.[key] as Value;

/**
 * Without a name the form stays untouched, which the test about leaving relies on.
 */
function edit(service: ServicePackage, name?: string) {
  const editor = new PackageEditor(service, 1, TYPE);
  if (name) editor.form.set('name', name);
  return editor;
}

async function openForm(item: SubService) {
  // The stored taxes have to be there before the form is used: until they are loaded, save sends
  // nothing.
  const form = new SubServiceForm(item, 1);
  await form.stored.start();
  return form;
}

/** A sub-service as the list of its package brings it. */
async function firstItem(service: StoredService) {
  const editor = edit(service);
  await editor.items.start();
  // The item is what the list has loaded, while stored is the bench's own record, in which later
  // saves can be seen.
  return { editor, item: editor.items.rows?.[0] as SubService, stored: service.items[0] };
}

it('a menu is built from nothing: package, styles, a sub-service with taxes and prices', async () => {
  const packages = new Packages(TYPE);
  packages.add();
  const editor = edit(given('service'), 'Lavado express');
  // Three actions at once on a package that has no id yet: they have to share one creation, so
  // twins must stay empty.
  await Promise.all([editor.addItem(), editor.addItem(), editor.chooseStyles()]);
  const [service, ...twins] = named('Lavado express');
  expect([service.company_id, service.service_type, twins]).toEqual([1, TYPE, []]);

  const form = await openForm(given('serviceItem'));
  form.form.set('name', 'Espuma');
  form.addPrice();
  const [{ pair }] = form.prices;
  // Typed with a comma and before there is a tax. Once 13% is added, the gross price follows from
  // the net one: 1000.20 × 1.13 = 1130.226, shown as 1130.23.
  pair.typeNet('1000,20');
  form.toggleTaxes();
  form.addTax(VAT, RATE);
  expect([pair.net, pair.gross]).toEqual(['1000.20', '1130.23']);
  // Now the other way round: 1130 / 1.13 = 1000.00. The field that was typed in keeps its text, so
  // gross stays 1130 without decimals.
  pair.typeGross('1130');
  expect([pair.net, pair.gross]).toEqual(['1000.00', '1130']);
  bench.moves.length = 0;
  // Pressed twice at once, the form is stored once and closes once.
  await Promise.all([form.save(), form.save()]);
  expect(bench.moves).toEqual(CLOSED);
  expect(service.items).toMatchObject([
    {
      name: 'Espuma',
      apply_iva: 1,
      service_type_id: TYPE,
      prices: [{ price: '1130', sut_total: '1000.00' }],
      tax_list: [{ tax_id: 1, tax_rate_id: 8, is_update: 0 }],
    },
  ]);

  await editor.chooseStyles();
  const styles = new PackageStyles(given('service'), given('company_id'));
  await styles.list.start();
  styles.setSearch('sedán');
  styles.toggle(styles.shown[0]);
  // The first save never arrives: the screen stays open with the choice still made, so the same
  // save can simply be repeated below.
  fails('setting/add_service_style', 'drop');
  bench.moves.length = 0;
  await styles.save();
  expect([bench.moves, lastToast(), service.styles]).toEqual([
    [],
    '¡Error de conexión! / Revisa tu conexión a internet',
    [],
  ]);
  await styles.save();
  expect([bench.moves, service.styles]).toEqual([CLOSED, [styles.shown[0].id]]);

  editor.load();
  await idle();
  expect(editor.styles.value?.map(({ id }) => id)).toEqual(service.styles);
  expect(editor.items.rows?.map(({ name }) => name)).toEqual(['Espuma']);
  // Saving under another name must change the package that exists; a second one would make this
  // list longer.
  editor.form.set('name', 'Lavado exprés');
  await editor.save();
  expect(named('Lavado exprés')).toEqual([service]);
});

it.each(['drop', 'error', 'lost'] as const)('a new package whose request ends with "%s" is made once', async (end) => {
  const name = `Encerado ${end}`;
  const editor = edit(NEW, name);
  fails('setting/add_service', end);
  await editor.addItem();
  // After the failure nothing has opened, a message was shown and the form is unlocked, so the
  // button can be pressed again.
  expect([bench.moves, !!lastToast(), editor.form.locked]).toEqual([[], true, false]);
  // After lost the package is already stored, so this try has to go on with that one, and the
  // sub-service that opens must carry its id.
  await editor.addItem();
  expect(named(name)).toHaveLength(1);
  expect(given<SubService>('serviceItem').service_id).toBe(named(name)[0].id);
});

it('an answer of 0 is no id: nothing opens, nothing closes', async () => {
  const ask = globalThis.fetch;
  // Requests that add something are answered with a bare 0, and the rest go to the real test back
  // end.
  globalThis.fetch = (url, init) =>
    /setting.add_/.test(String(url)) ? Promise.resolve(new Response('0')) : ask(url, init);
  try {
    await edit(NEW, 'Nada').addItem();
    await edit(NEW, 'Nada').save();
    const item = {
      id: 0,
      service_id: menu()[0].id,
      name: '',
      apply_iva: 0,
      service_type_id: TYPE,
      prices: [],
    } as const;
    // The constant above makes prices a read-only list; the form is given a fresh one that it can
    // change.
    await (await openForm({ ...item, prices: [] })).save();
  } finally {
    // Put back even if an expectation fails, or the tests after this one would get the answer 0 as
    // well.
    globalThis.fetch = ask;
  }
  expect([bench.moves, lastToast()]).toEqual([[], '¡Ha sucedido un error inesperado! / Intente nuevamente']);
});

it('prices wait for the stored taxes, and are stored with them', async () => {
  const { item, stored } = await firstItem(menu()[0]);
  const form = new SubServiceForm(item, 1);
  fails('setting/get_service_item_tax', 'drop');
  await form.stored.start();
  // The taxes could not be loaded, so the gross price can't be worked out, and no save may be
  // sent.
  await form.save();
  expect([form.stored.failed, sent('setting/add_update_service_item')]).toEqual([true, 0]);
  await form.stored.start();
  const [{ pair }] = form.prices;
  // A copy, because the list's own row is compared after the refused save: it must not have taken
  // over the typed price.
  const before = structuredClone(item.prices);
  // The stored tax is 13%: 2000 × 1.13 = 2260.00.
  pair.typeNet('2000');
  expect(pair.gross).toBe('2260.00');

  fails('setting/add_update_service_item', 'error');
  await form.save();
  expect([bench.moves, pair.net, item.prices]).toEqual([[], '2000', before]);
  // Not accepted as an amount: the form stays open, and of the three saves so far one has counted
  // as an attempt.
  pair.typeNet('10.000');
  await form.save();
  expect([bench.moves, form.form.attempts]).toEqual([[], 1]);
  pair.typeNet('2000');
  await form.save();
  expect(stored).toMatchObject({ prices: [{ sut_total: '2000', price: '2260.00' }], tax_list: [{ percent: '13.00' }] });
  expect(bench.moves).toEqual(CLOSED);
});

it('what was stored without an answer is not there twice after the next try', async () => {
  const [service] = menu();
  const { item, stored } = await firstItem(service);
  const known = await openForm(item);
  known.addTax(VAT, RATE);
  known.addPrice();
  // One more tax and one more price than before, whatever the package began with; a missing tax
  // list counts as none.
  const counts = [stored.tax_list?.length, stored.prices.length].map((count) => (count ?? 0) + 1);
  fails('setting/add_update_service_item', 'lost');
  await known.save();
  // The first save was stored though its answer was lost, so this one must not add the tax and the
  // price again.
  await known.save();
  expect([stored.tax_list?.length, stored.prices.length]).toEqual(counts);

  const before = service.items.length;
  const fresh = await openForm({ ...item, id: 0, name: 'Aroma', prices: [] });
  fails('setting/add_update_service_item', 'lost');
  await fresh.save();
  // Aroma is already stored at this point, without the form having heard of it. After the next
  // save only the corrected name may be left.
  fresh.form.set('name', 'Aroma de pino');
  await fresh.save();
  expect(service.items.slice(before).map(({ name }) => name)).toEqual(['Aroma de pino']);

  const corrected = await openForm({ ...item, id: 0, name: 'Cera', prices: [] });
  fails('setting/add_update_service_item', 'lost');
  await corrected.save();
  corrected.form.set('name', 'Cera líquida');
  // The first one must go before the corrected one comes.
  fails('setting/delete_service_item', 'error');
  await corrected.save();
  // Three saves in all: the first stores Cera without an answer, the second is refused the
  // deletion of Cera, and the third replaces it. The slice then begins at before + 1, because
  // Aroma de pino holds the place before.
  await corrected.save();
  expect(service.items.slice(before + 1).map(({ name }) => name)).toEqual(['Cera líquida']);
});

it('a price that is typed back after a lost answer is the one that washes cost', async () => {
  // Set before the list is loaded, so that the form starts from it. With 13% the two belong
  // together: 1000 / 1.13 = 884.96.
  Object.assign(menu()[2].items[0].prices[0], { price: 1000, sut_total: 884.96 });
  const { item, stored } = await firstItem(menu()[2]);
  const form = await openForm(item);
  const [{ pair }] = form.prices;
  pair.typeGross('99000');
  fails('setting/add_update_service_item', 'lost');
  await form.save();
  expect(Number(stored.prices[0].price)).toBe(99_000);
  // This equals the price the form was opened with, yet the back end holds 99000 by now. Compared
  // with the opening value alone, nothing would seem changed and the high price would stay.
  pair.typeGross('1000');
  await form.save();
  expect(Number(stored.prices[0].price)).toBe(1000);
});

it('a name that is typed back after a lost answer and a refusal is stored', async () => {
  const { item, stored } = await firstItem(menu()[2]);
  // Here save is called apart from its form, so it has to work without being a call on the object.
  const { form, save } = await openForm(item);
  const name = stored.name;
  // Cera is stored without an answer and Cera líquida is refused, so the back end keeps Cera, a
  // name the form no longer shows. The original name must then be sent, though it is the one first
  // loaded.
  for (const [typed, end] of [
    ['Cera', 'lost'],
    ['Cera líquida', 'error'],
  ] as const) {
    form.set('name', typed);
    fails('setting/add_update_service_item', end);
    await save();
  }
  expect(stored.name).toBe('Cera');
  form.set('name', name);
  await save();
  expect(stored.name).toBe(name);
});

it('a stored tax or price leaves the form only once it is deleted', async () => {
  const { item, stored } = await firstItem(menu()[1]);
  const form = await openForm(item);
  const [{ pair }] = form.prices;
  fails('service/delete_service_item_tax', 'drop');
  await form.removeTax(0);
  expect(form.taxed.tax_list).toHaveLength(1);
  // Only its answer is lost: saved as it stands, the form would be stored without what it shows.
  fails('service/delete_service_item_tax', 'lost');
  await form.removeTax(0);
  expect([form.taxed.tax_list, stored.tax_list]).toEqual([[], []]);
  // Without a tax the two prices are the same; they are compared as numbers because their decimals
  // may be written differently.
  expect(Number(pair.gross)).toBe(Number(pair.net));

  await form.removePrice(form.prices[0]);
  expect([form.prices, stored.prices]).toEqual([[], []]);
  // The list below showed the price, and must hear of it.
  void form.back();
  await idle();
  press('Regresar');
  await idle();
  expect(bench.moves).toEqual(CLOSED);
});

it('the company stays after a refresh, and a deletion loads the list anew', async () => {
  // This user has a second company to choose, at index 1.
  await bench.signIn('gerencia@tarvelo.cr');
  const company_id = 2;
  // 65 packages fill two pages of 30 and begin a third.
  for (let place = 0; place < 65; place++) {
    const fields = { company_id, service_type: TYPE, photo_url: null, styles: [], items: [] };
    menu().push({ id: 90_000 + place, name: `Paquete ${place}`, ...fields });
  }
  const packages = new Packages(TYPE);
  const { list } = packages;
  await list.start();
  await list.choose({ company_index: 1 });
  fails('setting/get_service', 'drop');
  await list.next();
  // The first next was dropped, so this one must fetch the same page again. Had the failure
  // counted as a page, the rows of page 1 would be missing.
  await list.next();
  expect(list.rows).toHaveLength(60);
  expect(new Set(list.rows?.map(({ id }) => id)).size).toBe(60);

  const [gone] = list.rows ?? [];
  // Removed twice at once, the package is deleted by a single request, and the list starts again
  // at page 0 with 30 rows.
  await Promise.all([packages.remove(gone), packages.remove(gone)]);
  expect([list.rows?.length, list.page, menu().some(({ id }) => id === gone.id)]).toEqual([30, 0, false]);
  expect(sent('setting/delete_service')).toBe(1);
  await list.restart();
  packages.add();
  expect(given('company_id')).toBe(company_id);

  // The match was added last and lies beyond the first page, so it is found only if the whole list
  // is fetched; its capital letter must not matter. MobX wants state changed inside an action.
  runInAction(() => (list.search = 'paquete 64'));
  await list.start();
  expect(list.rows?.map(({ name }) => name)).toEqual(['Paquete 64']);
});

it('leaving asks only when something typed would be lost', async () => {
  const editor = edit(menu()[0]);
  await editor.back();
  expect([dialogs.question, bench.moves]).toEqual([undefined, CLOSED]);
  editor.form.set('name', 'Otro');
  // Not awaited, because it goes on only when the question is answered, and this test leaves it
  // open.
  void editor.back();
  await idle();
  expect(dialogs.question?.title).toBe('¿Está seguro de regresar?');
});
