/*
 * Runs the cash registers of each company: listing, adding, assigning and deleting them, and
 * opening and closing their shifts. `registerOf` picks the register for whoever asks; `open`
 * starts a shift there and `close` ends it, leaving the balance that the next opening begins with.
 * The records in `shop.registers` are changed in place. Registers can be deleted or reassigned
 * only while closed, and shift totals are given only while open.
 */
import { decimal, isSet, whole } from '../src/api/answers';
import { cents } from '../src/core/money';
import { saleCurrencies } from './currencies';
import type { Register, Shop, User } from './records';
import type { Body, Route, Routes } from './route';
import { stamp } from './saleRecord';
import { shiftTotals } from './shifts';
import { rowOf } from './users';

/**
 * `open` writes state 2 and `close` writes 1, so `isSet` must hold for 1 and not for 2.
 */
const isOpen = (register: Register): boolean => !isSet(register.state);

/** The register of the person who asks, else any of the company; an open one goes first. */
export function registerOf(shop: Shop, company_id: unknown, user?: User): Register | undefined {
  const all = shop.registers.filter((register) => register.company_id === whole(company_id));
  // Without a user nothing is their own, and the whole company's registers are considered.
  const own = all.filter(({ user_id }) => user && user_id === user.id);
  // Whoever has a register in this company gets one of their own even if it is closed while a
  // colleague's is open. The result is undefined only when the company has none.
  const possible = own.length ? own : all;
  return possible.find(isOpen) ?? possible[0];
}

/** Whether money may be taken at this register. */
export const takesMoney = (shop: Shop, company_id: unknown, cash_id: unknown): boolean =>
  shop.registers.some(
    (register) => register.id === whole(cash_id) && register.company_id === whole(company_id) && isOpen(register),
  );

/** The registers, the newest first, and who may work at them. */
function registers(shop: Shop, company_id: unknown) {
  const company = whole(company_id);
  return {
    cashes: shop.registers
      .filter((register) => register.company_id === company)
      .map((register) => ({
        id: register.id,
        name: register.name,
        user_name: shop.users.find(({ id }) => id === register.user_id)?.name ?? '',
        state: isOpen(register) ? 2 : 1,
        state_name: isOpen(register) ? 'Abierta' : 'Cerrada',
        date: register.date,
      }))
      .reverse(),
    cashiers: shop.users.filter(({ companies }) => companies.includes(company)).map((user) => rowOf(shop, user)),
  };
}

/** A change of the registers answers with all of them; one that can't be made changes nothing. */
const changing =
  (change: (body: Body, shop: Shop) => boolean): Route =>
  (body, shop) => ({ state: change(body, shop), ...registers(shop, body.company_id) });

/**
 * Finds closed registers only, so that a running shift can't lose its register or change hands.
 */
const closedOne = ({ cash_id, company_id }: Body, shop: Shop): Register | undefined =>
  shop.registers.find(
    (register) => register.id === whole(cash_id) && register.company_id === whole(company_id) && !isOpen(register),
  );

/**
 * Checks the text before `decimal` reads it: "12.50" and "-3" pass, while "", "1,5", "1e3" and a
 * missing value don't.
 */
const isNumber = (value: unknown): boolean => /^-?\d+(\.\d+)?$/.test(String(value));

/**
 * Starts closed, empty and without a cashier. Until one is assigned, `registerOf` gives it only to
 * people who have no register of their own.
 */
export const newRegister = (shop: Shop, company_id: number, name: string): Register => ({
  id: shop.nextId(),
  company_id,
  name,
  user_id: null,
  date: stamp(new Date()),
  state: 1,
  closure_balance: '0.00',
  last_cashier: '',
  currency: shop.companies.find(({ id }) => id === company_id)?.currency ?? '',
  open_balance: 0,
  since: 0,
});

