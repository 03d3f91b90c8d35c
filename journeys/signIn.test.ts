/*
 * Signs in by password and by PIN, and takes the button "Menu" as the sign that the home screen is
 * reached. The last journey stays on the welcome slides before any signing in.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, signIn } from './browser';
import { journey } from './journey';

const seesHome = (page: Page) => page.getByRole('button', { name: 'Menu' }).waitFor();

journey('signs in by e-mail, and is still signed in after a restart', async (page) => {
  await signIn(page);
  await seesHome(page);
  await page.reload();
  await seesHome(page);
});

journey('tells a wrong password and lets it be mended', async (page) => {
  await signIn(page, 'admin@tarvelo.cr', 'admin124');
  await page.getByText('¡Error de autentificación!').waitFor();
  // Only the password is typed again; the form has to have kept the address.
  await page.getByPlaceholder('Contraseña').fill('admin123');
  await page.getByRole('button', { name: 'Entrar' }).click();
  await seesHome(page);
});

journey('signs in with a PIN', async (page) => {
  await page.getByRole('button', { name: 'Usar PIN' }).click();
  for (const digit of '1234') await page.getByRole('button', { name: digit, exact: true }).click();
  await seesHome(page);
});

journey(
  'a turned phone stays on its welcome slide',
  async (page) => {
    const last = button(page, 'FINALIZAR');
    // `isVisible()` answers at once, so each slide gets 600 ms to come to rest before it is asked
    // again.
    while (!(await last.isVisible())) {
      await button(page, 'Siguiente').click();
      await page.waitForTimeout(600);
    }
    await page.setViewportSize({ width: 844, height: 390 });
    await page.waitForTimeout(600);
    expect(await last.isVisible()).toBe(true);
  },
  { edition: 1 },
);
