/*
 * Takes the texts out of the back end's answers and then walks through the sale screen and every
 * list in `LISTS`, noting each one that shows the app's error message. Signing in comes first,
 * with whole answers. After each screen the app is loaded afresh, so the next one starts from
 * home.
 */
import { expect } from 'vitest';
import { button, openSale, signIn } from './browser';
import { journey } from './journey';

/** An answer without its texts. Amounts are written as texts too, and stay. */
const withoutTexts = (answer: string): string =>
  JSON.stringify(
    JSON.parse(answer, (_key, value) => (typeof value === 'string' && !/^[\d.]+$/.test(value) ? null : value)),
  );

/**
 * Sections of the menu, each with the entries to open in it. Both are the names on the buttons.
 */
const LISTS = {
  Restaurante: ['Salones', 'Mesas'],
  Ventas: ['Histórico de ventas', 'Lista de cobros'],
  'Productos / Servicios': ['Categorías', 'Productos'],
  Contactos: ['Clientes'],
  Impresoras: ['Configurar impresoras'],
};

journey(
  'neither the sale screen nor a list breaks without the names, dates and notes that the back end may leave out',
  async (page, { url }) => {
    await signIn(page);
    await button(page, 'Menu').waitFor();
    // The refreshing of the token keeps its texts. Elsewhere "1150.00" stays, while "2024-01-05"
    // becomes null because of its dashes.
    await page.route(/\/api\/v3\/(?!refreshToken)/, async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, body: withoutTexts(await response.text()) });
    });
    const broken: string[] = [];
    const look = async (screen: string) => {
      await page.getByRole('navigation').waitFor({ state: 'detached' });
      await button(page, 'Atras').first().waitFor();
      await expect.poll(() => page.getByRole('progressbar').filter({ visible: true }).count()).toBe(0);
      // Noted instead of thrown, so that one run names all the broken screens.
      if (await page.getByText('¡Ha sucedido un error inesperado!').count()) broken.push(screen);
      await page.goto(url);
    };

    await openSale(page);
    await look('Facturar');
    for (const [section, entries] of Object.entries(LISTS)) {
      for (const entry of entries) {
        await button(page, 'Menu').click();
        await button(page, section).click();
        await button(page, entry).click();
        await look(entry);
      }
    }
    expect(broken).toEqual([]);
  },
  { edition: 7 },
);
