const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// The browser's barcode reader comes as a file of its own, fetched when the scanner opens.
config.resolver.assetExts.push('wasm');

module.exports = config;
