const { createTransformer } = require('babel-jest').default;

/** A scene's code is fetched when it opens; here everything is on the machine. */
const importByRequire = ({ template }) => ({
  visitor: {
    Import({ parentPath }) {
      const [path] = parentPath.node.arguments;
      parentPath.replaceWith(template.expression.ast`Promise.resolve().then(() => require(${path}))`);
    },
  },
});

module.exports = createTransformer({
  configFile: false,
  babelrc: false,
  presets: ['babel-preset-expo'],
  plugins: [importByRequire],
  caller: { name: 'metro', bundler: 'jest', platform: 'android' },
});
