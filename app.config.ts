// Lets this file use the app's own modules.
import 'tsx/cjs';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withAppDelegate,
  withDangerousMod,
  withEntitlementsPlist,
  withMainActivity,
} from 'expo/config-plugins';
import UPNG from 'upng-js';
import { withMendedLibraries } from './plugins/libraries';
import { keepSettings } from './plugins/settings';
import { ENTRY } from './src/core/config';
import { currentEdition } from './src/core/editions';
import { appVersion } from './src/platform/device.web';
import { Palette } from './src/ui/palette';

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

/** White on a clear ground; the edition's colour lies below it. */
const LOGO = './src/img/logo.png';
const ICON_IOS = 'Images.xcassets/AppIcon.appiconset/App-Icon-1024x1024@1x.png';

/** An iPhone's icon may have no clear parts, so the colour is painted into it. */
const withIosIcon: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'ios',
    (mod) => {
      const logo = UPNG.decode(new Uint8Array(readFileSync(LOGO)).buffer);
      const pixels = new Uint8Array(UPNG.toRGBA8(logo)[0]);
      const ground = Buffer.from(Palette.nadvar.slice(1), 'hex');
      for (let start = 0; start < pixels.length; start += 4) {
        const white = pixels[start + 3] / 255;
        pixels.set([...ground.map((value) => value + (255 - value) * white), 255], start);
      }
      const { platformProjectRoot, projectName = '' } = mod.modRequest;
      // Its last argument, which the types don't know, forbids a palette: that would begin with a clear colour.
      const encode = UPNG.encode as (...values: unknown[]) => ArrayBuffer;
      const icon = encode([pixels.buffer], logo.width, logo.height, 0, undefined, true);
      writeFileSync(join(platformProjectRoot, projectName, ICON_IOS), Buffer.from(icon));
      return mod;
    },
  ]);

/** Only Android gets pushed messages, and Apple gives the right to them to no account without a fee. */
const withoutPush: ConfigPlugin = (config) =>
  withEntitlementsPlist(config, (entitlements) => {
    delete entitlements.modResults['aps-environment'];
    return entitlements;
  });

/** Hosts that this build asks without encryption, as on a shop's own network: phones refuse what nobody announced. */
const openHosts = Object.entries(process.env).flatMap(([setting, value = '']) =>
  setting.startsWith('EXPO_PUBLIC_') && value.startsWith('http:') ? [new URL(value).hostname] : [],
);

const withOpenHosts: ConfigPlugin = (config) =>
  withAndroidManifest(config, (manifest) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
    application.$['android:usesCleartextTraffic'] = openHosts.length > 0 ? 'true' : 'false';
    return manifest;
  });

/** A Bluetooth search needs it up to Android 11 only. */
const withOldLocation: ConfigPlugin = (config) =>
  withAndroidManifest(config, (manifest) => {
    const { manifest: root } = manifest.modResults;
    const location = {
      'android:name': 'android.permission.ACCESS_FINE_LOCATION',
      'android:maxSdkVersion': '30',
      // The package of the Bluetooth printers asks for it without an end.
      'tools:node': 'replace',
    };
    root['uses-permission'] = [...(root['uses-permission'] ?? []), { $: location }];
    AndroidConfig.Manifest.ensureToolsAvailable(manifest.modResults);
    return manifest;
  });

/**
 * Android ends what is on the screen, and draws it anew, at each change that an app doesn't take upon itself: a hand
 * scanner that connects or falls asleep is one.
 */
const CHANGES = ['navigation', 'density', 'fontScale', 'locale', 'layoutDirection'];

/** A till may be without them. Google Play hides an app from devices that lack what its permissions suggest. */
const NOT_NEEDED = ['camera', 'camera.autofocus', 'bluetooth', 'wifi', 'location'];

