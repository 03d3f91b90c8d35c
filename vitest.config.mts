import { defineConfig } from 'vitest/config';

/** Rules and screens' classes run without drawing anything, on the browser's twins of the device layer. */
export default defineConfig({
  resolve: {
    alias: { 'react-native': 'react-native-web' },
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
  },
  test: {
    include: ['src/**/*.test.ts', 'backend/**/*.test.ts'],
    setupFiles: ['./scripts/testSetup.ts'],
    server: { deps: { inline: ['react-native-web'] } },
  },
});
