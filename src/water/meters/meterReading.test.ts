/*
 * Plays a reader's working days through MeterReading: download the zones, find a meter, save a
 * reading, upload, correct, download again. `type` and `read` fill the form as the screen does,
 * `send` uploads, `stored` and `states` tell what the list shows, and `sent` and bench.shop tell
 * what reached the back end. The lists follow the database a little later, so `settled` has to
 * come between a change and a look at them. Store, upload and back end are shared by the tests;
 * beforeEach closes or resets what the next one relies on.
 */
import { autorun } from 'mobx';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { routes } from '../../../backend/routes';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { addMonths } from '../../core/calendar';
import { getDate, sleep } from '../../core/dates';
import { store } from '../../core/deviceStore';
import { setEngine } from '../../platform/database';
import { dialogs } from '../../platform/dialogs';
import { network } from '../../platform/network';
import { openTestEngine } from '../../platform/testEngine';
import { MeterReading } from './MeterReading';
import { type ReadingRow, Sync } from './store';
import { upload } from './Upload';

const bench = testBackend(12);
// A function and not an engine, so that the store, which beforeEach closes, can open another one
// for the next test.
setEngine(async () => openTestEngine());
const SAVE = 'api/darav/save_measurement';

let tab: MeterReading;

beforeEach(async () => {
  // The lists of the test before follow its last save a moment later.
  await sleep(160);
  // Has to come before the spy on console.warn, which it would otherwise undo. It also takes back
  // the mocked routes, network and store of the test before.
  vi.restoreAllMocks();
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await store.close();
  await bench.signIn();
  // Only the readings are emptied here. Tests that change zones or subscribers put them back
  // themselves.
  bench.shop.water.readings = [];
  // `upload` is one object for all tests. Left at 'running' it would refuse the next run, and
  // after a complete upload it stays 'done' for 3000 ms.
  upload.state = 'idle';
  tab = new MeterReading();
  await tab.open();
  await download();
});

/**
 * getClient can't be awaited here: it waits for the answer that the next line gives.
 */
async function download(): Promise<void> {
  void tab.download.getClient();
  press('Descargar');
  await idle();
  // Nobody waits for the green mark to go.
  tab.download.open = false;
  await settled();
}

/** Statements and requests have ended, and the lists show what they brought. */
async function settled(): Promise<void> {
  await idle();
  await tab.showRegister();
}

/**
 * These are the back end's own objects, looked up for the zone chosen at the moment. Setting a
 * field on one changes what the next download brings.
 */
const houses = () => bench.shop.water.subscribers.filter(({ zone_id }) => zone_id === tab.zone?.zone_id);
/**
 * Houses still in service that have a last reading, so that `read` has a number to add to.
 */
const usual = () => houses().filter((one) => !one.is_removed && one.mether_cubic_actuality !== null);

/**
 * The order is that of the screen and matters: choosing a customer empties measure and
 * observation, and digits for the measure while nobody is chosen go to the meter number.
 */
async function type(meter_number: string | null, measure: string, observation = ''): Promise<void> {
  tab.form.setMeter(meter_number ?? '');
  tab.form.searchCustomer();
  tab.form.setMeasure(measure);
  tab.form.setObservation(observation);
}

/** Types a reading that is so much more than the last one, and saves it. */
async function read({ meter_number, mether_cubic_actuality }: ReturnType<typeof usual>[0], more: number) {
  // With a last reading of 100 and `more` 5 this types 105. A `more` of 0 repeats the last
  // reading, which the back end answers with Sync.ZERO.
  const measure = Number(mether_cubic_actuality ?? 0) + more;
  await type(meter_number, String(measure));
  await tab.form.addRegister();
  await settled();
  return measure;
}

/**
 * Keyed by meter, so two readings of the same meter would fall together into one; tests with
 * several rounds use `stored`, which keeps every row, the newest first.
 */
const states = () => Object.fromEntries(tab.register_measurement.map((row) => [row.meter_number, row.is_sync]));
const stored = () =>
  tab.register_measurement.map(({ measure, observation, is_sync }) => [measure, observation, is_sync]);
const sent = () => bench.requests.filter(({ path }) => path === SAVE).map(({ body }) => body);

