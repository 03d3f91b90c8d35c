export { buildWeb as default } from '../scripts/setup.mjs';
