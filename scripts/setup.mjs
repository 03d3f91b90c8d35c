import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** A step that hangs fails after this many milliseconds. Two busy cores may need a quarter of an hour for the tests. */
const LIMIT = 45 * 60_000;

/** Nothing asks a question, and nothing looks for newer versions over the network. */
const env = { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', NO_COLOR: '1' };
delete env.FORCE_COLOR;

/** Runs one command. Its name and time are always told, what it printed only when it failed. */
export function run(name, command) {
  const start = Date.now();
  const printed = [];
  return new Promise((resolve) => {
    const child = spawn(command, { shell: true, env, stdio: ['ignore', 'pipe', 'pipe'], timeout: LIMIT });
    child.stdout.on('data', (chunk) => printed.push(chunk));
    child.stderr.on('data', (chunk) => printed.push(chunk));
    child.on('close', (code) => {
      const output = Buffer.concat(printed).toString();
      const seconds = ((Date.now() - start) / 1000).toFixed(1);
      console.log(`${code === 0 ? 'ok    ' : 'FAILED'} ${name}, ${seconds} s`);
      if (code !== 0) console.log(`\n$ ${command}\n${output}`);
      resolve({ ok: code === 0, output });
    });
  });
}

async function must(name, command) {
  const { ok } = await run(name, command);
  if (!ok) process.exit(1);
}

/** The packages, whenever the list of them is newer than what is installed. */
export async function install() {
  const installed = 'node_modules/.package-lock.json';
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs) return;
  console.log('Installing the packages, which takes a minute.');
  await must('packages', 'npm ci --include=dev');
}

const STAMP = 'dist/built-from';

/** The web app in `dist`, built again only when something that it is made of has changed. */
export async function buildWeb() {
  const source = sourceMark();
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === source) return;
  console.log('Building the app, which takes a minute or two.');
  await must('web app', 'expo export -p web --output-dir dist');
  writeFileSync(STAMP, source);
}

/** Tells one state of the app's files and settings from another. */
function sourceMark() {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  const mark = createHash('sha256').update(JSON.stringify(settings.sort()));
  const tops = readdirSync('.', { withFileTypes: true }).filter((entry) => entry.isFile());
  const files = [
    ...tops.map(({ name }) => name),
    ...readdirSync('src', { recursive: true }).map((name) => join('src', name)),
  ];
  for (const file of files.sort()) {
    if (!/\.(md|test\.ts)$/.test(file) && statSync(file).isFile()) mark.update(file).update(readFileSync(file));
  }
  return mark.digest('hex');
}
