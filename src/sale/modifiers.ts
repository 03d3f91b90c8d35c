import { decimal, isSet, whole } from '../api/answers';
import type { Modifier, ModifierOption, Value } from '../api/pos';
import type { DocumentLine } from '../api/table';
import { getQuantity } from '../core/money';
import { numericValue } from '../core/typed';

/** The groups of add-ons as a line holds them: every option with its quantity, none chosen yet. */
export const optionsOf = (modifiers: readonly Modifier[] | null | undefined): Modifier[] =>
  (modifiers ?? []).map(({ id, color, name, options }) => ({
    id,
    color,
    name,
    options: options.map((option) => ({
      id: option.id,
      name: option.name,
      quantity: 1,
      price: option.price,
      apply: 0,
    })),
  }));

/** Price of the chosen add-ons for one unit of the line. */
export const modifiersPrice = (modifiers: readonly Modifier[]): number =>
  modifiers
    .flatMap(({ options }) => options)
    .filter(({ apply }) => isSet(apply))
    .reduce((total, { price, quantity }) => total + (decimal(price) || 0) * decimal(quantity), 0);

const changeOption = (
  modifiers: readonly Modifier[],
  groupId: number,
  optionId: number,
  change: (option: ModifierOption) => Partial<ModifierOption>,
): Modifier[] =>
  modifiers.map((group) =>
    group.id === groupId
      ? {
          ...group,
          options: group.options.map((option) => (option.id === optionId ? { ...option, ...change(option) } : option)),
        }
      : group,
  );

export const toggleOption = (modifiers: readonly Modifier[], groupId: number, optionId: number): Modifier[] =>
  changeOption(modifiers, groupId, optionId, ({ apply }) => ({ apply: isSet(apply) ? 0 : 1 }));

/** Above 1 counts; 1 or less unticks the option; an empty field changes nothing. */
export function setOptionQuantity(
  modifiers: readonly Modifier[],
  groupId: number,
  optionId: number,
  typed: Value,
): Modifier[] {
  const text = numericValue(typed);
  if (text.trim() === '') return [...modifiers];
  return changeOption(modifiers, groupId, optionId, () =>
    decimal(text) > 1 ? { quantity: typeof typed === 'number' ? typed : text } : { quantity: 1, apply: 0 },
  );
}

const normal = (value: Value): Value => {
  const quantity = getQuantity(value);
  return quantity === 0 ? '0.00' : quantity;
};

/** The same for a price, unless it would change: in another currency it has more decimals, which are paid. */
const normalPrice = (price: Value): Value => (decimal(normal(price)) === decimal(price) ? normal(price) : price);

/** What was ordered before the office took it off the item: the document knows no name of it. */
function withFormer(modifiers: readonly Modifier[], selected: DocumentLine['selected_modifiers']): readonly Modifier[] {
  const offered = modifiers.flatMap(({ options }) => options.map(({ id }) => whole(id)));
  const former = new Set(
    selected.map((entry) => whole(entry.modifier_option_id)).filter((id) => !offered.includes(id)),
  );
  if (former.size === 0) return modifiers;
  const options = [...former].map((id) => ({ id, name: 'Aditivo', price: 0 }));
  return [...modifiers, { id: 0, color: '#9E9E9E', name: 'Ya no se ofrecen', options }];
}

/** The item's groups with what a document's line had chosen. */
export const updateModifiers = (
  modifiers: readonly Modifier[],
  selected: DocumentLine['selected_modifiers'],
): Modifier[] =>
  withFormer(modifiers, selected).map(({ id, color, name, options }) => ({
    id,
    color,
    name,
    options: options.flatMap((option) => {
      const chosen = selected.filter((entry) => whole(entry.modifier_option_id) === whole(option.id));
      if (chosen.length === 0) {
        return [{ id: option.id, name: option.name, quantity: 1, price: normalPrice(option.price), apply: 0 }];
      }
      return chosen.map(({ quantity, price }) => ({
        id: option.id,
        name: option.name,
        quantity: normal(quantity),
        price: normalPrice(price),
        apply: 1,
      }));
    }),
  }));
