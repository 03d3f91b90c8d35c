/*
 * Runs an Agenda against a test back end and checks what its list, chosen day and toasts become
 * when answers are late, lost, dropped or empty. Before each case somebody signs in, a new agenda
 * loads and a row is marked as the last in sight. A case then changes the shop's appointments
 * directly or queues a trouble for a path, which has to happen before the request that should meet
 * it. The helpers read the agenda's rows afresh on each call, so they show the state after the
 * latest answer.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import type { Reservation } from '../../api/reservation';
import { addDays, weekOf } from '../../core/calendar';
import { router } from '../../core/router';
import { dialogs } from '../../platform/dialogs';
import { Agenda, type Row } from './Agenda';
import { stateOf } from './state';

/**
 * Answers carry numbers as texts while the shop keeps numbers. That is why company 2 is expected
 * as '2' and a pushed id of 99_002 is looked up as '99002'.
 */
const bench = testBackend(3, { numbersAsTexts: true });
const LIST = 'reservation/getReservations';
let agenda: Agenda;

/** From the chosen day on. */
const rows = () => agenda.rows?.filter(({ day }) => day >= agenda.date);
/**
 * Days without appointments have a row whose item is null; those rows drop out here.
 */
const appointments = () => agenda.rows?.flatMap(({ item }) => item ?? []) ?? [];
const waiting = () => appointments().find((item) => stateOf(item) === 'pending') as Reservation;
/**
 * Compares ids strictly, so the id must be a text as in the answers. Gives undefined when the
 * appointment isn't in the list.
 */
const stateNow = (id: unknown) => {
  const found = appointments().find((item) => item.id === id);
  return found && stateOf(found);
};
/**
 * Hands out the shop's own object, not a copy: changing it changes what the back end answers next.
 */
const stored = (id: unknown) => bench.shop.appointments.find((appointment) => appointment.id === Number(id));

beforeEach(async () => {
  await bench.signIn('gerencia@tarvelo.cr');
  agenda = new Agenda();
  await agenda.reload();
  // Five rows below the chosen day's first one. Agenda compares rows up to one past this mark to
  // decide whether a change is news, so the mark settles which insertions count as in sight.
  agenda.see((agenda.rows as Row[])[agenda.top + 5]);
});

it('keeps the chosen day and company whatever older answers say', async () => {
  const next = addDays(agenda.date, 9);
  // The delay is used up by the refresh that follows, so the answer for the old day comes after
  // the one for the new day. selectDay has raised the version by then, and the late answer is
  // dropped.
  bench.trouble.push({ path: LIST, delay: 60, times: 1 });
  const late = agenda.refresh();
  agenda.selectDay(next);
  await Promise.all([late, idle()]);
  expect([agenda.date, rows()?.[0]]).toEqual([next, expect.objectContaining({ day: next, first: true })]);
  expect(agenda.rows?.[0].day).toBe(addDays(next, -7));
  bench.trouble.push({ path: LIST, delay: 60, times: 1 });
  const other = agenda.refresh();
  // Takes a position among the companies, not an id: position 1 is the company with id '2'.
  agenda.selectCompany(1);
  await Promise.all([other, idle()]);
  expect(new Set(appointments().map(({ company_id }) => company_id))).toEqual(new Set(['2']));
});

it('never undoes a cancel or a confirmation with an older answer', async () => {
  const [first, second] = appointments().filter((item) => stateOf(item) === 'pending');
  const before = structuredClone(bench.shop.appointments);
  // Asked before the change is done, answered after it.
  bench.trouble.push({ path: LIST, delay: 80, times: 1 });
  const old = agenda.refresh();
  // cancel waits for its question to be answered, so 'Si' has to be pressed before the promise is
  // awaited; the other way round the test would hang.
  const cancelled = agenda.cancel(first);
  await vi.waitFor(() => press('Si'));
  await cancelled;
  const now = bench.shop.appointments;
  // While the old answer is awaited the shop holds the snapshot, in which the first appointment is
  // still pending. The present state returns afterwards, so that the confirmation works on it.
  bench.shop.appointments = before;
  await old;
  bench.shop.appointments = now;
  expect([stateNow(first.id), lastToast()]).toEqual(['cancelled', '¡Cita cancelada correctamente!']);
  await agenda.confirm(second);
  expect([stateNow(second.id), stored(second.id)?.is_confirm]).toEqual(['confirmed', 1]);
});

it('tells a refusal and leaves the list as it was', async () => {
  const { id } = waiting();
  // Only the shop learns of this; the agenda still lists the appointment as pending and has to
  // keep doing so after the refusal.
  Object.assign(stored(id) ?? {}, { is_active: 0 });
  await agenda.confirm({ id } as Reservation);
  expect([stateNow(id), lastToast()]).toEqual(['pending', '¡Error al confirmar la cita! / Intente nuevamente']);
});

it('takes what an earlier try without an answer has done for done', async () => {
  const reservation = waiting();
  // The first pass loses the answer to the deletion, the second gets one. By then the appointment
  // is cancelled already, and Agenda accepts that state in the returned items as success.
  for (const answer of ['lost', undefined] as const) {
    bench.trouble.push({ path: 'reservation/deleteReservation', answer, times: 1 });
    const cancelled = agenda.cancel(reservation);
    await vi.waitFor(() => press('Si'));
    await cancelled;
  }
  expect([stateNow(reservation.id), lastToast()]).toEqual(['cancelled', '¡Cita cancelada correctamente!']);
});

