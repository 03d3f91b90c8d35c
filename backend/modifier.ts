/*
 * Lists, saves and deletes the groups of options that products can carry. The routes work on the
 * shop's one list of groups, and products refer to the same objects. A change is therefore made in
 * place, while a deletion has to visit the products as well.
 */
import { whole } from '../src/api/answers';
import type { ModifierOptionRow, ModifierRow } from '../src/api/modifier';
import type { Shop } from './records';
import type { Routes } from './route';
import { contains } from './search';

export const modifierRows = (shop: Shop, company_id: unknown): ModifierRow[] =>
  shop.modifiers
    .filter((modifier) => modifier.company_id === whole(company_id))
    .map(({ options, ...modifier }) => ({ ...modifier, modifier_option: options }));

export const modifier: Routes = {
  signedIn: {
    'modifier/getModifiers': ({ search, company_id }, shop) =>
      modifierRows(shop, company_id).filter(({ name }) => contains(search, name)),
    /** Products hold the group itself, so that a change is theirs at once. */
    'modifier/addModifier'({ modifier_id, modifier_color, modifier_name, company_id, modifier_option }, shop) {
      const known = shop.modifiers.find(({ id }) => id === whole(modifier_id));
      // An id of 0 asks for a new group. Any other id has to be found, so saving a group that was
      // deleted meanwhile gives 0 and doesn't make it anew.
      if (!modifier_name || (!known && whole(modifier_id) !== 0)) return 0;
      // An option without an id gets the next free one, the others keep theirs. A price of 5 is
      // kept as the text 5.00.
      const fields = {
        name: String(modifier_name),
        color: String(modifier_color),
        company_id: whole(company_id),
        options: (modifier_option as ModifierOptionRow[]).map(({ id, name, price }) => ({
          id: id ?? shop.nextId(),
          name,
          price: Number(price).toFixed(2),
        })),
      };
      if (known) return Object.assign(known, fields).id;
      const added = { id: shop.nextId(), ...fields };
      shop.modifiers.push(added);
      return added.id;
    },
    'modifier/deleteModifier'({ modifier_id }, shop) {
      const position = shop.modifiers.findIndex(({ id }) => id === whole(modifier_id));
      if (position < 0) return 0;
      const [gone] = shop.modifiers.splice(position, 1);
      for (const product of shop.products) product.modifiers = product.modifiers.filter(({ id }) => id !== gone.id);
      return 1;
    },
  },
};
