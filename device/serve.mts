import { startBackend } from '../backend/server';

/** The local back end in a process of its own, as a phone meets it. Asked, it tells which requests came. */
const { url, requests } = await startBackend();
process.send?.(url);
process.on('message', () => process.send?.(requests));
process.on('disconnect', () => process.exit());
