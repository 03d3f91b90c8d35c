import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: {
    alias: { 'react-native': 'react-native-web' },
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
  },
  test: {
    projects: [
      {
        extends: true,
        /** Rules and screens' classes run without drawing anything, on the browser's twins of the device layer. */
        test: {
          name: 'rules',
          include: ['src/**/*.test.ts', 'backend/**/*.test.ts', 'plugins/**/*.test.ts'],
          setupFiles: ['./scripts/testSetup.ts'],
          // Beside two builds and a browser a test may wait for its turn.
          testTimeout: 30_000,
          hookTimeout: 30_000,
          server: { deps: { inline: ['react-native-web'] } },
        },
      },
      {
        extends: true,
        /** The main roads run in a real browser over the built web app. */
        test: {
          name: 'journeys',
          include: ['journeys/**/*.test.ts'],
          globalSetup: './journeys/build.ts',
          testTimeout: 240_000,
          hookTimeout: 240_000,
        },
      },
    ],
  },
});
