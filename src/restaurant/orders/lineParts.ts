import { decimal, isSet } from '../../api/answers';
import type { SaleLine } from '../../api/pos';

interface Part {
  /** What belongs together moves together. */
  keys: readonly (keyof SaleLine)[];
  /** Tells two lines apart, whether the back end or this device wrote them. */
  text: (line: SaleLine) => string;
}

const amount = (value: unknown): string => (decimal(value as string) || 0).toFixed(2);

/** What people change of a line besides its quantity. */
const PARTS = {
  name: { keys: ['name'], text: ({ name }) => name?.trim() ?? '' },
  price: { keys: ['price', 'real_price', 'price_fragment'], text: ({ real_price }) => amount(real_price) },
  discount: { keys: ['discount_percent', 'discount'], text: ({ discount_percent }) => amount(discount_percent) },
  addOns: {
    keys: ['modifiers', 'modifiers_price'],
    // Not by group: what the office has taken off the dish meanwhile stands in one of its own.
    text: ({ modifiers, modifiers_price }) =>
      modifiers
        .flatMap(({ options }) => options.filter(({ apply }) => isSet(apply)))
        .map(({ id, quantity }) => [id, amount(quantity)].join())
        .concat(amount(modifiers_price))
        .sort()
        .join(' '),
  },
  note: { keys: ['observation'], text: ({ observation }) => observation?.trim() ?? '' },
} satisfies Record<string, Part>;

export type PartName = keyof typeof PARTS;

const NAMES = Object.keys(PARTS) as PartName[];

export const changedParts = (before: SaleLine, after: SaleLine): PartName[] =>
  NAMES.filter((name) => PARTS[name].text(before) !== PARTS[name].text(after));

/** A line with all that somebody else may have changed of it, except what was set here. */
export function withOthers(line: SaleLine, stored: SaleLine, set: readonly PartName[]): SaleLine {
  const keys = NAMES.filter((name) => !set.includes(name)).flatMap(
    (name): readonly (keyof SaleLine)[] => PARTS[name].keys,
  );
  const taken = Object.fromEntries(keys.map((key) => [key, stored[key]]));
  return { ...line, ...taken, cabys_code: line.cabys_code || stored.cabys_code };
}
