/*
 * Runs checkRegister against each state a register can be in and follows it to the question, scene
 * move or toast it ends in. The tests start the check without awaiting it, wait for the question
 * and press a button; only then can the result settle. Companies and permissions are stored anew
 * before each test, since the outcome depends on both.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { lastToast, press, testBackend } from '../../backend/testing';
import type { CashRegisterStatus } from '../api/cash';
import type { Company } from '../api/session';
import { dialogs } from '../platform/dialogs';
import { preferences } from '../platform/preferences';
import { checkRegister } from './registerCheck';
import { router } from './router';

const bench = testBackend();
const company = { id: 2, name: 'Sucursal' } as Company;
const closed = { id: 7, state: '1', closure_balance: '50000' };

// The second id is a text while the company's is the number 2; companyIndex compares them as
// numbers, which gives the position 1 expected as `company_index`.
beforeEach(() =>
  preferences.set({ companies: [{ id: 1 }, { id: '2' }, { id: 3 }], permission: [{ slug: 'seecash' }] }),
);

const check = (answer: unknown) => checkRegister(Promise.resolve(answer as CashRegisterStatus), company);

it.each([
  ['no register', {}, '¡No posee cajas en esta compañía!', 'Crear Caja', ['open cash', { company_index: 1 }]],
  ['a closed one', closed, '¡Caja cerrada!', 'Abrir Caja', ['open openCash', { cash: closed, company }]],
])('offers the way out of %s', async (_case, answer, title, button, move) => {
  const checked = check(answer);
  await vi.waitFor(() => expect(dialogs.question?.title).toBe(title));
  press(button);
  expect(await checked).toBeUndefined();
  expect(bench.moves).toEqual([move]);
});

it('only tells those who may not create a register', async () => {
  preferences.set({ permission: [] });
  const checked = check({});
  await vi.waitFor(() => expect(dialogs.question?.message).toBe('No tiene permisos para acceder a crear cajas'));
  press('Aceptar');
  await checked;
  expect(bench.moves).toEqual([]);
});

it('asks nothing over another scene, such as that of the next person signing in', async () => {
  const checked = check(closed);
  // checkRegister took its watchScene snapshot during the call above, before its first await, so
  // this move makes `stays()` false once the status is there.
  router.replace('authtype');
  expect(await checked).toBeUndefined();
  expect(dialogs.question).toBeUndefined();
});

it('hands over an open register, and never takes an error for one', async () => {
  expect(await check({ id: 7 })).toEqual({ id: 7 });
  for (const answer of [{ error: 'token_invalid' }, null, 0]) {
    // Emptied so that the toast of the previous answer cannot pass for this one's.
    dialogs.toasts = [];
    expect(await check(answer)).toBeUndefined();
    expect(lastToast()).toBe('¡Ha sucedido un error inesperado! / Intente nuevamente');
  }
});
