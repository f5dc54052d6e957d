// Checks and formats project files: `npm run project -- check FILE`. Without arguments it lists what it can do.
import { spawnSync } from 'node:child_process';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildPrograms } from './build.mjs';
import writeDeviceEngine from './device-engine.mjs';

await Promise.all([buildPrograms({ names: ['project'], minify: false }), writeDeviceEngine()]);
const program = join(dirname(fileURLToPath(import.meta.url)), '../out/project.js');
const options = { stdio: 'inherit', cwd: process.env.INIT_CWD };
process.exit(spawnSync(process.execPath, ['--enable-source-maps', program, ...process.argv.slice(2)], options).status ?? 1);
