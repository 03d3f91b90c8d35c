import { setClock } from './clock.mjs';

/** Tests live on a day of their own, whatever the day is outside. NOW=2027-01-31T23:30 tries them at another time. */
setClock(Date.parse(process.env.NOW ?? '2026-12-22T10:00-06:00') - Date.now());
