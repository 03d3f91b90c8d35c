/*
 * Compares whole records joined by merged, which gets a record as first read, as edited here and
 * as stored now. The first table calls it alone. The later tests put settled before it, for a save
 * without an answer: its result takes the place of the first reading, so that what has already
 * arrived no longer counts as a change made here.
 */
import { expect, it } from 'vitest';
import { type Joining, merged, settled } from './merged';

type Fields = Record<string, unknown>;

const person = { name: 'Ana', phone: '1', place: { id: 1, name: 'Centro', zone: 1 } };
const prices = { cost: '500', price: '850', taxes: [13], minimum: '2' };
/**
 * When one of the three changes here, all three are taken from here: with price 1000, cost stays
 * 500 and taxes [13], although 900 and [1] are stored by then. A new minimum is outside the group
 * and moves none of them.
 */
const prices_together = { together: [['cost', 'price', 'taxes']] };
/**
 * An id of 0 counts as none, so such an entry is told apart by its whole content and a running
 * count. That keeps two equal Yodo entries two.
 */
const allergy = (id: number, name: string) => ({ id, name });
const peanuts = allergy(1, 'Maní');
const latex = allergy(2, 'Látex');

// A place with another id is taken whole. Joined field by field, id 2 and zone 3 would get the
// name Norte, which belongs to id 3.
it.each<[string, before: Fields, mine: Fields, now: Fields, joined: Fields, joining?: Joining]>([
  [
    'each one’s field',
    person,
    { ...person, phone: '2' },
    { ...person, name: 'Eva' },
    { ...person, name: 'Eva', phone: '2' },
  ],
  ['the last one’s say on the same field', { phone: '1' }, { phone: '2' }, { phone: '3' }, { phone: '2' }],
  [
    'a field that only stands here',
    { phone: '1' },
    { phone: '1', seen: true },
    { phone: '3' },
    { phone: '3', seen: true },
  ],
  ['a number that came as a text', { step: 4 }, { step: '4' }, { step: 11 }, { step: 11 }],
  [
    'the amount that somebody else has changed, where it was only written in another way here',
    { percent: '15.00', code: '15.00' },
    { percent: '15', code: '15' },
    { percent: '3.00', code: '3.00' },
    { percent: '3.00', code: '15' },
    { amounts: ['percent'] },
  ],
  ['a note that was empty here', { note: null }, { note: '' }, { note: 'Alérgica' }, { note: 'Alérgica' }],
  [
    'another place whole, with nothing of the one that somebody else chose',
    { place: person.place },
    { place: { id: 2, name: 'Centro', zone: 3 } },
    { place: { id: 3, name: 'Norte', zone: 1 } },
    { place: { id: 2, name: 'Centro', zone: 3 } },
  ],
  [
    'a new minimum beside a new price',
    prices,
    { ...prices, minimum: '5' },
    { ...prices, cost: '900', price: '1500' },
    { ...prices, cost: '900', price: '1500', minimum: '5' },
    prices_together,
  ],
  [
    'one person’s price with that person’s cost and taxes',
    prices,
    { ...prices, price: '1000' },
    { ...prices, cost: '900', taxes: [1] },
    { ...prices, price: '1000' },
    prices_together,
  ],
  [
    'the entries that both added, without those that either took away',
    { list: [peanuts, allergy(5, 'Polen'), allergy(6, 'Yodo')] },
    { list: [peanuts, allergy(6, 'Yodo'), allergy(0, 'Gluten')] },
    { list: [peanuts, allergy(5, 'Polen'), latex] },
    { list: [peanuts, latex, allergy(0, 'Gluten')] },
  ],
  [
    'two new entries that look the same, once each',
    { list: [] },
    { list: [allergy(0, 'Yodo'), allergy(0, 'Yodo')] },
    { list: [latex] },
    { list: [latex, allergy(0, 'Yodo'), allergy(0, 'Yodo')] },
  ],
  [
    'switches of one list, told apart by their own key',
    {
      rights: [
        { slug: 'sell', on: 0 },
        { slug: 'void', on: 1 },
      ],
    },
    {
      rights: [
        { slug: 'sell', on: 1 },
        { slug: 'void', on: 1 },
      ],
    },
    {
      rights: [
        { slug: 'sell', on: 0 },
        { slug: 'void', on: 0 },
      ],
    },
    {
      rights: [
        { slug: 'sell', on: 1 },
        { slug: 'void', on: 0 },
      ],
    },
    { keys: { rights: 'slug' } },
  ],
])('two people’s changes of a record leave %s', (_, before, mine, now, joined, joining) => {
  expect(merged(before, mine, now, joining)).toEqual(joined);
});

