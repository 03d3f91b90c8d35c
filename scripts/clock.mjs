/** Sets the clock ahead, or back, by so many milliseconds; it runs on from there. */
export function setClock(ahead) {
  const Outside = Date;
  const now = () => Outside.now() + ahead;
  globalThis.Date = class extends Outside {
    static now = now;

    constructor(...given) {
      super(...(given.length ? given : [now()]));
    }
  };
}
