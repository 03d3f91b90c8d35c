/*
 * Sells twice while the back end gives no answers, with a reload in between, and then uploads both
 * sales. `trouble` tells the back end how to fail, and `shop.sales` shows what has reached it. The
 * products have to be downloaded before the trouble starts, because both sales draw on what the
 * device keeps.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, PHONE, signIn, TABLET } from './browser';
import { journey } from './journey';

const OIL = 'Aceite de girasol Ahorro Tico 500 ml';

async function openOfflineSale(page: Page): Promise<void> {
  await button(page, 'Menu').click();
  await button(page, 'Facturar').click();
  await button(page, 'Sin conexión').click();
}

/** One bottle of oil for somebody who only leaves a name, as far as the printed ticket. */
async function sell(page: Page, name: string): Promise<void> {
  await button(page, OIL).first().click();
  // `count()` answers at once instead of waiting, so a screen without this tab goes straight on to
  // the other label.
  const pay = (await page.getByRole('tab', { name: 'Facturar' }).count()) ? 'FACTURAR' : 'Facturar';
  await button(page, pay).click();
  const payment = page.getByRole('dialog', { name: 'Facturación' });
  await payment.getByPlaceholder('Nombre del cliente').fill(name);
  await payment.getByText('Factura Electrónica', { exact: true }).click();
  // The other kind of bill is looked for in the whole page, not inside `payment`.
  await page.getByText('Tiquete Electrónico', { exact: true }).click();
  await payment.getByRole('button', { name: 'Facturar' }).first().click();
  await page.getByRole('dialog', { name: 'Facturar' }).getByRole('button', { name: 'Facturar' }).click();
  await button(page, 'Imprimir').click();
  const paper = page.getByRole('dialog', { name: 'Impresión' });
  await paper.getByText(`Cliente: ${name}`).waitFor();
  await paper.getByText(/^Total:\s+¢1,820.00$/).waitFor();
  await button(page, 'Cerrar').click();
  await button(page, 'Finalizar').click();
}

for (const [size, viewport] of Object.entries({ phone: PHONE, tablet: TABLET })) {
  journey(
    `sells while the back end is silent, also after the page was loaded again, and uploads both sales, on a ${size}`,
    async (page, { shop, trouble }) => {
      shop.sales = [];
      await signIn(page);
      await openOfflineSale(page);
      await button(page, 'Siguiente').click();
      await button(page, 'Siguiente').click();
      await button(page, 'Descargar').click();
      // Many small steps: beside a build each of them waits for its turn.
      await button(page, OIL).getByText('51 Unid').waitFor({ timeout: 60_000 });

      trouble.push({ path: '', answer: 'drop' });
      await sell(page, 'Doña Rosa');
      // One bottle less than the 51 downloaded. Finding 50 again after the reload shows that the
      // sale outlived the page.
      await button(page, OIL).getByText('50 Unid').waitFor();
      await page.reload();
      await openOfflineSale(page);
      await button(page, OIL).getByText('50 Unid').waitFor();
      await sell(page, 'Don Beto');
      expect(shop.sales).toEqual([]);

      // Emptied in place, because a new array in this variable would change nothing for whoever
      // else holds the old one.
      trouble.length = 0;
      await button(page, 'Mas').click();
      await page.getByText('Sincronizar facturas').click();
      await button(page, 'Sync').click();
      await page.getByText('Sincronizar todas las facturas').click();
      await page.getByText('No hay ventas registradas').waitFor();
      // The two arrays must agree in length and order too, so a sale that is uploaded twice fails
      // here.
      expect(shop.sales).toMatchObject([
        { client_name: 'Doña Rosa', total: 1820 },
        { client_name: 'Don Beto', total: 1820 },
      ]);

      await button(page, 'Atras').click();
      await button(page, 'Atras').first().click();
      await button(page, 'Salir').click();
      await button(page, 'Menu').click();
      await button(page, 'Ventas').click();
      await button(page, 'Histórico de ventas').click();
      for (const name of ['Doña Rosa', 'Don Beto']) await page.getByText(name).first().waitFor();
    },
    { viewport },
  );
}
