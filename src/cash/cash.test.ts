/*
 * Drives the screens for opening, closing and managing cash registers against a test backend, and
 * checks what they send, say and do next. The tests change `bench.shop` directly to play another
 * device, and queue an entry in `bench.trouble` before the call whose answer should go wrong. An
 * action that ends in a dialog is started without awaiting it; `asked` waits for the title,
 * `press` answers, and then the promise is awaited. Much rests on the retry after a failed answer,
 * which must find out what the backend holds before it sends again, so request counts matter as
 * much as messages. In a register, state 1 is closed and 2 is open.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import { type CashRegister, getCashStatus } from '../api/cash';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { CloseCash } from './CloseCash';
import { OpenCash } from './OpenCash';
import { Registers } from './Registers';

const bench = testBackend();
const sent = (path: string) => bench.requests.filter((request) => request.path === `cash/${path}`).length;
/**
 * Polls, because the dialog comes up after requests have been answered. Awaiting the action itself
 * before this would hang, as it waits for the dialog's answer.
 */
const asked = (title: string) => vi.waitFor(() => expect(dialogs.question?.title).toBe(title));

beforeEach(async () => {
  await bench.signIn();
  Object.assign(bench.shop.registers[0], { state: 2, open_balance: 500, closure_balance: null });
});

/**
 * Loads the first totals before handing the screen over, since `startClosing` does nothing without
 * them.
 */
const closer = async () => {
  const closing = new CloseCash(1);
  await closing.first.start();
  return closing;
};

