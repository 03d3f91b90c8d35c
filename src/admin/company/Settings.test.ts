/*
 * Drives `Settings` against the simulated back end and checks three things: what gets stored, what
 * the form shows, and what the sale screen is told. Troubles queued in `bench.trouble` decide how
 * a request of the given path is answered, and `bench.moves` collects the navigation that follows.
 * An action that asks a question stays pending until its button is pressed. So the tests start it,
 * press the button by its label and only then await it.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { routes } from '../../../backend/routes';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { sleep } from '../../core/dates';
import { preferences } from '../../platform/preferences';
import { Settings } from './Settings';

const bench = testBackend(7);

beforeEach(() => bench.signIn('gerencia@tarvelo.cr'));

/**
 * By default the screen edits the company at position 0, with a sale screen waiting below. `start`
 * has to finish first: until a panel is there, `ready` is false and `addChanges` returns without
 * doing anything.
 */
async function open(company_index = 0, fromSale = true) {
  const settings = new Settings(company_index, fromSale);
  await settings.start();
  return settings;
}

/**
 * The promise is taken before the press because `back` waits for the answer; awaiting it first
 * would never end.
 */
async function leave(settings: Settings) {
  const left = settings.back();
  press('Regresar');
  await left;
}

it('gives the sale screen only what was saved of its own company', async () => {
  const settings = await open();
  expect(settings.percent('max_general_discount')).toBe('15');
  // Typed but never saved: the 80 must not reach the sale screen at the end.
  settings.setMaxGeneralDiscount('80');
  const refused = settings.selectCompany(1);
  press('Cancelar');
  await refused;
  expect([settings.company_index, settings.percent('max_general_discount')]).toEqual([0, '80']);
  const change = settings.selectCompany(1);
  press('Cambiar');
  await change;
  // From here on the form holds the company at position 1, whose id is 2, so the save lands in
  // record 2.
  settings.switch('allow_sale_negative_products', true);
  const save = settings.addChanges();
  await idle();
  expect(bench.shop.settings.get(2)?.allow_sale_negative_products).toBe(1);
  press('Aceptar');
  await save;
  // `known` follows only the company that the screen was opened for. The sale screen therefore
  // gets 15.00 and a switch that is off, neither the discarded 80 nor the switch just saved for
  // the other company.
  expect(bench.moves.at(-1)).toMatchObject([
    'refresh',
    { refresh_setting: 1, setting: { max_general_discount: '15.00', allow_sale_negative_products: 0 } },
  ]);
});

it.each([
  ['leaves', (settings: Settings) => settings.back(), 'Regresar'],
  ['saves those of another company', (settings: Settings) => settings.addChanges(), 'Aceptar'],
  [
    'can’t save those of another company',
    async (settings: Settings) => {
      // This puts position 1 among the doubts as well. Doubts are read in the order they were
      // added, so position 0 comes first, and only that one leads to a refresh.
      bench.trouble.unshift({ path: 'setting/updateSetting', answer: 'error', times: 1 });
      await settings.addChanges();
      await settings.back();
    },
    'Regresar',
  ],
])(
  'sells by what is stored when the answer got lost, and waits for no other, also where the person %s',
  async (_, end, button) => {
    const settings = await open();
    settings.setMaxGeneralDiscount('42');
    // The record is stored but its answer never arrives, so position 0 stays in `doubts` until it
    // is read again on closing.
    bench.trouble.push({ path: 'setting/updateSetting', answer: 'lost', times: 1 });
    await settings.addChanges();
    const other = settings.selectCompany(1);
    press('Cambiar');
    await other;
    // Queued only after the other company has been loaded, so that just the readings made while
    // closing are slow.
    bench.trouble.push({ path: 'setting/getSettingByCompany', delay: 100 });
    const ended = end(settings);
    await idle();
    press(button);
    await sleep(0);
    // The way back is recorded while the slow reading still runs: `close` leaves first and reads
    // the doubtful companies afterwards.
    expect(bench.moves[0]).toEqual(['back']);
    await ended;
    expect(bench.moves.at(-1)).toMatchObject(['refresh', { setting: { max_general_discount: '42' } }]);
    bench.renew();
  },
);

it('an empty answer is no success, and the sale goes by what is stored all the same', async () => {
  const settings = await open();
  settings.setMaxGeneralDiscount('42');
  // Kept before the spy takes its place, because the mock still has to store the record before it
  // answers with an empty object.
  const update = routes.signedIn['setting/updateSetting'];
  vi.spyOn(routes.signedIn, 'setting/updateSetting').mockImplementationOnce((...request) => {
    update(...request);
    return {};
  });
  await settings.addChanges();
  expect(lastToast()).toBe('¡Error al guardar la configuración! / Revisa tu conexión a internet');
  await leave(settings);
  expect(bench.moves.at(-1)).toMatchObject(['refresh', { setting: { max_general_discount: '42' } }]);
  bench.renew();
});

