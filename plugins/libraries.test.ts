/*
 * Tries each change on the installed package's source, so an update that rewrites the code fails
 * here, before an Android build does.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { CHANGES, changed } from './libraries';

it.each(CHANGES)('still finds what it mends in $file', (change) => {
  const source = readFileSync(join('node_modules', change.file), 'utf8');
  const mended = changed(source, change);
  expect(mended).toContain(change.is);
  // Mending twice must change nothing, as every build mends again.
  expect(changed(mended, change)).toBe(mended);
  expect(() => changed('', change)).toThrow('has changed');
});
