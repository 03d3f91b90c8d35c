import bell from './sounds/bell.wav';
import scan from './sounds/scan.wav';

/** Starts a sound and waits for nothing; a browser that refuses it stays silent. */
function play(source: number | string): void {
  if (typeof Audio === 'undefined') return;
  new Audio(String(source)).play().catch(() => undefined);
}

export const sounds = {
  scan: () => play(scan),
  /** The kitchen has something new. */
  bell: () => play(bell),
};