const withEveryDevice: ConfigPlugin = (config) =>
  withAndroidManifest(config, (manifest) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    const known = activity['android:configChanges']?.split('|') ?? [];
    activity['android:configChanges'] = [...new Set([...known, ...CHANGES])].join('|');
    const { manifest: root } = manifest.modResults;
    const optional = NOT_NEEDED.map((feature) => ({
      $: { 'android:name': `android.hardware.${feature}`, 'android:required': 'false' as const },
    }));
    root['uses-feature'] = [...(root['uses-feature'] ?? []), ...optional];
    return manifest;
  });

/** Lets a release tell whether its settings are those that the native project was made for. */
const withKeptSettings: ConfigPlugin = (config) =>
  (['android', 'ios'] as const).reduce(
    (changed, platform) =>
      withDangerousMod(changed, [
        platform,
        (mod) => {
          keepSettings(mod.modRequest.platformProjectRoot);
          return mod;
        },
      ]),
    config,
  );

/** A store takes each number once: 1.2.3 is 10203. */
const versionCode = appVersion.split('.').reduce((code, part) => code * 100 + Number(part), 0);

const { name, slug } = currentEdition();

/** An iPhone has one text for all that the camera is used for. */
const CAMERA = 'La cámara se usa para leer códigos de barras y tomar fotos.';

const config: ExpoConfig = {
  name,
  slug,
  version: appVersion,
  orientation: 'default',
  userInterfaceStyle: 'light',
  backgroundColor: Palette.nadvar,
  platforms: ['android', 'ios', 'web'],
  // Pushed messages need the edition's own Firebase file; without it the app works and gets none.
  android: {
    package: `cr.tarvelo.${slug}`,
    versionCode,
    blockedPermissions: ['android.permission.SYSTEM_ALERT_WINDOW'],
    googleServicesFile: process.env.GOOGLE_SERVICES_FILE,
    adaptiveIcon: { foregroundImage: LOGO, monochromeImage: LOGO, backgroundColor: Palette.nadvar },
  },
  ios: {
    bundleIdentifier: `cr.tarvelo.${slug}`,
    buildNumber: appVersion,
    supportsTablet: true,
    // It only talks over secure connections as the phone itself makes them.
    config: { usesNonExemptEncryption: false },
    infoPlist: {
      // Else the phone's own buttons speak English.
      CFBundleLocalizations: ['es'],
      NSAppTransportSecurity: {
        NSAllowsLocalNetworking: true,
        NSExceptionDomains: Object.fromEntries(
          openHosts.map((host) => [host, { NSExceptionAllowsInsecureHTTPLoads: true }]),
        ),
      },
      NSBluetoothAlwaysUsageDescription: 'Bluetooth se usa para imprimir recibos.',
      NSLocalNetworkUsageDescription: 'La red local se usa para imprimir recibos y comandas.',
      // An empty list too: without one the app doesn't start.
      UISupportedExternalAccessoryProtocols: (process.env.PRINTER_PROTOCOLS ?? '').split(',').filter(Boolean),
    },
  },
  web: { bundler: 'metro', output: 'single', lang: 'es' },
  plugins: [
    ['expo-splash-screen', { image: LOGO, imageWidth: 288, backgroundColor: Palette.nadvar }],
    // Keeps the sign-in token out of a phone's backup: another phone could not read it.
    ['expo-secure-store', { faceIDPermission: false }],
    [
      'expo-camera',
      {
        cameraPermission: CAMERA,
        microphonePermission: false,
        recordAudioAndroid: false,
      },
    ],
    [
      'expo-image-picker',
      {
        cameraPermission: CAMERA,
        photosPermission: 'Las fotos se usan para ponerlas en productos, clientes y órdenes.',
        microphonePermission: false,
      },
    ],
    ['expo-audio', { microphonePermission: false, recordAudioAndroid: false, enableBackgroundPlayback: false }],
  ],
};

const changes = [
  withEntryName,
  withIosIcon,
  withoutPush,
  withOldLocation,
  withOpenHosts,
  withEveryDevice,
  withMendedLibraries,
  withKeptSettings,
];

export default changes.reduce((changed, change) => change(changed), config);
