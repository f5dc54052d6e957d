// Type-checks every environment with only the types that exist there, and checks the import rules, the names in actions, the style sheets, and that devices can do what the editor offers.
import { spawn } from 'node:child_process';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const run = args =>
    new Promise(resolve => spawn(process.execPath, args, { cwd: root, stdio: 'inherit' }).once('exit', resolve));

const codes = await Promise.all([
    ...['browser', 'node', 'tests'].map(name => run([join('node_modules', 'typescript', 'bin', 'tsc'), '-p', `config/tsconfig.${name}.json`])),
    run(['scripts/check-imports.mjs']),
    run(['scripts/check-actions.mjs']),
    run(['scripts/check-styles.mjs']),
    run(['scripts/check-icons.mjs']),
    run(['scripts/check-exports.mjs']),
    run(['scripts/device-engine.mjs', '--check'])
]);
process.exit(codes.some(code => code !== 0) ? 1 : 0);
