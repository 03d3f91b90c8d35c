const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The browser's barcode reader and database come as files of their own, fetched with their first use.
config.resolver.assetExts.push('wasm');
// A build's settings are written into its files, so files kept from a build with other settings don't serve.
config.cacheVersion = JSON.stringify(Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_')));

module.exports = config;
