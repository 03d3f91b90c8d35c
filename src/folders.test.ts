/*
 * Reads the sources under src as text and collects every relative path that leads to a folder on
 * the same floor or a higher one.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, it } from 'vitest';

/** From top to bottom. Every other folder stands above these, and only `app` may use it. */
const FLOORS = [
  ['restaurant', 'checkout', 'workshop', 'water', 'installation'],
  ['customers', 'printing'],
  ['sale'],
  ['ui'],
  ['core'],
  ['api'],
  ['platform'],
  ['backend', 'package.json'],
];
/**
 * An unlisted folder gives -1: it may use every listed one, but no other unlisted one.
 */
const floorOf = (folder: string) => FLOORS.findIndex((floor) => floor.includes(folder));

it('lets each folder use only what stands below it: what two of them need moves down', () => {
  const refused: string[] = [];
  for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' })) {
    const [folder] = file.split('/');
    if (folder === 'app' || !/\.tsx?$/.test(file)) continue;
    // Any quoted path counts, also in lazy imports and mocks.
    for (const [, path] of readFileSync(join('src', file), 'utf8').matchAll(/'(\.\.\/[^']+)'/g)) {
      const [used] = join(dirname(file), path).replace('../', '').split('/');
      if (used !== folder && floorOf(used) <= floorOf(folder)) refused.push(`src/${file} uses ${path}`);
    }
  }
  expect(refused).toEqual([]);
});
