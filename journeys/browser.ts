import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import {
  type Browser,
  type BrowserContext,
  chromium,
  type LaunchOptions,
  type Locator,
  type Page,
} from 'playwright-core';
import { setClock } from '../scripts/clock.mjs';

export const PHONE = { width: 390, height: 844 };
export const TABLET = { width: 1280, height: 800 };

const FLAGS = ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'];

const PACKAGE = join(import.meta.dirname, '../node_modules/@sparticuz/chromium');
/** The system's fonts, where it has any, before the packaged one. */
const FONTS = `<fontconfig>
  <include ignore_missing="yes">/etc/fonts/fonts.conf</include>
  <dir prefix="relative">.</dir>
  <cachedir prefix="xdg">fontconfig</cachedir>
</fontconfig>`;

/** The browser named in CHROMIUM goes first, then one on the PATH, then the one that the packages bring for Linux. */
export function findBrowser(): LaunchOptions {
  if (process.env.CHROMIUM) return { executablePath: process.env.CHROMIUM };
  const folders: string[] = (process.env.PATH ?? '').split(delimiter);
  const found = folders.flatMap((folder) => [join(folder, 'chromium'), join(folder, 'google-chrome')]).find(existsSync);
  if (found) return { executablePath: found };
  if (process.platform !== 'linux') return { channel: 'chrome' };
  const home = unpackBrowser();
  return {
    executablePath: join(home, 'chromium'),
    env: { ...process.env, LD_LIBRARY_PATH: join(home, 'al2023/lib'), FONTCONFIG_PATH: join(home, 'fonts') },
  };
}

/** Done once, beside the archives, so that an update of the package takes the old browser away. */
function unpackBrowser(): string {
  const home = join(PACKAGE, 'unpacked');
  if (existsSync(home)) return home;
  // Renamed when complete: a run that is broken off, or another one at the same time, leaves no half browser.
  const fresh = mkdtempSync(`${home}-`);
  const unpack = `import('@sparticuz/chromium').then((chromium) => chromium.default.executablePath())`;
  // The package unpacks into the folder for temporary files, and its system libraries only where it sees this runtime.
  const env = { ...process.env, TMPDIR: fresh, AWS_LAMBDA_JS_RUNTIME: 'nodejs20.x' };
  execFileSync(process.execPath, ['-e', unpack], { cwd: PACKAGE, env });
  writeFileSync(join(fresh, 'fonts/fonts.conf'), FONTS);
  try {
    renameSync(fresh, home);
  } catch {
    rmSync(fresh, { recursive: true });
  }
  return home;
}

export const launch = (extra: string[] = []): Promise<Browser> =>
  chromium.launch({ ...findBrowser(), args: [...FLAGS, ...extra] });

/** What makes a window like the one that people have. */
const usual = (viewport: typeof PHONE) => ({
  viewport,
  locale: 'es-CR',
  timezoneId: 'America/Costa_Rica',
  hasTouch: viewport === PHONE,
});

/** A step that finds nothing to click fails after this time, long before the test itself is stopped. */
const PATIENCE = 40_000;

/** The time of the machine, whatever day the test lives on. */
const outside = () => performance.timeOrigin + performance.now();

async function openPage(context: BrowserContext, url: string): Promise<Page> {
  // Functions handed to the page were compiled with a mark of their names, which the page must know too.
  await context.addInitScript('globalThis.__name = (value) => value');
  await context.addInitScript(setClock, Date.now() - outside());
  const page = context.pages()[0] ?? (await context.newPage());
  page.setDefaultTimeout(PATIENCE);
  await page.goto(url);
  return page;
}

export const openApp = async (browser: Browser, url: string, viewport = PHONE): Promise<Page> =>
  openPage(await browser.newContext(usual(viewport)), url);

/**
 * In a browser of its own that keeps its files on the disk, as people's do. The windows of `openApp` are private: there
 * each read and write of a file is a call to another process.
 */
export async function openOnDisk(url: string, viewport = PHONE): Promise<Page> {
  const profile = mkdtempSync(join(tmpdir(), 'profile-'));
  const context = await chromium.launchPersistentContext(profile, {
    ...findBrowser(),
    args: FLAGS,
    ...usual(viewport),
  });
  context.on('close', () => rmSync(profile, { recursive: true, force: true, maxRetries: 9 }));
  return openPage(context, url);
}

/** By its name alone, whatever else it says: "Arroz" finds "Arroz: ₡1,150.00" too. */
export const named = (name: string): RegExp => new RegExp(`^${name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}(: .*)?$`);

/** What a button is called, without the values that its label also says. */
export const nameIn = (label: string | null): string => (label ?? '').replace(/: [₡$].*$/, '');

/** Selects what has this name, whatever values its label says after it. */
export const labelled = (name: string): string => `[aria-label^="${name}"]`;

/** Not one that lies behind an open window. */
export const button = (page: Page, name: string): Locator =>
  page.getByRole('button', { name: named(name) }).and(page.locator(':not([inert] *)'));

export async function signIn(page: Page, email = 'admin@tarvelo.cr', password = 'admin123'): Promise<void> {
  const byEmail = button(page, 'Usar correo electrónico');
  const welcome = button(page, 'OMITIR');
  await byEmail.or(welcome).waitFor();
  if (await welcome.isVisible()) await welcome.click();
  await byEmail.click();
  await page.getByPlaceholder('Correo Electrónico').fill(email);
  await page.getByPlaceholder('Contraseña').fill(password);
  await button(page, 'Entrar').click();
}

/** From home to the sale screen. */
export async function openSale(page: Page): Promise<void> {
  await button(page, 'Menu').click();
  await button(page, 'Facturar').click();
  await button(page, 'Con conexión').click();
}

/** A finger draws a line on a canvas, once nothing moves or covers it any more. */
export async function drawOn(canvas: Locator): Promise<void> {
  await canvas.hover();
  const { mouse } = canvas.page();
  const { x, y, width, height } = (await canvas.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  const at = (way: number) => mouse.move(x + width * (0.2 + way / 2), y + height * (0.3 + way / 3));
  await at(0);
  await mouse.down();
  for (let way = 0; way < 1; way += 0.05) await at(way);
  await mouse.up();
}

/**
 * A hand scanner types a code and Enter, or Tab. A busy machine would send the keys as slowly as a person does; their own times
 * tell that they came fast.
 */
export async function scanCode(page: Page, code: string, end: 'Enter' | 'Tab' = 'Enter'): Promise<void> {
  const keyboard = await page.context().newCDPSession(page);
  const start = outside() / 1000;
  await Promise.all(
    [...code, end].flatMap((key, position) => {
      const timestamp = start + position / 200;
      const ends = { Enter: { text: '\r', windowsVirtualKeyCode: 13 }, Tab: { windowsVirtualKeyCode: 9 } };
      const press = { key, ...(key === end ? ends[end] : { text: key }) };
      return [
        keyboard.send('Input.dispatchKeyEvent', { type: 'keyDown', timestamp, ...press }),
        keyboard.send('Input.dispatchKeyEvent', { type: 'keyUp', timestamp, key }),
      ];
    }),
  );
  await keyboard.detach();
}

/** Brings the zones of a meter reader onto the device. */
export async function downloadSubscribers(page: Page): Promise<void> {
  await button(page, 'Sincronizar').click();
  await button(page, 'Descargar abonados').click();
  await button(page, 'Descargar').click();
  await page.getByText('Descargado!').waitFor();
  await page.getByText('Descargado!').waitFor({ state: 'detached' });
}
