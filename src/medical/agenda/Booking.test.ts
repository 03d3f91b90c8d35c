/*
 * Drives the appointment form as a user would, through its setters and save, against a backend
 * kept in memory, and checks the resulting start and end, the stored appointments and the requests
 * sent. Before each test the test day is cleared and a fresh booking opened on it, which the tests
 * share through module variables. A save that waits for an answer is started without awaiting it,
 * the button is pressed once it is there, and only then is the save awaited.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { idle, lastToast, press, testBackend } from '../../../backend/testing';
import { addQuickCustomer } from '../../api/customer';
import { getMedicalFiles } from '../../api/medical';
import type { Product } from '../../api/pos';
import { getReservations, type Reservation } from '../../api/reservation';
import { dialogs } from '../../platform/dialogs';
import { Booking } from './Booking';

const bench = testBackend(3);
const DAY = '2027-03-14';
const PATH = 'reservation/addReservation';
let booking: Booking;
let service: Product;

const times = () => [booking.form.values.start, booking.form.values.end];
/**
 * A fresh copy each time, without a phone, so the notice has no number of its own to send to.
 */
const client = () => ({ ...bench.shop.customers[4], phone: '' });
const saves = () => bench.requests.filter(({ path }) => path === PATH).map(({ body }) => body);
const made = () => bench.shop.appointments.filter(({ start_date }) => start_date.startsWith(DAY));

beforeEach(async () => {
  await bench.signIn('gerencia@tarvelo.cr');
  // The helper made() and the lookups of the first row on DAY count on nothing else being booked
  // there.
  bench.shop.appointments = bench.shop.appointments.filter(({ start_date }) => !start_date.startsWith(DAY));
  booking = new Booking({ company_index: 0, date: DAY, reservation: null });
  // A fixed half hour makes the expected ends computable, whatever duration the shop's own service
  // has.
  service = { ...bench.shop.products.filter(({ is_service }) => is_service)[0], duration_time: '00:30:00' };
});
// Without this the last stubbed TZ would stay in force for the tests that follow.
afterEach(() => vi.unstubAllEnvs());

// On this day clocks jump from two to three in New York, and nowhere in Costa Rica.
it.each(['America/Costa_Rica', 'America/New_York', 'Asia/Tokyo'])('ends when the services are done, in %s', (zone) => {
  vi.stubEnv('TZ', zone);
  booking.setStartTime('01:30:00');
  // With no services, a new start time leaves the end alone, even where it now lies before the
  // start.
  expect(times()).toEqual([`${DAY} 01:30:00`, `${DAY} 00:00:00`]);
  booking.selectService(service);
  booking.selectService(service);
  booking.selectService({ ...service, id: 7, duration_time: '' });
  // Two times 30 minutes, and nothing for the empty duration: 01:30 becomes 02:30. That hour does
  // not exist in New York on this day, so the sum must not pass through local time.
  expect(times()[1]).toBe(`${DAY} 02:30:00`);
  booking.setEndTime('05:00:00');
  expect(times()[1]).toBe(`${DAY} 05:00:00`);
  // With services booked, a new start drops the end chosen by hand: 23:30 plus 60 minutes is 00:30
  // on the next day.
  booking.setStartTime('23:30:00');
  expect(times()[1]).toBe('2027-03-15 00:30:00');
  booking.setStartDay('2027-03-20');
  expect(times()[1]).toBe('2027-03-21 00:30:00');
  // Lines are matched by identity, so they must come from the form itself. Once the last is gone
  // the services take 0 minutes and the end equals the start.
  for (const line of booking.form.values.services) booking.removeService(line);
  expect(times()).toEqual(['2027-03-20 23:30:00', '2027-03-20 23:30:00']);
});

