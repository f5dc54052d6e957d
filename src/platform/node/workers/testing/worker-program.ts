import { buildSync } from 'esbuild';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

/** Bundles a worker's program as the application's build does, so that a test can start its threads. */
export function buildWorkerProgram(source: string): URL {
    const outfile = join(import.meta.dirname, '../../../../../node_modules/.cache/brivon-tests', `${process.pid}-${Date.now()}.mjs`);
    buildSync({
        entryPoints: [source],
        outfile,
        bundle: true,
        format: 'esm',
        platform: 'node',
        target: 'es2023',
        external: ['better-sqlite3', 'serialport'],
        banner: { js: "import { createRequire } from 'node:module'; const require = createRequire(import.meta.url);" }
    });
    return pathToFileURL(outfile);
}
