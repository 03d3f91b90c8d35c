const preset = require('jest-expo/android/jest-preset');

/** The phone's own code, with stand-ins for what only a phone has. */
module.exports = {
  ...preset,
  rootDir: '..',
  roots: ['<rootDir>/device'],
  setupFiles: [...preset.setupFiles, '<rootDir>/device/standIns.ts'],
  transform: { ...preset.transform, '\\.[jt]sx?$': '<rootDir>/device/transform.js' },
  transformIgnorePatterns: [],
  testTimeout: 600_000,
};