describe('opening', () => {
  const opener = async () => {
    // Must be set before `getCashStatus`, whose answer the screen starts from.
    bench.shop.registers[0].state = 1;
    return new OpenCash(await getCashStatus(1), { id: 1 });
  };

  // "10.000" is refused because it can be read as ten or as ten thousand.
  it.each(['', '-', '.', '-5', '10.000', '12a'])('sends nothing for a counted "%s"', async (typed) => {
    const opening = await opener();
    opening.count(typed);
    await opening.open();
    expect([!!opening.form.marks.open_balance, sent('openCash')]).toEqual([true, 0]);
    // Empty text is marked too, but still gives a numeric difference, as if nothing had been
    // counted. The other texts give none.
    expect(Number.isNaN(Number(opening.unbalance))).toBe(typed !== '');
    opening.count('5');
    expect(opening.form.marks.open_balance).toBeUndefined();
  });

  it('is asked for once, however often it is tapped, and not again when its answer was lost', async () => {
    const opening = await opener();
    opening.count('12.5');
    // With "lost" the backend stores the request and the answer goes missing, so the register is
    // open with 12.5 although the screen reports a connection error.
    bench.trouble.push({ path: 'cash/openCash', answer: 'lost', times: 1 });
    // Both taps happen before the first request is answered, and together they may send one.
    await Promise.all([opening.open(), opening.open()]);
    expect([lastToast(), sent('openCash')]).toEqual(['¡Error de conexión! / Revisa tu conexión a internet', 1]);
    // The retry finds the register open with the 12.5 that was tried, so it reports success
    // without a second request.
    const done = opening.open();
    await asked('¡Caja abierta correctamente!');
    // Leaving while the dialog still stands, and then accepting it, must add up to a single move
    // back.
    opening.leave();
    press('Aceptar');
    await done;
    expect([sent('openCash'), bench.moves]).toEqual([1, [['back']]]);
    expect(bench.shop.registers[0]).toMatchObject({ state: 2, open_balance: 12.5 });
  });

  it('compares the count with what a shift has left that was worked while the screen stood open', async () => {
    bench.shop.registers[0].closure_balance = '750.00';
    const opening = await opener();
    opening.count('300');
    // Changes the balance behind the screen's back. The first `open` notices, sends nothing and
    // shows 300 - 320 = -20 instead of 300 - 750 = -450; the second one sends the new figures.
    bench.shop.registers[0].closure_balance = '320.00';
    await opening.open();
    expect([lastToast(), opening.unbalance, sent('openCash')]).toEqual([
      '¡El saldo de la caja ha cambiado! / Revise el descuadre',
      '-20',
      0,
    ]);
    const done = opening.open();
    await asked('¡Caja abierta correctamente!');
    press('Aceptar');
    await done;
    expect(bench.requests.find(({ path }) => path === 'cash/openCash')?.body).toMatchObject({
      closure_balance: '320.00',
      missing_balance: '-20',
    });
  });

  // With the new register closed, the count of 20 is compared with its 20.00, giving 0. With it
  // open there is nothing left to compare, so the old 20 - 750 = -730 stays.
  it.each([
    ['closed', 1, '¡El saldo de la caja ha cambiado! / Revise el descuadre', '0'],
    ['open', 2, '¡La caja ya está abierta con ₡ 20.00!', '-730'],
  ])('goes by the register that he has been given while he counts: it is %s', async (_, state, told, unbalance) => {
    bench.shop.registers[0].closure_balance = '750.00';
    const opening = await opener();
    opening.count('20');
    const other = { ...bench.shop.registers[0], id: 77, state, closure_balance: '20.00', open_balance: 20 };
    // Put in front so that it becomes the register his status names.
    bench.shop.registers.unshift(other);
    // Runs also when an expectation fails, so the extra register can't leak into later tests.
    onTestFinished(() => void bench.shop.registers.shift());
    const done = opening.open();
    // The closed case answers with a toast and the open one with a dialog, so either may carry the
    // text. The dialog, if there is one, has to be answered before `done` can settle.
    await vi.waitFor(() => expect(lastToast() || dialogs.question?.title).toBe(told));
    dialogs.question?.answer(0);
    await done;
    expect(opening.unbalance).toBe(unbalance);
  });

  it('is not told as done when somebody else has opened it after a try without an answer', async () => {
    const opening = await opener();
    opening.count('12.5');
    // With "drop" nothing is stored, so the 700 found afterwards can't stem from this try of 12.5
    // and must not pass for its success.
    bench.trouble.push({ path: 'cash/openCash', answer: 'drop', times: 1 });
    await opening.open();
    Object.assign(bench.shop.registers[0], { state: 2, open_balance: 700 });
    const done = opening.open();
    await asked('¡La caja ya está abierta con ₡ 700.00!');
    press('Aceptar');
    await done;
    expect(sent('openCash')).toBe(1);
  });

  // Both kinds of answer leave the first count stored. The corrected 5000 comes too late, and the
  // cashier has to learn that 50,000 holds.
  it.each(['lost', 'garbled'] as const)(
    'says what holds when the count was corrected after a %s answer',
    async (answer) => {
      const opening = await opener();
      opening.count('50000');
      bench.trouble.push({ path: 'cash/openCash', answer, times: 1 });
      await opening.open();
      opening.count('5000');
      const done = opening.open();
      await asked('¡La caja ya está abierta con ₡ 50,000.00!');
      press('Aceptar');
      await done;
      expect([sent('openCash'), bench.shop.registers[0].open_balance]).toEqual([1, 50_000]);
    },
  );
});

it('says so when another device has opened or closed the register meanwhile', async () => {
  const closing = await closer();
  await closing.startClosing();
  closing.count('700');
  Object.assign(bench.shop.registers[0], { state: 1, closure_balance: '640.00' });
  const opening = new OpenCash(await getCashStatus(1), { id: 1 });
  void closing.close();
  await asked('¡La caja ya está cerrada con ₡ 640.00!');
  press('Aceptar');
  // Read right after the press with nothing awaited between: the closing dialog must be gone by
  // then.
  expect([closing.closing, sent('closePosCash')]).toEqual([false, 0]);
  // The same 500 that the register will hold. Without an earlier try of this screen, equal amounts
  // are no proof that it did the opening, so it is told as already open.
  opening.count('500');
  bench.shop.registers[0].state = 2;
  const opened = opening.open();
  await asked('¡La caja ya está abierta con ₡ 500.00!');
  press('Aceptar');
  await opened;
  expect(bench.moves).toEqual([['back'], ['back']]);
});

