/*
 * Checks the ways into and out of home: selling for a chosen company, signing out, coming back
 * from another screen, and opening the menu again.
 */
import { expect } from 'vitest';
import { button, openSale, signIn } from './browser';
import { journey } from './journey';

journey('sells for the chosen company, and signs out in every window', async (page, backend) => {
  await signIn(page, 'gerencia@tarvelo.cr', 'gerencia123');
  await openSale(page);
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Heredia/ })
    .click();
  await page.getByPlaceholder('Buscar...').waitFor();
  // A page of the same context shares its storage, so it opens signed in.
  const other = await page.context().newPage();
  await other.goto(backend.url);
  await button(other, 'Menu').waitFor();
  expect(backend.requests).toContainEqual({ path: 'pos/indexPos', body: expect.objectContaining({ company_id: 2 }) });

  await button(page, 'Atras').click();
  await button(page, 'Salir').click();
  await button(page, 'Menu').click();
  await button(page, 'Cerrar Sesión').click();
  // The menu's button has the same name, so the search is limited to the question.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cerrar Sesión' }).click();
  await button(page, 'Usar PIN').waitFor();
  // Computers are shared: no other window goes on with the session.
  await button(other, 'Usar PIN').waitFor();
  // Still signed out after a reload: the session is gone from storage, not just from view.
  await page.reload();
  await button(page, 'Usar PIN').waitFor();
});

journey('comes back to home from what took its place', async (page) => {
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Configuración').click();
  await button(page, 'Usuarios').click();
  // The second tap of a double tap must not reach the button of home at the same place.
  await button(page, 'Atras').dblclick({ delay: 30 });
  await button(page, 'Menu').waitFor();
  // "Facturar" is reached through the menu, so none means that the menu stayed closed. `count`
  // doesn't wait, hence the wait for home before it.
  expect(await button(page, 'Facturar').count()).toBe(0);
});

journey('the section of the menu that was used last leaves the way to sell in sight', async (page) => {
  await signIn(page);
  await button(page, 'Menu').click();
  await button(page, 'Ventas').click();
  await button(page, 'Lista de cobros').click();
  await button(page, 'Atras').click();
  await button(page, 'Menu').click();
  await button(page, 'Lista de cobros').waitFor();
  // Gives the menu time to come to rest before it is measured.
  await page.waitForTimeout(300);
  // The position is relative to the viewport: a button scrolled out at the top would have a
  // negative `y`.
  expect((await button(page, 'Facturar').boundingBox())?.y).toBeGreaterThan(0);
});
