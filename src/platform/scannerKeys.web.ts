import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';

/** Milliseconds between two keys of a hand scanner, at most. Few people type as fast, and none a whole code. */
const PAUSE = 50;
/** Where nothing is being typed in, keys can only be those of a scanner, a slow one too. */
const LONG_PAUSE = 250;

const fieldOf = ({ target }: Event): HTMLInputElement | HTMLTextAreaElement | null =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : null;

/** As if it had been typed: the app hears of it. */
function setText(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  const { prototype } = field instanceof HTMLInputElement ? HTMLInputElement : HTMLTextAreaElement;
  Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(field, text);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/**
 * A hand scanner types its code and ends with Enter or Tab. While the caller's scene is the visible one, that key presses
 * no button; while it is listening, it hears the code, and a field that the keys went into gets back what it held. While
 * it is not, a field for texts may be meant to have the code; otherwise `onMissed` is told.
 */
export function useScannerKeys(
  onRead: (code: string) => void,
  listening: () => boolean,
  onMissed: () => void = () => undefined,
): void {
  const scene = useContext(NavigationContext);
  const latest = useRef({ onRead, listening, onMissed });
  latest.current = { onRead, listening, onMissed };
  useEffect(() => {
    let code = '';
    let last = 0;
    let before = '';
    const hear = (event: KeyboardEvent) => {
      if (event.ctrlKey || event.altKey || event.metaKey || scene?.isFocused() === false) return;
      const field = fieldOf(event);
      if (event.timeStamp - last > (field ? PAUSE : LONG_PAUSE)) code = '';
      last = event.timeStamp;
      if (event.key.length === 1) {
        if (code === '') before = field?.value ?? '';
        code += event.key;
        // Otherwise a blank would press the button that was touched last.
        if (!field && code.length > 1) take(event);
        return;
      }
      if (event.key !== 'Enter' && event.key !== 'Tab') return;
      const scanned = code.trim();
      code = '';
      const isCode = field ? scanned.length > 3 && /\d/.test(scanned) : scanned.length > 1;
      const { onRead: read, listening: listens, onMissed: missed } = latest.current;
      if (!isCode || (field && field.inputMode !== 'decimal' && !listens())) return;
      take(event);
      if (field) setText(field, before);
      if (listens()) read(scanned);
      else missed();
    };
    addEventListener('keydown', hear, { capture: true });
    return () => removeEventListener('keydown', hear, { capture: true });
  }, [scene]);
}

function take(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