// From the 14th at 10:00 to the 15th at 09:00 is 23 hours, so from 28 February the end falls on 1
// March. Moving later keeps no duration: 4 March is past the end's day, so the end only takes that
// day and keeps 09:00, before the start.
it('lasts as long as before on an earlier day', () => {
  booking.setStartTime('10:00:00');
  booking.setEndDay('2027-03-15');
  booking.setEndTime('09:00:00');
  booking.setStartDay('2027-02-28');
  expect(times()).toEqual(['2027-02-28 10:00:00', '2027-03-01 09:00:00']);
  booking.setStartDay('2027-03-04');
  expect(times()).toEqual(['2027-03-04 10:00:00', '2027-03-04 09:00:00']);
});

// An end moved before the start is taken as chosen first, and the start may then follow without
// dragging it along. It is pushed only when the start's day passes it, as in the third row, where
// the 12th becomes the 13th.
it.each([
  [DAY, '2027-03-12', '2027-03-10', '2027-03-12'],
  [DAY, '2027-03-12', '2027-03-12', '2027-03-12'],
  [DAY, '2027-03-12', '2027-03-13', '2027-03-13'],
  ['2027-03-16', DAY, '2027-03-12', DAY],
])('an end that was moved from %s to %s first, and then the start to %s, is on %s', (before, earlier, day, last) => {
  // With 12:00 and 11:00 the end precedes the start even on the same day, so the last row counts
  // as chosen first too. Keeping the duration of minus one hour would put its end on the 12th
  // instead of the 14th.
  booking.setStartTime('12:00:00');
  booking.setEndTime('11:00:00');
  booking.setEndDay(before);
  booking.setEndDay(earlier);
  booking.setStartDay(day);
  expect(times()).toEqual([`${day} 12:00:00`, `${last} 11:00:00`]);
});

it('warns of an end before the start, and asks before it saves one', async () => {
  booking.setEndDay('2027-03-13');
  expect(lastToast()).toBe('¡Advertencia! / No puede seleccionar una fecha menor a la fecha de inicio');
  await booking.save();
  expect(lastToast()).toBe('¡Advertencia! / Debe de seleccionar un cliente');
  booking.selectCustomer(client());
  // Not awaited: save stands still until the question is answered, and awaiting it here would
  // never finish.
  const saving = booking.save();
  await vi.waitFor(() =>
    expect(dialogs.question).toMatchObject({
      title: '¡No se ha cambiado la duración de la cita!',
      message: 'Quedará a las 12:00 AM. ¿Desea guardarlo de todos modos?',
    }),
  );
  press('Cancelar');
  await saving;
  expect(saves()).toEqual([]);
});

it('asks before it saves a new appointment at an hour that nobody has chosen, and names it', async () => {
  booking.selectCustomer(client());
  // The service moves the end to 00:30, after the start, so only the unchosen hour is left to ask
  // about.
  booking.selectService(service);
  const saving = booking.save();
  await vi.waitFor(() => expect(dialogs.question?.message).toContain('12:00 AM'));
  press('Cancelar');
  await saving;
  expect(saves()).toEqual([]);
  // Whoever chooses midnight, or corrects what is stored there, is not asked.
  booking.setStartTime('00:00:00');
  // Read only when called, because the appointment to correct exists only after the first screen
  // has saved.
  const stored = async () => (await getReservations(DAY, 1))[DAY][0];
  const correction = async () => new Booking({ company_index: 0, date: null, reservation: await stored() });
  for (const screen of [async () => booking, correction]) {
    const saved = (await screen()).save();
    await vi.waitFor(() => press('Aceptar'));
    await saved;
  }
  // One row for two saves: the correction carries the stored id and adds nothing.
  expect(made()).toMatchObject([{ start_date: `${DAY} 00:00:00` }]);
});

