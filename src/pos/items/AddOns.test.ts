/*
 * Checks how add-ons are chosen, typed and charged, from the dialog's draft to the line in the
 * cart. Each case opens a fresh dialog on its own sale, works the choice as taps and typing would,
 * and then reads either the choice or the cart.
 */
import { describe, expect, it } from 'vitest';
import { lastToast } from '../../../backend/testing';
import type { Modifier } from '../../api/pos';
import { amounts, product, resetPerson, saleWith } from '../../sale/testing';
import { AddOns } from './AddOns';

resetPerson();

const CHEESE = 1;
const BACON = 2;
const modifiers: Modifier[] = [
  {
    id: 3,
    color: '#F44336',
    name: 'Extras',
    options: [
      { id: CHEESE, name: 'Queso', price: '500' },
      { id: BACON, name: 'Tocino', price: 250 },
    ],
  },
];

function open() {
  const sale = saleWith();
  const closed: string[] = [];
  // The stock of 0 does not keep the dish out of the cart: the cases below add it all the same.
  const dialog = new AddOns(sale, product({ modifiers, quantity: 0 }), () => closed.push('closed'));
  const choice = dialog.addOns;
  // `cheese` is a function because the choice replaces its groups on each change; an option read
  // earlier would be stale.
  return { sale, dialog, choice, closed, cheese: () => choice.chosen[0].options[0] };
}

it('charges the chosen add-ons on every unit, once for a double tap', () => {
  const { sale, dialog, choice, closed } = open();
  dialog.setQuantity('3');
  choice.toggle(3, CHEESE);
  choice.step(3, CHEESE, 1);
  choice.toggle(3, BACON);
  dialog.add();
  dialog.add();
  expect([sale.cart.lines.length, closed.length]).toEqual([1, 1]);
  expect(amounts(sale.cart.lines[0])).toEqual([3, 1000, 1130, 3000]);
  expect(sale.cart.lines[0].modifiers_price).toBe(1250);
  // Cheese twice and bacon once make 2 × 500 + 250 = 1250 a unit, so three units come to 3 × (1000
  // + 1250) = 6750.
  expect(sale.totals.subtotal).toBeCloseTo(6750, 6);
});

describe('the quantity of an add-on', () => {
  it.each([
    ['12', '12', 1],
    ['2,5', '2.5', 1],
    ['', 2, 1],
    ['12a', 2, 1],
    ['0.5', 1, 0],
    ['1', 1, 0],
  ])('typed as "%s"', (text, quantity, apply) => {
    // Cheese stands at 2 before the typing, so a text that is refused or empty leaves 2, while 0.5
    // unticks it and puts the quantity back to 1.
    const { choice, cheese } = open();
    choice.toggle(3, CHEESE);
    choice.step(3, CHEESE, 1);
    choice.type(3, CHEESE, text);
    expect(cheese()).toMatchObject({ quantity, apply });
    choice.endTyping();
    expect(cheese()).toMatchObject({ quantity, apply });
  });

  it('may begin with a 1, and counts without leaving the field', () => {
    const { sale, dialog, choice } = open();
    choice.toggle(3, CHEESE);
    choice.type(3, CHEESE, '1');
    choice.type(3, CHEESE, '15');
    dialog.add();
    // The field was not left, yet 15 × 500 is charged, since the line is built from `chosen`,
    // which includes the pending text.
    expect(sale.cart.lines[0].modifiers_price).toBe(7500);
  });

  it.each([1, 2])('going down from %s unticks it', (quantity) => {
    const { choice, cheese } = open();
    choice.toggle(3, CHEESE);
    if (quantity === 2) choice.step(3, CHEESE, 1);
    choice.step(3, CHEESE, -1);
    expect(cheese()).toMatchObject({ quantity: 1, apply: 0 });
  });
});

it.each(['', 0, '-1', 'dos'])('refuses a quantity of "%s"', (quantity) => {
  const { sale, dialog } = open();
  dialog.setQuantity(quantity);
  dialog.add();
  expect(sale.cart.lines).toHaveLength(0);
  expect(lastToast()).toBe('¡Advertencia! / ¡No puede agregar una cantidad menor a 0!');
});
