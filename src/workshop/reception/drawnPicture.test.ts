/*
 * Checks how drawings of damages and signatures get from the pages of the reception to the order.
 * draw() puts a stroke on a page, and go() leaves it for another, which sends what was drawn. In
 * place of real images, the observer below answers with the encoded starting points of the
 * strokes, so pictureAt() can be compared with starts() to see which drawing was stored.
 * bench.trouble disturbs the answers, and dialogs.question with press() plays the person who is
 * asked.
 */
import { observe } from 'mobx';
import { beforeEach, expect, test, vi } from 'vitest';
import { idle, press, testBackend } from '../../../backend/testing';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { RepairOrder } from '../../api/workshop/records';
import { dialogs } from '../../platform/dialogs';
import { orders } from '../../platform/drawingPictures';
import { openOrder } from '../order';
import { Reception } from './Reception';
import { receptionPages } from './receptionPages';

const bench = testBackend(1);
const CANVAS = { width: 300, height: 200 };

let order: RepairOrder;
let reception: Reception<ReturnType<typeof receptionPages>>;

// A device makes the pictures: here they are the starts of their strokes, and some take longer.
observe(orders, () => {
  // The delay depends on the number of strokes: one takes 2 ms, two take 4 ms, three take 1 ms. A
  // later picture can therefore be ready before an earlier one.
  for (const { sheet, done } of orders) {
    const picture = btoa(sheet.strokes.map(({ path }) => path.split('l')[0]).join(' '));
    setTimeout(() => done(picture), (sheet.strokes.length * 7) % 5);
  }
});

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await bench.signIn();
  const stored = bench.shop.garage.orders.find(({ current_step }) => current_step < 7);
  if (!stored) throw new Error('no order');
  // Both pictures are cleared and the order is put just before authorisation, before openOrder
  // reads it.
  Object.assign(stored, { client_signature_photo: '', straightening_painting_url: '', current_step: 6 });
  order = await openOrder(1, stored.id);
  reception = new Reception(order, receptionPages(order), () => undefined, 'Firma');
  reception.show();
  await idle();
});

/**
 * Counts on through all tests, so that consecutive strokes start at different points and their
 * pictures can be told apart.
 */
let drawn = 0;
function draw(name: 'Daños' | 'Firma'): void {
  const { drawing } = reception.places[name].page;
  drawn += 1;
  // The stroke is begun and extended but not ended: the finger is still on the page.
  drawing.begin({ x: drawn % 300, y: 10 }, CANVAS);
  drawing.extend({ x: 20, y: 20 }, CANVAS);
}

const go = (name: 'Daños' | 'Fotos' | 'Firma') => reception.select(reception.names.indexOf(name));
const starts = (name: 'Daños' | 'Firma') =>
  reception.places[name].page.drawing.strokes.map(({ path }) => path.split('l')[0]).join(' ');
/** What the back end shows for an address. */
const pictureAt = (address?: string | null) => atob(bench.shop.pictures.get(address?.split('/').pop() ?? '') ?? '');
/**
 * Read from the back end, unlike order, which is the copy the pages work with.
 */
const onFile = () => bench.shop.garage.orders.find(({ id }) => id === order.id);

test('"Autorizar recepción" first stores the signature, also the stroke under the finger', async () => {
  draw('Firma');
  const signed = starts('Firma');
  // Emptied so that the list below holds the requests of authorize() alone.
  bench.requests.length = 0;
  // Without an address the person is asked, which is why "No enviar" has to be pressed.
  order.client.email = '';
  const done = reception.authorize();
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  press('No enviar');
  await done;
  // Before authorize() the open stroke was not yet among the strokes; the stored picture must
  // contain it all the same.
  expect(signed).toBe('');
  expect(pictureAt(onFile()?.client_signature_photo)).toBe(starts('Firma'));
  // The client waits at the counter: nothing is asked twice.
  expect(bench.requests.map(({ path }) => path)).toEqual([
    'order/update_client_signature',
    'order/find_by_id_ios',
    'order/update_order_basic_data',
  ]);
  expect(onFile()?.current_step).toBe(Is.STEP_AUTHORIZED);
});

test.each(['drop', 'lost', 'error', 'empty'] as const)(
  'a signature whose answer is "%s" is not authorised, and goes out again',
  async (answer) => {
    draw('Firma');
    bench.trouble.push({ path: 'order/update_client_signature', answer, times: 1 });
    await reception.authorize();
    // Holds for "lost" too: without a confirmed signature the order stays at its step.
    expect(onFile()?.current_step).toBe(Is.STEP_CLIENT_SIGNATURE);
    // Leaving the signature page is what sends it again.
    go('Daños');
    await idle();
    await vi.waitFor(() => expect(pictureAt(order.client_signature_photo)).toBe(starts('Firma')));
  },
);

