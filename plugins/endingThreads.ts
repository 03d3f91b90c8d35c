import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type ConfigPlugin, withDangerousMod } from 'expo/config-plugins';

const CLIENT = 'react-native-tcp-socket/android/src/main/java/com/asterinet/react/tcpsocket/TcpSocketClient.java';
const STAYING = 'Executors.newSingleThreadExecutor()';
/** One thread as well, which ends when it has had nothing to do for a second. */
const ENDING =
  'new java.util.concurrent.ThreadPoolExecutor(0, 1, 1, java.util.concurrent.TimeUnit.SECONDS, ' +
  'new java.util.concurrent.LinkedBlockingQueue<Runnable>())';

/** Without this each connection to a printer leaves two threads behind, until Android ends the app. */
export function endThreads(source: string): string {
  if (!source.includes(STAYING) && !source.includes(ENDING)) {
    throw new Error('react-native-tcp-socket starts its threads in another way: see whether they end, and adapt this.');
  }
  return source.replaceAll(STAYING, ENDING);
}

/** The package is compiled together with the app, from its sources. */
export const withEndingThreads: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'android',
    (mod) => {
      const client = join(mod.modRequest.projectRoot, 'node_modules', CLIENT);
      writeFileSync(client, endThreads(readFileSync(client, 'utf8')));
      return mod;
    },
  ]);
