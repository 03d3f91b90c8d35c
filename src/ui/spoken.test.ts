/*
 * Checks which words are gathered from nested elements and how they are joined.
 */
import { createElement } from 'react';
import { expect, it } from 'vitest';
import { spoken } from './spoken';

it('says what stands on a button after its name', () => {
  const price = createElement('b', null, 'Precio: ', createElement('i', null, '₡', 1150));
  // Null, false and blanks vanish, but 0 stays: it is already the text '0' when empty ones are
  // dropped.
  expect(spoken('Arroz', price, null, false, '', 0)).toBe('Arroz: Precio: ₡1150, 0');
  expect([spoken('Arroz', undefined, ' '), spoken(null, 1150), spoken(undefined)]).toEqual(['Arroz', '1150', '']);
});
