import type { Page } from 'playwright-core';

/** Milliseconds between two pictures of a usual display. */
const FRAME = 1000 / 60;

/** What one tap or keystroke cost, in milliseconds: until its result was painted, and the scripts run for it. */
export interface Cost {
  painted: number;
  script: number;
}

/**
 * Gives a function that makes one tap or keystroke and times it until another text (or value) is painted at `selector`.
 *
 * The clock starts at the event's own time stamp, so that waiting for a busy page counts. It stops in the first task
 * after the frame that holds the change: by then the browser has laid it out and painted it. The usual second
 * animation frame would add the idle wait for the display's next picture, which nobody sees.
 */
export async function stopwatch(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const scriptTime = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN);
  };
  return async (selector: string, act: () => Promise<void>): Promise<Cost> => {
    const watch = await page.evaluateHandle(watchPaint, selector);
    const before = await scriptTime();
    await act();
    const painted = await watch.evaluate(({ painted }) => painted);
    return { painted, script: (await scriptTime()) - before };
  };
}

/** Runs in the page. The promise stands in a record, so that the caller can act before it is kept. */
function watchPaint(selector: string): { painted: Promise<number> } {
  const shown = () => {
    const place = document.querySelector(selector);
    return place instanceof HTMLInputElement ? place.value : place?.textContent;
  };
  const before = shown();
  let start = 0;
  const begin = (event: Event) => {
    start ||= event.timeStamp;
  };
  addEventListener('pointerup', begin, { capture: true, once: true });
  addEventListener('keydown', begin, { capture: true, once: true });
  const painted = new Promise<number>((resolve, reject) => {
    setTimeout(() => reject(new Error(`nothing has changed at ${selector}`)), 60_000);
    const look = () => {
      if (!start || shown() === before) return;
      observer.disconnect();
      removeEventListener('input', look);
      requestAnimationFrame(() => {
        // Usual tasks wait until the browser has nothing to draw for a while, and would count what follows the picture.
        void scheduler.postTask(() => resolve(performance.now() - start), { priority: 'user-blocking' });
      });
    };
    const observer = new MutationObserver(look);
    observer.observe(document, { subtree: true, childList: true, characterData: true });
    addEventListener('input', look);
  });
  return { painted };
}

/** Milliseconds from the start of loading until the page shows its first text or picture. */
export const firstPaint = (page: Page): Promise<number> =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const observer = new PerformanceObserver((list) => {
          const paint = list.getEntriesByName('first-contentful-paint')[0];
          if (paint) resolve(paint.startTime);
        });
        observer.observe({ type: 'paint', buffered: true });
      }),
  );

/** The page gets a processor so many times slower: 6 stands for a cheap tablet. */
export async function slowDown(page: Page, rate: number): Promise<() => Promise<void>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate });
  return () => session.detach();
}

/** Otherwise the browser does it whenever it likes, in the middle of what is measured. */
export async function sweepMemory(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  await session.detach();
}

/** Pictures that the page was too busy to draw while it was left alone for some milliseconds. */
export const droppedFrames = (page: Page, duration: number): Promise<number> =>
  page.evaluate(
    ([duration, frame]) =>
      new Promise<number>((resolve) => {
        let dropped = 0;
        const begin = performance.now();
        let last = begin;
        const next = (now: number) => {
          dropped += Math.max(0, Math.round((now - last) / frame) - 1);
          last = now;
          if (now - begin < duration) requestAnimationFrame(next);
          else resolve(dropped);
        };
        requestAnimationFrame(next);
      }),
    [duration, FRAME],
  );

/** The value that this share of all values does not exceed; 0.5 gives the median. */
export const quantile = (values: number[], share: number): number =>
  values.toSorted((one, other) => one - other)[Math.ceil(values.length * share) - 1];
