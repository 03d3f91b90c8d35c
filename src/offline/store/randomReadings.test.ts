/*
 * Plays a meter reader's work by chance draws over two reading rounds, on a device with a troubled
 * line, and checks that no stored value is lost or registered twice. `use` does the work in a new
 * tab and starts the app again when it ended on the way, while `saved` keeps, by meter and round,
 * the value that was stored last. After the rounds the line is good, everything is uploaded, and
 * each entry of `saved` has to be accounted for at the back end or on the device. The draws come
 * from the seed, so a failing run can be repeated with it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { when } from 'mobx';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dice } from '../../../backend/dice';
import { routes } from '../../../backend/routes';
import { testBackend } from '../../../backend/testing';
import type { MeterReading } from '../../water/meters/MeterReading';
import { TroubledDevice } from '../testTrouble';

/** One number leads to the same rounds every time. */
const SEEDS = process.env.SEED ? [Number(process.env.SEED)] : [2, 12, 17];
const DAY = 24 * 60 * 60 * 1000;
/** Each of them goes on over the end of a month, and the next one comes early. */
const ROUNDS = ['2026-03-30', '2026-04-28'];
const DOWNLOAD = 'api/darav/clients_by_zone';

const bench = testBackend(12);
const realFetch = globalThis.fetch;
const allZones = routes.signedIn[DOWNLOAD];
let folder = '';
/**
 * Chosen once and used for every seed: `beforeEach` cuts the back end's subscribers down to these,
 * so choosing by position a second time would find other houses or none.
 */
let houses: typeof bench.shop.water.subscribers | undefined;
/** What every meter shows in the beginning. */
const START = 100;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'));
  // Only the date is faked. Timers stay real, so whatever waits for one still goes on.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${ROUNDS[0]}T08:00:00`) });
  const { water } = bench.shop;
  water.readings = [];
  water.zones.splice(3);
  houses ??= water.zones.flatMap(({ id }) =>
    // One of them is out of service.
    water.subscribers.filter((one) => one.zone_id === id).slice(14, 24),
  );
  water.subscribers = houses;
  // Puts back what an earlier seed changed, as houses are moved between zones during a run:
  // positions 0 to 9 go to the first zone, 10 to 19 to the second, 20 to 29 to the third.
  for (const [position, one] of houses.entries()) {
    const { id } = water.zones[Math.floor(position / 10)];
    Object.assign(one, { zone_id: id, created_at: '2026-02-03', mether_cubic_actuality: String(START) });
  }
  // Somebody else reads other zones.
  routes.signedIn[DOWNLOAD] = (body, shop, user) => {
    const zones = allZones(body, shop, user) as object[];
    // Of three zones the middle one belongs to both persons, so a change of person takes one zone
    // away and brings another.
    return user.id === 1 ? zones.slice(0, 2) : zones.slice(1);
  };
});
afterEach(() => {
  vi.useRealTimers();
  globalThis.fetch = realFetch;
  routes.signedIn[DOWNLOAD] = allZones;
  rmSync(folder, { recursive: true });
});

const load = async () => ({
  ...(await import('../../water/meters/MeterReading')),
  ...(await import('./store')),
  ...(await import('./download')),
  ...(await import('./refresh')),
  ...(await import('../transfer/Transfer')),
});
type App = Awaited<ReturnType<typeof load>>;

interface Stored {
  id: number;
  meter_number: string;
  measure: number;
  date: string;
  is_sync: number;
}

/**
 * ISO dates compare as text: 2026-04-02 still belongs to the round of 2026-03-30, and 2026-04-28
 * begins the next. A missing date, or one before the first round, gives an empty string.
 */
const roundOf = (date: string | null | undefined) => ROUNDS.findLast((start) => start <= (date ?? '')) ?? '';

