/*
 * Tests both ways to read a bar code: with the camera and with a hand scanner. For the camera,
 * `bars` turns a number into black and white modules, `film` draws them into a video file, and
 * `withCamera` starts a browser that takes this file as its camera. The file has to be written
 * before that browser starts. The camera tests share one back end and one folder, which are
 * cleared away at the end; the hand scanner runs as an ordinary journey.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Backend, startBackend } from '../backend/server';
import { button, launch, openApp, openSale, scanCode, signIn, TABLET } from './browser';
import { journey } from './journey';

/** The bars of an EAN-13 code, seven modules a digit: 1 is black. */
function bars(code: string): string {
  // The patterns for 0 to 9, from which both other sets follow: `inverted` swaps black and white,
  // and `even` is `inverted` read backwards. For 0 that makes 0001101, 1110010 and 0100111.
  const odd = '0001101 0011001 0010011 0111101 0100011 0110001 0101111 0111011 0110111 0001011'.split(' ');
  const inverted = odd.map((module) => module.replace(/./g, (bit) => (bit === '1' ? '0' : '1')));
  const even = inverted.map((module) => [...module].reverse().join(''));
  const sides = 'ooooooo ooeoee ooeeoe ooeeeo oeooee oeeooe oeeeoo oeoeoe oeoeeo oeeoeo'.split(' ');
  const digits = [...code].map(Number);
  // The first digit gets no bars of its own. It chooses which set each of the next six is drawn
  // from: 7 gives `oeoeoe`, odd and even in turn.
  const side = sides[digits[0]];
  const left = digits.slice(1, 7).map((digit, position) => (side[position] === 'e' ? even : odd)[digit]);
  const right = digits.slice(7).map((digit) => inverted[digit]);
  // 3 + 42 + 5 + 42 + 3 makes the 95 modules that `film` counts on.
  return `101${left.join('')}01010${right.join('')}101`;
}