const send = async () => {
  await tab.upload(7);
  await settled();
};

it('keeps what stands on the meter, is ready for the next house, and tells what the back end answered', async () => {
  const [first, second] = usual();
  const removed = houses().find(({ is_removed }) => is_removed);
  const other = usual()[5];
  if (!removed) throw new Error('no removed meter');
  // A reading of today that the back end already has for this house, so that the upload of another
  // one is answered with Sync.EXISTS.
  bench.shop.water.readings.push({
    subscriber: bench.shop.water.subscribers.find(({ nise }) => nise === other.nise) ?? removed,
    measure: 1,
    date: getDate(),
    observation: '',
  });
  const pending = tab.customers.rows?.length;
  const last = Number(first.mether_cubic_actuality);

  // The comma is the decimal sign: after a last reading of 100 this types "112,50", a consumption
  // of 12.5.
  await type(first.meter_number, `${last + 12},50`, 'Perro bravo');
  expect(tab.form.consumption).toBe(12.5);
  // Two saves at once, as from a double tap, must leave one row.
  await Promise.all([tab.form.addRegister(), tab.form.addRegister()]);
  expect([tab.form.client.id, tab.form.meter_number, tab.form.measure, tab.form.observation]).toEqual([0, '', '', '']);
  expect(tab.form.saved).toEqual({ meter_number: first.meter_number, measure: last + 12.5 });
  await settled();
  expect(stored()).toEqual([[last + 12.5, 'Perro bravo', Sync.WAITS]]);
  // The length stays at 50 although a house has left the list, because another one moves up. That
  // is why the next line looks for the meter itself.
  expect([pending, tab.customers.rows?.length, tab.zones[0].waiting]).toEqual([50, 50, 1]);
  expect(tab.customers.rows?.some(({ meter_number }) => meter_number === first.meter_number)).toBe(false);

  await read(second, 0);
  await read(removed, 3);
  await read(other, 3);
  await send();
  expect(states()).toEqual({
    [String(first.meter_number)]: Sync.SAVED,
    [String(second.meter_number)]: Sync.ZERO,
    [String(removed.meter_number)]: Sync.REFUSED,
    [String(other.meter_number)]: Sync.EXISTS,
  });
  // The upload turns the list round and so begins with the oldest reading, which is the first one
  // typed.
  expect(sent()[0]).toEqual({
    zone_id: tab.zone?.zone_id,
    meter_number: first.meter_number,
    company_id: 7,
    mether_cubic: last + 12.5,
    date: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
    observation: 'Perro bravo',
  });
  // The removed meter is refused and stays in `left`; the unchanged one is in `empty`. Either is
  // enough to keep the upload from ending as 'done', and both are named in one message.
  const told = `Una lectura no se ha guardado: ${removed.meter_number}\nMonto en 0, verificar medición: ${second.meter_number}`;
  expect([upload.state, lastToast()]).toEqual(['idle', `¡Error al guardar! / ${told}`]);
});

describe('a slip is told before it is saved', () => {
  it.each([
    ['', '', undefined],
    ['una', '', undefined],
    ['1.000.5', '', undefined],
    ['less', '¡Advertencia! / ¡La lectura alctual no puede ser menor a la lectura anterior!', undefined],
    ['a digit too many', '', '¿Es correcta la lectura?'],
  ])('%s', async (typed, told, asked) => {
    const [{ meter_number, mether_cubic_actuality }] = usual();
    const last = Number(mether_cubic_actuality);
    // These two depend on the house, so the table holds only their names. With a last reading of
    // 100 they are "99.5" and "1050", which is 105 with a 0 typed after it.
    const measures: Record<string, string> = {
      less: String(last - 0.5),
      'a digit too many': `${Math.round(last) + 5}0`,
    };
    await type(meter_number, measures[typed] ?? typed);
    const saving = tab.form.addRegister();
    await idle();
    expect([lastToast(), dialogs.question?.title]).toEqual([told, asked]);
    if (asked) press('Corregir');
    await saving;
    await settled();
    expect([stored(), tab.form.client.meter_number]).toEqual([[], meter_number]);
    // The flag marks a measure that can't be saved. One that is merely improbable leads to a
    // question, and "Corregir" leaves it in the form without a flag.
    expect(tab.form.measure_error).toBe(!asked);
  });

  it('unknown meters, and those of another zone or with another zero in front', async () => {
    const old = houses().find(({ meter_number }) => meter_number?.startsWith('0'));
    const far = bench.shop.water.subscribers.find(({ zone_id }) => zone_id !== tab.zone?.zone_id);
    // The second is an existing number without its leading zero, which makes it another meter; the
    // third exists, but in a zone that isn't the chosen one.
    for (const meter of ['99', old?.meter_number?.slice(1), far?.meter_number]) {
      tab.form.setMeter(meter ?? '');
      tab.form.searchCustomer();
      expect([tab.form.meter_error, tab.form.chosen, lastToast()]).toEqual([
        true,
        false,
        '¡Advertencia! / ¡No hay abonados con ese numero de medidor!',
      ]);
    }
  });
});

