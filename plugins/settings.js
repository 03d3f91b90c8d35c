const { existsSync, readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');

/** What a build fixes, by name. */
const settings = () =>
  Object.fromEntries(
    Object.entries(process.env)
      .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
      .sort(),
  );

const FILE = 'settings.json';

/** Beside a native project that was made for them. */
const keepSettings = (folder) => writeFileSync(join(folder, FILE), JSON.stringify(settings(), undefined, 2));

/**
 * An app with other settings than its native project, or without a back end, would be built and never work. Without any
 * setting, as in Xcode, which sees none of a terminal's, those of the native project hold.
 */
function checkRelease(folder) {
  const file = join(folder, FILE);
  const kept = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
  if (!Object.keys(settings()).length) Object.assign(process.env, kept);
  const now = settings();
  const names = [...new Set([...Object.keys(kept), ...Object.keys(now)])].filter((name) => kept[name] !== now[name]);
  if (names.length) {
    const list = names.map((name) => `${name}: ${now[name] ?? 'missing'} instead of ${kept[name] ?? 'none'}`);
    throw new Error(`Set what "prebuild" was run with, or run it again.\n${list.join('\n')}`);
  }
  if (!now.EXPO_PUBLIC_API_URL) throw new Error('A release needs EXPO_PUBLIC_API_URL, the address of its back end.');
}

module.exports = { settings, keepSettings, checkRelease };