describe('closing', () => {
  it('shows the currency that the totals belong to, and closes with all of them only', async () => {
    const closing = await closer();
    const general = closing.shown;
    // A failed switch must keep the old totals together with their currency, hence the check for
    // the very same object.
    bench.trouble.push({ path: 'cash/getCloseCashData', answer: 'drop', times: 1 });
    await closing.selectCurrency(2);
    expect(closing.shown).toBe(general);
    await closing.selectCurrency(2);
    bench.trouble.push({ path: 'cash/getCloseCashData', answer: 'error', times: 1 });
    // The way back to index 0, the totals of all currencies, fails. Those of index 2 stay up, so
    // closing is refused and the toast names what to select.
    await closing.selectCurrency(0);
    await closing.startClosing();
    expect([closing.shown?.index, closing.closing]).toEqual([2, false]);
    expect(lastToast()).toContain('"General"');
  });

  it('does nothing before its totals are there, nor with totals that are no numbers', async () => {
    bench.trouble.push({ path: 'cash/getCloseCash', answer: 'error', times: 1 });
    const closing = await closer();
    await closing.startClosing();
    expect([closing.first.failed, closing.closing]).toEqual([true, false]);
    await closing.first.start();
    // Spoils the balance after the totals have arrived; neither `startClosing` nor `close` may get
    // past it.
    bench.shop.registers[0].open_balance = Number.NaN;
    await closing.startClosing();
    await closing.close();
    expect([closing.closing, sent('closePosCash')]).toEqual([false, 0]);
  });

  it('keeps the dialog for what can be misread, and finds out whether a lost answer was a yes', async () => {
    const closing = await closer();
    await closing.startClosing();
    // The company has another register, which is still open afterwards.
    const other = { ...bench.shop.registers[0], id: 77, state: 2 };
    // Whether the closing took must be read from the register with the right id; that some
    // register is still open says nothing about it.
    bench.shop.registers.push(other);
    closing.count('10.000');
    await closing.close();
    // The mark is a text here, not a mere flag, so the cashier is told what is wrong with the
    // amount.
    expect([typeof closing.form.marks.balance, sent('closePosCash')]).toEqual(['string', 0]);
    closing.count('700.5');
    expect(closing.unbalance).toBeCloseTo(700.5 - closing.expected);
    bench.trouble.push({ path: 'cash/closePosCash', answer: 'lost', times: 1 });
    await Promise.all([closing.close(), closing.close()]);
    // After a lost answer the dialog and its text stay, so that the retry can compare the same
    // count with what is stored.
    expect([closing.closing, closing.form.values.balance]).toEqual([true, '700.5']);
    const done = closing.close();
    await asked('¡Caja cerrada con éxito!');
    press('Aceptar');
    await done;
    // Typed "700.5" and stored "700.50" have to count as the same amount, or the retry would be
    // told as somebody else's closing.
    expect([sent('closePosCash'), bench.shop.registers[0].closure_balance]).toEqual([1, '700.50']);
    bench.shop.registers.pop();
  });

  it.each(['lost', 'garbled'] as const)(
    'says what holds when the count was corrected after a %s answer',
    async (answer) => {
      const closing = await closer();
      await closing.startClosing();
      closing.count('100000');
      bench.trouble.push({ path: 'cash/closePosCash', answer, times: 1 });
      await closing.close();
      closing.count('90000');
      const done = closing.close();
      await asked('¡La caja ya está cerrada con ₡ 100,000.00!');
      press('Aceptar');
      await done;
      expect([sent('closePosCash'), bench.shop.registers[0].closure_balance]).toEqual([1, '100000.00']);
    },
  );

  it('is not told as done when somebody else has closed it after a try without an answer', async () => {
    const closing = await closer();
    await closing.startClosing();
    closing.count('700');
    bench.trouble.push({ path: 'cash/closePosCash', answer: 'drop', times: 1 });
    await closing.close();
    // The try of 700 was dropped, so a closing with 640 belongs to somebody else.
    Object.assign(bench.shop.registers[0], { state: 1, closure_balance: '640.00' });
    const done = closing.close();
    await asked('¡La caja ya está cerrada con ₡ 640.00!');
    press('Aceptar');
    await done;
  });

  it('is told as done when the browser has sent it twice, and only the refusal of the second came back', async () => {
    const closing = await closer();
    await closing.startClosing();
    closing.count('700');
    // Kept before the spy is set, because the mock would otherwise call itself.
    const send = globalThis.fetch;
    const browser = vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, request) => {
      // The first answer, a success, is thrown away. The screen sees what the second request gets
      // once the register is already closed, and must still recognise its own 700.
      if (String(address).includes('closePosCash')) await send(address, request);
      return send(address, request);
    });
    const done = closing.close();
    await asked('¡Caja cerrada con éxito!');
    browser.mockRestore();
    press('Aceptar');
    await done;
    expect(sent('closePosCash')).toBe(2);
  });

  it('empties the dialog after a refusal', async () => {
    const closing = await closer();
    await closing.startClosing();
    closing.count('700');
    // An empty answer counts as a refusal, unlike a lost one: the dialog closes, the count is
    // cleared and the form is unlocked for a fresh start.
    bench.trouble.push({ path: 'cash/closePosCash', answer: 'empty', times: 1 });
    await closing.close();
    expect(lastToast()).toBe('¡Error al cerrar la caja! / Intente nuevamente');
    expect([closing.closing, closing.form.values.balance, closing.form.locked]).toEqual([false, '', false]);
  });

  const REOPENED = '¡La caja se cerró y se abrió de nuevo! / Revise los totales antes de cerrarla';

  it.each([
    ['before the dialog opens', false],
    ['while its dialog stands open overnight, also after a lost answer', true],
  ])('counts nothing for a shift that somebody else has begun %s', async (_, counted) => {
    const closing = await closer();
    if (counted) {
      await closing.startClosing();
      closing.count('700');
      bench.trouble.push({ path: 'cash/closePosCash', answer: 'lost', times: 1 });
      await closing.close();
    }
    // The new `since` tells this shift from the one whose totals are on screen; the state alone is
    // 2 in both.
    Object.assign(bench.shop.registers[0], { state: 2, since: bench.shop.nextId(), open_balance: 800 });
    // Without a count `startClosing` has to notice the new shift, with one `close` has to. Either
    // way the dialog ends up shut and the expected cash is the new 800.
    await (counted ? closing.close() : closing.startClosing());
    expect([closing.closing, closing.form.values.balance, closing.expected, lastToast()]).toEqual([
      ...[false, '', 800],
      REOPENED,
    ]);
    expect(sent('closePosCash')).toBe(counted ? 1 : 0);

    // The new shift can be closed as usual. In the counted case the 700 tried in the earlier shift
    // must not cast doubt on this 800, or the retry would not be told as done.
    await closing.startClosing();
    closing.count('800');
    bench.trouble.push({ path: 'cash/closePosCash', answer: 'lost', times: 1 });
    await closing.close();
    const done = closing.close();
    await asked('¡Caja cerrada con éxito!');
    press('Aceptar');
    await done;
  });
});

