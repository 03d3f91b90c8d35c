/*
 * Runs the draft functions on a test database and follows the same rows through writing, dropping
 * and a change of user.
 */
import { expect, it } from 'vitest';
import { testBackend } from '../../backend/testing';
import { setEngine } from '../platform/database';
import { openTestEngine } from '../platform/testEngine';
import { draftPlace, dropDrafts, keptDrafts } from './drafts';

const bench = testBackend();
const device = openTestEngine();
setEngine(async () => device);

it('keeps the drafts of each person apart, and drops those of one record alone', async () => {
  await bench.signIn();
  const write = draftPlace('order', '1 note');
  await write({ mine: 'a' });
  // Same user, kind and id as the line before, so REPLACE leaves one row, now waiting.
  await write({ mine: 'b' }, true);
  await draftPlace('order', '1 photos')({ mine: [] });
  await draftPlace('order', '12 note')({ mine: 'c' });
  await draftPlace('visit', '1 note')({ mine: 'd' });
  expect(await keptDrafts('order')).toContainEqual({
    kind: 'order',
    id: '1 note',
    waits: true,
    content: { mine: 'b' },
  });
  // The space ends the record's number: "1 " matches "1 note" and "1 photos", but not "12 note".
  await dropDrafts('order', '1 ');
  expect((await keptDrafts('order', 'visit')).map(({ id, kind }) => `${kind} ${id}`)).toEqual([
    'order 12 note',
    'visit 1 note',
  ]);
  await bench.signIn('gerencia@tarvelo.cr');
  expect(await keptDrafts('order', 'visit')).toEqual([]);
});
