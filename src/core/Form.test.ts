/*
 * Checks how a form reconciles three versions of a record: the one it loaded, the one typed here,
 * and the one `read` returns at a renewal or a save. A change made here should win, and whatever
 * was left alone should follow the store. The cases cover saves, renewals, leaving, and late or
 * missing answers. Most of them build their form with `shared`, whose `save` records what would go
 * out, while `bench.moves` shows the navigation that follows.
 */
import { expect, it, vi } from 'vitest';
import { answer, lastToast, testBackend } from '../../backend/testing';
import { dialogs } from '../platform/dialogs';
import { Form } from './Form';

const bench = testBackend();

const opened = { phone: '1', note: '', tags: ['a'] };

function shared(read: () => Promise<Partial<typeof opened> | undefined>) {
  const form = new Form({ ...opened }, undefined, { read });
  const sent: object[] = [];
  // Copies the values because the form changes one object in place, so earlier entries would
  // otherwise show later edits. The answer is the new length of `sent`, which counts as a success.
  const save = () => form.save({ title: 'Guardando', send: async () => sent.push({ ...form.values }) });
  return { form, sent, save };
}

it('a save keeps what somebody else has saved since the form was opened, and since it was saved before', async () => {
  let stored = { ...opened, phone: '2' };
  const { form, sent, save } = shared(async () => stored);
  form.set('note', 'Llamar');
  await save();
  // A successful save leaves the form locked, and without this the second save would return before
  // it reads or sends anything.
  form.unlock();
  stored = { phone: '3', note: 'No llamar', tags: ['a', 'b'] };
  // The first save made 'Llamar' the loaded note, so the newer 'No llamar' replaces it. For the
  // tags, 'c' was added here and 'b' there to the same ['a'], so both stay.
  form.set('tags', ['a', 'c']);
  await save();
  expect(sent).toEqual([
    { phone: '2', note: 'Llamar', tags: ['a'] },
    { phone: '3', note: 'No llamar', tags: ['a', 'b', 'c'] },
  ]);
});

it.each([
  ['without an answer', () => Promise.reject(new Error())],
  ['whose answer nobody can read', async () => ({ error: 'server_error' })],
])('what a save %s has stored can be taken back', async (_, answer) => {
  let stored = { ...opened };
  const { form, save } = shared(async () => stored);
  form.set('note', 'Llamar');
  form.set('tags', ['a', 'b']);
  const lost = () => {
    // The store takes what was sent, plus a phone from somebody else, before the answer goes
    // missing.
    stored = { ...form.values, phone: '2' };
    return answer();
  };
  await form.save<unknown>({ title: 'Guardando', send: lost });
  // An empty note equals the loaded one, so it would pass for unchanged and 'Llamar' would come
  // back. It counts as a change only because the form remembers what it sent.
  form.set('note', '');
  form.set('tags', ['a']);
  await save();
  expect(form.values).toEqual({ phone: '2', note: '', tags: ['a'] });
});

it.each([
  ['a record that was deleted meanwhile', async () => undefined, '¡Este registro ya no existe!'],
  ['a record that could not be read', () => Promise.reject(new Error()), '¡Ha sucedido un error inesperado!'],
])('%s is not saved, and what was typed stays', async (_, read, told) => {
  const { form, sent, save } = shared(read);
  form.set('note', 'Llamar');
  expect(await save()).toBeUndefined();
  expect(lastToast()).toContain(told);
  expect(sent).toEqual([]);
  expect(form).toMatchObject({ locked: false, values: { phone: '1', note: 'Llamar' } });
});

it('what somebody else has taken away is asked for before anything is sent', async () => {
  const check = ({ phone, note }: typeof opened) => ({ note: !phone && !note && '¡Debe escribir un teléfono!' });
  // Emptying the note is fine while the phone is '1'. The read made by the save then empties the
  // phone too, and the check fails before `send`.
  const form = new Form({ ...opened, note: 'Llamar' }, check, { read: async () => ({ ...opened, phone: '' }) });
  form.set('note', '');
  const send = vi.fn();
  expect(await form.save({ title: 'Guardando', send })).toBeUndefined();
  expect(send).not.toHaveBeenCalled();
  expect(lastToast()).toContain('¡Debe escribir un teléfono!');
  expect(form).toMatchObject({ locked: false, marks: { note: '¡Debe escribir un teléfono!' } });
});

it('whoever leaves after a save without an answer finds the list below brought up to date', async () => {
  const { form, save } = shared(async () => opened);
  await form.save({ title: 'Guardando', send: () => Promise.reject(new Error()) });
  // Not awaited yet, because leaving waits for the question that `answer()` settles.
  const leaving = form.leave();
  answer();
  await leaving;
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
  await save();
  expect(form.inDoubt).toBe(false);
});

