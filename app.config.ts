// Lets this file use the app's own modules.
import 'tsx/cjs';
import type { ExpoConfig } from 'expo/config';
import { type ConfigPlugin, withAppDelegate, withMainActivity } from 'expo/config-plugins';
import { ENTRY } from './src/core/config';
import { currentEdition } from './src/core/editions';
import { Palette } from './src/core/palette';
import { appVersion } from './src/platform/device.web';

/** The generated native projects start the entry "main"; this app registers its own name. */
const withEntryName: ConfigPlugin = (config) =>
  withAppDelegate(
    withMainActivity(config, (activity) => {
      activity.modResults.contents = activity.modResults.contents.replace(
        'getMainComponentName(): String = "main"',
        `getMainComponentName(): String = "${ENTRY}"`,
      );
      return activity;
    }),
    (delegate) => {
      delegate.modResults.contents = delegate.modResults.contents.replace(
        'withModuleName: "main"',
        `withModuleName: "${ENTRY}"`,
      );
      return delegate;
    },
  );

const { name, slug } = currentEdition();

const config: ExpoConfig = {
  name,
  slug,
  version: appVersion,
  orientation: 'default',
  userInterfaceStyle: 'light',
  backgroundColor: Palette.nadvar,
  platforms: ['android', 'ios', 'web'],
  // Pushed messages need the edition's own Firebase file; without it the app works and gets none.
  android: { package: `cr.tarvelo.${slug}`, googleServicesFile: process.env.GOOGLE_SERVICES_FILE },
  ios: {
    bundleIdentifier: `cr.tarvelo.${slug}`,
    supportsTablet: true,
    infoPlist: {
      NSBluetoothAlwaysUsageDescription: 'Bluetooth se usa para imprimir recibos.',
      NSLocalNetworkUsageDescription: 'La red local se usa para imprimir recibos y comandas.',
      // Receipt printers that iOS lets an app talk to; the app doesn't start without this list.
      UISupportedExternalAccessoryProtocols: ['com.epson.escpos', 'com.bixolon.protocol', 'com.issc.datapath'],
    },
  },
  web: { bundler: 'metro', output: 'single', lang: 'es' },
  plugins: [
    // Keeps the sign-in token out of a phone's backup: another phone could not read it.
    ['expo-secure-store', { faceIDPermission: false }],
    [
      'expo-camera',
      {
        cameraPermission: 'La cámara se usa para leer códigos de barras.',
        microphonePermission: false,
        recordAudioAndroid: false,
      },
    ],
    ['expo-audio', { microphonePermission: false, recordAudioAndroid: false, enableBackgroundPlayback: false }],
  ],
};

export default withEntryName(config);
