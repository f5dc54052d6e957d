// Tests use programs and pages of the build, however they are started.
export { buildIfChanged as default } from '../scripts/setup.mjs';
