import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: {
    alias: { 'react-native': 'react-native-web' },
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
  },
  test: {
    setupFiles: ['./scripts/patience.ts'],
    execArgv: ['--import', './scripts/ownDay.mjs'],
    // Beside builds and browsers a test may wait long for its turn.
    testTimeout: 240_000,
    hookTimeout: 240_000,
    expect: { poll: { timeout: 25_000 } },
    projects: [
      {
        extends: true,
        /** Rules and screens' classes run without drawing anything, on the browser's twins of the device layer. */
        test: {
          name: 'rules',
          include: ['src/**/*.test.ts', 'backend/**/*.test.ts', 'plugins/**/*.test.ts'],
          setupFiles: ['./scripts/testSetup.ts'],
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
        },
      },
    ],
  },
});
