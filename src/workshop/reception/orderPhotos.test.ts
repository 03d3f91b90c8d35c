/*
 * Drives `OrderPhotos` against a simulated back end and compares the two sides: `stored()` reads
 * the photos that the back end holds, `seen()` those that the page shows, both in the same shape.
 * Faults are queued in `bench.trouble` by the beginning of a request's path, and `pickPhoto` is
 * replaced by a source of numbered pictures. Before each test an order is emptied of photos,
 * opened and shown, and `idle()` lets its list arrive, since the tests take their places from
 * `page.places`. Calls left without `await` are meant to overlap with what follows them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { dice } from '../../../backend/dice';
import { idle, testBackend } from '../../../backend/testing';
import { getPhotosByOrder } from '../../api/workshop/orders';
import type { RepairOrder } from '../../api/workshop/records';
import { pickPhoto } from '../../platform/photos';
import { openOrder } from '../order';
import { OrderPhotos } from './OrderPhotos';
import { removePhoto } from './PhotoPlace';

vi.mock('../../platform/photos', () => ({ pickPhoto: vi.fn() }));

const bench = testBackend(1);

let order: RepairOrder;
let page: OrderPhotos;
/**
 * Not reset between tests, so no two pictures of the counter share a number.
 */
let shots = 0;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  vi.mocked(pickPhoto).mockImplementation(async () => {
    shots += 1;
    return { uri: `file:///${shots}.jpg`, base64: btoa(`photo ${shots}`) };
  });
  await bench.signIn();
  const stored = bench.shop.garage.orders.find(({ current_step }) => current_step === 3);
  if (!stored) throw new Error('no order');
  // Has to come before `openOrder`, so that the order and the page begin without photos.
  stored.work.photos = [];
  order = await openOrder(1, stored.id);
  page = new OrderPhotos(order);
  page.shown();
  await idle();
});

/** What the back end has, by what was photographed. */
const stored = () =>
  (bench.shop.garage.orders.find(({ id }) => id === order.id)?.work.photos ?? []).map((photo) => ({
    place: photo.id_category,
    photo: `file:///${atob(bench.shop.pictures.get(photo.photo_url?.split('/').pop() ?? '') ?? '').split(' ')[1]}.jpg`,
    is_enable: photo.is_enable,
  }));
/**
 * A place without `uri` is an empty one and is left out. The mark is turned from true or false
 * into 1 or 0, as the back end keeps it.
 */
const seen = () =>
  page.places
    .filter(({ uri }) => uri)
    .map(({ id_category, uri, inReport }) => ({ place: id_category, photo: uri, is_enable: inReport.value ? 1 : 0 }));
/**
 * For tests in which the order of arrival may differ from that on the page. It sorts a copy, by
 * text, so 10 comes before 2; that does no harm while both sides are sorted alike.
 */
const sorted = (photos: { photo: string }[]) => photos.toSorted((one, other) => one.photo.localeCompare(other.photo));

test('a place takes its photo, shows it in the report with the others, and is empty again when it is deleted', async () => {
  const [front, back] = page.places;
  // Chosen while there is no photo yet: it has to hold for those taken afterwards, which both
  // arrive with `is_enable` 1.
  page.selectAll(true);
  await page.press(front);
  await page.add();
  expect(stored()).toEqual(seen());
  expect(seen()).toMatchObject([
    { place: front.id_category, is_enable: 1 },
    { place: 0, is_enable: 1 },
  ]);
  // Returns before the marks are stored, hence the `idle()` ahead of the comparison.
  page.selectAll(false);
  await idle();
  expect(stored().map(({ is_enable }) => is_enable)).toEqual([0, 0]);
  // Whoever has nothing to send can leave without a line.
  bench.trouble.push({ path: 'order/', answer: 'drop' });
  expect(await page.save()).toBe(true);
  bench.trouble.length = 0;
  // A tap on a filled place chooses it instead of taking another photo, and `onDelete` then
  // empties the chosen one.
  await page.press(front);
  expect(page.chosen).toBe(front);
  page.onDelete();
  expect(front).toMatchObject({ id: 0, uri: '' });
  expect(back.uri).toBe('');
});

test('while a photo is looked for or on its way, another tap starts nothing', async () => {
  bench.trouble.push({ path: 'order/add_photo', delay: 30, times: 1 });
  const [front] = page.places;
  const first = page.press(front);
  // The second tap comes while the picture is still being picked, the third below while it is
  // being sent, which the delay of 30 stretches long enough to be caught as `busy`.
  await page.press(front);
  await vi.waitFor(() => expect(page.stateOf(front)).toBe('busy'));
  await page.press(front);
  await first;
  expect(stored()).toHaveLength(1);
  expect(page.stateOf(front)).toBeUndefined();
});

