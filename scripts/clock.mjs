/** The rules live on a day of their own, whatever the day is outside. NOW=2027-01-31T23:30 tries them at another time. */
const Outside = Date;
const ahead = Outside.parse(process.env.NOW ?? '2026-12-22T10:00-06:00') - Outside.now();
const now = () => Outside.now() + ahead;

globalThis.Date = class extends Outside {
  static now = now;

  constructor(...given) {
    super(...(given.length ? given : [now()]));
  }
};
