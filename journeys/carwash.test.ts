/*
 * Follows a car wash in two journeys. The first takes a known car from reception through
 * signature, a changed plate and the workshop's orders to a paid and printed receipt, once per
 * screen size. The second builds a package with a vehicle style and a taxed sub-service. Both work
 * through the screens as people do and then look into `shop`, the back end's own data, to see what
 * was really stored.
 */
import { expect } from 'vitest';
import { button, drawOn, openSale, PHONE, signIn, TABLET } from './browser';
import { journey } from './journey';

// One journey for each size, with the size in its name, so that a failure tells which layout
// broke.
for (const [size, viewport] of Object.entries({ phone: PHONE, tablet: TABLET })) {
  journey(
    `a car that was here before is washed, from its plate to the receipt, on a ${size}`,
    async (page, { shop }) => {
      // The plate is typed later, and the style is picked by its name, so both must come from the
      // same stored vehicle.
      const { plaque, style_name } = shop.garage.vehicles[4];
      // Counts what a finger has to press during the reception. Typing, the Enter key and the
      // signature are left out.
      let taps = 0;
      const tap = async (name: string) => {
        taps += 1;
        await button(page, name).click();
      };
      await signIn(page);
      await button(page, 'Menu').click();
      await button(page, 'Lavacar').click();
      await button(page, 'Recepción de lavacar').click();

      await tap('Agregar');
      await page.getByPlaceholder('Placa').fill(plaque ?? '');
      await page.keyboard.press('Enter');
      await tap(style_name ?? '');
      taps += 1;
      await page.getByRole('checkbox', { name: 'Lavado completo' }).click();
      // The second tap of an impatient finger must not authorise a car that nobody has signed for.
      taps += 1;
      // Counted as one tap although it presses twice, since the second press should have no
      // effect.
      await button(page, 'Siguiente').dblclick();
      await drawOn(page.getByLabel('Firme aquí'));
      await tap('Autorizar recepción');
      await button(page, 'Finalizar').waitFor();
      // Agregar, the style, the checkbox, Siguiente and Autorizar recepción make five. A step
      // added to the reception fails here even when everything still works.
      expect(taps).toBe(5);

      // The newest order is the one just authorised. Its number finds the car again below, in the
      // list and at the register.
      const order = shop.garage.orders.at(-1);
      expect(order).toMatchObject({ current_step: 12, vehicle: { plaque } });
      expect(order?.client_signature_photo).toMatch(/signature/);
      await button(page, 'Encerado').getByText('Total: 5,650.00').waitFor();

      // One more car is washed meanwhile; this one is found by its plate.
      await button(page, 'Atras').click();
      await page.getByPlaceholder('Buscar...').fill(plaque ?? '');
      const card = page.getByRole('button', { name: new RegExp(`^No. ${order?.order_number} ${plaque}`) });
      await card.getByText('16,102.50').waitFor();
      await card.click();
      await button(page, `Placa: ${plaque}`).click();
      // The order gets another plate here, so from now on it can no longer be told by the `plaque`
      // read at the start.
      await page.getByPlaceholder('Placa').fill('LVC-777');
      await button(page, 'Atras').click();
      // The car has been here before.
      await button(page, 'Cambiar').click();
      await page.getByText('| Placa LVC-777').waitFor();
      await button(page, 'Finalizar').click();
      await button(page, 'Agregar').waitFor();
      await button(page, 'Atras').click();

      await openSale(page);
      await page.getByRole('tab', { name: 'Ordenes de taller' }).click();
      await button(page, `Orden No.${order?.order_number}`).click();
      // Asked again until it fits, because the total may still change after the order has been
      // tapped. It must equal the amount that the car's card showed in the list.
      await expect.poll(() => page.getByTestId('cart-total').innerText()).toBe('₡ 16,102.50');
      await button(page, 'Facturar').click();
      // Buttons named Facturar stand in more than one place, so each step looks inside its own
      // dialog: first the checkout, then the one that follows it.
      await page.getByRole('dialog', { name: 'Facturación' }).getByRole('button', { name: 'Facturar' }).first().click();
      await page.getByRole('dialog', { name: 'Facturar' }).getByRole('button', { name: 'Facturar' }).click();
      await button(page, 'Imprimir').click();
      await page
        .getByRole('dialog', { name: 'Impresión' })
        .getByText(/^Total:\s+¢16,102.50$/)
        .waitFor();
      await button(page, 'Cerrar').click();
      await button(page, 'Finalizar').click();
      // The sale must reach the back end with the same amount as the cart and the receipt,
      // 16,102.50.
      expect(shop.sales.at(-1)).toMatchObject({ total: 16_102.5 });
    },
    { edition: 16, viewport },
  );
}

journey(
  'an owner adds a package to the menu, with its vehicles, taxes and prices',
  async (page, { shop }) => {
    await signIn(page);
    await button(page, 'Menu').click();
    await button(page, 'Lavacar').click();
    await button(page, 'Paquetes de lavacar').click();
    await button(page, 'Agregar').click();
    const name = page.getByPlaceholder('Nombre del servicio');
    // It stands in the header too, where a long word leaves the buttons their room.
    await name.fill('Lavadoenceradoyaspiradocompletísimo');
    // The button's right edge, its left edge plus its width, has to stay within the 390 pixels of
    // a phone. A long name that pushed it out would fail here.
    const { x, width } = (await button(page, 'Guardar').boundingBox()) ?? { x: PHONE.width, width: 0 };
    expect(x + width).toBeLessThanOrEqual(PHONE.width);
    await name.fill('Lavado express');

    await button(page, 'Agregar estilos').click();
    await page.getByRole('checkbox', { name: 'Sedán' }).click();
    await button(page, 'Guardar').click();
    await page.getByText('Sedán', { exact: true }).waitFor();

    await button(page, 'Agregar sub-servicio').click();
    await page.getByPlaceholder('Nombre', { exact: true }).fill('Espuma');
    await button(page, 'Agregar precio').click();
    await page.getByLabel('Precio', { exact: true }).fill('1000');
    await page.getByText('Aplicar Impuestos').click();
    await page.getByRole('combobox', { name: 'Impuesto' }).click();
    await page.getByText('Impuesto al Valor Agregado').click();
    await page.getByRole('combobox', { name: 'Tarifa' }).click();
    await page.getByText('Tarifa general 13 %').click();
    // The price of 1,000 and 13 % of tax, which is 130, make 1,130.00. The field is asked
    // repeatedly, as it is worked out after the rate is chosen.
    await expect.poll(() => page.getByLabel('Total', { exact: true }).inputValue()).toBe('1130.00');
    await button(page, 'Guardar').click();
    await page.getByText('1,130.00').waitFor();
    // The Guardar before this one keeps the sub-service; this one stores the whole package, which
    // then shows up in the list.
    await button(page, 'Guardar').click();
    await button(page, 'Paquete: Lavado express').waitFor();

    // The empty object lets a missing package fail in the comparison below, with both values
    // shown, and not as an error while reading it.
    const { styles, items } = shop.garage.services.at(-1) ?? {};
    expect([styles, items?.map(({ name }) => name)]).toEqual([[1], ['Espuma']]);
  },
  { edition: 16 },
);
