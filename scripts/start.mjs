/*
 * Starts the back end once packages and web build are current; a taken port gets a hint, other
 * errors stay errors.
 */
import { buildWeb, install } from './setup.mjs';

await install();
await buildWeb();

await import('tsx');
try {
  await import('../backend/main.ts');
} catch (error) {
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`Port ${error.port} is taken. Choose another one: PORT=${error.port + 1} npm start`);
  process.exitCode = 1;
}
