import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { type ConfigPlugin, withSettingsGradle } from 'expo/config-plugins';

/** Android compiles these packages from their sources, together with the app. */
const SOCKETS = 'react-native-tcp-socket/android/src/main/java/com/asterinet/react/tcpsocket/TcpSocketClient.java';
const BLUETOOTH =
  'react-native-bluetooth-classic/android/src/main/java/kjd/reactnative/bluetooth/RNBluetoothClassicModule.java';

interface Change {
  /** In the folder of the packages. */
  file: string;
  was: string;
  is: string;
}

export const CHANGES: readonly Change[] = [
  {
    // Else each connection to a printer leaves two threads behind, until Android ends the app. These end after a second.
    file: SOCKETS,
    was: 'Executors.newSingleThreadExecutor()',
    is:
      'new java.util.concurrent.ThreadPoolExecutor(0, 1, 1, java.util.concurrent.TimeUnit.SECONDS, ' +
      'new java.util.concurrent.LinkedBlockingQueue<Runnable>())',
  },
  {
    // Its own choice of a network would bind the whole app to it.
    file: SOCKETS,
    was: 'if (network != null)\n            network.bindSocket(socket);',
    is: 'HouseNetwork.lead(context, socket, remoteInetAddress);',
  },
  {
    // Else a search that can't begin never ends, and no other one can begin after it.
    file: BLUETOOTH,
    was: '            mAdapter.startDiscovery();',
    is: `            if (!mAdapter.startDiscovery()) {
                getReactApplicationContext().unregisterReceiver(mDiscoveryReceiver);
                mDiscoveryReceiver = null;
                promise.reject(Exceptions.DISCOVERY_FAILED.name(), "not started");
            }`,
  },
];

export function changed(source: string, { file, was, is }: Change): string {
  if (source.includes(is)) return source;
  if (!source.includes(was)) throw new Error(`${basename(file)} has changed: see whether it still needs "${is}".`);
  return source.replaceAll(was, is);
}

/** Mends what these packages do wrong on a phone. */
export function mendLibraries(packages = 'node_modules'): void {
  for (const change of CHANGES) {
    const path = join(packages, change.file);
    writeFileSync(path, changed(readFileSync(path, 'utf8'), change));
  }
  const network = 'HouseNetwork.java';
  copyFileSync(join('plugins', network), join(packages, dirname(SOCKETS), network));
}

/** Packages may be installed anew after the native project was made, so each build begins with the mends. */
const MENDING = `
providers.exec {
  workingDir(rootDir.parentFile)
  commandLine("node", "--import", "tsx", "plugins/mend.ts")
}.result.get()
`;

export const withMendedLibraries: ConfigPlugin = (config) =>
  withSettingsGradle(config, (settings) => {
    settings.modResults.contents += MENDING;
    return settings;
  });
