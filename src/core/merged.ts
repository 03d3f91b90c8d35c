import { isSameText } from './text';

type Fields = Record<string, unknown>;

export interface Joining {
  /** Fields that only make sense with each other, such as a price and its taxes: one change moves them all. */
  together?: readonly (readonly string[])[];
  /**
   * By which field the entries of a list are told apart, where that isn't `id`: 'slug', or 'tax.id' within another; '#'
   * where each keeps its place.
   */
  keys?: Readonly<Record<string, string>>;
  /** Fields for an amount: whoever types "15" where "15.00" is stored changes nothing. */
  amounts?: readonly string[];
}

const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isPlain = (value: unknown): boolean => typeof value !== 'object' || value === null;

/** Whether two values say the same: nothing, an empty text and a number that came as a text included. */
function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((entry, index) => isSame(entry, other[index]));
  }
  if (isFields(one) && isFields(other)) {
    return [...new Set([...Object.keys(one), ...Object.keys(other)])].every((key) => isSame(one[key], other[key]));
  }
  return isPlain(one) && isPlain(other) && String(one ?? '') === String(other ?? '');
}

const AMOUNT = /^-?(\d+\.?\d*|\.\d+)$/;

function isAlikePlain(sent: unknown, stored: unknown): boolean {
  const [one, other] = [sent, stored].map((value) =>
    String(typeof value === 'boolean' ? Number(value) : (value ?? ''))
      .trim()
      .replace(',', '.'),
  );
  const areAmounts = (one || other) !== '' && [one, other].every((text) => AMOUNT.test(text || '0'));
  return areAmounts ? Number(one) === Number(other) : isSameText(one, other);
}

/**
 * Whether `stored` is what the back end makes of what was `sent`: it gives ids, adds fields, and writes amounts, blanks
 * and capitals in its own way.
 */
export function isAlike(sent: unknown, stored: unknown): boolean {
  if (isSame(sent, stored)) return true;
  if (Array.isArray(sent) && Array.isArray(stored)) {
    return sent.length === stored.length && sent.every((entry, index) => isAlike(entry, stored[index]));
  }
  if (isFields(sent) && isFields(stored)) {
    const shared = Object.keys(sent).filter((key) => key in stored && (key !== 'id' || sent.id));
    return shared.length > 0 && shared.every((key) => isAlike(sent[key], stored[key]));
  }
  return isPlain(sent) && isPlain(stored) && isAlikePlain(sent, stored);
}

/** What is `stored`, in the words in which a save without an answer has `sent` it, where both are read as the same. */
export const asSent = <Value>(stored: Value, sent: Value | undefined, read: (value: Value) => unknown): Value =>
  sent !== undefined && read(sent) === read(stored) ? sent : stored;

const at = (entry: unknown, path: string): unknown =>
  path.split('.').reduce((value, name) => (isFields(value) ? value[name] : undefined), entry);

/** The entries by what tells them apart. Those that look the same are counted, so that two of them stay two. */
function keyed(list: unknown[], key: string): Map<string, unknown> {
  const seen = new Map<string, number>();
  return new Map(
    list.map((entry, place) => {
      if (key === '#') return [String(place), entry];
      const own = at(entry, key) ? `${key} ${at(entry, key)}` : JSON.stringify(entry);
      seen.set(own, (seen.get(own) ?? 0) + 1);
      return [`${own} ${seen.get(own)}`, entry] as const;
    }),
  );
}

/** The stored entries, each under the name by which it is `known` here: one that was added had no id yet. */
function namedAs(known: Map<string, unknown>, stored: Map<string, unknown>): Map<string, unknown> {
  const missing = [...known].filter(([name]) => !stored.has(name));
  return new Map(
    [...stored].map(([name, entry]) => {
      const place = known.has(name) ? -1 : missing.findIndex(([, own]) => isAlike(own, entry));
      return [place < 0 ? name : missing.splice(place, 1)[0][0], entry] as const;
    }),
  );
}

const keyOf = (name: string, { keys }: Joining): string => keys?.[name] ?? 'id';

/** Whether nobody has changed a field. */
const isKept = (name: string, before: unknown, value: unknown, { amounts }: Joining): boolean =>
  isSame(before, value) || (!!amounts?.includes(name) && isAlike(value, before));

