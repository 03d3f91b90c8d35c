/*
 * Follows the tables of a restaurant: two devices that share one order, the plan of the tables on
 * a phone, and the notes that the kitchen reads. The first journey compares units instead of
 * lines, because the same dish may stand on several lines when two devices add it. The others
 * measure the page itself, where positions are asked for repeatedly until the layout has settled.
 */
import { expect } from 'vitest';
import { button, openApp, openSale, PHONE, signIn, TABLET } from './browser';
import { journey } from './journey';

/** Units of each dish, on however many lines they stand. */
function unitsOf(lines: readonly { name: string; quantity: unknown }[] = []): Record<string, number> {
  // Lines of 1 and 2 coffees count as 3, the same as one line of 3. `Number` keeps a quantity that
  // comes as text from being glued on instead of added.
  const units: Record<string, number> = {};
  for (const { name, quantity } of lines) units[name] = (units[name] ?? 0) + Number(quantity);
  return units;
}

journey(
  'two waiters serve one table from two devices, one of them on a bad connection, and it is billed once with all of it',
  async (tablet, backend) => {
    const { shop, trouble, url } = backend;
    const browser = tablet.context().browser();
    if (!browser) throw new Error('no browser');
    // The second device runs in the same browser and talks to the same back end as the tablet.
    const phone = await openApp(browser, url, PHONE);
    for (const page of [phone, tablet]) {
      await signIn(page);
      await openSale(page);
    }

    // The phone gives its cart to a free table; the tablet finds it there.
    await button(phone, 'Tortilla aliñada').click();
    await button(phone, 'Más').click();
    await button(phone, 'Asignar mesa').click();
    await button(phone, 'Mesa 2').click();
    await button(phone, 'Agregar').click();
    await phone.getByText('1 Tortilla aliñada').waitFor();
    await button(phone, 'Cerrar').click();
    await tablet.getByRole('tab', { name: 'Mesas' }).click();
    for (const page of [tablet, phone]) {
      await button(page, 'Mesa 2').click();
      await page.getByRole('tab', { name: 'Productos' }).last().click();
    }

    // The same dish at the same time, and answers that get lost.
    trouble.push({ path: 'table/addTableOrderItem', answer: 'lost', times: 1 });
    // Each entry spoils one request: one loses its answer, the other is dropped. Three taps must
    // still make exactly three coffees, so a repeated request may neither be missing nor count
    // twice.
    trouble.push({ path: 'table/addTableOrderItem', answer: 'drop', times: 1 });
    await Promise.all([phone, tablet].map((page) => button(page, 'Café negro pequeño').first().click()));
    await button(tablet, 'Café negro pequeño').first().click();
    const order = shop.documents.at(-1);
    const all = { 'Café negro pequeño': 3, 'Tortilla aliñada': 1 };
    await expect.poll(() => unitsOf(order?.lines)).toEqual(all);

    // What the other one brought comes into the cart by itself.
    const coffees = order?.lines.filter(({ name }) => name === 'Café negro pequeño').length;
    // Lines are compared here, not units: the cart has a button to remove each line, however many
    // coffees stand on it.
    await expect.poll(() => button(tablet, 'Quitar Café negro pequeño').count()).toBe(coffees);
    await button(tablet, 'Facturar').click();
    await button(tablet, 'Continuar').click();
    const checkout = tablet.getByRole('dialog', { name: 'Facturación' });
    await checkout.getByRole('button', { name: 'Facturar' }).first().click();
    await tablet.getByRole('dialog', { name: 'Facturar' }).getByRole('button', { name: 'Facturar' }).click();
    await tablet.getByRole('alertdialog', { name: '¡Factura realizada con éxito!' }).waitFor();
    const sold = JSON.parse(String(shop.sales.at(-1)?.product_list)) as { name: string; quantity: number }[];
    expect(unitsOf(sold)).toEqual(all);
    expect(shop.documents).not.toContain(order);
    // This journey opened the phone itself, so it closes it too.
    await phone.context().close();
  },
  { edition: 7, viewport: TABLET },
);