it('takes what is typed before the cursor has moved on into the next field', async () => {
  const [first, second] = usual();
  const { form } = tab;
  const measure = Number(first.mether_cubic_actuality) + 12;
  await type(first.meter_number, '');
  // The house is chosen, yet the digits still come through the meter field. With meter 555 and a
  // measure of 112, setMeter gets "5551", keeps 555 and passes the 1 on to the measure, and so on.
  for (const digit of String(measure)) form.setMeter(form.meter_number + digit);
  expect([form.meter_number, form.measure]).toEqual([first.meter_number, String(measure)]);

  // The other way round: the first digit of the next meter arrives in the measure field while the
  // save is under way, the others after it. Together they must give the meter number, with none of
  // them in the stored measure.
  const [one, ...others] = second.meter_number ?? '';
  const saving = form.addRegister();
  form.setMeasure(form.measure + one);
  await saving;
  for (const digit of others) form.setMeasure(digit);
  expect([form.chosen, form.meter_number, form.measure]).toEqual([false, second.meter_number, '']);
  await settled();
  expect(stored()).toEqual([[measure, '', Sync.WAITS]]);
});

it('saves nothing typed for one house on the meter of another', async () => {
  const [first] = usual();
  // An "x" is no measure, so the save fails and leaves note and error flag in the form. Choosing
  // another house has to clear them.
  await type(first.meter_number, 'x', 'Fuga');
  await tab.form.addRegister();
  tab.form.selectCustomer((tab.customers.rows ?? []).filter((row) => row.id !== tab.form.client.id)[0]);
  expect([tab.form.measure, tab.form.observation, tab.form.measure_error]).toEqual(['', '', false]);
});

it('corrects a reading until the back end has it, and sends a corrected one again', async () => {
  const [first, second] = usual();
  await read(first, 0);
  await read(second, 5);
  await send();
  // The newest comes first, so `saved` is the second house, read last, and `zero` the first one.
  const [saved, zero] = tab.register_measurement as [ReadingRow, ReadingRow];
  expect([saved.is_sync, zero.is_sync]).toEqual([Sync.SAVED, Sync.ZERO]);

  tab.edit(saved);
  expect([tab.form.chosen, lastToast()]).toEqual([false, '¡Advertencia! / ¡Lectura ya ha sido sincronizada!']);
  await tab.deleteMeasure(saved);
  expect(tab.register_measurement).toHaveLength(2);
  // The way round the list, by typing the meter again, is closed too for a reading that the back
  // end has.
  await type(second.meter_number, String(saved.measure + 1));
  await tab.form.addRegister();
  expect([tab.form.chosen, lastToast()]).toEqual([
    false,
    '¡Advertencia! / ¡El registro ya fue sincronizado y no puede ser editado!',
  ]);

  tab.edit(zero);
  expect(tab.form.measure).toBe(String(zero.measure));
  tab.form.setMeasure(String(zero.measure + 4));
  tab.form.setObservation('Leído de nuevo');
  // Not awaited until the question is answered: addRegister asks before it writes over a reading
  // that exists.
  const saving = tab.form.addRegister();
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Este medidor ya fue registrado!'));
  press('Actualizar');
  await saving;
  await settled();
  expect(stored()[1]).toEqual([zero.measure + 4, 'Leído de nuevo', Sync.WAITS]);
  await send();
  expect(states()).toEqual({ [String(first.meter_number)]: Sync.SAVED, [String(second.meter_number)]: Sync.SAVED });
});

