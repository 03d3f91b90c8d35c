import { type RefObject, useEffect } from 'react';
import { AccessibilityInfo, type View } from 'react-native';
import { isAndroid } from './device';

/** A drawn part as React Native knows it; its types leave out the way to its neighbours. */
interface Part {
  readonly parentElement: Part | null;
  readonly children: Iterable<Part>;
  setNativeProps(props: { importantForAccessibility: 'auto' | 'no-hide-descendants' }): void;
}

const layers = new Set<Part>();
let behind = new Set<Part>();
let read = false;

/** For whoever has the screen read aloud, all that was drawn before an open layer is not there. */
function cover(): void {
  const covered = new Set<Part>();
  for (const layer of read ? layers : []) {
    for (let part = layer; part.parentElement; part = part.parentElement) {
      for (const other of part.parentElement.children) {
        if (other === part) break;
        covered.add(other);
      }
    }
  }
  for (const part of behind) if (!covered.has(part)) part.setNativeProps({ importantForAccessibility: 'auto' });
  for (const part of covered) part.setNativeProps({ importantForAccessibility: 'no-hide-descendants' });
  behind = covered;
}

function follow(reads: boolean): void {
  read = reads;
  cover();
}

// An iPhone is told by the layer itself.
if (isAndroid) {
  AccessibilityInfo.addEventListener('screenReaderChanged', follow);
  AccessibilityInfo.isScreenReaderEnabled().then(follow, () => undefined);
}

/** While the layer is open, no screen reader reaches what lies behind it. */
export function useCovering(layer: RefObject<View | null>, open: boolean, _enters = true): void {
  useEffect(() => {
    const part = layer.current as unknown as Part | null;
    if (!open || !part || !isAndroid) return;
    layers.add(part);
    cover();
    return () => {
      layers.delete(part);
      cover();
    };
  }, [layer, open]);
}

/** Only browsers are gone through by keys. */
export const resumeFocus = (_at: unknown): void => undefined;