/** A film of one still picture, for the browser to take as its camera: a label on a grey counter. */
function film(code: string): Buffer {
  const [width, height, module] = [1280, 720, 3];
  const row = Buffer.alloc(width, 140);
  const start = 490;
  // The label is lighter than the counter and reaches 12 modules, 36 pixels, beyond the bars on
  // both sides. Without this margin a reader can't tell where the code begins.
  row.fill(235, start - 12 * module, start + (95 + 12) * module);
  [...bars(code)].forEach((bit, position) => {
    if (bit === '1') row.fill(20, start + position * module, start + (position + 1) * module);
  });
  const blank = Buffer.alloc(width, 140);
  const rows = Array.from({ length: height }, (_, line) => (Math.abs(line - height / 2) < 90 ? row : blank));
  // After the brightness of each pixel come two colour planes of a quarter the size, hence half as
  // many bytes. 128 means no colour.
  const frame = Buffer.concat([Buffer.from('FRAME\n'), ...rows, Buffer.alloc((width * height) / 2, 128)]);
  return Buffer.concat([Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`), frame, frame]);
}

const folder = mkdtempSync(join(tmpdir(), 'camera-'));
const file = join(folder, 'label.y4m');
let backend: Backend;

beforeAll(async () => {
  backend = await startBackend({ app: join(import.meta.dirname, '..', 'dist') });
});
afterAll(async () => {
  rmSync(folder, { recursive: true });
  await backend.close();
});

async function withCamera(
  permission: string,
  walk: (page: Page, servers: Set<string>) => Promise<void>,
  prepare?: (page: Page) => Promise<void>,
): Promise<void> {
  // The camera and its permission are set by switches at the start, so each call needs a browser
  // of its own.
  const browser = await launch([
    '--use-fake-device-for-media-stream',
    `--use-file-for-fake-video-capture=${file}`,
    `--use-fake-ui-for-media-stream${permission}`,
  ]);
  try {
    const page = await openApp(browser, backend.url, TABLET);
    const servers = new Set<string>();
    // Counts from here on, after the app was opened. Addresses such as `data:` and `blob:` reach
    // no server and are left out.
    page.on('request', (request) => request.url().startsWith('http') && servers.add(new URL(request.url()).origin));
    await signIn(page);
    await openSale(page);
    await prepare?.(page);
    await page.getByRole('button', { name: 'Escaner' }).click();
    await walk(page, servers);
  } finally {
    await browser.close();
  }
}

test('a product held before the camera comes into the cart, with nothing fetched from elsewhere', async () => {
  const product = backend.shop.products.find(({ bar_code, cabys }) => bar_code && cabys);
  writeFileSync(file, film(product?.bar_code ?? ''));
  await withCamera('', async (page, servers) => {
    await page.getByRole('button', { name: `Quitar ${product?.name}` }).waitFor();
    expect([...servers]).toEqual([backend.url]);
  });
});

test('a page that is older than the app blames no connection for its missing reader', async () => {
  await withCamera(
    '',
    (page) => page.getByText('¡Hay una versión nueva!').waitFor(),
    async (page) => {
      await button(page, 'Arroz grano entero La Carreta 900 g').click();
      // Taken from the real page, so that the copy served below differs in nothing but the name of
      // its script.
      const html = await (await page.request.get(page.url())).text();
      await page.route(page.url(), (route) =>
        route.fulfill({ contentType: 'text/html', body: html.replace(/index-\w+/, 'index-0') }),
      );
      await page.route(/\.wasm$/, (route) => route.fulfill({ status: 404 }));
    },
  );
});

test('a refused camera says so and can be asked for again', async () => {
  await withCamera('=deny', async (page) => {
    await page.getByText('Falta el permiso de la cámara').waitFor();
    await page.getByRole('button', { name: 'Permitir cámara' }).click();
    await page.getByRole('button', { name: 'Cerrar' }).click();
    await page.getByPlaceholder('Buscar...').waitFor();
  });
});

journey(
  'a hand scanner sells one item after the other, whatever was touched last, and presses no button',
  async (page, { shop }) => {
    const items = shop.products.filter(({ bar_code, cabys, quantity }) => bar_code && cabys && Number(quantity) > 2);
    // Waits until the item is in the cart, so that two codes can't run into each other.
    const scan = async (position: number, end?: 'Tab') => {
      await scanCode(page, items[position].bar_code, end);
      await button(page, `Quitar ${items[position].name}`).waitFor();
    };
    await signIn(page);
    await openSale(page);
    await button(page, 'Borrar Factura').click();
    await scan(0);
    await scan(1, 'Tab');
    const search = page.getByPlaceholder('Buscar...');
    await search.fill('arroz');
    await scan(2, 'Tab');
    expect(await search.inputValue()).toBe('arroz');

    // The form over the sale is no place for a code: neither its field nor its button takes it. Its item is sold after.
    await button(page, 'Agregar Item').click();
    // A locator is looked up anew at each use, so this one also serves the second window further
    // down.
    const leave = page.getByRole('dialog').getByRole('button', { name: 'Atras' });
    await leave.focus();
    await scanCode(page, items[3].bar_code);
    await leave.click();
    for (const { name } of items.slice(0, 4)) await button(page, `Quitar ${name}`).waitFor();

    // Any other window keeps the code from the cart behind it.
    await button(page, 'Borrar Factura').click();
    await page.getByText('Proformas', { exact: true }).click();
    await page.getByRole('button', { name: 'Opciones de Proforma' }).first().click();
    await page.getByText('Enviar por email').click();
    await leave.focus();
    await scanCode(page, items[4].bar_code);
    await page.getByText('¡El producto no se agregó!').waitFor();
    await leave.click();
    // `count()` doesn't wait, so it proves something only after the message above has appeared.
    expect(await button(page, `Quitar ${items[4].name}`).count()).toBe(0);
  },
  { viewport: TABLET },
);
