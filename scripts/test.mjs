import { install, run } from './setup.mjs';

await install();

const totals = { passed: 0, failed: 0, skipped: 0 };

/** A check without tests of its own counts as one. */
async function check(name, command) {
  const { ok } = await run(name, command);
  totals[ok ? 'passed' : 'failed'] += 1;
}

/** Counts what the runner's closing line says. A run that ran nothing, or broke outside a test, counts as one failure. */
async function tests(name, command) {
  const { ok, output } = await run(name, command);
  const closing = /^ *Tests[ :].*$/m.exec(output)?.[0] ?? '';
  const count = (result) => Number(new RegExp(`(\\d+) ${result}`).exec(closing)?.[1] ?? 0);
  totals.passed += count('passed');
  totals.skipped += count('skipped') + count('todo');
  if (ok && count('passed')) return;
  if (ok) console.log(`FAILED ${name}: no test ran`);
  totals.failed += count('failed') || 1;
}

/** One after the other, on the core that the tests beside them leave free. */
async function others() {
  await check('format and lint', 'biome check --error-on-warnings');
  await check('types', 'tsc --noEmit');
  await tests('a phone’s own code', 'jest -c device/jest.config.js --runInBand --forceExit');
  await check('Android bundle', 'expo export -p android --output-dir .expo/android');
}

await Promise.all([tests('rules, screens and main roads in a browser', 'vitest run --maxWorkers=100%'), others()]);

const skipped = totals.skipped ? `, ${totals.skipped} skipped` : '';
console.log(`\n${totals.passed} passed, ${totals.failed} failed${skipped}`);
process.exitCode = totals.failed ? 1 : 0;
