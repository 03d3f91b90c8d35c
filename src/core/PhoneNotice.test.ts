/*
 * Follows a notice from the customer's number to the address that would open WhatsApp. Only
 * `openAddress` is replaced, so the number and the text pass through the real code and are read
 * back from the address it was given. `finish` below also plays the person who closes the question
 * at the end.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { dialogs } from '../platform/dialogs';
import { COUNTRIES, flagOf, HOME_COUNTRY } from './countries';
import { PhoneNotice } from './PhoneNotice';

/**
 * `vi.mock` is moved above the imports, so the function that its factory uses has to be hoisted
 * too.
 */
const openAddress = vi.hoisted(() => vi.fn());
vi.mock('../platform/links', () => ({ openAddress }));

let notice: PhoneNotice;
beforeEach(() => {
  notice = new PhoneNotice();
  openAddress.mockReset();
  dialogs.questions = [];
  dialogs.toasts = [];
});

async function finish(): Promise<string | undefined> {
  // Not awaited yet: it ends only after the question it opens has been answered below.
  const told = notice.finish('Guardado', '*Ana & Cía* 😃');
  await vi.waitFor(() => expect(dialogs.question).toBeDefined());
  const title = dialogs.question?.title;
  dialogs.question?.answer(0);
  await told;
  return title;
}

it('writes to whoever has a number, in the country chosen, and tells when the device can not', async () => {
  notice.setCustomer({ phone: ' 8888-1234 ' });
  expect([notice.send_whatsapp, notice.passes()]).toEqual([true, true]);
  notice.selectCountry(COUNTRIES.find(({ name }) => name === 'Panamá') ?? HOME_COUNTRY);
  // The first notice opens, the second doesn't, which changes the title that is told.
  openAddress.mockResolvedValueOnce(true).mockResolvedValueOnce(false);
  expect(await finish()).toBe('Guardado');
  // Reading the parameters back shows that `&`, the accent and the emoji survive the encoding.
  const [address] = openAddress.mock.calls[0];
  expect(Object.fromEntries(new URL(address).searchParams)).toEqual({
    phone: '+507 8888-1234',
    text: '*Ana & Cía* 😃',
  });
  expect(await finish()).toBe('¡Opción de Whatsapp no disponible para este dispositivo!');
});

// A plus sign makes a number whole. Without one it needs more than 10 digits that begin with the
// country's code: 50688881234 has 11, while 5060-1234 has only 8 and gets +506 put before it.
it.each([
  ['+506 8888-1234', '+50688881234'],
  ['50688881234', '+50688881234'],
  ['+1 (305) 555-0123', '+13055550123'],
  ['5060-1234', '+506 5060-1234'],
])('dials %s as %s', async (phone, dialled) => {
  notice.setCustomer({ phone });
  await finish();
  expect(new URL(openAddress.mock.calls[0][0]).searchParams.get('phone')).toBe(dialled);
});

it('needs a customer for a number, and a number for a notice', async () => {
  notice.setCustomerPhone('8888');
  expect([notice.phone, notice.phone_error]).toEqual(['', true]);
  notice.setCustomer({ phone: null });
  // A customer without a number switches the notice off, so nothing is missing and the form
  // passes.
  expect([notice.send_whatsapp, notice.phone_error, notice.passes()]).toEqual([false, false, true]);
  notice.setSendWhatsapp(true);
  expect(notice.passes()).toBe(false);
  notice.setCustomerPhone('8888');
  expect(notice.passes()).toBe(true);
  // No customer means no number and no notice: `finish` skips the sending and tells the plain
  // title.
  notice.setCustomer(null);
  expect(await finish()).toBe('Guardado');
  expect(openAddress).not.toHaveBeenCalled();
});

it('knows each country once, the own one first', () => {
  expect([HOME_COUNTRY.name, HOME_COUNTRY.phone_code, flagOf(HOME_COUNTRY)]).toEqual(['Costa Rica', '+506', '🇨🇷']);
  expect(new Set(COUNTRIES.map(({ country_code }) => country_code)).size).toBe(COUNTRIES.length);
  // `PhoneNotice` cuts off the first character of `phone_code` to compare digits, so it has to be
  // a plus sign.
  for (const country of COUNTRIES) expect(country).toMatchObject({ phone_code: expect.stringMatching(/^\+\d{1,3}$/) });
});