it('two taps on "Atras" ask once, and leave one screen', async () => {
  const { form } = shared(async () => opened);
  // The second call finds a question already open and gives up at once, so one answer settles
  // both.
  const leaving = [form.leave(), form.leave()];
  answer();
  expect(dialogs.question).toBeUndefined();
  await Promise.all(leaving);
  expect(bench.moves).toEqual([['back']]);
});

it('the list below is brought up to date too when it still shows what somebody has deleted', async () => {
  const { form } = shared(async () => undefined);
  await form.renew();
  const leaving = form.leave();
  answer();
  await leaving;
  expect(bench.moves).toEqual([['back'], ['refresh', { refresh: 1 }]]);
});

it('a form that was filled from an old list is brought up to date when it opens, but for what is being typed', async () => {
  // The record comes without `tags`, and a field that is left out keeps its value.
  const { form } = shared(async () => ({ phone: '2', note: 'No llamar' }));
  form.set('note', 'Llamar');
  await form.renew();
  expect(form.values).toEqual({ phone: '2', note: 'Llamar', tags: ['a'] });
});

it('a renewal changes nothing that is being typed, whatever it says at that moment; the save joins it', async () => {
  const stored = { hours: '2', price: '300', taxes: [13], tags: ['a', 'b'] };
  const read = async () => stored;
  const form = new Form({ hours: '1', price: '500', taxes: [1], tags: ['a'] }, undefined, {
    read,
    amounts: ['hours', 'price'],
    together: [['price', 'taxes']],
  });
  form.set('price', '500.');
  // Rubbed out and begun anew, it is the old number for a moment.
  for (const hours of ['1.', '1']) {
    form.set('hours', hours);
    await form.renew();
    // The price has been touched, and the taxes go together with it, so [13] must not arrive
    // beside '500.'.
    expect(form.values).toEqual({ hours, price: '500.', taxes: [1], tags: ['a', 'b'] });
  }
  form.set('hours', '1.5');
  // Back at the loaded price, so the save takes 300 and its taxes from the store, while 1.5 hours
  // remain a change.
  form.set('price', '500');
  await form.save({ title: 'Guardando', send: async () => 1 });
  expect(form.values).toEqual({ ...stored, hours: '1.5' });
});

it('a renewal leaves what the cursor is in, but for an empty field, and nothing that was only shown once more', async () => {
  const stored = { name: 'Ana Mora', phones: ['1', '2'], note: 'b', email: 'ana@mora.cr' };
  const opened = { name: 'Ana', phones: ['1'], note: 'a', email: '' };
  const form = new Form(opened, undefined, { read: async () => stored });
  // Setting the same value doesn't count as touching, so the name is still renewed.
  form.set('name', 'Ana');
  form.touch('phones');
  // An empty field isn't held back by the cursor, so the stored address fills it.
  form.touch('email');
  await form.renew();
  expect(form.values).toEqual({ ...stored, phones: ['1'] });
  await form.save({ title: 'Guardando', send: async () => 1 });
  expect(form.values).toEqual(stored);
});

it.each([
  ['before', ['enter', 'renew', 'leave']],
  ['after', ['enter', 'leave', 'renew']],
])('a renewal that comes %s a field is left as it was is shown there; what is typed then counts', async (_, steps) => {
  const { form, save } = shared(async () => ({ ...opened, phone: '2' }));
  const acts = { enter: () => form.touch('phone'), renew: form.renew, leave: () => form.release('phone') };
  // In the first order, leaving the field shows the '2' that the renewal had kept aside; in the
  // second, the renewal itself brings it.
  for (const step of steps) await acts[step as keyof typeof acts]();
  expect(form.values.phone).toBe('2');
  // '1' is what the form opened with, but '2' is the loaded value by now, so this is a change.
  form.set('phone', '1');
  form.release('phone');
  await save();
  expect(form.values.phone).toBe('1');
});

it('an amount that was typed in other words stays as it was typed', async () => {
  const form = new Form({ price: '15.00' }, undefined, { read: async () => ({ price: '15.00' }), amounts: ['price'] });
  await form.renew();
  form.set('price', '15');
  form.release('price');
  expect(form.values.price).toBe('15');
});

it('shows what was saved, also when the look of its opening is slow to come back', async () => {
  let arrive: (stored: typeof opened) => void = () => undefined;
  const slow = new Promise<typeof opened>((resolve) => {
    arrive = resolve;
  });
  const answers = [slow, Promise.resolve(opened)];
  // The renewal takes the slow answer and the save the ready one.
  const { form, save } = shared(async () => answers.shift());
  const renewal = form.renew();
  form.set('note', 'Llamar');
  await save();
  form.unlock();
  // A newer look has been made since, so this answer is dropped; otherwise its empty note would
  // replace the saved 'Llamar'.
  arrive(opened);
  await renewal;
  expect(form.values.note).toBe('Llamar');
});
