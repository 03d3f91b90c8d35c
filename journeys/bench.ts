import { startBackend } from '../backend/server';
import { launch, openApp } from './browser';
import { quantile } from './measure';

const tell = (name: string, value: number, unit: string) => console.log(name, value.toFixed(1), unit);

const backend = await startBackend({ app: 'dist' });
const browser = await launch();

/** Text on the first screen, from a browser that has never seen the app. */
async function firstPaint(): Promise<number> {
  const page = await openApp(browser, backend.url);
  const time = await page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const observer = new PerformanceObserver((list) => {
          const paint = list.getEntriesByName('first-contentful-paint')[0];
          if (paint) resolve(paint.startTime);
        });
        observer.observe({ type: 'paint', buffered: true });
      }),
  );
  await page.context().close();
  return time;
}

const paints: number[] = [];
while (paints.length < 11) paints.push(await firstPaint());
tell('first_paint', quantile(paints, 0.5), 'ms');

await browser.close();
await backend.close();
