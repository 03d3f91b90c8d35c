/*
 * Translates an installation order between what the service stores, what the form holds and what
 * is sent, and judges whether it is complete. `valuesOf` makes form values from a stored order,
 * `missing` marks what a save still lacks, and `bodyOf` pairs the new values with the old ones.
 * For lost answers and simultaneous edits, `gist` tells whether two orders say the same, and
 * `joinedSlots` merges their photos. Serials and photos live in lists of fixed length with blanks
 * for empty places, because a position is what pairs a new entry with its old one.
 */
import { isSet, UnexpectedAnswer, whole } from '../api/answers';
import type {
  ConsumableCount,
  ConsumableKey,
  DeviceKey,
  InstallationPlan,
  PhotoKey,
  PhotoSlot,
  SentInstallation,
  SerialSlot,
  StoredInstallation,
} from '../api/installation';
import { asSent } from '../core/merged';

const named = (names: string[]) => names.map((name) => ({ name }));

/**
 * The form holds a position in this list, the service the name. A name must match the stored one
 * exactly, or `valuesOf` finds no type.
 */
export const ORDER_TYPES = named(['Instalación', 'Reparación', 'Cambio de plan', 'Adición de equipos']);
/** Of set-top boxes: position and quantity are the same number. */
export const QUANTITIES = named(['0', '1', '2', '3', '4']);
/**
 * Length of both serial lists whatever the quantity; it has to cover the highest of QUANTITIES.
 */
const MOST = 4;

/** `category` is the service's own word for it. */
export const CATEGORIES = [
  { id: 1, key: 'antena', slots: 4, category: 'Antena', title: 'Antena', icon: 'satellite-uplink' },
  { id: 2, key: 'fachada', slots: 4, category: 'Fachada', title: 'Fachada', icon: 'home-outline' },
  { id: 3, key: 'order', slots: 1, category: 'Orden', title: 'Orden de trabajo', icon: 'clipboard-text-outline' },
  { id: 4, key: 'lnb', slots: 1, category: 'Lnb', title: 'LNB', icon: 'satellite-variant' },
  { id: 5, key: 'wires', slots: 4, category: 'Cableado', title: 'Cableado', icon: 'cable-data' },
  { id: 6, key: 'quality', slots: 1, category: 'Calidad y potencia', title: 'Calidad y potencia', icon: 'signal' },
  { id: 7, key: 'location', slots: 1, category: 'Coordenada', title: 'Coordenada', icon: 'map-marker' },
  { id: 8, key: 'inventory', slots: 12, category: 'Inventario', title: 'Inventario', icon: 'package-variant' },
] as const;

export const CONSUMABLES: { key: ConsumableKey; label: string; placeholder: string }[] = [
  { key: 'eltel', label: 'Eltel', placeholder: 'Eltel' },
  { key: 'kuband', label: 'Kuband', placeholder: 'Kuband' },
  { key: 'simple', label: 'LNB Simple', placeholder: 'Simple' },
  { key: 'doble', label: 'LNB Doble', placeholder: 'Doble' },
  { key: 'cable', label: 'Cable', placeholder: 'Cable' },
  { key: 'conectores', label: 'Conectores', placeholder: 'Conectores' },
  { key: 'grapas', label: 'Grapas', placeholder: 'Grapas' },
  { key: 'multiswitch', label: 'Multiswitch', placeholder: 'Multiswitch' },
];

const DEVICES: DeviceKey[] = ['imei_internet', 'sim_imei_internet', 'lfi_internet', 'sim_lfi_internet'];

/** What the form holds, hidden fields included. */
export interface Values
  extends Record<DeviceKey, string>,
    Record<ConsumableKey, string>,
    Record<PhotoKey, readonly PhotoSlot[]> {
  order_number: string;
  customer_identification: string;
  /**
   * Null until one is chosen. 0 is a valid choice here and in the quantity, so both are compared
   * with null and not tested for truth.
   */
  order_type_index: number | null;
  quantity_index: number | null;
  plan: InstallationPlan | null;
  /**
   * Four places, with an empty text where there is no box; places beyond the quantity may still
   * hold serials of a stored order.
   */
  stb: readonly string[];
  smartcard: readonly string[];
}

const record = <Key extends string, Value>(keys: readonly Key[], make: (key: Key) => Value) =>
  Object.fromEntries(keys.map((key) => [key, make(key)])) as Record<Key, Value>;