it('a percentage that was only touched keeps a colleague’s, which is then shown', async () => {
  const settings = await open();
  // Changes the stored record behind the screen's back, as a save from another device would.
  Object.assign(bench.shop.settings.get(1) as object, { percent_service_tax: '3.00' });
  settings.setPercentServiceTax('1');
  settings.setPercentServiceTax('10');
  bench.trouble.push({ path: 'setting/updateSetting', answer: 'error', times: 1 });
  await settings.addChanges();
  // The typed 10 amounts to no change, so the 3.00 that was read again replaces it in the form.
  // `percent` then finds that its typed text differs from the value and shows the tidy 3.
  expect(settings.percent('percent_service_tax')).toBe('3');
  bench.renew();
});

it('sends the whole record back once, and goes on selling by it', async () => {
  const settings = await open();
  settings.setMaxGeneralDiscount('12,5');
  settings.setCountry({ id: 52, name: 'Panamá' });
  bench.trouble.push({ path: 'setting/updateSetting', answer: 'drop', times: 1 });
  await settings.addChanges();
  expect([lastToast(), settings.percent('max_general_discount')]).toEqual([
    '¡Error de conexión! / Revisa tu conexión a internet',
    '12.5',
  ]);
  // Two taps at once: the second finds the form locked. With the dropped request before them that
  // makes two requests, not three.
  const saves = [settings.addChanges(), settings.addChanges()];
  await idle();
  press('Aceptar');
  await Promise.all(saves);
  const sent = bench.requests
    .filter(({ path }) => path === 'setting/updateSetting')
    .map(({ body }) => body as { setting: object });
  expect(sent).toHaveLength(2);
  // Fields that were never touched here, such as `lbl_aditional_tax`, travel along with the
  // changed ones.
  expect(sent[1]).toMatchObject({
    company_id: 1,
    setting: { max_general_discount: '12.5', country_id: 52, lbl_aditional_tax: '', product_external_utility: '0.00' },
  });
  expect(preferences.get('companies')).toMatchObject([{ country_id: 52 }, { country_id: 47 }]);
  // The successful save also removes the doubt left by the dropped one, so closing reads nothing
  // again and no further refresh follows.
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh_setting: 1, setting: sent[1].setting }]]);
});

it.each([
  ['12.', '12.', '12.'],
  ['12,5', '12.5', '12.5'],
  ['', '', ''],
  ['100', '100', '100'],
  ['150', '100', 100],
  ['x', '100', 100],
])('reads "%s" as the largest discount', async (typed, shown, kept) => {
  // A capped entry is kept as the number 100, whereas a typed "100" stays text. That difference
  // tells the two apart below: "150" and "x" both fail the `<= 100` check and bring up the
  // warning, "100" does not.
  const settings = await open();
  settings.setMaxGeneralDiscount(typed);
  expect([settings.percent('max_general_discount'), settings.form.values.max_general_discount]).toEqual([shown, kept]);
  expect(lastToast() !== '').toBe(kept === 100);
});

it.each(['diez', '12..5', '-10'])(
  'does not save "%s" as the service charge, which would count as none',
  async (typed) => {
    const settings = await open();
    settings.setPercentServiceTax(typed);
    // Forgets the requests made on opening, so that an empty list proves that nothing was sent.
    bench.requests.length = 0;
    await settings.addChanges();
    expect([settings.form.marks, bench.requests]).toEqual([{ percent_service_tax: true }, []]);
  },
);

it('keeps the company shown, and what was typed, when another one does not come', async () => {
  const settings = await open();
  settings.setMaxGeneralDiscount('7');
  bench.trouble.push({ path: 'setting/getSettingByCompany', answer: 'error', times: 1 });
  const change = settings.selectCompany(1);
  press('Cambiar');
  await change;
  // `company_index` comes from the loaded panel and `show` runs only after a successful load, so a
  // failure leaves both the position and the typed 7 alone.
  expect([settings.company_index, settings.percent('max_general_discount'), settings.ready]).toEqual([0, '7', true]);
});

it('closes without a word to the sale screen when nothing ever came', async () => {
  bench.trouble.push({ path: 'setting/getSettingByCompany', answer: 'drop', times: 1 });
  const settings = await open();
  await settings.addChanges();
  await leave(settings);
  // Without a first panel `known` is still null, so the way back carries no settings and no
  // refresh follows.
  expect(bench.moves).toEqual([['back']]);
});

it('asks before the tables are shown as a plan', async () => {
  const settings = await open();
  // Switched off first, because `setTableGrid` turns the plan on before it asks and has to undo
  // that when the answer is no.
  settings.switch('show_table_grid', false);
  const asked = settings.setTableGrid(true);
  press('Cancelar');
  await asked;
  expect(settings.isOn('show_table_grid')).toBe(false);
});