it('corrects the reading that was chosen, also one of an earlier round', async () => {
  const [first] = usual();
  const measure = await read(first, 5);
  const earlier = `${addMonths(getDate(), -1)} 08:00:00`;
  // Moves the reading back a month directly in the database, so that it belongs to an earlier
  // round. The correction below must keep this date.
  await store.run('UPDATE register_measurement SET date = ?', [earlier]);
  await tab.showRegister();
  tab.edit(tab.register_measurement[0]);
  tab.form.setMeasure(String(measure + 1));
  const saving = tab.form.addRegister();
  await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Este medidor ya fue registrado!'));
  press('Actualizar');
  await saving;
  await settled();
  expect(tab.register_measurement.map((row) => [row.measure, row.date])).toEqual([[measure + 1, earlier]]);

  // This round's is another one, whatever was begun with the old one.
  tab.edit(tab.register_measurement[0]);
  // The house is in the list again because this round has no reading of it yet. Choosing it there
  // ends the correction, so the save adds a second row instead of changing the first.
  tab.form.selectCustomer((tab.customers.rows ?? []).filter((row) => row.meter_number === first.meter_number)[0]);
  expect(tab.form.measure).toBe('');
  tab.form.setMeasure(String(measure + 9));
  await tab.form.addRegister();
  await settled();
  expect(tab.register_measurement.map((row) => row.measure)).toEqual([measure + 9, measure + 1]);
});

// `arrived` is how many readings the back end holds after the failure. With "lost" it stored the
// reading and only the answer disappeared, so the second sending finds it there and ends in EXISTS
// instead of SAVED.
it.each([
  ['drop', 0, '¡Error de conexión! / Una lectura no se ha guardado'],
  ['lost', 1, '¡Error de conexión! / Una lectura no se ha guardado'],
  ['html', 0, '¡Ha sucedido un error inesperado! / Una lectura no se ha guardado'],
  ['error', 0, '¡Ha sucedido un error inesperado! / Una lectura no se ha guardado'],
  ['empty', 0, '¡Ha sucedido un error inesperado! / Una lectura no se ha guardado'],
] as const)('keeps a reading whose answer was "%s"', async (answer, arrived, told) => {
  const [house] = usual();
  const measure = await read(house, 7);
  bench.trouble.push({ path: SAVE, answer, times: 1 });
  await send();
  const named = `${told}: ${house.meter_number}`;
  expect([stored(), upload.state, lastToast()]).toEqual([[[measure, '', Sync.WAITS]], 'idle', named]);
  expect(bench.shop.water.readings).toHaveLength(arrived);
  await send();
  // There is no toast left: a run clears the old ones when it begins and adds none when everything
  // has been taken.
  expect([stored(), dialogs.toasts]).toEqual([[[measure, '', arrived ? Sync.EXISTS : Sync.SAVED]], []]);
  expect(bench.shop.water.readings.map((one) => one.measure)).toEqual([measure]);
});

