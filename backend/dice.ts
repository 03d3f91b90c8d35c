/** Throws that come the same way at every run with the same seed, so that a failure can be looked at again. */
export interface Dice {
  /** With any number of sides, from 0 on. */
  (sides: number): number;
  /** From 0 to below 1. */
  chance: () => number;
  pick: <Item>(items: readonly Item[]) => Item;
}

export function dice(seed: number): Dice {
  let state = seed;
  const roll = (sides: number) => {
    state = (state * 48271) % 2147483647;
    return state % sides;
  };
  return Object.assign(roll, {
    chance: () => roll(1e6) / 1e6,
    pick: <Item>(items: readonly Item[]): Item => items[roll(items.length)],
  });
}
