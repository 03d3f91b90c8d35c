/*
 * Types meter numbers and readings as one stream of keys, uploads them, and compares what reached
 * the back end with what was typed.
 */
import { expect } from 'vitest';
import { button, downloadSubscribers, signIn } from './browser';
import { journey } from './journey';

journey(
  'meters are read without a pause between two houses, and no digit is lost or lands in another field',
  async (page, { shop }) => {
    await signIn(page);
    await downloadSubscribers(page);

    const houses = shop.water.subscribers.filter((one) => one.mether_cubic_actuality && !one.is_removed).slice(0, 8);
    // Twelve is added to the stored figure, so 340 gives 352. Flattened and joined, number and
    // reading each end with Enter.
    const typed = houses.map((one) => [one.meter_number, Number(one.mether_cubic_actuality) + 12]);
    await page.getByPlaceholder('Número de medidor').click();
    await page.keyboard.type(`${typed.flat().join('\n')}\n`, { delay: 60 });
    await page.getByText('(8 sin enviar)').waitFor();
    await button(page, 'Sincronizar').click();
    await button(page, 'Actualizar lecturas').click();
    await page.getByText('Actualizado!').waitFor();
    const arrived = shop.water.readings.map(({ subscriber, measure }) => [subscriber.meter_number, measure]);
    // Sorting both sides leaves the order of arrival out of the comparison.
    expect(arrived.sort()).toEqual(typed.sort());
  },
  { edition: 12 },
);
