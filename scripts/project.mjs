// Checks and formats project files: `npm run project -- check FILE`. Without arguments it lists what it can do.
import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { installPackages, root } from './setup.mjs';

await installPackages();
const [{ buildPrograms }, { default: writeDeviceEngine }] = await Promise.all([import('./build.mjs'), import('./device-engine.mjs')]);
await Promise.all([buildPrograms({ names: ['project'], minify: false }), writeDeviceEngine()]);
const program = join(root, 'out/project.js');
const options = { stdio: 'inherit', cwd: process.env.INIT_CWD };
process.exit(spawnSync(process.execPath, ['--enable-source-maps', program, ...process.argv.slice(2)], options).status ?? 1);