it.each(SEEDS)(
  'loses no reading and registers none twice, whatever happens (%i)',
  { timeout: 600_000 },
  async (seed) => {
    const random = dice(seed);
    const device = new TroubledDevice(join(folder, 'store.db'), random, realFetch);
    /** What the person was told to be stored last, by meter and round. */
    const saved = new Map<string, number>();
    // Reads through `app` when it is called, so after a restart it asks the store of the app that
    // runs then.
    const rows = () => app.store.all<Stored>('SELECT * FROM register_measurement ORDER BY id');
    const keyOf = ({ meter_number, date }: Stored) => `${meter_number} ${roundOf(date)}`;

    const signIn = async (): Promise<App> => {
      const { level } = device;
      // Signing in and starting are kept out of the trouble; the level from before is put back
      // afterwards.
      device.level = 0;
      globalThis.fetch = realFetch;
      await bench.signIn(random.pick(['admin@tarvelo.cr', 'gerencia@tarvelo.cr']));
      const started = await device.start(load);
      device.level = level;
      return started;
    };

    /** Without an answer from the app, the device alone knows what was stored. */
    const lookAgain = async (key: string) => {
      device.level = 0;
      // The newest row of that meter and round counts. Without one, `saved` keeps what it had,
      // because the new value never got into the store.
      const row = (await rows()).findLast((one) => keyOf(one) === key);
      if (row) saved.set(key, row.measure);
    };

    const use = async (work: (tab: MeterReading, app: App) => Promise<unknown>): Promise<boolean> => {
      const ended = await device.survive(
        (async () => {
          const tab = new app.MeterReading();
          await tab.open();
          tab.onChangeZone(random(Math.max(1, tab.zones.length)));
          await tab.showRegister();
          await work(tab, app);
        })(),
      );
      // Later steps have to use the new app, so `app` is replaced here before the caller goes on.
      if (ended) app = await device.start(load);
      return ended;
    };

    const read = async () => {
      let key = '';
      let told: number | undefined;
      const ended = await use(async (tab) => {
        const houses = bench.shop.water.subscribers.filter((one) => one.zone_id === tab.zone?.zone_id);
        if (houses.length === 0) return;
        tab.form.setMeter(random.pick(houses).meter_number ?? '');
        await tab.form.searchCustomer();
        const { meter_number, last_measurement_date, last_mether_cubic } = tab.form.client;
        const round = roundOf(new Date().toISOString());
        // Whoever sees that the office has this round's reading goes on.
        if (!tab.form.chosen || roundOf(last_measurement_date) === round) return;
        // Set only just before saving: if the app ends earlier, the key is still empty and there
        // is nothing to look up.
        key = `${meter_number} ${round}`;
        // From 100, draws of 12 and 0.5 give 112.5. When both draws are 0 the house has used
        // nothing, which the last check allows for.
        tab.form.setMeasure(String((last_mether_cubic ?? 0) + random(30) + random.pick([0, 0.5])));
        await tab.form.addRegister();
        told = tab.form.saved?.measure;
      });
      if (told !== undefined) saved.set(key, told);
      else if (key && ended) await lookAgain(key);
    };

    const remove = async () => {
      let row: { id: number; meter_number: string; date: string } | undefined;
      await use(async (tab) => {
        if (tab.register_measurement.length === 0) return;
        row = random.pick(tab.register_measurement);
        await tab.deleteMeasure(tab.register_measurement.find(({ id }) => id === row?.id) as never);
      });
      if (!row) return;
      device.level = 0;
      // The entry goes only when the row has really left the device; a deletion that was declined
      // or cut off leaves it standing.
      if (!(await rows()).some(({ id }) => id === row?.id)) saved.delete(keyOf(row as Stored));
    };

    const download = (tab: MeterReading) =>
      Promise.race([tab.download.getClient(), when(() => tab.download.progress === 1)]);

    let app = await signIn();
    expect(await app.downloadStore(new app.Transfer())).toBe(true);
    await use(download);

    for (const start of ROUNDS) {
      vi.setSystemTime(new Date(`${start}T08:00:00`));
      for (let round = 0; round < 40; round++) {
        // Forty steps of 0.08 days make 3.2 days, so the round of 30 March runs into 2 April and
        // that of 28 April into May.
        vi.setSystemTime(Date.now() + 0.08 * DAY);
        const level = random.pick([0, 0.3, 1]);
        for (let count = random(6); count > 0; count--) {
          device.level = level;
          await read();
        }
        device.level = level;
        // Of eleven draws, four upload, two download, and one each deletes, changes the person,
        // refreshes another group, delivers what the device held back, or moves a house to another
        // zone.
        const next = random(11);
        if (next < 4) await use((tab) => tab.upload(1));
        else if (next < 6) await use(download);
        else if (next === 6) await remove();
        else if (next === 7) app = await signIn();
        else if (next === 8) {
          await use((_tab, { refreshStore, Transfer }) =>
            refreshStore(random.pick(['printers', 'settings']), new Transfer()),
          );
        } else if (next === 9) await device.deliver();
        else random.pick(houses ?? []).zone_id = random.pick(bench.shop.water.zones).id;
      }
    }

    // The line is good again, and all zones are this reader's.
    device.level = 0;
    routes.signedIn[DOWNLOAD] = allZones;
    await device.deliver();
    const uploadAll = async () => {
      const tab = new app.MeterReading();
      await tab.open();
      for (const position of tab.zones.keys()) {
        tab.onChangeZone(position);
        await tab.showRegister();
        if (tab.getSync) await tab.upload(1);
      }
      return tab;
    };
    const last = await uploadAll();
    // The person may say no.
    while (last.download.progress < 1) await download(last);
    await uploadAll();

    const left = await rows();
    const { readings, subscribers } = bench.shop.water;
    const registered = new Map(
      readings.map((one) => [`${one.subscriber.meter_number} ${roundOf(one.date)}`, one.measure]),
    );
    // The map holds one entry for each meter and round, so a reading that was registered twice
    // makes it smaller than the list.
    expect(registered.size).toBe(readings.length);
    // A run in which hardly anything was stored would pass the checks below without proving much.
    expect(saved.size).toBeGreaterThan(20);
    for (const [key, measure] of saved) {
      const row = left.findLast((one) => keyOf(one) === key);
      if (row && row.is_sync !== 1 && row.is_sync !== 2) {
        // It says that the back end has refused it, which has another value, no such meter, or no consumption.
        const removed = subscribers.some((one) => one.is_removed && key.startsWith(`${one.meter_number} `));
        expect([key, row.measure, row.is_sync === 3 || removed || registered.has(key)]).toEqual([key, measure, true]);
        // A house that has used nothing leaves the list after its round.
      } else expect([key, registered.get(key) ?? START]).toEqual([key, measure]);
    }
    // The file has to be closed before `afterEach` removes its folder.
    await app.store.close();
  },
);
