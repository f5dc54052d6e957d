// Compares the LVGL preview with what LVGL itself drew, and did when it was touched. `npm run lvgl -- --help` tells what it can do.
import { build } from 'esbuild';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import makeLvglFonts from './lvgl-fonts.mjs';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
process.chdir(root);
const outfile = join(root, 'out/show-lvgl-differences.mjs');
await Promise.all([makeLvglFonts(), build({ entryPoints: ['src/lvgl/node/testing/show-differences.ts'], bundle: true, packages: 'external', platform: 'node', format: 'esm', outfile, sourcemap: true })]);
await import(pathToFileURL(outfile));
