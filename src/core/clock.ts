/**
 * Milliseconds on a clock that nobody puts forward or back: for waits, pauses and "a moment ago". It begins anew with
 * the app, so it is never stored, and it may stand still while a phone sleeps: a date says how long ago that was.
 */
export const steadyTime = (): number => performance.now();