test.each(['drop', 'lost', 'error', 'empty'] as const)(
  'photos whose answer is "%s" stay, and leaving the page sends each once',
  async (answer) => {
    // With "drop" nothing reaches the back end; with "lost" the photo is stored but the page never
    // hears of it. Sending again must therefore not store it twice.
    bench.trouble.push({ path: 'order/add_photo', answer, times: 1 });
    await page.add();
    const [added] = page.places.slice(-1);
    expect(page.stateOf(added)).toBe('failed');
    // Cuts the line once more during the next tap, so the added photo must survive a second fault
    // and still be `failed`.
    bench.trouble.push({ path: 'order/', answer: 'drop', times: 1 });
    await page.press(page.places[0]);
    expect(page.stateOf(added)).toBe('failed');
    expect(await page.save()).toBe(true);
    expect(sorted(stored())).toEqual(sorted(seen()));
    expect(seen()).toHaveLength(2);
    // And the page goes on working after there was nothing to send.
    expect(await page.save()).toBe(true);
    await page.add();
    expect(stored()).toHaveLength(3);
  },
);

test.each([
  ['at once', undefined],
  ['after the page was opened again', 0],
  ['while the page is being opened again', 30],
])(
  'a photo that arrived unheard is there once, and gives its place up when it is thrown away: %s',
  async (_when, delay) => {
    // Without a delay the page is not shown again. With 0 the list comes at once, and with 30 it
    // is still on its way when the next step, a save or another photo, begins.
    const open = () => {
      bench.trouble.push({ path: 'order/photos', delay, times: 1 });
      if (delay !== undefined) page.shown();
    };
    const [front] = page.places;
    bench.trouble.push({ path: 'order/add_photo', answer: 'lost', times: 1 });
    await page.press(front);
    open();
    expect(await page.save()).toBe(true);
    await idle();
    expect([stored(), seen()]).toEqual([[{ place: front.id_category, photo: front.uri, is_enable: 0 }], stored()]);

    const [, back] = page.places;
    // Now the photo that arrived unheard is thrown away and its place used again at once. In the
    // end the back end may hold one photo for each of the two places, not the discarded one beside
    // its successor.
    bench.trouble.push({ path: 'order/add_photo', answer: 'lost', times: 1 });
    await page.press(back);
    page.choose(back);
    page.onDelete();
    open();
    await page.press(back);
    await idle();
    expect(sorted(seen())).toEqual(sorted(stored()));
    expect(stored().map(({ place }) => place)).toEqual([front.id_category, back.id_category]);
  },
);

test('a list that was on its way undoes no deletion and no mark of the meantime', async () => {
  let held: Promise<void> | undefined;
  let release = (): void => undefined;
  page = new OrderPhotos(order, async (id) => {
    // The list is read first and held back afterwards, so what comes out on release is an old
    // copy. `held` is undefined during the first showing, which therefore goes straight through.
    const list = await getPhotosByOrder(id);
    await held;
    return list;
  });
  page.shown();
  await idle();
  const [front, back] = page.places;
  await page.press(front);
  await page.press(back);
  // The function given to a `Promise` runs at once, so `release` is already the real one when the
  // page is shown.
  held = new Promise((resolve) => (release = resolve));
  page.shown();
  await idle();
  // `removePhoto` deletes at the back end; `choose` and `onDelete` then empty the place on the
  // page. The held list still names this photo, and must not bring it back.
  await removePhoto(front);
  page.choose(front);
  page.onDelete();
  void back.inReport.set(true);
  await idle();
  release();
  await idle();
  expect(seen()).toEqual([{ place: back.id_category, photo: back.uri, is_enable: 1 }]);
  expect(stored()).toEqual(seen());
});

test('a mark whose answer was lost is stored as it is shown when the page is left', async () => {
  const [front] = page.places;
  await page.press(front);
  bench.trouble.push({ path: 'order/update_repair_order_photo', answer: 'lost', times: 1 });
  await front.inReport.set(true);
  // The back end has the mark and the page shows none. Leaving has to settle this in favour of
  // what is shown.
  expect([front.inReport.value, stored()[0].is_enable]).toEqual([false, 1]);
  expect(await page.save()).toBe(true);
  expect(stored()).toEqual(seen());
});

test('the marks for all photos go out together, and none for one that was deleted before its turn', async () => {
  const [front, back, side] = page.places;
  for (const place of [front, back, side]) await page.press(place);
  // Gone from the back end but still on the page until `onDelete`, so `selectAll` meets a photo
  // that disappears before its mark is sent.
  await removePhoto(side);
  const waiting: (() => void)[] = [];
  const ask = globalThis.fetch;
  // Holds every request at the door, which makes those sent at the same time countable. Marks sent
  // one after the other would give 1 here instead of 2.
  const line = vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    await new Promise<void>((go) => waiting.push(go));
    return ask(...request);
  });
  page.selectAll(true);
  page.choose(side);
  page.onDelete();
  await idle();
  const together = waiting.length;
  // Restored before the held requests go on, so that later ones pass directly. The count is
  // checked only after the release, so a failing check leaves none hanging.
  line.mockRestore();
  for (const go of waiting) go();
  expect(together).toBe(2);
  expect(await page.save()).toBe(true);
  expect(stored().map(({ is_enable }) => is_enable)).toEqual([1, 1]);
});