const consumableKeys = CONSUMABLES.map(({ key }) => key);
const text = (value: unknown): string => String(value ?? '');
/**
 * `findIndex` gives -1 for a value that isn't in the list, which the form shows as nothing chosen.
 */
const position = (found: number): number | null => (found < 0 ? null : found);
const emptyList = (): string[] => Array<string>(MOST).fill('');

const byCategory = <Value>(make: (category: (typeof CATEGORIES)[number]) => Value) =>
  Object.fromEntries(CATEGORIES.map((category) => [category.key, make(category)])) as {
    [Key in PhotoKey]: Value;
  };

/**
 * All slots of a category carry the id of the category, so the id doesn't tell one slot from
 * another; its place does.
 */
const emptySlots = () =>
  byCategory(({ id, slots }): readonly PhotoSlot[] =>
    Array.from({ length: slots }, () => ({ id, image: '', name: '', photo_url: '' })),
  );

export const emptyValues = (): Values => ({
  order_number: '',
  customer_identification: '',
  order_type_index: null,
  quantity_index: null,
  plan: null,
  stb: emptyList(),
  smartcard: emptyList(),
  ...record(DEVICES, () => ''),
  ...record(consumableKeys, () => ''),
  ...emptySlots(),
});

/** Serials that found no place would be lost with the next save. */
function serials(list: readonly (string | null)[] | null): string[] {
  // A null within the list becomes an empty text. ['A', null] is then padded with four blanks and
  // cut to ['A', '', '', ''].
  const found = (list ?? []).map(text);
  if (found.length > MOST) throw new UnexpectedAnswer('too many serials');
  return [...found, ...emptyList()].slice(0, MOST);
}

function photosOf({ order, path }: StoredInstallation) {
  const empty = emptySlots();
  return byCategory(({ key, category }) => {
    // Stored photos fill the slots from the first on, in the order in which the service lists
    // them; the slots left over stay empty.
    const stored = (order.photos ?? []).filter((photo) => photo.category === category);
    return empty[key].map((slot, place) => (stored[place] ? storedSlot(slot, path, stored[place].photo_url) : slot));
  });
}

/**
 * A stored photo has a name and no `photo_url`. One just taken is the reverse, with its picture in
 * `photo_url` and an empty name; merging, checking and sending all tell the two apart by this.
 */
export const storedSlot = ({ id }: PhotoSlot, path: string, name: string): PhotoSlot => ({
  id,
  image: { uri: `${path}${name}` },
  name,
  photo_url: '',
});

/**
 * Consumables are typed as free text but stored as numbers: '25m' counts as 25, 'muchas' as 0.
 */
const count = (value: string): number => whole(value) || 0;

/**
 * Only the consumables look at `sent`: a '25m' that was sent comes back as 25, and comparing both
 * through `count` shows them to be the same amount.
 */
export function valuesOf(stored: StoredInstallation, sent: Partial<Values> = {}): Values {
  const { order } = stored;
  // The order doesn't say whether its plan has such a device; one that was installed tells it.
  const is_lfi = text(order.lfi_internet).trim() ? 1 : 0;
  // Quantities are compared as whole numbers, so 2 and '2' both fit. A type or quantity outside
  // the lists becomes null and must be chosen before the next save. A plan is null only when the
  // order has no package name at all; an empty name still makes a plan.
  return {
    order_number: text(order.order_number),
    customer_identification: text(order.customer_identification),
    order_type_index: position(ORDER_TYPES.findIndex(({ name }) => name === order.order_type)),
    quantity_index: position(QUANTITIES.findIndex(({ name }) => whole(name) === whole(order.quantity))),
    plan:
      (order.package_name ?? null) === null
        ? null
        : { nombre: text(order.package_name), is_internet: order.is_internet, is_lfi },
    stb: serials(order.stb),
    smartcard: serials(order.smartcard),
    ...record(DEVICES, (key) => text(order[key])),
    ...record(consumableKeys, (key) => asSent(text(order[key]), sent[key], count)),
    ...photosOf(stored),
  };
}

/**
 * The photos of a category as two people leave them: what the other has added takes the free places. `known` are the names
 * of those that nobody has added meanwhile.
 */
