/*
 * Walks a phone repair from the counter to the invoice, registered once for each viewport. The
 * steps drive the page, while the assertions read the back end's `shop`, so each stage is checked
 * where it ends up and not just on the screen. The parts build on one another: the saved order
 * gets a task worth ₡ 15,000.00, is finished, and is then picked in the sale to be billed.
 */
import { decode } from 'jpeg-js';
import { expect } from 'vitest';
import { button, drawOn, named, openSale, PHONE, signIn, TABLET } from './browser';
import { journey } from './journey';

/** A single transparent point. */
const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABAQMAAAAl21bKAAAAAXNSR0IB2cksfwAAAANQTFRFAAAAp3o92gAAAAF0Uk5TAEDm2GYAAAAKSURBVHicY2AAAAACAAFIr6RxAAAAAElFTkQ=';

// The size is part of the title, so the two runs also leave failure pictures with different file
// names.
for (const [size, viewport] of Object.entries({ phone: PHONE, tablet: TABLET })) {
  journey(
    `a telephone is handed over the counter, repaired and billed, on a ${size}`,
    async (page, { shop }) => {
      const tab = (name: string) => page.getByRole('tab', { name: named(name) }).click();
      // A function, because the order doesn't exist before the form is saved; it searches anew on
      // each call by the serial number typed below.
      const repair = () => shop.repairs.find(({ serial_number }) => serial_number === '356789104523999');
      await signIn(page);
      await button(page, 'Menu').click();
      await button(page, 'Ordenes de reparación').click();
      await button(page, 'Agregar').click();

      await page.getByLabel('Motivo de la reparación').fill('Pantalla quebrada');
      await button(page, 'Cliente').click();
      await button(page, 'Carlos Rojas Quesada').click();
      await page.getByRole('combobox', { name: 'Marca' }).click();
      await page.getByRole('list', { name: 'Marca' }).getByText('Samsung').click();
      await page.getByLabel('Número de serie').fill('356789104523999');
      await tab('Fotos');
      await button(page, 'Agregar foto').click();
      // The wait has to start before the click that opens the chooser, or the event could pass
      // unseen. It is awaited only after that click.
      const chooser = page.waitForEvent('filechooser');
      await button(page, 'Galería').click();
      await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') });
      // The button to remove the photo shows that the form has taken the file in; saving earlier
      // could leave it out.
      await button(page, 'Eliminar foto 1').waitFor();
      await button(page, 'Guardar').click();
      const signature = page.getByRole('dialog', { name: 'Firma del cliente' });
      await drawOn(signature.getByLabel('Firma del cliente'));
      await signature.getByRole('button', { name: 'Guardar' }).click();
      await page.getByText('Orden guardada correctamente').waitFor();
      await button(page, 'Aceptar').click();
      expect(repair()).toMatchObject({ title: 'Pantalla quebrada', photos: [expect.any(String)], is_done: 0 });
      // Base64 of a PNG's first bytes begins like this, so the signature is stored as bare data
      // without a `data:` prefix.
      expect(repair()?.customer_sign).toMatch(/^iVBOR/);
      const photo = Buffer.from(shop.pictures.get(repair()?.photos[0] ?? '') ?? '', 'base64');
      // The photo is decoded as a JPEG, which has no transparency. One point gives four values,
      // red, green, blue and alpha; all at 255 means that the transparent PNG was laid on white,
      // not on black.
      expect([...decode(photo).data]).toEqual([255, 255, 255, 255]);

      await button(page, 'Opciones de Pantalla quebrada').click();
      await page.getByText('Ver Tareas').click();
      await page.getByText('No hay items que mostrar').waitFor();
      await button(page, 'Agregar').click();
      await button(page, 'Cambio de pantalla de celular').click();
      await page.getByRole('checkbox', { name: 'Cambio de pantalla de celular: finalizado' }).click();
      // The price must have reached the total before the order is saved, since the sale further
      // down expects the same amount.
      await page.getByText('Total: ₡ 15,000.00').last().waitFor();
      await button(page, 'Guardar').click();
      await button(page, 'Finalizar').click();
      await button(page, 'Aceptar').click();
      await page.getByText('Finalizada').first().waitFor();
      await button(page, 'Atras').click();

      await openSale(page);
      await tab('Reparaciones');
      await button(page, `Orden No.${repair()?.id}`).click();
      await expect.poll(() => page.getByTestId('cart-total').innerText()).toBe('₡ 15,000.00');
      await button(page, 'Facturar').click();
      await page.getByRole('dialog', { name: 'Facturación' }).getByRole('button', { name: 'Facturar' }).first().click();
      await page.getByRole('dialog', { name: 'Facturar' }).getByRole('button', { name: 'Facturar' }).click();
      await button(page, 'Finalizar').click();
      expect(shop.sales.at(-1)).toMatchObject({ total: 15_000, client_name: 'Carlos Rojas Quesada' });
      // A billed order has to leave the open documents.
      expect(shop.documents.some(({ id }) => id === repair()?.id)).toBe(false);
    },
    { edition: 5, viewport },
  );
}
