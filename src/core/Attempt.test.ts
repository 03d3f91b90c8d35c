/*
 * Checks which id `Attempt.save` sends after a try that got lost or was refused: 0 for a new
 * record, otherwise that of the record to correct. The back end is a plain list that is searched
 * by name and grows with each stored record.
 */
import { expect, it } from 'vitest';
import { Attempt } from './Attempt';

/** A back end whose ids may be texts, and whose answers get lost on request. */
function records(...rows: { id: number | string; name: string }[]) {
  const saved: [id: number, name: string][] = [];
  const attempt = new Attempt();
  const save = (name: string, { lost = false, refused = false, stored = true } = {}) =>
    attempt.save(
      0,
      async () => rows.filter((row) => row.name === name).map(({ id }) => id),
      async (id) => {
        saved.push([id, name]);
        // With two rows there, the new one gets the id '12'. It is added before the answer gets
        // lost, so the next try can find it.
        if (!id && stored && !refused) rows.push({ id: String(10 + rows.length), name });
        if (lost) throw new Error('lost');
        return refused ? 0 : id || 10;
      },
    );
  return { saved, save };
}

it.each<[string, { stored?: boolean }, ids: number[]]>([
  ['what a lost answer has made is corrected, never what was there before', { stored: true }, [0, 12]],
  ['a record that was there before stays as it is, also after a try that never arrived', { stored: false }, [0, 0]],
])('%s', async (_, { stored }, ids) => {
  // Ids 1 and 2 stood there before the first try, so only 12 can be its own. It is looked for as
  // Ana, though the second try says Ana María.
  const { saved, save } = records({ id: 1, name: 'Ana' }, { id: '2', name: 'Ana' });
  await expect(save('Ana', { lost: true, stored })).rejects.toThrow('lost');
  await save('Ana María');
  expect(saved).toEqual([
    [ids[0], 'Ana'],
    [ids[1], 'Ana María'],
  ]);
});

// The answer 0 is a clear no and ends the doubt, so the second try doesn't look for a record of
// the first.
it('after a refusal the next try is a new one', async () => {
  const { saved, save } = records({ id: 1, name: 'Ana' });
  await save('Ana', { refused: true });
  await save('Ana');
  expect(saved.map(([id]) => id)).toEqual([0, 0]);
});