it('saves an appointment once, though the answer to the first try is lost', async () => {
  booking.selectCustomer(client());
  booking.setStartTime('10:00:00');
  booking.selectService(service);
  bench.trouble.push({ path: PATH, answer: 'lost', times: 1 });
  await booking.save();
  expect(lastToast()).toBe('¡Error de conexión! / Revisa tu conexión a internet');
  // The title changes between the tries, so the retry has to correct what the lost one stored, not
  // add a second appointment. The spaces are trimmed on sending.
  booking.form.set('title', ' Control ');
  const saving = booking.save();
  // A second press while the first save is under way must lead to no second appointment and no
  // second way back.
  void booking.save();
  await vi.waitFor(() => press('Aceptar'));
  await saving;
  // The e-mail is sent without being awaited, so its request may still be under way when save
  // returns.
  await idle();
  expect(made()).toMatchObject([
    { title: 'Control', client_id: client().id, services: [{ id: service.id, quantity: 1 }] },
  ]);
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
  expect(bench.requests.at(-1)).toMatchObject({ path: 'reservation/apiSendReservationEmail' });
});

it('is saved with the end that it shows, also after its last service is gone', async () => {
  booking.selectCustomer(client());
  booking.setStartTime('10:00:00');
  booking.selectService(service);
  booking.removeService(booking.form.values.services[0]);
  // Removing the service left the end at 10:00 and still following the services. Choosing a new
  // start without services ends that; otherwise sending would work the end out again as 09:00 and
  // store something other than what is shown.
  booking.setStartTime('09:00:00');
  const [start_date, end_date] = times();
  const saving = booking.save();
  await vi.waitFor(() => press('Aceptar'));
  await saving;
  expect(made()).toMatchObject([{ start_date, end_date }]);
});

it('never takes what another doctor has booked for its own lost try', async () => {
  booking.selectCustomer(client());
  booking.setStartTime('10:00:00');
  booking.selectService(service);
  const [model] = bench.shop.appointments;
  const [start_date, end_date] = times();
  // Same client, company and hours as the try below, but responsable_id is 3 while the signed-in
  // user is 4. That has to be enough for the search after a lost answer to pass it over.
  const known = { ...model, id: 99_001, company_id: 1, client_id: client().id, responsable_id: 3 };
  bench.shop.appointments.push({ ...known, title: '', start_date, end_date, is_active: 1 });
  bench.trouble.push({ path: PATH, answer: 'drop', times: 1 });
  await booking.save();
  // With another client the second save is a different appointment, so two must stand in the end:
  // the doctor's and this one.
  booking.selectCustomer({ ...bench.shop.customers[5], phone: '' });
  const saving = booking.save();
  await vi.waitFor(() => press('Aceptar'));
  await saving;
  expect(made().map(({ client_id }) => client_id)).toEqual([client().id, bench.shop.customers[5].id]);
});

/** An appointment of half an hour, as the agenda has it. */
async function booked() {
  const appointment = bench.shop.appointments.findLast(({ company_id, is_started }) => company_id === 1 && !is_started);
  if (!appointment) throw new Error('nobody waits');
  // Changed in place, so the object returned is the shop's own row and shows later saves. Without
  // services the end does not follow them.
  Object.assign(appointment, { start_date: `${DAY} 15:00:00`, end_date: `${DAY} 15:30:00`, services: [] });
  const [reservation] = (await getReservations(DAY, 1))[DAY];
  return { appointment, reservation };
}

it.each([
  ['ends later'],
  // Saved before the answer is there.
  ['ends later, is looked up'],
  ['starts later, starts as before, ends later, is looked up, waits'],
  ['starts later, starts as before, is looked up, waits, ends later'],
])('an appointment that %s stays on the day that a colleague has moved it to', async (steps) => {
  const { appointment, reservation } = await booked();
  // Both screens start from the same answer, so mine knows nothing of the move until it looks
  // again.
  const [mine, theirs] = [0, 1].map(() => new Booking({ company_index: 0, date: null, reservation }));
  theirs.setStartDay('2027-03-20');
  const save = async (screen: Booking) => {
    const saving = screen.save();
    await vi.waitFor(() => press('Aceptar'));
    await saving;
  };
  await save(theirs);
  // The look is not awaited, so a save right after it can overtake the answer; 'waits' lets the
  // answer arrive first.
  const acts: Record<string, () => unknown> = {
    'starts later': () => mine.setStartTime('16:00:00'),
    'starts as before': () => mine.setStartTime('15:00:00'),
    'ends later': () => mine.setEndTime('17:00:00'),
    'is looked up': () => void mine.form.renew(),
    waits: idle,
  };
  for (const step of steps.split(', ')) await acts[step]();
  await save(mine);
  // The day is the colleague's and the length is mine: 15:00 to 17:00 is 120 minutes, added to the
  // start on the 20th.
  expect(appointment).toMatchObject({ start_date: '2027-03-20 15:00:00', end_date: '2027-03-20 17:00:00' });
});

