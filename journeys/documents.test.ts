/*
 * Follows two kinds of open document until they are billed: a cart sent to the register, and a
 * table whose guests pay separately. Both start from an entry in `shop.documents`, go through
 * `pay`, and end by checking that the sales were added and the entry is gone. `pay` returns only
 * when the checkout has closed, so the next bill can start right after it.
 */
import type { Browser, Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, openApp, openSale, signIn, TABLET } from './browser';
import { journey } from './journey';

const RICE = 'Arroz grano entero La Carreta 900 g';

/** For who has no right to sell without a connection, there is nothing to choose. */
async function openOnlySale(page: Page): Promise<void> {
  await button(page, 'Menu').click();
  await button(page, 'Facturar').click();
}

/** From the checkout to the next customer. */
async function pay(page: Page): Promise<void> {
  // A locator is looked up anew at each use, so this one still serves for the wait at the end,
  // after the confirmation has come and gone.
  const checkout = page.getByRole('dialog', { name: 'Facturación' });
  await checkout.getByRole('button', { name: 'Facturar' }).first().click();
  await page.getByRole('dialog', { name: 'Facturar' }).getByRole('button', { name: 'Facturar' }).click();
  await button(page, 'Finalizar').click();
  await checkout.waitFor({ state: 'detached' });
}

journey('a seller sends a cart to the register, where another person bills it', async (page, { shop }) => {
  await signIn(page, 'ventas@tarvelo.cr', 'ventas123');
  await openOnlySale(page);
  // Each click adds one unit: two at ₡1,150 make the ₡2,300 expected at the register.
  await button(page, RICE).click();
  await button(page, RICE).click();
  await page.getByRole('tab', { name: 'Facturar' }).click();
  await button(page, 'Enviar a caja').click();
  await page.getByRole('dialog', { name: 'Crear Orden' }).getByLabel('Nombre del cliente').fill('Doña Flor');
  await button(page, 'Agregar').last().click();
  await page.getByText('¡La venta se ha enviado a caja correctamente!').waitFor();
  // Read after the success message, when the order has arrived. The object itself is kept, because
  // `not.toContain` below compares by identity.
  const order = shop.documents.at(-1);

  const register = await openApp(page.context().browser() as Browser, page.url(), TABLET);
  await signIn(register, 'caja@tarvelo.cr', 'caja123');
  await openOnlySale(register);
  await register.getByRole('tab', { name: 'Ordenes' }).click();
  const card = button(register, `Orden No.${order?.id}`);
  // The card writes the amount without a space after the sign, the cart total with one, so the two
  // texts can't be swapped.
  await card.getByText('₡2,300.00').waitFor();
  await card.click();
  await expect.poll(() => register.getByTestId('cart-total').innerText()).toBe('₡ 2,300.00');
  await button(register, 'Facturar').click();
  await pay(register);
  expect(shop.sales.at(-1)).toMatchObject({ client_name: 'Doña Flor', total: 2300, sale_from_order_id: order?.id });
  expect(shop.documents).not.toContain(order);
  await button(register, RICE).getByText('39 Unid').waitFor();
  // `journey` closes just the context of the page it opened itself; the register's has to be
  // closed here.
  await register.context().close();
});

journey(
  'the guests of a table pay each what they had, and the last one leaves it free',
  async (page, { shop }) => {
    const order = shop.documents.find(({ kind, company_id }) => kind === 'tables' && company_id === 1);
    const table = shop.tables.find(({ id }) => id === order?.table_id);
    const sold = shop.sales.length;
    // The company has given the service charge up since the order was opened.
    Object.assign(order ?? {}, { apply_service_tax: 1 });
    // The order keeps the charge while the company's setting is off, so the service tax expected
    // below can come only from the order.
    Object.assign(shop.settings.get(1) ?? {}, { apply_service_tax: 0 });
    await signIn(page);
    await openSale(page);
    await page.getByRole('tab', { name: 'Mesas' }).click();
    await page
      .getByText(table?.name ?? '', { exact: true })
      .last()
      .click();
    // Products not yet assigned to the bill being split off. A click takes one out, which is why
    // `first()` can be used repeatedly.
    const rest = page.getByRole('group', { name: 'Lista de productos' }).getByRole('button');
    for (const pays of ['one dish', 'all that is left']) {
      await button(page, 'Más').click();
      await button(page, 'Dividir cuenta por producto').click();
      await rest.first().click();
      // The first round stops after one click; the second goes on until the count is 0. The loop
      // relies on each click shortening the list.
      while (pays === 'all that is left' && (await rest.count())) await rest.first().click();
      await page.getByText('Impuesto Servicio:').waitFor();
      // The amount in the name tells this button from the others called "Facturar".
      await page.getByRole('button', { name: /^Facturar ₡/ }).click();
      await page.getByLabel('Mostrar detalle:').last().click();
      await page.getByText('Imp de Serv:').last().waitFor();
      await pay(page);
    }
    // One sale for each round, and the table's order disappears with the second.
    expect(shop.sales).toHaveLength(sold + 2);
    expect(shop.documents).not.toContain(order);
  },
  { edition: 7 },
);
