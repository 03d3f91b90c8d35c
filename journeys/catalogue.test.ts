/*
 * Makes a product from the sale screen, with its cost, margin, tax and cabys code, and sells it at
 * once. The price worked out in the form is then expected on the tile, and in the sale that the
 * back end stores. The stock must go down as well, which ties the form's quantity to the sale.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { button, openSale, signIn, TABLET } from './browser';
import { journey } from './journey';

const NAME = 'Café de la casa 340 g';

/** Letter by letter, as people type. */
const type = (page: Page, label: string, text: string) =>
  page.getByLabel(label, { exact: true }).pressSequentially(text);

/**
 * Several sections of the form have a button of this name, so it is looked up inside the group of
 * its section.
 */
const addIn = (page: Page, section: string) =>
  page.getByRole('group', { name: section }).getByRole('button', { name: 'Agregar' });

journey(
  'a product made beside the sale costs on its tile, in the cart and on the bill what its form said',
  async (page, { shop }) => {
    // Emptied first, so that the list compared at the end holds this one sale and nothing else. A
    // sale sent twice would fail there too.
    shop.sales = [];
    await signIn(page);
    await openSale(page);
    await button(page, 'Más').click();
    await button(page, 'Productos').click();
    await button(page, 'Agregar Producto').click();

    await page.getByPlaceholder('Nombre del producto').fill(NAME);
    await type(page, 'Stock Mínimo', '2');
    await type(page, 'Cantidad', '12');
    // Decimals are typed with a comma, as 1850,5, while the form gives its price back with a
    // point.
    await type(page, 'Costo', '1850,5');
    await type(page, 'Utilidad (%)', '22,5');
    await page.getByRole('switch', { name: 'Aplicar impuesto(s)' }).click();
    await addIn(page, 'Aplicar impuesto(s)').click();
    await page.getByRole('combobox', { name: 'Impuesto' }).click();
    await page.getByText('Impuesto al Valor Agregado').click();
    await page.getByRole('combobox', { name: 'Tarifa' }).click();
    await page.getByText('Tarifa general 13 %').click();
    await page.getByRole('dialog', { name: 'Agregar Impuesto' }).getByRole('button', { name: 'Agregar' }).click();
    // 1,850.50 and 22.5 % are 2,266.86; with 13 % on top 2,561.55.
    expect(await page.getByLabel('Precio de venta', { exact: true }).inputValue()).toBe('2561.55');

    await addIn(page, 'Código cabys').click();
    // Other search fields may be in the page without being seen; only the visible one is filled.
    await page.getByPlaceholder('Buscar...').filter({ visible: true }).fill('café molido tradicional');
    await page.keyboard.press('Enter');
    await page.getByText('Café molido tradicional', { exact: true }).click();
    await page.getByText('Nombre: Café molido tradicional').waitFor();
    await button(page, 'Guardar').click();
    await button(page, 'Aceptar').click();

    await button(page, NAME).getByText('₡ 2,561.55').waitFor();
    await button(page, NAME).click();
    await button(page, 'Facturar').click();
    const checkout = page.getByRole('dialog', { name: 'Facturación' });
    await checkout.getByRole('button', { name: 'Facturar' }).first().click();
    await page.getByRole('dialog', { name: 'Facturar' }).getByRole('button', { name: 'Facturar' }).click();
    await page.getByRole('alertdialog', { name: '¡Factura realizada con éxito!' }).waitFor();
    expect(shop.sales).toMatchObject([{ total: 2561.55 }]);
    // Twelve were entered as stock and one was sold, which leaves eleven.
    expect(shop.products.find(({ name }) => name === NAME)).toMatchObject({ quantity: 11 });
  },
  { viewport: TABLET },
);
