/*
 * Runs the tab bar, the large cart button and the side menu through tables of edition, rights and
 * expected result. Each row calls `work` first, because `posTabs` and `payButton` take neither
 * edition nor rights as arguments. After each test the edition goes back to 0, while the stored
 * rights stay until the next `work` replaces them.
 */
import { afterEach, describe, expect, it } from 'vitest';
import type { CompanySetting } from '../api/pos';
import { AppConfig } from '../core/config';
import { preferences } from '../platform/preferences';
import { menuActions, menuSections } from './posMenu';
import { PRODUCTS, payButton, posTabs, TABLES } from './tabs';

/**
 * Rights are slugs parted by single spaces: 'seepossale addproform' becomes two `{ slug }`
 * objects.
 */
const work = (edition: number, rights: string) => {
  AppConfig.COMPANY_TYPE_ID = edition;
  preferences.set({ permission: rights.split(' ').map((slug) => ({ slug })) });
};
/**
 * The first piece ends in a space, without which 'seecash' and 'seeproduct' would join into one
 * slug. Not every right is here: 'configmodifier', used further down, is left out.
 */
const ALL =
  'seepossale possalepayment possendsale addrestorder seereservation addproform seecustomer seecash ' +
  'seeproduct seecategory seecontrolpanel configprinter';

afterEach(() => {
  AppConfig.COMPANY_TYPE_ID = 0;
});

// The ids are compared as a list, so their order counts too: edition 1 must give 8 before 6.
it.each<[edition: number, rights: string, ids: number[]]>([
  [0, ALL, [1, 2, 6]],
  [0, 'seepossale addproform', [1, 6]],
  [1, 'addproform', [8, 6]],
  [3, ALL, [1, 5, 6]],
  [5, 'seepossale', [1, 7]],
  [7, ALL, [1, 3, 4, 6]],
  [7, 'seepossale possalepayment', [1]],
  [10, ALL, [1, 2, 6]],
  [11, ALL, [1, 6]],
  [16, 'seepossale', [1, 8]],
])('edition %s has its tabs for "%s"', (edition, rights, ids) => {
  work(edition, rights);
  expect(posTabs().map(({ id }) => id)).toEqual(ids);
});

// A row without a title expects no button: `payButton` gives null, and `?.title` turns that into
// the undefined that `toBe` gets.
it.each<[edition: number, rights: string, tab: number, table: string | undefined, title?: string]>([
  [0, 'possalepayment possendsale', PRODUCTS, undefined, 'Facturar'],
  [10, 'possendsale', PRODUCTS, undefined, 'Enviar a caja'],
  [1, 'possendsale', PRODUCTS, undefined],
  [7, 'possalepayment addrestorder', PRODUCTS, 'Mesa 4', 'Facturar'],
  [7, 'addrestorder', PRODUCTS, undefined, 'Asignar Mesa'],
  [7, 'addrestorder', TABLES, 'Mesa 4', 'Asignar Productos a (Mesa 4)'],
  [7, 'addrestorder', PRODUCTS, 'Mesa 4'],
  [7, 'possendsale', PRODUCTS, undefined],
])('edition %s with "%s" on tab %s, table %s: the large button', (edition, rights, tab, table, title) => {
  work(edition, rights);
  expect(payButton(tab, table)?.title).toBe(title);
});

describe('the side menu', () => {
  const setting = { allow_quick_product_pos: 1 } as CompanySetting;

  // The situation is spread last and so replaces the defaults: `{ setting: {} }` takes the quick
  // product flag away. 'addrestorder' alone still gets quickItem, which therefore hangs on the
  // setting and not on that right.
  it.each<[edition: number, rights: string, situation: object, actions: string]>([
    [0, ALL, {}, 'customer quickItem proforma order register'],
    [0, 'seecash', { setting: {} }, 'register'],
    [3, ALL, {}, 'customer quickItem proforma register'],
    [7, ALL, {}, 'customer quickItem takeAway proforma table split register'],
    [7, ALL, { tab: TABLES }, 'customer quickItem takeAway proforma split register'],
    [7, 'addrestorder', { tab: TABLES, table: 'Mesa 4' }, 'quickItem takeAway table'],
    [11, ALL, {}, 'customer quickItem proforma register'],
  ])('of edition %s offers what "%s" allows in %j', (edition, rights, situation, actions) => {
    work(edition, rights);
    const rows = menuActions({ setting, tab: PRODUCTS, proforma: false, ...situation });
    expect(rows.map(({ action }) => action).join(' ')).toBe(actions);
  });

  // An empty list still expects the section itself, with no rows in it. The order of rows within a
  // section is compared, that of the sections is not, since they end up as keys of an object.
  it.each<[edition: number, rights: string, sections: Record<string, string[]>]>([
    [
      0,
      ALL,
      {
        Productos: ['Agregar Categorías', 'Agregar Producto', 'Agregar Servicio'],
        Configuración: ['Panel de control', 'Cajas', 'Configurar impresoras'],
      },
    ],
    [0, 'configmodifier', { Productos: [] }],
    [11, 'seecash', { Configuración: [] }],
  ])('of edition %s opens the forms that "%s" allows', (edition, rights, sections) => {
    work(edition, rights);
    const shown = menuSections(0).map(({ title, rows }) => [title, rows.map((row) => row.title)]);
    expect(Object.fromEntries(shown)).toEqual(sections);
  });
});