function open({ company_id, open_balance, closure_balance, missing_balance }: Body, shop: Shop, user: User): number {
  const register = registerOf(shop, company_id, user);
  const counted = decimal(open_balance);
  if (!register || isOpen(register) || !isNumber(open_balance) || counted < 0) return 0;
  // What was counted must be explained by the last closing and the difference reported: 48000
  // counted against 50000 with -2000 missing gives 0 and passes. The margin of 0.01 absorbs
  // rounding.
  if (Math.abs(counted - decimal(closure_balance) - decimal(missing_balance)) > 0.01) return 0;
  // `since` gets a fresh id that marks this shift; the app receives it as `cash_number` and must
  // send it back to close.
  Object.assign(register, {
    state: 2,
    open_balance: counted,
    last_cashier: user.name,
    date: stamp(new Date()),
    since: shop.nextId(),
  });
  return 1;
}

/** The next shift finds what was left in the drawer: what the cashier says, else what was counted, else what should be there. */
function close(body: Body, shop: Shop, user: User): number {
  const register = registerOf(shop, body.company_id, user);
  // A screen still showing an earlier shift sends an old `cash_number` and can't close the current
  // one.
  if (!register || !isOpen(register) || whole(body.cash_number) !== register.since || !isNumber(body.total)) return 0;
  const amounts = [body.posted_cash, body.next_balance, body.missing_balance];
  // An empty text means that the field was left blank and is allowed; a field missing altogether
  // is refused.
  if (amounts.some((amount) => amount !== '' && !isNumber(amount))) return 0;
  // With `next_balance` empty, `posted_cash` "20000" and `total` "55000", the next shift finds
  // "20000.00". A "0" counts as an answer, since only empty text is passed over.
  const left = [body.next_balance, body.posted_cash].find((amount) => amount !== '') ?? body.total;
  Object.assign(register, { state: 1, closure_balance: cents(decimal(left)).toFixed(2), date: stamp(new Date()) });
  return 1;
}

export const cash: Routes = {
  signedIn: {
    'cash/getCashStatus'({ company_id }, shop, user) {
      const register = registerOf(shop, company_id, user);
      // A company without registers gets an empty object, not an error.
      if (!register) return {};
      const { id, state, closure_balance, last_cashier, currency } = register;
      return { id, state, closure_balance, last_cashier, currency };
    },
    'cash/getCashes': ({ company_id }, shop) => registers(shop, company_id),
    'cash/addCash': changing(({ name, company_id }, shop) => {
      const wanted = String(name ?? '').trim();
      const made = wanted !== '' && shop.companies.some(({ id }) => id === whole(company_id));
      // The name is trimmed first, so one of blanks alone adds nothing; nor does an unknown
      // company.
      if (made) shop.registers.push(newRegister(shop, whole(company_id), wanted));
      return made;
    }),
    'cash/deleteCash': changing((body, shop) => {
      const register = closedOne(body, shop);
      if (register) shop.registers.splice(shop.registers.indexOf(register), 1);
      return register !== undefined;
    }),
    'cash/addCashier': changing((body, shop) => {
      const register = closedOne(body, shop);
      const user = shop.users.find(({ id }) => id === whole(body.user_id));
      // Both must be found before anything is assigned. This replaces the cashier who had the
      // register before.
      if (register && user) register.user_id = user.id;
      return register !== undefined && user !== undefined;
    }),
    'cash/openCash': open,
    'cash/getCloseCash'({ company_id }, shop, user) {
      const register = registerOf(shop, company_id, user);
      // Shift totals exist only for an open register, so a closed one is answered like a missing
      // one.
      if (!register || !isOpen(register)) return { error: 'not_found' };
      const { id, name, date, currency, open_balance, since } = register;
      return {
        cash: {
          id,
          name,
          open_date: date,
          currency,
          open_balance: open_balance.toFixed(2),
          cash_number: since,
        },
        currencies: saleCurrencies(shop, company_id),
        data: shiftTotals(shop, register, 0),
      };
    },
    'cash/getCloseCashData'({ company_id, cash_id, currency_id }, shop) {
      // Sought by the id sent, not by the person, so that the totals stay with the register
      // already on the screen; company and open state are checked after.
      const register = shop.registers.find(({ id }) => id === whole(cash_id));
      const found = register && register.company_id === whole(company_id) && isOpen(register);
      return found ? shiftTotals(shop, register, whole(currency_id)) : { error: 'not_found' };
    },
    'cash/closePosCash': close,
  },
};
