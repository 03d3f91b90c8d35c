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

/** While the layer is open, no key reaches what lies behind it. Then whoever was typing there can go on. */
export function useCovering(layer: RefObject<View | null>, open: boolean): void {
  const [before] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    const part = layer.current as unknown as HTMLElement | null;
    if (!open || !part) return;
    layers.add(part);
    cover();
    return () => {
      layers.delete(part);
      cover();
      if (document.activeElement === document.body) before?.focus({ preventScroll: true });
    };
  }, [layer, open, before]);
}
