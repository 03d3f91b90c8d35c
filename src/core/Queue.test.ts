/*
 * Checks when a queue sends and what, using requests that stay open until the test ends them.
 * `line` puts each body into `sent` and the way to settle it into `ends` at the same position, so
 * `end(1)` settles the second request that left.
 */
import { expect, it } from 'vitest';
import { Queue, queueOf } from './Queue';

/** Requests that end when the test says so. */
function line() {
  const sent: string[] = [];
  const ends: ((failed?: boolean) => void)[] = [];
  const send = (body: string) => {
    sent.push(body);
    return new Promise<string>((done, fail) => {
      ends.push((failed) => (failed ? fail(new Error(body)) : done(body)));
    });
  };
  return { sent, send, end: (position: number, failed?: boolean) => ends[position](failed) };
}

it('sends one after the other, what stands there when its turn comes, also after a failure', async () => {
  const { sent, send, end } = line();
  const order = { step: 1 };
  const queue = new Queue();
  const first = queue.add(() => send(`post ${order.step}`));
  const second = queue.add(() => send(`signature ${order.step}`));
  // Even the first work begins in a promise callback. Without this pause `sent` would still be
  // empty and `end(0)` would find nothing to settle.
  await Promise.resolve();
  order.step = 12;
  expect(sent).toEqual(['post 1']);
  end(0, true);
  await expect(first).rejects.toThrow('post 1');
  expect(sent).toEqual(['post 1', 'signature 12']);
  end(1);
  expect(await second).toBe('signature 12');
});

it('sends the newest state once for all who asked while it waited, and again for those who ask after it left', async () => {
  const { sent, send, end } = line();
  const order = { step: 1 };
  const post = queueOf('order 7').merged(() => send(`post ${order.step}`));
  const first = post();
  // Lets the first request leave. Otherwise it would still be waiting, the three calls below would
  // join it, and 'post 4' would be the only request.
  await Promise.resolve();
  const asked = [2, 3, 4].map((step) => {
    order.step = step;
    return post();
  });
  end(0);
  expect(await first).toBe('post 1');
  // The next turn hangs on a caught copy of the first, which settles just after `first` itself, so
  // it needs one more round.
  await Promise.resolve();
  expect(sent).toEqual(['post 1', 'post 4']);
  end(1);
  expect(await Promise.all(asked)).toEqual(['post 4', 'post 4', 'post 4']);
  expect(queueOf('order 7')).toBe(queueOf('order 7'));
  expect(queueOf('order 7')).not.toBe(queueOf('order 8'));
});

it('reads after all changes, also those that began while it waited, and again when one began since', async () => {
  const { sent, send, end } = line();
  const queue = new Queue();
  // A timer fires only after the pending promise callbacks, so every request that can leave has
  // left by then.
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  const steps: [() => unknown, sent: string[]][] = [
    [() => queue.beside(() => send('touch 1')), ['touch 1']],
    [() => queue.beside(() => send('touch 2')), ['touch 1', 'touch 2']],
    [() => end(0), ['touch 1', 'touch 2']],
    [() => end(1), ['touch 1', 'touch 2', 'list']],
    [() => queue.beside(() => send('touch 3')), ['touch 1', 'touch 2', 'list', 'touch 3']],
    [() => end(2), ['touch 1', 'touch 2', 'list', 'touch 3']],
    [() => end(3), ['touch 1', 'touch 2', 'list', 'touch 3', 'list']],
  ];
  let read: Promise<string> | undefined;
  for (const [step, expected] of steps) {
    void step();
    // The read starts once, with 'touch 1' under way. Its own requests are numbers 2 and 4: the
    // answer to number 2 is dropped because 'touch 3' began before it came.
    read ??= queue.read(() => send('list'));
    await settle();
    expect(sent).toEqual(expected);
  }
  end(4);
  expect(await read).toBe('list');
});