it('makes one register though the first answer was lost, and tells of a deletion that is answered oddly', async () => {
  const registers = new Registers(0);
  await registers.list.start();
  registers.showName();
  registers.form.set('name', ' Patio ');
  bench.trouble.push({ path: 'cash/addCash', answer: 'lost', times: 1 });
  await registers.add();
  // The name stays as typed, blanks included, for the retry to recognise.
  expect([registers.adding, registers.form.values.name]).toEqual([true, ' Patio ']);
  const done = registers.add();
  await asked('¡Caja guardada correctamente!');
  press('Cancelar');
  await done;
  expect([sent('addCash'), registers.list.rows?.length]).toEqual([1, 2]);

  // One of the same name that was there before is no proof.
  registers.form.set('name', 'Patio');
  bench.trouble.push({ path: 'cash/addCash', answer: 'drop', times: 1 });
  await registers.add();
  // Reloads the list between the two tries. The older "Patio" in it must not be taken for the
  // result of the dropped one, so `add` has to send again.
  await registers.list.start();
  const more = registers.add();
  await asked('¡Caja guardada correctamente!');
  press('Cancelar');
  await more;
  // Three requests, lost, dropped and answered, of which two were stored: with the register from
  // the start that makes three rows.
  expect([sent('addCash'), registers.list.rows?.length]).toEqual([3, 3]);
  bench.trouble.push({ path: 'cash/deleteCash', answer: 'error', times: 1 });
  const removed = registers.remove(registers.list.rows?.[0] as CashRegister);
  await asked('¿Está seguro de eliminar esta caja?');
  press('Eliminar');
  await removed;
  expect(lastToast()).toBe('¡Error al eliminar la caja! / Intente nuevamente');
});

