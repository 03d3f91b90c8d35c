import { join } from 'node:path';
import { startBackend } from './server';

const edition = Number(process.env.COMPANY_TYPE_ID ?? 0);
const port = Number(process.env.PORT ?? 8080);

const { url, shop } = await startBackend({
  edition,
  port,
  host: process.env.HOST,
  app: join(import.meta.dirname, '..', 'dist'),
});

const people = shop.users.map(({ email, password, pin, name }) => `  ${email}  ${password}  PIN ${pin}  (${name})`);
console.log(`\n  ${url}\n\n${people.join('\n')}\n\n  Ctrl+C ends it.\n`);
