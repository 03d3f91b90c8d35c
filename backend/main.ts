/*
 * Starts the backend from environment variables, then prints its address, the accounts to sign in
 * with and the addresses for other devices.
 */
import { networkInterfaces } from 'node:os';
import { join } from 'node:path';
import { Edition } from '../src/core/config';
import { startBackend } from './server';

const edition = Number(process.env.COMPANY_TYPE_ID ?? 0);
const port = Number(process.env.PORT ?? 8080);

/**
 * Stays undefined without HOST, and then no address for other devices is listed, since none equals
 * undefined.
 */
const host = process.env.HOST;

const { url, shop } = await startBackend({
  edition,
  port,
  host,
  app: join(import.meta.dirname, '..', 'dist'),
});

/** Online invoicing has no sign-in by PIN. */
const hasPins = edition !== Edition.ONLINE_INVOICING;
const people = shop.users.map(
  ({ email, password, pin, name }) => `  ${email}  ${password}  ${hasPins ? `PIN ${pin}  ` : ''}(${name})`,
);
/** Where other devices find this machine, if it lets them in. */
const others = Object.values(networkInterfaces())
  .flatMap((addresses) => addresses ?? [])
  .filter(({ family, internal, address }) => family === 'IPv4' && !internal && (host === '0.0.0.0' || host === address))
  .map(({ address }) => `  http://${address}:${port}  (telephones in the same network)\n`);
// The start test looks for the URL in the first output on stdout, so printing anything ahead of
// this could break it.
console.log(`\n  ${url}\n${others.join('')}\n${people.join('\n')}\n\n  Ctrl+C ends it.\n`);