/** What both lists hold is joined, what one side added stays, and what one side took away goes. */
function joinLists(before: unknown[], mine: unknown[], now: unknown[], key: string, joining: Joining): unknown[] {
  const [old, own] = [before, mine].map((list) => keyed(list, key));
  const stored = namedAs(old, keyed(now, key));
  const kept = [...stored].flatMap(([name, entry]) => {
    if (own.has(name)) return [joinValues(old.get(name), own.get(name), entry, name, joining, true)];
    return old.has(name) ? [] : [entry];
  });
  const added = [...own].filter(
    ([name, entry]) => !stored.has(name) && !(old.has(name) && isSame(entry, old.get(name))),
  );
  return [...kept, ...added.map(([, entry]) => entry)];
}

function joinValues(
  before: unknown,
  mine: unknown,
  now: unknown,
  name: string,
  joining: Joining,
  isEntry = false,
): unknown {
  if (isKept(name, before, mine, joining)) return now;
  if (isSame(now, before)) return mine;
  if (Array.isArray(mine) && Array.isArray(now)) {
    return joinLists(Array.isArray(before) ? before : [], mine, now, keyOf(name, joining), joining);
  }
  if (!isFields(before) || !isFields(mine) || !isFields(now)) return mine;
  // Another customer, place or tax was chosen: nothing of the one goes with the other.
  const isOne = isEntry || (isSame(mine.id, before.id) && isSame(now.id, before.id));
  return isOne ? merged(before, mine, now, joining) : mine;
}

function settleValue(before: unknown, sent: unknown, now: unknown, name: string, joining: Joining): unknown {
  if (isSame(sent, now)) return sent;
  // It never arrived.
  if (isSame(before, now)) return before;
  if (isFields(before) && isFields(sent) && isFields(now)) return settled<Fields>(before, sent, now, joining);
  if (!Array.isArray(sent) || !Array.isArray(now)) return isAlike(sent, now) ? sent : before;
  const key = keyOf(name, joining);
  const [old, own] = [Array.isArray(before) ? before : [], sent].map((list) => keyed(list, key));
  const stored = namedAs(new Map([...old, ...own]), keyed(now, key));
  const inBoth = (entry: string) => own.has(entry) && stored.has(entry);
  const kept = [...old].filter(([entry]) => own.has(entry) || stored.has(entry));
  return [
    ...kept.map(([entry, value]) =>
      inBoth(entry) ? settleValue(value, own.get(entry), stored.get(entry), name, joining) : value,
    ),
    ...[...own].filter(([entry]) => !old.has(entry) && stored.has(entry)).map(([, value]) => value),
  ];
}

/**
 * `before`, where a save had no answer: what was changed with it and stands in the record `now` is no change any more,
 * and can be taken back here. `sent` is the record as it stood here, without what others had changed unseen.
 */
export function settled<Values extends object>(
  before: Partial<Values>,
  sent: Partial<Values>,
  now: Partial<Values>,
  joining: Joining = {},
): Partial<Values> {
  const [old, own, stored] = [before, sent, now] as Fields[];
  const known = Object.keys(own).map((name) => [name, settleValue(old[name], own[name], stored[name], name, joining)]);
  return { ...before, ...Object.fromEntries(known) };
}

/**
 * A record that two people change: `now`, as the back end has it at this moment, with what was changed here since
 * `before` laid over it. Lists are joined entry by entry. Where both changed the same, `mine` has the say. Fields that
 * `now` doesn't have stay as they are here.
 */
export function merged<Values extends object>(
  before: Partial<Values>,
  mine: Values,
  now: Partial<Values>,
  joining: Joining = {},
): Values {
  const [old, own, stored] = [before, mine, now] as Fields[];
  const moved = (name: string) => !isKept(name, old[name], own[name], joining);
  const tied = (joining.together ?? []).filter((group) => group.some(moved)).flat();
  const join = (name: string) =>
    tied.includes(name) ? own[name] : joinValues(old[name], own[name], stored[name], name, joining);
  return { ...mine, ...Object.fromEntries(Object.keys(stored).map((name) => [name, join(name)])) } as Values;
}

/**
 * What others have changed in the record `now`, and a renewal may show in a form that is being filled in: nothing that a
 * person has touched, and nothing that goes with it. A save joins that.
 */
export function untouched<Values extends object>(
  before: Partial<Values>,
  mine: Values,
  now: Partial<Values>,
  joining: Joining = {},
  isTouched: (name: string) => boolean,
): Partial<Values> {
  const [old, own] = [before, mine] as Fields[];
  const moved = (name: string) => isTouched(name) || !isKept(name, old[name], own[name], joining);
  const tied = (joining.together ?? []).filter((group) => group.some(moved)).flat();
  return Object.fromEntries(
    Object.entries(now).filter(([name, value]) => !isSame(old[name], value) && !moved(name) && !tied.includes(name)),
  ) as Partial<Values>;
}
