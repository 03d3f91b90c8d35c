let handlers: (() => boolean)[] = [];

function press(event: KeyboardEvent): void {
  // A key held down goes back once; one that ends the writing of a composed letter doesn't at all.
  if (event.key !== 'Escape' || event.repeat || event.isComposing) return;
  handlers.findLast((handler) => handler());
}

// Fields keep their keys for themselves.
globalThis.addEventListener?.('keydown', press, { capture: true });

/** A browser's back button is Escape: the handler that came last is asked first. Answers what ends the watch. */
export function watchBack(handler: () => boolean): () => void {
  const own = () => handler();
  handlers = [...handlers, own];
  return () => {
    handlers = handlers.filter((other) => other !== own);
  };
}