export function joinedSlots(
  known: ReadonlySet<string>,
  mine: readonly PhotoSlot[],
  now: readonly PhotoSlot[],
): PhotoSlot[] {
  const [kept, there] = [mine, now].map((slots) => new Set(slots.map(({ name }) => name)));
  // With a known, mine [a, X just taken, empty] and now [a, b], the added one is b and the result
  // is [a, X, b]. A name that is in `mine` already is left out, or it would appear twice.
  const added = now.filter(({ name }) => !known.has(name) && !kept.has(name));
  return mine.map((slot) => {
    // A slot is free when it holds nothing new and its stored photo, if it had one, has been
    // removed meanwhile. A photo just taken keeps its slot in any case.
    const isFree = !slot.photo_url && (!slot.name || !there.has(slot.name));
    return isFree ? (added.shift() ?? { id: slot.id, image: '', name: '', photo_url: '' }) : slot;
  });
}

/** `old` is what the order held when it was loaded: the service works out from both what has changed hands. */
export function bodyOf(id: number, created_by: string, values: Values, old: Values): SentInstallation {
  const slot = (serial: string, old_serial: string): SerialSlot => ({ serial, old_serial });
  // A box that goes is sent as an empty serial beside its old one, as { serial: '', old_serial:
  // 'B' }. The places must match for this, which the fixed length of both lists ensures.
  const list = (key: 'stb' | 'smartcard') => values[key].map((serial, place) => slot(serial, old[key][place]));
  // Inventory and consumables travel as JSON texts inside the body, the images as plain lists. The
  // fallbacks for type and quantity satisfy the types; `missing` marks a null in either, and
  // `addOrder` checks that before it saves.
  return {
    id,
    created_by,
    order_number: values.order_number,
    identification_client: values.customer_identification,
    type_order: ORDER_TYPES[values.order_type_index ?? 0].name,
    quantity: values.quantity_index ?? 0,
    package_name: values.plan?.nombre ?? '',
    tecnico_inventario: JSON.stringify({
      stb: list('stb'),
      smartcard: list('smartcard'),
      ...record(DEVICES, (key) => slot(values[key], old[key])),
    }),
    tecnico_consumibles: JSON.stringify(
      record(consumableKeys, (key): ConsumableCount => ({ new: count(values[key]), old: count(old[key]) })),
    ),
    imagenes: byCategory(({ key }) => [...values[key]]),
  };
}

/** All but the photos, however the service keeps blanks and capitals: one order is another when this differs. */
export const gist = (values: Values): string =>
  JSON.stringify([
    ...[values.order_number, values.customer_identification, values.plan?.nombre ?? '', ...values.stb].map(plain),
    ...[...values.smartcard, ...DEVICES.map((key) => values[key])].map(plain),
    values.order_type_index,
    values.quantity_index,
    ...consumableKeys.map((key) => count(values[key])),
  ]);

/**
 * ' STB 9 ' and 'stb 9' become equal. Dashes stay, so 'A1-23' and 'A12-3' remain two different
 * serials.
 */
const plain = (value: string): string => value.trim().toLowerCase();

type Marks = Partial<Record<keyof Values, boolean>>;

const blank = (value: string): boolean => value.trim() === '';

/** What is missing; photos are asked for when all the fields are filled. */
export function missing(values: Values): Marks {
  const { quantity_index, plan } = values;
  // Only as many places as there are boxes are looked at: with quantity 2, ['A', '', '', ''] lacks
  // one, with quantity 1 nothing. While no quantity is chosen, the serials are not marked.
  const lacks = (key: 'stb' | 'smartcard') => values[key].slice(0, quantity_index ?? 0).some(blank);
  // A device and its SIM are asked for together, and only if the plan includes that device. A flag
  // of '0' counts as not included, just like 0.
  const fields: Marks = {
    order_number: blank(values.order_number),
    customer_identification: blank(values.customer_identification),
    order_type_index: values.order_type_index === null,
    quantity_index: quantity_index === null,
    plan: plan === null,
    stb: lacks('stb'),
    smartcard: lacks('smartcard'),
    imei_internet: isSet(plan?.is_internet) && blank(values.imei_internet),
    sim_imei_internet: isSet(plan?.is_internet) && blank(values.sim_imei_internet),
    lfi_internet: isSet(plan?.is_lfi) && blank(values.lfi_internet),
    sim_lfi_internet: isSet(plan?.is_lfi) && blank(values.sim_lfi_internet),
  };
  if (Object.values(fields).some(Boolean)) return fields;
  // A category has a photo as soon as one slot holds a stored name or a new picture.
  const empty = (key: PhotoKey) => values[key].every(({ name, photo_url }) => blank(name) && blank(photo_url));
  // Inventory photos are asked for only when at least one box was installed.
  return byCategory(({ key }) => (key !== 'inventory' || !!quantity_index) && empty(key));
}
