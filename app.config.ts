import type { ExpoConfig } from 'expo/config';
import { type ConfigPlugin, withAppDelegate, withMainActivity } from 'expo/config-plugins';

const ENTRY = 'TarveloAppRN';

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

const EDITIONS: Record<string, [name: string, slug: string, color: string]> = {
  0: ['Tarvelo POS', 'pos', '#2196F3'],
  1: ['Tarvelo Taller', 'taller', '#1B3459'],
  3: ['Tarvelo Médico', 'medico', '#009688'],
  5: ['Tarvelo Electrónica', 'electronica', '#46024f'],
  7: ['Tarvelo Restaurante', 'restaurante', '#F44336'],
  10: ['Tarvelo Ferretería', 'ferreteria', '#FFC107'],
  11: ['Tarvelo Factura', 'factura', '#1a1b2f'],
  12: ['Tarvelo Acueducto', 'acueducto', '#3F51B5'],
  16: ['Tarvelo Lavacar', 'lavacar', '#006D97'],
};

const [name, slug, color] = EDITIONS[process.env.EXPO_PUBLIC_COMPANY_TYPE_ID ?? '0'] ?? EDITIONS[0];

const config: ExpoConfig = {
  name,
  slug,
  version: '1.0.0',
  orientation: 'default',
  userInterfaceStyle: 'light',
  backgroundColor: color,
  platforms: ['android', 'ios', 'web'],
  // Pushed messages need the edition's own Firebase file; without it the app works and gets none.
  android: { package: `cr.tarvelo.${slug}`, googleServicesFile: process.env.GOOGLE_SERVICES_FILE },
  ios: { bundleIdentifier: `cr.tarvelo.${slug}`, supportsTablet: true },
  web: { bundler: 'metro', output: 'single' },
  plugins: [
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