test('the photo that a colleague took meanwhile is not deleted in place of one that never arrived', async () => {
  bench.trouble.push({ path: 'order/add_photo', answer: 'drop', times: 1 });
  await page.add();
  const other = new OrderPhotos(order);
  // Holds for the next pick only, and 1000 is far from the numbers of the counter.
  vi.mocked(pickPhoto).mockResolvedValueOnce({ uri: 'file:///1000.jpg', base64: btoa('photo 1000') });
  await other.add();
  // Both photos were added without a place of their own, so the place cannot tell them apart;
  // discarding the unsent one must spare the other.
  page.choose(page.places.find(({ unsent }) => unsent) ?? null);
  page.onDelete();
  expect(await page.save()).toBe(true);
  expect(stored()).toMatchObject([{ photo: 'file:///1000.jpg' }]);
});

test.each([
  ['refuses', []],
  ['breaks down over', [{ path: 'order/add_photo', answer: 'error' as const, times: 1 }]],
])('a photo that the back end %s keeps no other from it', async (_, trouble) => {
  // Copies the entries, so that the second call queues a fresh one rather than the object already
  // used.
  const fail = () => void bench.trouble.push(...trouble.map((one) => ({ ...one })));
  // An empty picture is what the back end refuses. It stays on the page as unsent and makes `save`
  // answer false until it is thrown away.
  vi.mocked(pickPhoto).mockResolvedValueOnce({ uri: 'file:///broken.jpg', base64: '' });
  fail();
  await page.add();
  fail();
  await page.add();
  expect(stored()).toHaveLength(1);
  expect(await page.save()).toBe(false);
  page.choose(page.places.find(({ unsent }) => unsent) ?? null);
  page.onDelete();
  expect(await page.save()).toBe(true);
});

test('photos of another device are seen when the page opens again, and none takes the place of another', async () => {
  const other = new OrderPhotos(order);
  other.shown();
  await idle();
  await other.press(other.places[0]);
  await other.add();
  const [front, back] = page.places;
  // This page has not heard of the other device's photos and still takes its first place for
  // empty. All three photos must remain, here and at the back end.
  await page.press(front);
  expect(stored()).toHaveLength(3);
  expect(page.places.filter(({ uri }) => uri)).toHaveLength(3);
  await page.press(back);
  other.shown();
  await idle();
  // Compares the ids place by place, the empty ones included, so both devices must also agree on
  // the arrangement.
  expect(other.places.map(({ id }) => id)).toEqual(page.places.map(({ id }) => id));
  // Deleted there, it is gone here.
  await removePhoto(back);
  page.shown();
  await idle();
  expect(page.places[1]).toMatchObject({ id: 0, uri: '', name_category: back.name_category });
});

test('a photo taken before the list came stands behind it', async () => {
  page = new OrderPhotos(order);
  bench.trouble.push({ path: 'order/photos', delay: 40, times: 1 });
  page.shown();
  // The photo is taken while the list is delayed by 40. The list must then bring the empty places
  // without dropping or doubling it.
  await page.add();
  await idle();
  expect(page.places.filter(({ uri }) => uri)).toHaveLength(1);
  expect(page.places.length).toBeGreaterThan(5);
});

test.each([1, 2, 3, 4, 5, 6])(
  'random photos, deletions, delays and cut lines (%i) leave on the order what is seen',
  async (seed) => {
    // The same seed gives the same course, so a failure can be repeated.
    const roll = dice(seed);
    for (let turn = 0; turn < 80; turn++) {
      const place = page.places[roll(page.places.length)];
      const act = roll(10);
      if (act < 2) void page.add();
      else if (act < 4 && !place.uri) void page.press(place);
      else if (act < 5 && place.uri && page.stateOf(place) !== 'busy') {
        page.choose(place);
        // When the deletion fails the choice is taken back, so that the `onDelete` below does not
        // empty a place whose photo may still be stored.
        if (place.id) await removePhoto(place).catch(() => page.choose(null));
        page.onDelete();
      } else if (act < 6) {
        const answer = (['drop', 'lost', 'error'] as const)[roll(3)];
        const path = roll.pick(['order/add_photo', 'order/update_repair']);
        bench.trouble.push({ path, answer, delay: roll(8), times: 1 });
      } else if (act < 7) void page.save();
      else if (act < 8) page.shown();
      else if (act < 9) void (place.id && place.inReport.set(!place.inReport.value));
      else await new Promise((resolve) => setTimeout(resolve, roll(15)));
    }
    await idle();
    bench.trouble.length = 0;
    // Faults are cleared first. Only the second save has to succeed, and by then both sides must
    // agree.
    await page.save();
    expect(await page.save()).toBe(true);
    expect(sorted(stored())).toEqual(sorted(seen()));
    // Equal lists could both hold a photo twice; this rules it out.
    expect(new Set(seen().map(({ photo }) => photo)).size).toBe(seen().length);
  },
);
