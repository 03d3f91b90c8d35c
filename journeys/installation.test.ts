/*
 * Records an installation with seven photos while the connection fails in two ways, and saves it
 * three times. The first attempt is made offline, the second ends in a connection error although
 * the page is online again, and the third succeeds. The form must keep its contents throughout,
 * and the back end must end up with a single order.
 */
import { expect } from 'vitest';
import { button, signIn } from './browser';
import { journey } from './journey';

const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

journey('a technician records an installation where the signal comes and goes', async (page, { shop, trouble }) => {
  const choose = async (field: string, option: string) => {
    await page.getByRole('combobox', { name: field }).click();
    // Without `exact`, "0" would also match any option that merely contains a zero.
    await page.getByRole('list', { name: field }).getByText(option, { exact: true }).click();
  };
  const photograph = async (place: number) => {
    await page
      .getByRole('button', { name: /Foto \d/ })
      .nth(place)
      .click();
    const chooser = page.waitForEvent('filechooser');
    await button(page, 'Cámara').click();
    await (await chooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from(PIXEL, 'base64') });
    // The next photo may start only when this one has been dealt with.
    await page.getByText('Obteniendo datos').waitFor({ state: 'hidden' });
  };
  const told = async (text: string) => {
    await page.getByRole('alertdialog').getByText(text).waitFor();
    await button(page, 'Aceptar').click();
  };

  await signIn(page, 'instalaciones@tarvelo.cr', 'instalaciones123');
  await button(page, 'Detalles').first().waitFor();
  await button(page, 'Agregar').click();
  await page.getByLabel('Número de orden').fill('OT-77001');
  await page.getByLabel('Cédula del cliente').fill('104560789');
  await choose('Tipo de orden', 'Instalación');
  await choose('Cantidad de STB', '0');
  // From here on the form is filled in offline, so the packages must have been loaded before.
  await page.context().setOffline(true);
  await button(page, 'Paquete').click();
  await page.getByText('Internet Hogar 25 Mbps').click();
  await page.getByLabel('IMEI INTERNET: IMEI').fill('356789104523871');
  await page.getByLabel('IMEI INTERNET: Sim internet').fill('8950603112204');
  // The first place of each category.
  for (const place of [0, 4, 8, 9, 10, 14, 15]) await photograph(place);
  await button(page, 'Guardar').click();
  await told('¡Error de conexión!');

  await page.context().setOffline(false);
  trouble.push({ path: 'pos_apiMerontel/public/api/addOrder', answer: 'lost', times: 1 });
  await button(page, 'Guardar').click();
  await told('¡Error de conexión!');
  await button(page, 'Guardar').click();
  await told('¡Orden guardada con éxito!');
  await page.getByText('OT-77001', { exact: true }).waitFor();
  // The filter keeps duplicates, so a repeated save that stored the order twice would fail on the
  // length.
  expect(shop.installations.filter(({ order_number }) => order_number === 'OT-77001')).toMatchObject([
    { package_name: 'Internet Hogar 25 Mbps', photos: Array.from({ length: 7 }, () => expect.anything()) },
  ]);
});
