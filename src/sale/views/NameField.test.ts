/*
 * Follows one cart through typing, erasing, leaving and choosing another customer, comparing what
 * the field shows with what the cart holds.
 */
import { expect, it } from 'vitest';
import type { Customer } from '../../api/pos';
import { Cart } from '../Cart';
import { NameField } from './NameField';

it('whose name is rubbed out is billed by the name that is shown, however the field is left', () => {
  const cart = new Cart();
  const draw = () => new NameField(cart, cart.nameCustomer);
  const field = draw();
  // The id is compared too, since renaming must keep the same customer.
  const state = (shown = field) => [shown.text, cart.customer?.name, cart.customer?.id];
  cart.selectCustomer({ id: 5, name: 'Ana' } as Customer);
  for (const text of ['An', 'A', '']) field.type(text);
  expect(state()).toEqual(['', 'Ana', 5]);
  // The phone is turned.
  expect(state(draw())).toEqual(['Ana', 'Ana', 5]);
  field.type('Rosa');
  expect(state()).toEqual(['Rosa', 'Rosa', 5]);
  field.type(' ');
  field.leave();
  expect(state()).toEqual(['Ana', 'Ana', 5]);

  // A newly chosen customer replaces the emptied text at once, without the field being left.
  field.type('');
  cart.selectCustomer({ id: 6, name: 'Beto' } as Customer);
  expect(state()).toEqual(['Beto', 'Beto', 6]);
  field.type('');
  expect(state()).toEqual(['', 'Beto', 6]);

  // With no customer chosen there is no name to fall back on, so erasing leaves none.
  cart.selectCustomer(null);
  field.type('Juan');
  field.type('');
  expect(state()).toEqual(['', undefined, undefined]);
});