journey(
  'the windows of the tables lie over the whole screen, and a table that is searched for is in sight, also when it is tapped',
  async (page) => {
    await signIn(page);
    await openSale(page);
    await page.getByRole('tab', { name: 'Mesas' }).click();
    for (const label of ['Ayuda', 'Opciones de Mesa 1']) {
      await button(page, label).click();
      const dialog = page.getByRole('dialog');
      await dialog.waitFor();
      // The window must start in the corner and be exactly as large as the phone's screen.
      expect(await page.locator('[aria-modal="true"]').boundingBox()).toEqual({ x: 0, y: 0, ...PHONE });
      await dialog.getByRole('button', { name: 'Atras' }).click();
      await dialog.waitFor({ state: 'detached' });
    }
    // A phone shows four of the tables, and leads to the others.
    await button(page, 'Ver las mesas de la derecha').click();
    // At least 50 pixels of the table have to be inside the right edge.
    await expect.poll(async () => (await button(page, 'Mesa 3').boundingBox())?.x).toBeLessThan(PHONE.width - 50);
    await page.getByPlaceholder('Buscar...').fill('Mesa 13');
    await button(page, 'Mesa 1').waitFor({ state: 'detached' });
    const place = () => button(page, 'Mesa 13').boundingBox();
    await expect.poll(async () => (await place())?.x).toBeLessThan(PHONE.width / 2);
    // Its name comes to stand above the plan.
    const before = await place();
    await button(page, 'Mesa 13').click();
    await expect.poll(async () => (await place())?.y).not.toBe(before?.y);
    // Tapping may move the table down or up, but not sideways out of sight.
    expect((await place())?.x).toBe(before?.x);
  },
  { edition: 7 },
);

const NOTE = 'Cliente alérgico a mariscos y maní: limpiar la plancha y avisar al salonero';

/** The letters of a device whose owner has made them half as large again. */
function enlargeLetters(): void {
  // The original is kept before it is replaced; otherwise the new function would call itself
  // without end.
  const { insertRule } = CSSStyleSheet.prototype;
  CSSStyleSheet.prototype.insertRule = function (rule, index) {
    // A rule with `font-size:16px` goes in as `font-size:24px`.
    const larger = rule.replace(/(font-size|line-height):([\d.]+)px/g, (_, name, size) => `${name}:${size * 1.5}px`);
    return insertRule.call(this, larger, index);
  };
}

journey(
  'the kitchen reads each note to its end, also in large letters',
  async (page, { shop }) => {
    for (const { lines } of shop.documents) for (const line of lines) line.observation = NOTE;
    await page.addInitScript(enlargeLetters);
    // A script added this way runs from the next load on, ahead of the page's own scripts, so the
    // page has to be loaded again before its styles are made.
    await page.reload();
    await signIn(page, 'gerencia@tarvelo.cr', 'gerencia123');
    for (const name of ['Menu', 'Restaurante', 'Cocina']) await button(page, name).click();
    await page.getByRole('checkbox').first().waitFor();
    // `all()` takes the boxes that are there at this moment, which is why the first one is awaited
    // above.
    for (const category of await page.getByRole('checkbox').all()) await category.click();
    await button(page, 'Guardar').click();
    const dish = button(page, 'Ceviche de camarón pequeño, pendiente').first();
    await dish.getByText(NOTE).waitFor();
    // Measures how far the text reaches below its button: text that ends at 340 in a button that
    // ends at 300 gives 40 hidden pixels, and text that fits gives 0.
    const missing = () =>
      dish.evaluate((element) => {
        const text = document.createRange();
        text.selectNodeContents(element);
        return Math.max(0, text.getBoundingClientRect().bottom - element.getBoundingClientRect().bottom);
      });
    await expect.poll(missing).toBe(0);
  },
  { edition: 7, viewport: TABLET },
);
