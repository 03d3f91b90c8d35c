const preset = require('jest-expo/android/jest-preset');

/** A scene's code is fetched when it opens; here everything is on the machine. */
const importByRequire = ({ template }) => ({
  visitor: {
    Import({ parentPath }) {
      const [path] = parentPath.node.arguments;
      parentPath.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${path}))`);
    },
  },
});

const babel = {
  configFile: false,
  babelrc: false,
  presets: ['babel-preset-expo'],
  plugins: [importByRequire],
  caller: { name: 'metro', bundler: 'jest', platform: 'android' },
};

/** The phone's own code, with stand-ins for what only a phone has. */
module.exports = {
  ...preset,
  rootDir: '..',
  roots: ['<rootDir>/device'],
  setupFiles: [...preset.setupFiles, '<rootDir>/device/standIns.ts'],
  transform: { ...preset.transform, '\\.[jt]sx?$': ['babel-jest', babel] },
  transformIgnorePatterns: [],
  testTimeout: 600_000,
};
