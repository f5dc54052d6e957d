// Measures the figures that this project promises: `npm run bench`, or `npm run bench -- NAME` for tests/bench/NAME.bench.ts.
// Each file is bundled and runs in a process of its own, so that no measurement disturbs another.
import { build } from 'esbuild';
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { openScreen } from './screen.mjs';
import { buildIfChanged } from './setup.mjs';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const wanted = process.argv.slice(2);
/**
 * The folder is listed without its subfolders, and a file such as `start.bench.ts` becomes the
 * name `start`.
 */
const known = readdirSync(join(root, 'tests/bench'))
    .filter(file => file.endsWith('.bench.ts'))
    .map(file => file.slice(0, -'.bench.ts'.length));
/**
 * Only the first unknown name is reported, and the process ends before anything is built or a
 * folder is made.
 */
const unknown = wanted.find(name => !known.includes(name));
if (unknown) {
    console.error(`There is no measurement "${unknown}". There are: ${known.join(', ')}.`);
    process.exit(1);
}
const names = wanted.length > 0 ? wanted : known;

/** Modules find the files beside them, although they are bundled. */
const ownPlaces = {
    name: 'own places',
    // In a bundle `import.meta` would describe the output file, so both expressions become literal
    // strings with the place of the source.
    setup: ({ onLoad }) =>
        onLoad({ filter: /(testing|scripts)\/[\w-]+\.(ts|mjs)$/ }, ({ path }) => ({
            contents: readFileSync(path, 'utf8').replaceAll('import.meta.dirname', JSON.stringify(dirname(path))).replaceAll('import.meta.url', JSON.stringify(pathToFileURL(path).href)),
            loader: path.endsWith('.ts') ? 'ts' : 'js'
        }))
};

/**
 * The entry module of each bundle. A value of 3.14159 is printed with two digits as 3.1, and
 * 1234.5 is rounded to 1,235. A value equal to its limit passes. The last `process.exit()` keeps
 * the exit code set before, and ends the process even if something is still open.
 */
const MAIN = file => `
import { name, run } from './${file}';
console.log(name);
for (const { label, value, limit, unit } of await run()) {
    const text = number => (number < 10 ? number.toPrecision(2) : Math.round(number).toLocaleString('en')) + ' ' + unit;
    const isOver = limit !== undefined && value > limit;
    console.log('  ' + label + ': ' + text(value) + (limit === undefined ? '' : ' (limit ' + text(limit) + ')') + (isOver ? '  TOO MUCH' : ''));
    if (isOver) process.exitCode = 1;
}
process.exit();`;

await buildIfChanged();
/**
 * What `openScreen` gives is spread last, so it wins over inherited variables of the same name.
 */
const env = { ...process.env, ...(await openScreen()) };
// Inside the project, so that the packages that stay outside the bundle are found.
const folder = mkdtempSync(join(root, 'node_modules', '.bench-'));
try {
    for (const name of names) {
        const outfile = join(folder, `${name}.mjs`);
        // The `require` of the banner resolves from this script, because its URL is written into
        // the bundle as text.
        await build({
            stdin: { contents: MAIN(`${name}.bench.ts`), resolveDir: join(root, 'tests/bench') },
            outfile,
            bundle: true,
            minify: true,
            format: 'esm',
            platform: 'node',
            target: 'es2023',
            logLevel: 'warning',
            plugins: [ownPlaces],
            external: ['better-sqlite3', 'serialport', 'usb', 'koffi', 'esbuild', 'playwright-core'],
            define: { 'process.env.NODE_ENV': '"production"' },
            banner: { js: `import { createRequire as makeRequire } from 'node:module'; const require = makeRequire(${JSON.stringify(import.meta.url)});` }
        });
        // The call blocks, so measurements run one after another. `--expose-gc` lets them call
        // `gc()`.
        const { status } = spawnSync(process.execPath, ['--expose-gc', outfile], { cwd: root, stdio: 'inherit', env });
        // A process killed by a signal has the status null, which counts as failed too. Setting
        // the code instead of exiting lets the other measurements run and the folder be removed.
        if (status !== 0) process.exitCode = 1;
    }
} finally {
    rmSync(folder, { recursive: true });
}
