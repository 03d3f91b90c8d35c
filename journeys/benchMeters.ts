import { startBackend } from '../backend/server';
import { downloadSubscribers, openOnDisk, signIn } from './browser';
import { quantile, slowDown, stopwatch, sweepMemory } from './measure';

const SUBSCRIBERS = 10_000;
const HOUSES = 20;

/**
 * Milliseconds between two keys. After a longer rest a processor has forgotten the browser's own work too: at a sixth of
 * its speed a letter in an empty page then takes 40 ms.
 */
const TYPING = 130;

/** A large water utility on a cheap phone: finding a subscriber by number or name, and saving a reading. */
export async function benchMeters(tell: (name: string, value: number, unit: string) => void) {
  const backend = await startBackend({ edition: 12, app: 'dist', subscribers: SUBSCRIBERS });
  const page = await openOnDisk(backend.url);
  await signIn(page);
  await downloadSubscribers(page);

  const time = await stopwatch(page);
  await sweepMemory(page);
  const fullSpeed = await slowDown(page, 6);
  const enter = async () => (await time('[data-testid="subscriber"]', () => page.keyboard.press('Enter'))).painted;
  const numbers: number[] = [];
  const saves: number[] = [];
  await page.getByPlaceholder('Número de medidor').click();
  const houses = backend.shop.water.subscribers.filter((one) => one.mether_cubic_actuality).slice(0, HOUSES);
  for (const { meter_number, mether_cubic_actuality } of houses) {
    // Where the cursor is by itself.
    await page.keyboard.type(meter_number ?? '', { delay: TYPING });
    numbers.push(await enter());
    // People look at the meter first.
    await page.waitForTimeout(300);
    await page.keyboard.type(String(Number(mether_cubic_actuality) + 20), { delay: TYPING });
    saves.push(await enter());
    await page.waitForTimeout(300);
  }

  await page.getByRole('tab', { name: 'REGISTROS PENDIENTES' }).click();
  await page.getByPlaceholder('Buscar...').click();
  const names: number[] = [];
  // Each is rare enough to leave other names than before.
  for (const key of 'kzqvj'.repeat(8)) {
    names.push((await time('[data-testid="houses"]', () => page.keyboard.press(key))).painted);
    await page.waitForTimeout(TYPING);
    await page.keyboard.press('Backspace');
    await page.waitForTimeout(TYPING);
  }
  await fullSpeed();
  tell('meter_find_slow', Math.max(quantile(numbers, 0.5), quantile(names, 0.5)), 'ms');
  tell('meter_save_slow', quantile(saves, 0.5), 'ms');
  await page.context().close();
  await backend.close();
}