it('moves nothing in sight until somebody asks, but shows what became of it', async () => {
  const ids = () =>
    rows()
      ?.slice(0, 6)
      .map(({ item }) => item?.id);
  const before = ids();
  const { id } = waiting();
  const model = stored(id);
  if (!model) throw new Error('no appointment');
  model.is_confirm = 1;
  // At 06:00 it comes before the rows in sight and would push them down, so it waits as news. The
  // confirmation moves nothing and shows at once in its row.
  bench.shop.appointments.push({ ...model, id: 99_001, start_date: `${agenda.date} 06:00:00` });
  await agenda.refresh();
  expect([ids(), agenda.news, stateNow(id)]).toEqual([before, true, 'confirmed']);
  agenda.showNews();
  expect([Number(ids()?.[0]), agenda.news]).toEqual([99_001, false]);
  // Below the last row in sight it just appears.
  bench.shop.appointments.push({ ...model, id: 99_002, start_date: `${agenda.date} 22:00:00` });
  await agenda.refresh();
  expect([agenda.news, stateNow('99002')]).toEqual([false, 'confirmed']);
});

it('stays as it is when an answer has nothing of the chosen day, and takes a day without a list for a free one', async () => {
  const before = agenda.rows;
  bench.trouble.push({ path: LIST, answer: 'empty', times: 1 });
  await agenda.refresh();
  expect([agenda.rows, agenda.news]).toEqual([before, false]);
  const yesterday = addDays(agenda.date, -1);
  // A null list counts as an empty one, so the chosen day gets a single row without an item.
  // Yesterday's row stands above it and is left out by rows().
  const answer = { [yesterday]: null, [agenda.date]: null };
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(Response.json(answer));
  await agenda.reload();
  expect(rows()).toEqual([{ day: agenda.date, first: true, item: null }]);
  vi.restoreAllMocks();
});

it('shows what is known of a day on a dead line, and what there is by then as soon as somebody asks', async () => {
  const next = addDays(agenda.date, 2);
  bench.trouble.push({ path: LIST, answer: 'drop', times: 1 });
  agenda.selectDay(next);
  await idle();
  expect([agenda.rows?.[agenda.top].day, agenda.failed]).toEqual([next, false]);
  await agenda.refresh();
  // The rows kept from before begin seven days ahead of the old day, the fresh ones two days
  // later. The first row therefore differs, which makes it news.
  expect(agenda.news).toBe(true);
  agenda.showNews();
  expect([agenda.rows?.[agenda.top].day, agenda.rows?.[0].day]).toEqual([next, addDays(next, -7)]);
});

it('books on the chosen day, but never by itself on a past one', () => {
  const [yesterday, tomorrow] = [addDays(agenda.today, -1), addDays(agenda.today, 1)];
  // Reads the date from the inputs of the last scene opened. Without a day of its own, add takes
  // the later of today and the chosen day; a day passed to it is used even if past.
  const dayOfBooking = () => bench.moves.at(-1)?.[1]?.date;
  agenda.selectDay(tomorrow);
  agenda.add();
  expect(dayOfBooking()).toBe(tomorrow);
  agenda.selectDay(yesterday);
  agenda.add();
  expect(dayOfBooking()).toBe(agenda.today);
  agenda.add(yesterday);
  expect(dayOfBooking()).toBe(yesterday);
});

it('tells a free day from one that it knows nothing of', () => {
  const sunday = weekOf(addDays(agenda.date, 1))[6];
  // A day with an empty list counts 0, whereas one that the answer doesn't name, such as 60 days
  // ahead, gives null.
  expect([agenda.countOn(sunday), agenda.countOn(addDays(agenda.date, 60))]).toEqual([0, null]);
});

it('tells once that the line is down, and not over another scene', async () => {
  // One drop for each of the four refreshes: one behind another scene, one that is told, and two
  // that stay silent. A reload in between would allow another toast.
  bench.trouble.push({ path: LIST, answer: 'drop', times: 4 });
  const shows = vi.spyOn(router, 'shows').mockReturnValue(false);
  await agenda.refresh();
  expect(lastToast()).toBe('');
  shows.mockRestore();
  await agenda.refresh();
  expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');
  dialogs.hideAll();
  await agenda.refresh();
  await agenda.refresh();
  expect([lastToast(), appointments().length > 0]).toEqual(['', true]);
});

// The expected days follow UTC-6, whatever the device's zone: 03:30Z is 21:30 on the 23rd there,
// though Tokyo has the 24th, and 06:30Z is 00:30 on the 24th, though Honolulu still has the 23rd.
it.each([
  ['America/Costa_Rica', '2026-12-24T03:30:00Z', '2026-12-23'],
  ['Asia/Tokyo', '2026-12-24T03:30:00Z', '2026-12-23'],
  ['Pacific/Honolulu', '2026-12-24T06:30:00Z', '2026-12-24'],
])("opens on the practice's own day in %s", (zone, now, day) => {
  vi.stubEnv('TZ', zone);
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date'] });
  expect(new Agenda().date).toBe(day);
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

it('shows the new day in the morning, and whatever other day somebody was looking at', async () => {
  const { today } = agenda;
  const other = new Agenda();
  other.selectDay(addDays(today, 2));
  await idle();
  // Only Date is faked, so real timers go on running and the requests can finish. A day later the
  // first agenda, which showed today, moves along; the other keeps its chosen day.
  vi.useFakeTimers({ now: Date.now() + 24 * 60 * 60 * 1000, toFake: ['Date'] });
  await Promise.all([agenda.refresh(), other.refresh()]);
  vi.useRealTimers();
  const next = addDays(today, 1);
  expect([agenda.today, agenda.date, rows()?.[0].day]).toEqual([next, next, next]);
  expect([other.today, other.date]).toEqual([next, addDays(today, 2)]);
});