it('says which register was made when its name was corrected after a lost answer', async () => {
  const registers = new Registers(0);
  await registers.list.start();
  // Each save is stored but answered unreadably, so the next `add` has to find out about it first.
  const save = async (name: string) => {
    registers.form.set('name', name);
    bench.trouble.push({ path: 'cash/addCash', answer: 'garbled', times: 1 });
    await registers.add();
  };
  const names = () => registers.list.rows?.map(({ name }) => name) ?? [];
  const before = names();
  await save('Bara');
  registers.form.set('name', 'Barra');
  const kept = registers.add();
  await asked('¡La caja "Bara" ya está guardada!');
  // Declines to create "Barra" as well. "Bara" is kept as the result, and the usual dialog for a
  // saved register follows without another request.
  press('Cancelar');
  await asked('¡Caja guardada correctamente!');
  press('Cancelar');
  await kept;
  expect([names(), sent('addCash')]).toEqual([['Bara', ...before], 1]);

  await save('Terasa');
  // Closing the dialog doesn't settle the doubt: the list shows "Terasa" by itself, and the next
  // `add` still tells of it.
  registers.hideName();
  await vi.waitFor(() => expect(names()).toEqual(['Terasa', 'Bara', ...before]));
  registers.form.set('name', 'Terraza');
  const more = registers.add();
  await asked('¡La caja "Terasa" ya está guardada!');
  // Here the corrected name is wanted too, so both registers exist afterwards, the newest first.
  press('Crear');
  await asked('¡Caja guardada correctamente!');
  press('Cancelar');
  await more;
  expect(names()).toEqual(['Terraza', 'Terasa', 'Bara', ...before]);
});

it('begins no register while those of another company are on their way', async () => {
  preferences.set({ companies: bench.shop.companies });
  const registers = new Registers(0);
  await registers.list.start();
  registers.selectCompany(1);
  registers.showName();
  // Checked while the list still changes: a register begun now could land in a company whose rows
  // aren't on screen yet.
  expect(registers.adding).toBe(false);
  await vi.waitFor(() => expect(registers.list.changing).toBe(false));
  registers.showName();
  expect([registers.adding, registers.list.filter]).toEqual([true, { company_index: 1 }]);
});

it('creates a register for somebody, who then works at it, and deletes it once it is closed', async () => {
  preferences.set({ companies: bench.shop.companies });
  const registers = new Registers(1);
  await registers.list.start();
  registers.showName();
  await registers.add();
  // An empty name is marked and nothing is sent.
  expect([registers.form.marks, sent('addCash')]).toEqual([{ name: true }, 0]);
  registers.form.set('name', 'Terraza');
  const done = registers.add();
  await asked('¡Caja guardada correctamente!');
  press('Asignar');
  await done;
  // Taken after `done` has settled, because "Asignar" is what sets `chosen`.
  const { chosen, cashiers } = registers;
  expect([chosen?.name, registers.adding, registers.list.rows?.length]).toEqual(['Terraza', false, 2]);
  const marcela = cashiers.find(({ name }) => name.startsWith('Marcela'));
  if (!chosen || !marcela) throw new Error('nobody to choose');
  await registers.assign(chosen, marcela);
  expect(registers.list.rows?.[0]).toMatchObject({ name: 'Terraza', user_name: marcela.name });

  await bench.signIn('gerencia@tarvelo.cr');
  // The company at index 1 has the id 2. The new user's own status must now name the register
  // assigned to them.
  expect(await getCashStatus(2)).toMatchObject({ id: chosen.id });
  const removed = registers.remove(chosen);
  await asked('¿Está seguro de eliminar esta caja?');
  press('Eliminar');
  await removed;
  expect(registers.list.rows?.map(({ name }) => name)).toEqual(['Caja principal']);
});
