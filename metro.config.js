const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { checkRelease, settings } = require('./plugins/settings');

const [command, ...words] = process.argv.slice(2);
const native = ['android', 'ios'].find(
  (name) => command === `run:${name}` || (command === 'export:embed' && words.includes(name)),
);
if (native && process.env.NODE_ENV === 'production') checkRelease(join(__dirname, native));

const config = getDefaultConfig(__dirname);
// The browser's barcode reader and database come as files of their own, fetched with their first use.
config.resolver.assetExts.push('wasm');
// A build's settings are written into its files, so files kept from a build with other settings don't serve.
config.cacheVersion = JSON.stringify(settings());

module.exports = config;
