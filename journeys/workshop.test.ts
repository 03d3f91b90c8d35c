/*
 * Drives the web app in a browser through one workshop job, once at phone size and once at tablet
 * size: vehicle intake, services and parts on the order, then billing and the printed invoice. The
 * steps build on each other, since the order made at intake is the one billed later. What the
 * screens show is compared with the amounts, and at the end the shop object given to the test is
 * read directly to see what was stored.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, drawOn, named, openSale, PHONE, signIn, TABLET } from './browser';
import { journey } from './journey';

/**
 * Moves between the intake's tabs, which have the role of tabs and not of buttons.
 */
const step = (page: Page, name: string) => page.getByRole('tab', { name: named(name) }).click();

for (const [size, viewport] of Object.entries({ phone: PHONE, tablet: TABLET })) {
  journey(
    `a car comes in, is repaired and goes home with its invoice, on a ${size}`,
    async (page, { shop }) => {
      await signIn(page);
      await button(page, 'Menu').click();
      await button(page, 'Ingreso de Vehículo').click();
      await button(page, 'Recepción de Vehículo').click();

      await button(page, 'Agregar').click();
      const intake = page.getByRole('dialog', { name: 'Ingreso de Vehículo' });
      await intake.getByPlaceholder('Placa').fill('TLR-915');
      // Looked up inside the dialog, because the page behind it has an "Agregar" of its own.
      await intake.getByRole('button', { name: 'Agregar' }).click();
      await button(page, 'Carlos Rojas Quesada').click();
      await step(page, 'Estilo');
      await button(page, 'SUV').click();
      await step(page, 'Detalles');
      // The brand that it has already leaves the model as it is.
      for (const name of ['Marca', 'Toyota', 'Modelo', 'Hilux', 'Marca', 'Toyota']) await button(page, name).click();
      // Shows that picking Toyota a second time kept the Hilux.
      await button(page, 'Modelo: Hilux').waitFor();
      await step(page, 'Partes');
      await page.getByRole('group', { name: 'Antena' }).getByRole('checkbox', { name: 'Regular' }).click();
      await step(page, 'Reparar');
      await page.getByLabel('Daños a reparar', { exact: true }).fill('Rechina al frenar');
      await step(page, 'Firma');
      await drawOn(page.getByLabel('Firme aquí'));
      await button(page, 'Autorizar recepción').click();
      await button(page, 'No enviar').click();

      const summary = page.getByRole('group');
      await summary.filter({ hasText: 'Partes' }).getByText('Regular').waitFor();
      await button(page, 'Agregar Servicios').click();
      await button(page, 'Frenos y suspensión').click();
      await page.getByRole('switch', { name: 'Reparación' }).first().click();
      await button(page, 'Opciones de Cambio de fibras').click();
      await button(page, 'Precio').click();
      await page.getByRole('switch', { name: 'Otro precio' }).click();
      // A comma as decimal mark, and one more digit than the thousands need: 1,250,000.4 times
      // 1.13 is 1,412,500.452, shown as 1,412,500.45. The exact label keeps "Otro precio" from
      // matching too.
      await page.getByLabel('Precio', { exact: true }).fill('1250000,4');
      await page.getByText('Total: 1,412,500.45').waitFor();
      await button(page, 'Guardar').click();
      await button(page, 'Opciones de Cambio de fibras').click();
      await button(page, 'Producto').click();
      await button(page, 'Más Líquido de frenos DOT 3 Frenomax 354 ml').click();
      await button(page, 'Opciones de Líquido de frenos DOT 3 Frenomax 354 ml').waitFor();
      // Back over the jobs and the services.
      for (const below of ['Opciones de Cambio de fibras', 'Frenos y suspensión', 'Finalizar']) {
        // Each step back waits for a button of the screen below, so the next click can't land on
        // the screen being left.
        await button(page, 'Atras').click();
        await button(page, below).waitFor();
      }
      await button(page, 'Cambio de fibras').getByText('Total: 1,412,500.45').waitFor();
      await button(page, 'Líquido de frenos DOT 3 Frenomax 354 ml').getByText('Total: 3,100.00').waitFor();
      await button(page, 'Finalizar').click();
      await button(page, 'Cancelar').click();
      await button(page, 'Agregar').waitFor();
      await button(page, 'Atras').click();

      await openSale(page);
      await page.getByRole('tab', { name: 'Ordenes de taller' }).click();
      // Read only now, when the intake has stored its order as the last one. Without any order the
      // card's name would match nothing and the wait would fail.
      const order = shop.garage.orders.at(-1);
      const card = button(page, `Orden No.${order?.order_number}`);
      // The job and the brake fluid together: 1,412,500.45 + 3,100.00 = 1,415,600.45.
      await card.getByText('₡1,415,600.45').waitFor();
      await card.click();
      // innerText reads just once, so it is polled until the cart has filled.
      await expect.poll(() => page.getByTestId('cart-total').innerText()).toBe('₡ 1,415,600.45');
      await button(page, 'Facturar').click();

      await page.getByRole('dialog', { name: 'Facturación' }).getByRole('button', { name: 'Facturar' }).first().click();
      // Names match by part, but "Facturación" doesn't contain "Facturar", so this finds the
      // second dialog and not the first.
      await page.getByRole('dialog', { name: 'Facturar' }).getByRole('button', { name: 'Facturar' }).click();
      await button(page, 'Imprimir').click();
      const paper = page.getByRole('dialog', { name: 'Impresión' });
      await paper.getByText(/^Total:\s+¢1,415,600.45$/).waitFor();
      await button(page, 'Cerrar').click();
      await button(page, 'Finalizar').click();
      expect(shop.sales.at(-1)).toMatchObject({ total: 1_415_600.45, client_name: 'Carlos Rojas Quesada' });
      // Once it is sold, the shop holds no document with the order's id.
      expect(shop.documents.some(({ id }) => id === order?.id)).toBe(false);
    },
    { edition: 1, viewport },
  );
}