it('counts what a lost save has stored as known, and nothing that others have done', () => {
  const note = (title: string, text: string) => ({ title, text });
  const lists = (...sections: [name: string, content: unknown[]][]) => ({
    lists: sections.map(([name, content]) => ({ name, content })),
  });
  // Keys go by field name at any depth: sections by name, notes by title. The allergies are bare
  // texts without a title, so their own text tells them apart.
  const joining = { keys: { lists: 'name', content: 'title' } };
  const before = lists(['Alergias', ['Maní', 'Yodo']], ['Notas', [note('Asma', ''), note('Gripe', '')]]);
  const sent = lists(['Alergias', ['Maní', 'Polen']], ['Notas', [note('Asma', 'Leve'), note('Gripe', '')]]);
  const now = lists(
    ['Alergias', ['Maní', 'Látex', 'Polen']],
    ['Notas', [note('Asma', 'Leve'), note('Gripe', 'Fuerte')]],
  );
  const known = settled(before, sent, now, joining);
  // Polen was sent and is stored, so it is known. Látex and Fuerte were not sent and must stay
  // out: the next merge would take them for something removed or changed here, and undo them.
  expect(known).toEqual(lists(['Alergias', ['Maní', 'Polen']], ['Notas', [note('Asma', 'Leve'), note('Gripe', '')]]));
  // Taken back here, it goes; what the others wrote stays.
  expect(merged(known, before, now, joining)).toEqual(
    lists(['Alergias', ['Maní', 'Látex', 'Yodo']], ['Notas', [note('Asma', ''), note('Gripe', 'Fuerte')]]),
  );
});

/**
 * What the save sent, where `loaded` is the record before it and `kept` what the back end wrote.
 * The blank goes, 7.5 becomes 7.50, the empty minimum 0.00, and the option gets an id and loses
 * `add`; isAlike still reads each pair as the same.
 */
const typed = {
  name: 'Terraza ',
  discount: '7.5',
  minimum: '',
  partner: { id: 2, name: 'Ana' },
  options: [{ name: 'Soya', price: '300', add: 1 }],
};
const loaded = { name: 'Bar', discount: '5.00', minimum: '4.00', partner: null, options: [{ id: 1, name: 'Miel' }] };
const kept = {
  name: 'Terraza',
  discount: '7.50',
  minimum: '0.00',
  partner: { id: 2, name: 'Ana', phone: '' },
  options: [{ id: 9, name: 'Soya', price: '300.00' }],
};
/**
 * Differs from the stored option only in its id. An option that was sent can claim one stored
 * entry at most, so the second stays somebody else's.
 */
const another = { id: 10, name: 'Soya', price: '300.00' };

it.each<[string, mine: Fields, now: Fields, joined: Fields]>([
  ['sent once more', typed, kept, kept],
  ['typed back', loaded, kept, loaded],
  ['typed back where it never arrived', loaded, loaded, loaded],
  ['sent once more where it never arrived', typed, loaded, typed],
  [
    'with another entry',
    { ...typed, options: [...typed.options, { name: 'Coco', price: '400' }] },
    kept,
    { ...kept, options: [...kept.options, { name: 'Coco', price: '400' }] },
  ],
  [
    'where somebody else has added the same',
    typed,
    { ...kept, options: [...kept.options, another] },
    {
      ...kept,
      options: [...kept.options, another],
    },
  ],
])('knows what a lost save has stored, however the back end writes it: %s', (_, mine, now, joined) => {
  // Merged straight from `loaded`, the first case would end with Soya twice, because nothing there
  // ties id 9 to the option that was sent without an id.
  expect(merged<Fields>(settled<Fields>(loaded, typed, now), mine, now)).toEqual(joined);
});
