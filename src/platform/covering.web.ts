import { type RefObject, useEffect, useState } from 'react';
import type { View } from 'react-native';

const layers = new Set<HTMLElement>();
let behind = new Set<HTMLElement>();
let changes: MutationObserver | undefined;

/** Everything that was drawn before an open layer lies behind it, also what comes there later. */
function cover(): void {
  changes ??= new MutationObserver(cover);
  changes.disconnect();
  const covered = new Set<HTMLElement>();
  for (const layer of layers) {
    for (let part = layer; part.parentElement && part !== document.body; part = part.parentElement) {
      changes.observe(part.parentElement, { childList: true });
      for (const other of part.parentElement.children) {
        if (other === part) break;
        covered.add(other as HTMLElement);
      }
    }
  }
  for (const part of behind) if (!covered.has(part)) part.inert = false;
  for (const part of covered) part.inert = true;
  behind = covered;
}

/** A button that is switched off while it works is no longer the active one, but still the one that was pressed. */
let pressed: HTMLElement | undefined;
globalThis.addEventListener?.('focusin', ({ target }) => {
  pressed = target as HTMLElement;
});

const isNowhere = () => !document.activeElement || document.activeElement === document.body;

/** Whoever goes through a page by its keys goes on where he was, and not at its top. */
export function resumeFocus(at: unknown): void {
  const element = at as HTMLElement | undefined;
  // Nobody wants a phone's keyboard back because a page has closed.
  const field = element?.matches('input, textarea') && matchMedia('(pointer: coarse)').matches;
  if (isNowhere() && element?.isConnected && !field) element.focus({ preventScroll: true });
}

/** What was pressed to open a layer counts as active until the next picture, although it lies behind by then. */
const isBehind = () => isNowhere() || !!document.activeElement?.closest('[inert]');

const NAMED = '[role="dialog"], [role="alertdialog"], [role="list"], [role="navigation"]';

/** A screen reader goes on in the window, and says what it is. */
function enter(layer: HTMLElement): void {
  const named = layer.querySelector<HTMLElement>(NAMED) ?? layer;
  named.tabIndex = -1;
  named.style.outline = 'none';
  named.focus({ preventScroll: true });
}

/**
 * While the layer is open, no key reaches what lies behind it. Then whoever was typing there can go on. One with nothing
 * to press isn't entered: the window that follows it leads back to what was pressed before both.
 */
export function useCovering(layer: RefObject<View | null>, open: boolean, enters = true): void {
  const [before] = useState(() => (isNowhere() ? pressed : (document.activeElement as HTMLElement)));
  useEffect(() => {
    const part = layer.current as unknown as HTMLElement | null;
    if (!open || !part) return;
    layers.add(part);
    cover();
    if (enters && isBehind()) enter(part);
    return () => {
      layers.delete(part);
      cover();
      if (isNowhere() || part.contains(document.activeElement)) before?.focus({ preventScroll: true });
    };
  }, [layer, open, enters, before]);
}
