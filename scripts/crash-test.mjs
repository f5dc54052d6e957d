// Kills a process that writes records and settings 100 times, or as often as the argument says, and checks what is left.
import { buildSync } from 'esbuild';
import { rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
/**
 * Lies below `node_modules`, so that the bundles still find `better-sqlite3`, which stays outside
 * them.
 */
const folder = join(root, 'node_modules/.cache/brivon-crash-test');
const source = 'src/platform/node/database/testing';

// Has to finish before the import below, which loads one of its two results. The ending `.mjs`
// makes Node read them as ES modules.
buildSync({
    absWorkingDir: root,
    entryPoints: [`${source}/crash-rounds.ts`, `${source}/crash-writer.ts`],
    outdir: folder,
    outExtension: { '.js': '.mjs' },
    bundle: true,
    format: 'esm',
    platform: 'node',
    target: 'es2023',
    external: ['better-sqlite3']
});

try {
    const { runCrashRounds } = await import(pathToFileURL(join(folder, 'crash-rounds.mjs')));
    // A missing argument gives NaN, which falls back to 100, as 0 does.
    const { rounds, records, settings } = await runCrashRounds(Number(process.argv[2]) || 100, pathToFileURL(join(folder, 'crash-writer.mjs')));
    console.log(`Killed ${rounds} times: ${records} answered records and ${settings} versions of the settings file, and nothing was lost.`);
} finally {
    // Runs after a failed round too; the error then still ends the script.
    rmSync(folder, { recursive: true });
}