test('the next signature begins on an empty page; a damage is added to those that are marked', async () => {
  draw('Firma');
  go('Daños');
  draw('Daños');
  await vi.waitFor(() => expect(order.client_signature_photo).not.toBe(''));
  await idle();
  go('Firma');
  // A signature that was sent is cleared from its page, while the strokes of the damages stay.
  expect(starts('Firma')).toBe('');
  await vi.waitFor(() => expect(order.straightening_painting_url).not.toBe(''));
  await idle();
  bench.requests.length = 0;
  go('Daños');
  draw('Daños');
  go('Fotos');
  await vi.waitFor(() => expect(pictureAt(onFile()?.straightening_painting_url)).toBe(starts('Daños')));
  // Two strokes: splitting "M… M…" at M gives an empty piece in front and one for each stroke.
  expect(starts('Daños').split('M')).toHaveLength(3);
  // Nothing was drawn on the other page: it sent nothing.
  expect(bench.requests.map(({ path }) => path)).not.toContain('order/update_client_signature');
});

test('damages that were marked before are shown, and replaced only when the person says so', async () => {
  const stored = onFile();
  const address = `${bench.url}/upload/straightening_painting/earlier.png`;
  // Changed behind the back of the opened order, so the page can know the address only by asking
  // again.
  Object.assign(stored ?? {}, { straightening_painting_url: address });
  go('Daños');
  const { page } = reception.places.Daños;
  await idle();
  expect(page.earlier).toBe(address);
  // Leaves the page, waits for the question that this must raise, answers it and comes back.
  const leave = async (answer: string) => {
    go('Fotos');
    await vi.waitFor(() => expect(dialogs.question).toBeDefined());
    press(answer);
    await idle();
    go('Daños');
  };
  // Another device had stored them while somebody was drawing here.
  draw('Daños');
  // Drawing hides the earlier picture on the page; the order still has it.
  expect(page.earlier).toBe('');
  await leave('Cancelar');
  // "Cancelar" gives up the new stroke and shows the earlier picture again.
  expect([page.earlier, stored?.straightening_painting_url]).toEqual([address, address]);
  // Not awaited yet: drawAnew() is waiting for the answer that press() gives on the next line.
  const anew = page.drawAnew();
  press('Reemplazar');
  await anew;
  expect(page.earlier).toBe('');
  draw('Daños');
  go('Fotos');
  await vi.waitFor(() => expect(pictureAt(stored?.straightening_painting_url)).toBe(starts('Daños')));
  await idle();

  // It stores others at the very moment in which one more is marked here.
  go('Daños');
  await idle();
  draw('Daños');
  // Set after the stroke and before leaving, so the change comes to light only when the drawing is
  // about to be stored.
  Object.assign(stored ?? {}, { straightening_painting_url: address });
  await leave('Cancelar');
  expect([page.earlier, stored?.straightening_painting_url]).toEqual([address, address]);
});

test.each([undefined, 'lost'] as const)(
  'damages that are rubbed out are still shown as the order has them (answer: %s)',
  async (answer) => {
    go('Daños');
    draw('Daños');
    // Part of a path is enough to name the request.
    bench.trouble.push({ path: 'straightening_painting', answer, times: 1 });
    go('Fotos');
    await idle();
    await vi.waitFor(() => expect(onFile()?.straightening_painting_url).not.toBe(''));
    await idle();
    go('Daños');
    const { page } = reception.places.Daños;
    page.drawing.clear();
    go('Fotos');
    await idle();
    go('Daños');
    await idle();
    // Compared with the order and not with a fixed value, since the page has to show whatever is
    // stored there.
    expect(page.earlier).toBe(onFile()?.straightening_painting_url);
  },
);

test('with quick steps and cut lines the order ends with the picture that was seen last', async () => {
  let state = 7;
  const roll = (sides: number) => {
    // A fixed start makes the run repeatable. The first state is 7 * 48,271 = 337,897, and with
    // roll(4) that gives 1, so turn 0 has no trouble. The products stay far below 2^53 and are
    // exact.
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
  for (let turn = 0; turn < 60; turn++) {
    // Odd turns enter the damages and even turns leave them, often before the last picture has
    // been sent.
    go(turn % 2 ? 'Daños' : 'Fotos');
    if (turn % 2 && roll(3)) draw('Daños');
    if (roll(4) === 0) {
      bench.trouble.push({
        path: 'straightening_painting',
        answer: (['drop', 'lost', 'error'] as const)[roll(3)],
        delay: roll(10),
        times: 1,
      });
    }
    if (roll(3) === 0) await new Promise((resolve) => setTimeout(resolve, roll(15)));
  }
  // The line is whole again, so back() can deliver what is still owed.
  bench.trouble.length = 0;
  await reception.back();
  expect(bench.moves.at(-1)?.[0]).toMatch(/back|refresh/);
  expect(pictureAt(onFile()?.straightening_painting_url)).toBe(starts('Daños'));
  // The page's copy must also carry the address of the last picture, not that of one overtaken on
  // the way.
  expect(order.straightening_painting_url).toBe(onFile()?.straightening_painting_url);
});
