import { sleep } from './dates';

/**
 * Does the work again and again with a pause in between, so that it never overlaps itself, until the answered
 * function is called. The work hears from `wanted` whether its answer still counts. Its failures end nothing.
 */
export function poll(pause: number, work: (wanted: () => boolean) => Promise<unknown>): () => void {
  let going = true;
  const wanted = () => going;
  const run = async () => {
    await sleep(pause);
    while (going) {
      await work(wanted).catch(() => undefined);
      await sleep(pause);
    }
  };
  void run();
  return () => {
    going = false;
  };
}