describe('a house is read once in 15 days', () => {
  let before: ReturnType<typeof houses>;
  // Only Date is replaced. The real timers go on, since `sleep` and waitFor depend on them.
  const at = (date: string) => vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${date}T09:00:00`) });
  beforeEach(async () => {
    // Copies, because uploads and tests change the houses themselves; afterEach writes these
    // values back, matched by position.
    before = houses().map((house) => ({ ...house }));
    at('2026-12-01');
    for (const house of houses()) house.created_at &&= '2026-11-30 09:10:00';
    await download();
  });
  afterEach(() => {
    vi.useRealTimers();
    bench.shop.water.takes_monthly = false;
    for (const [position, house] of houses().entries()) Object.assign(house, before[position]);
  });

  it.each([
    ['twice in a month', false, Sync.SAVED],
    ['and told as refused where the back end takes one a month, however often it is sent', true, Sync.REFUSED],
  ])('%s', async (_, takes_monthly, state) => {
    bench.shop.water.takes_monthly = takes_monthly;
    const [house] = usual();
    await read(house, 5);
    await send();
    // 28 days after the first reading and in the same month: far enough for a new round, but a
    // second one for a back end that takes one a month.
    at('2026-12-29');
    await settled();
    const measure = await read(house, 6);
    await send();
    expect(stored()[0]).toEqual([measure, '', state]);
    const told = `¡Error al guardar! / Una lectura no se ha guardado: ${house.meter_number}`;
    expect(lastToast()).toBe(takes_monthly ? told : '');
    at('2027-01-20');
    await settled();
    await read(house, 20);
    await send();
    await download();
    if (takes_monthly) await send();
    // slice(1) leaves out the newest reading. Of the older ones, the saved is gone after the
    // download, while the refused stays, because the back end doesn't have it.
    expect(stored().slice(1)).toEqual(takes_monthly ? [[measure, '', state]] : []);
  });

  it('also after weeks a reading is corrected, not made anew, and keeps the note that nobody touched', async () => {
    const [house] = usual();
    at('2026-12-28');
    await type(house.meter_number, String(Number(house.mether_cubic_actuality) + 5), 'Perro bravo');
    await tab.form.addRegister();
    // 14 days after the reading, one short of the 15, so the save corrects the old row. One day
    // later it would make a new one.
    at('2027-01-11');
    await settled();
    const corrected = Number(house.mether_cubic_actuality) + 6;
    // `type` sets an empty observation here. As none was entered for this correction, the note
    // stored with the first reading has to stay.
    await type(house.meter_number, String(corrected));
    const saving = tab.form.addRegister();
    await vi.waitFor(() => expect(dialogs.question?.title).toBe('¡Este medidor ya fue registrado!'));
    press('Actualizar');
    await saving;
    await settled();
    expect(stored()).toEqual([[corrected, 'Perro bravo', Sync.WAITS]]);
  });

  it('whoever was read stays read after another download, until the office takes it back or the next round begins', async () => {
    at('2027-01-28');
    const [saved, other, same] = usual();
    const unread = { ...other };
    const measure = await read(same, 0);
    await read(saved, 5);
    await read(other, 6);
    await send();
    saved.mether_cubic_actuality = '9999.00';
    // Puts the house back to what it was before its upload, as if the office had taken the reading
    // back. After the download it must be among those to be read.
    Object.assign(other, unread);
    // The 14th day: the round still holds, and the saved row takes over the 9999 that the back end
    // now has. The day after is the 15th, and the download clears the list.
    at('2027-02-11');
    await download();
    const toRead = () => tab.customers.rows?.map(({ meter_number }) => meter_number);
    expect(stored()).toEqual([
      [9999, '', Sync.SAVED],
      [measure, '', Sync.ZERO],
    ]);
    expect(toRead()).toContain(other.meter_number);
    expect(toRead()).not.toContain(saved.meter_number);
    at('2027-02-12');
    await download();
    expect(stored()).toEqual([]);
    expect(toRead()).toContain(saved.meter_number);
  });

  it('a correction that the back end no longer takes holds up no later round', async () => {
    const [house] = usual();
    at('2026-12-28');
    const measure = await read(house, 20);
    // The back end stores the first value but its answer is lost, so the row still waits and can
    // be corrected to a value the back end will not take.
    bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
    await send();
    tab.edit(tab.register_measurement[0]);
    tab.form.setMeasure(String(measure + 1));
    const saving = tab.form.addRegister();
    await vi.waitFor(() => press('Actualizar'));
    await saving;
    at('2027-01-12');
    await settled();
    await read(house, 30);
    await send();
    // The older row ends as REFUSED and still the newer one was sent. In Upload.run only an answer
    // of REFUSED, or none, stops a meter's queue; here the answer was another one, and updateSync
    // wrote REFUSED into the row.
    expect(stored().map(([, , state]) => state)).toEqual([Sync.SAVED, Sync.REFUSED]);
    expect(lastToast()).toContain(`Una lectura no se ha guardado: ${house.meter_number}`);
  });

  it('a list that stays open begins the next one by itself, with the reading of the last', async () => {
    const [house] = usual();
    at('2027-01-17');
    const measure = await read(house, 20);
    // Now the interval is faked too, so that advanceTimersByTime can drive it. The clock stands 30
    // seconds before midnight, and 60 seconds more bring the 15th day by the calendar, though
    // fewer than 15 times 24 hours have gone by.
    vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: new Date('2027-01-31T23:59:30') });
    let shown: (number | null)[] = [];
    // Stands for the open list: it goes on observing the rows and notes each change, with nobody
    // asking for a reload.
    const stop = autorun(() => {
      const rows = tab.customers.rows ?? [];
      shown = rows.filter((row) => row.meter_number === house.meter_number).map((row) => row.last_mether_cubic);
    });
    expect(shown).toEqual([]);
    vi.advanceTimersByTime(60_000);
    stop();
    expect(shown).toEqual([measure]);
  });

  it('a new round has its own, which is not below the one that still waits and goes out after it', async () => {
    const [house] = usual();
    at('2026-12-28');
    const december = await read(house, 20);
    at('2027-01-12');
    await settled();
    expect(tab.customers.rows?.map(({ meter_number }) => meter_number)).toContain(house.meter_number);
    // The last reading here is the one of the earlier round that hasn't been sent yet, not the one
    // the back end knows. With 120 waiting, 115 is refused and 127 gives a consumption of 7.
    await type(house.meter_number, String(december - 5));
    await tab.form.addRegister();
    expect([tab.form.client.last_mether_cubic, tab.form.measure_error]).toEqual([december, true]);
    tab.form.setMeasure(String(december + 7));
    expect(tab.form.consumption).toBe(7);
    await tab.form.addRegister();
    await settled();
    expect(stored().map(([measure]) => measure)).toEqual([december + 7, december]);
    // One dropped request leaves both rows waiting: without an answer to the older reading the
    // upload doesn't go on to the newer one of the same meter. The order in which they arrive at
    // the end depends on this.
    bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
    await send();
    expect(stored().map(([, , state]) => state)).toEqual([Sync.WAITS, Sync.WAITS]);
    await send();
    expect(bench.shop.water.readings.map(({ measure }) => measure)).toEqual([december, december + 7]);
  });
});

it('names the zones where readings wait when there are none in this one', async () => {
  await read(usual()[0], 5);
  const [{ name }] = tab.zones;
  tab.onChangeZone(1);
  await settled();
  // Not awaited, since it waits for the press below. The number in brackets is how many readings
  // wait in that zone.
  void tab.upload(1);
  expect(dialogs.question?.message).toBe(`Quedan lecturas sin enviar en otras zonas: ${name} (1)`);
  press('Aceptar');
});

it('never takes a corrected reading for saved when only its first value may have arrived', async () => {
  const [house] = usual();
  const measure = await read(house, 7);
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await send();
  // Corrects the newest row through the list, answers the question and sends it. Without a note
  // the observation is emptied, which is a change of its own if there was one.
  const correct = async (corrected: number, note = '') => {
    tab.edit(tab.register_measurement[0]);
    tab.form.setObservation(note);
    tab.form.setMeasure(String(corrected));
    const saving = tab.form.addRegister();
    await vi.waitFor(() => press('Actualizar'));
    await saving;
    await settled();
    await send();
  };
  // The back end holds the first value and reports that a reading exists. That says nothing about
  // the corrected one, so it counts as refused; the same goes for the old measure with a new note.
  // Only when measure and note are again what was first sent may it become EXISTS.
  await correct(measure + 1);
  expect(stored()).toEqual([[measure + 1, '', Sync.REFUSED]]);
  await correct(measure, 'Perro bravo');
  expect(stored()).toEqual([[measure, 'Perro bravo', Sync.REFUSED]]);
  await correct(measure);
  expect(stored()).toEqual([[measure, '', Sync.EXISTS]]);
});

it('shows the note that has arrived, however often a refused one was sent again', async () => {
  const [house] = usual();
  const measure = await read(house, 7);
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await send();
  tab.edit(tab.register_measurement[0]);
  tab.form.setObservation('Perro bravo');
  const saving = tab.form.addRegister();
  await vi.waitFor(() => press('Actualizar'));
  await saving;
  await settled();
  await send();
  // A connection that fails now must leave the row REFUSED and not set it back to waiting. The
  // download then replaces the note by the one that the back end really has, which is empty.
  bench.trouble.push({ path: SAVE, answer: 'drop', times: 1 });
  await send();
  expect(stored()).toEqual([[measure, 'Perro bravo', Sync.REFUSED]]);
  await download();
  expect(stored()).toEqual([[measure, '', Sync.SAVED]]);
});

it('lets nothing be changed while readings are on their way', async () => {
  await read(usual()[0], 7);
  const [row] = tab.register_measurement;
  bench.trouble.push({ path: SAVE, delay: 50 });
  const sending = tab.upload(1);
  // Waits until the request is out, so that the four calls below fall into the time before its
  // delayed answer.
  await vi.waitFor(() => expect(sent()).toHaveLength(1));
  tab.edit(row);
  await tab.deleteMeasure(row);
  await tab.download.getClient();
  await tab.upload(1);
  expect([tab.form.chosen, dialogs.question, lastToast()]).toEqual([
    false,
    undefined,
    '¡Las lecturas se están actualizando! / Espere a que termine',
  ]);
  await sending;
  // The list still shows it as one that waits.
  await tab.deleteMeasure(row);
  await settled();
  // The row handed to deleteMeasure was loaded before the upload and still says that it waits. The
  // reading is kept all the same, so the state in that row can't be what decides.
  expect([sent().length, stored()]).toEqual([1, [[row.measure, '', Sync.SAVED]]]);
});

it('ties the readings to what a download brings, and loses nothing that the back end does not have', async () => {
  const [saved, waiting, gone] = usual();
  await read(saved, 5);
  await send();
  await read(waiting, 6);
  await read(gone, 7);
  // Meanwhile somebody else got this reader's zone, and a meter was taken away.
  const { water } = bench.shop;
  const before = water.subscribers;
  // One house is missing and the others come in reverse order, so a reading tied to its house by
  // position would now show the wrong name.
  water.subscribers = before.filter((one) => one.nise !== gone.nise).reverse();
  await download();
  expect(states()).toEqual({
    [String(saved.meter_number)]: Sync.SAVED,
    [String(waiting.meter_number)]: Sync.WAITS,
    [String(gone.meter_number)]: Sync.WAITS,
  });
  expect(tab.register_measurement.map((row) => row.customer_name)).toEqual([gone.name, waiting.name, saved.name]);
  water.subscribers = before;
  const { zones } = water;
  water.zones = zones.slice(1);
  await download();
  // The back end no longer names this zone, but two of its three readings haven't been sent. It is
  // therefore kept, behind the zones that were downloaded, until they are.
  expect(tab.zones.map((zone) => [zone.id, zone.waiting]).at(-1)).toEqual([zones.length, 2]);
  tab.onChangeZone(tab.zones.length - 1);
  await settled();
  expect(tab.register_measurement).toHaveLength(2);
  water.zones = zones;
});

it('takes readings along when the office puts their houses into another zone', async () => {
  const [saved, waiting] = usual();
  await read(saved, 5);
  await send();
  const measure = await read(waiting, 6);
  const { zones, subscribers } = bench.shop.water;
  const moved = subscribers.filter(({ nise }) => nise === saved.nise || nise === waiting.nise);
  for (const house of moved) house.zone_id = zones[1].id;
  // The readings still carry the old zone, under which the back end doesn't find the house. The
  // next download moves them into the new zone, where they can be sent again.
  await send();
  expect(stored()[0]).toEqual([measure, '', Sync.REFUSED]);
  await download();
  expect(stored()).toEqual([]);
  tab.onChangeZone(1);
  await settled();
  bench.trouble.push({ path: SAVE, answer: 'lost', times: 1 });
  await send();
  await send();
  expect(states()).toEqual({ [String(saved.meter_number)]: Sync.SAVED, [String(waiting.meter_number)]: Sync.EXISTS });
  for (const house of moved) house.zone_id = zones[0].id;
});

it.each([
  ['drop', '¡Error de conexión! / Revisa tu conexión a internet'],
  ['html', '¡Ha sucedido un error inesperado! / Intente nuevamente'],
  ['error', '¡Ha sucedido un error inesperado! / Intente nuevamente'],
] as const)('leaves all as it was when a download ends in "%s"', async (answer, told) => {
  await read(usual()[0], 5);
  // Taken before the failing download and compared after it: a download that breaks off may not
  // have replaced a part of the lists.
  const before = [tab.zones, tab.register_measurement, tab.customers.rows];
  bench.trouble.push({ path: 'api/darav/clients_by_zone', answer, times: 1 });
  await download();
  expect([lastToast(), tab.download.open]).toEqual([told, false]);
  expect([tab.zones, tab.register_measurement, tab.customers.rows]).toEqual(before);
  await download();
  expect(dialogs.toasts).toEqual([]);
});

// it.each spreads the outer array of each case, so the answers are [], {}, null and [{}, null]. In
// none of them is there a usable zone, and the zones of the earlier download have to stay.
it.each([[[]], [{}], [null], [[{}, null]]])('tells a reader without zones, whose answer is %j', async (answer) => {
  const { zones } = tab;
  vi.spyOn(routes.signedIn, 'api/darav/clients_by_zone').mockReturnValue(answer);
  await download();
  expect([dialogs.question?.title, tab.zones]).toEqual(['¡No tiene zonas asignadas!', zones]);
  press('Aceptar');
});

it('tells a reader without a signal', async () => {
  vi.spyOn(network, 'online', 'get').mockReturnValue(false);
  // With nothing to send, that is what is told, although the line is down as well. The missing
  // connection is named once a reading waits.
  void tab.upload(1);
  expect(dialogs.question?.title).toBe('¡No tiene mediciones para actualizar!');
  press('Aceptar');
  await read(usual()[0], 5);
  void tab.upload(1);
  expect(dialogs.question?.title).toBe('¡No tiene conexión a internet!');
});

it('finds who is still to be read by any part of name or number, accents or not', async () => {
  const search = (text: string) => {
    tab.customers.setSearch(text);
    return tab.customers.rows?.map(({ name }) => name) ?? [];
  };
  const [{ name, meter_number }] = houses().filter((one) => one.name?.includes('Jiménez'));
  expect(search('jimenez')).toContain(name);
  expect(search(meter_number?.slice(1) ?? '')).toContain(name);
  // Quotes and semicolons are searched for as plain text and match nobody. The search after it
  // still finds its rows.
  expect(search("'; DROP TABLE customer; --")).toEqual([]);
  search('jimenez');
  await tab.showRegister();
  expect([tab.customers.search, tab.customers.rows?.every((row) => row.name?.includes('Jiménez'))]).toEqual([
    'jimenez',
    true,
  ]);
});

it('tells that another window has the readings, and goes on when that is closed', async () => {
  // Closing makes the next open ask for an engine again, and that one now fails with the message
  // of a database that is in use.
  await store.close();
  setEngine(async () => {
    throw new Error('database in use by another window');
  });
  await tab.open();
  expect([tab.failed, lastToast()]).toEqual([
    true,
    '¡Las lecturas ya están abiertas en otra ventana! / Ciérrela e intente nuevamente',
  ]);
  // The engine is set for the whole file, so it has to be put back for this test's second open and
  // for the tests that follow.
  setEngine(async () => openTestEngine());
  await tab.open();
  expect([tab.failed, tab.loading]).toEqual([false, false]);
});

it('begins anew in the middle of a day when the file is broken, and the next download brings all back', async () => {
  const stop = tab.start();
  await settled();
  const [{ meter_number, mether_cubic_actuality }] = usual();
  await type(meter_number, String(Number(mether_cubic_actuality) + 5));
  // Only the next statement fails. Its message is the one SQLite gives for a damaged file, and it
  // leads to the question whether to begin anew.
  vi.spyOn(store, 'run').mockRejectedValueOnce(new Error('database disk image is malformed'));
  const saving = tab.form.addRegister();
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  // The new engine has to be in place before the answer is given, because "Empezar de nuevo" goes
  // on with whatever the store opens next. That one is empty, so zones and customers are gone
  // until the download.
  await store.close();
  setEngine(async () => openTestEngine());
  press('Empezar de nuevo');
  await saving;
  await settled();
  expect([tab.zones, tab.customers.all, tab.form.chosen]).toEqual([[], [], false]);
  await download();
  expect(tab.zones).toHaveLength(bench.shop.water.zones.length);
  stop();
});
