import { execFileSync } from 'node:child_process';
import sparticuz from '@sparticuz/chromium';
import { type Browser, chromium, type Page } from 'playwright-core';

export const PHONE = { width: 390, height: 844 };
export const TABLET = { width: 1280, height: 800 };

const FLAGS = ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'];

/** A browser named in CHROMIUM goes first, then one on the PATH, then the one that the packages bring. */
async function executable(): Promise<{ executablePath: string; args: string[] }> {
  if (process.env.CHROMIUM) return { executablePath: process.env.CHROMIUM, args: [] };
  try {
    const found = execFileSync('sh', ['-c', 'command -v chromium || command -v google-chrome'], { encoding: 'utf8' });
    return { executablePath: found.trim(), args: [] };
  } catch {
    const args = sparticuz.args.filter((flag) => !flag.startsWith('--headless') && flag !== '--single-process');
    return { executablePath: await sparticuz.executablePath(), args };
  }
}

export async function launch(extra: string[] = []): Promise<Browser> {
  const { executablePath, args } = await executable();
  return chromium.launch({ executablePath, args: [...args, ...FLAGS, ...extra] });
}

export async function openApp(browser: Browser, url: string, viewport = PHONE): Promise<Page> {
  const context = await browser.newContext({ viewport, locale: 'es-CR', hasTouch: viewport === PHONE });
  const page = await context.newPage();
  await page.goto(url);
  return page;
}

export async function signIn(page: Page, email = 'admin@tarvelo.cr', password = 'admin123'): Promise<void> {
  await page.getByRole('button', { name: 'Usar correo electrónico' }).click();
  await page.getByPlaceholder('Correo Electrónico').fill(email);
  await page.getByPlaceholder('Contraseña').fill(password);
  await page.getByRole('button', { name: 'Entrar' }).click();
}