it('keeps the hour that was saved, though a look from before comes back later', async () => {
  const { reservation } = await booked();
  booking = new Booking({ company_index: 0, date: null, reservation });
  booking.setEndTime('17:00:00');
  const ask = globalThis.fetch;
  let arrive = () => undefined as unknown;
  // Holds back one answer only: the real fetch is put back at once, so the save's requests pass.
  // The answer is fetched now, with the old 15:00, but handed over only when arrive is called.
  globalThis.fetch = async (...request) => {
    globalThis.fetch = ask;
    const answer = await ask(...request);
    await new Promise((resolve) => {
      arrive = () => resolve(undefined);
    });
    return answer;
  };
  void booking.form.renew();
  await idle();
  booking.setStartTime('16:00:00');
  const saving = booking.save();
  // The start is 16:00 and the end 17:00 on a stored appointment, so mayLast asks nothing and this
  // question comes from a later step of save.
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  arrive();
  await idle();
  press('Aceptar');
  await saving;
  expect(times()).toEqual([`${DAY} 16:00:00`, `${DAY} 17:00:00`]);
});

it('whoever is made for an appointment has a file', async () => {
  const person = { customer_id: 0, identification_type: 1, email: 'eva@correo.cr', phone: '', company_id: 1 };
  await addQuickCustomer({ ...person, name: 'Eva Rojas', identification: '109990888' });
  expect(await getMedicalFiles('Eva Rojas', 1, 0)).toMatchObject([{ identification: '109990888' }]);
});

it('wants a number for the notice', async () => {
  booking.selectCustomer(client());
  booking.selectService(service);
  booking.notice.setSendWhatsapp(true);
  // Can be awaited directly: the missing number stops save before it would ask about the unchosen
  // hour.
  await booking.save();
  expect(lastToast()).toBe('¡Advertencia! / Para enviar por whatsapp debe de escribir un número de teléfono');
  expect(saves()).toEqual([]);
});

it('opens a stored appointment as it is, with an empty date as today', () => {
  // Ids come as strings here and must become numbers. A responsable_id of '0' names nobody, so the
  // signed-in user takes the place, and the zero date is no moment, so the end becomes midnight of
  // today.
  const stored = {
    id: '12',
    company_id: '2',
    responsable_id: '0',
    customer_id: '7',
    customer_name: 'Ana',
    _start_date: '2026-05-04 09:15:00',
    _end_date: '0000-00-00 00:00:00',
  } as Reservation;
  const { form, notice, isNew } = new Booking({ company_index: 0, date: null, reservation: stored });
  expect(form.values).toMatchObject({ company_index: 1, user: { id: 4 }, customer: { id: 7, name: 'Ana' } });
  expect([isNew, notice.send_whatsapp, form.values.start]).toEqual([false, false, stored._start_date]);
  expect(form.values.end).toMatch(/^20\d\d-\d\d-\d\d 00:00:00$/);
  const other = booking;
  other.selectCustomer(client());
  other.selectService(service);
  // Customers and services belong to one company, so changing it clears both. With no services
  // left the end falls back from 00:30 to the start at 00:00.
  other.selectCompany(1);
  expect(other.form.values).toMatchObject({ customer: null, services: [], end: `${DAY} 00:00:00` });
});
