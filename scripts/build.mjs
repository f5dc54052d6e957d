// Bundles the pages and the main process into out/. A whole build takes seconds, so there is no `--watch`.
import { build } from 'esbuild';
import { readdirSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { BUILD_KIND } from './build-kind.mjs';
import writeDeviceEngine from './device-engine.mjs';
import takeFreeType, { freeTypeFile } from './freetype.mjs';
import { decodersOfImages } from './image-decoders.mjs';
import makeLvglFonts, { fontsFile } from './lvgl-fonts.mjs';
import { safeTables } from './clean-tables.mjs';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');

/** Every page of the application, by the name under which it is served. */
const PAGES = {
    home: 'src/home/browser/main.tsx',
    'home-frame': 'src/home/browser/frame.tsx',
    gallery: 'src/home/browser/gallery.ts',
    'pdf-worker': 'node_modules/pdfjs-dist/build/pdf.worker.min.mjs'
};

/** Every program of the main process: what it loads behind its first window, and the threads and processes that it starts. */
const PROGRAMS = {
    'start-application': 'src/main/node/start-application.ts',
    'build-project': 'src/main/node/build-project.ts',
    worker: 'src/main/node/worker.ts',
    'check-database': 'src/platform/node/database/check-database.ts',
    'watch-start': 'src/platform/node/database/watch-start.ts',
    visa: 'src/instrument/node/transports/visa/visa-program.ts',
    'template-script': 'src/wizard/node/template-script-program.ts',
    project: 'src/main/node/project-command.ts'
};

const settings = minify => ({
    absWorkingDir: root,
    bundle: true,
    minify,
    sourcemap: true,
    logLevel: 'warning',
    target: 'es2023',
    loader: { '.wasm': 'binary' },
    plugins: [decodersOfImages, safeTables]
});

/** Values that are tracked only where somebody follows them are tracked wherever a view is drawn. */
const strictReads = {
    name: 'strict-reads',
    setup: ({ onLoad }) =>
        onLoad({ filter: /\b(tracked-values|cached-getters)\.ts$/ }, ({ path }) => ({
            loader: 'ts',
            contents: readFileSync(path, 'utf8').replaceAll('_isComputingDerivation()', '(_isComputingDerivation() || globalThis.isDrawingView?.())')
        }))
};

/** Builds the named pages, or all, into a folder. */
export const buildPages = ({ names = Object.keys(PAGES), outdir = 'out/pages', minify = true } = {}) =>
    build({
        ...settings(minify),
        entryPoints: Object.fromEntries(names.map(name => [name, PAGES[name]])),
        outdir,
        format: 'esm',
        splitting: true,
        platform: 'browser',
        jsx: 'automatic',
        define: { 'process.env.NODE_ENV': BUILD_KIND ? '"development"' : '"production"' },
        inject: BUILD_KIND ? ['scripts/strict-views.js'] : [],
        plugins: [...settings(minify).plugins, ...(BUILD_KIND ? [strictReads] : [])],
        loader: { '.svg': 'file', '.png': 'file', '.woff2': 'file', '.wasm': 'binary' }
    });

/** Builds the named programs, or all. */
export const buildPrograms = ({ names = Object.keys(PROGRAMS), outdir = 'out', minify = true } = {}) =>
    build({
        ...settings(minify),
        entryPoints: Object.fromEntries(names.map(name => [name, PROGRAMS[name]])),
        outdir,
        format: 'esm',
        splitting: true,
        platform: 'node',
        external: ['better-sqlite3', 'serialport', 'usb', 'koffi', '@napi-rs/keyring'],
        banner: { js: "import { createRequire as makeRequire } from 'node:module'; const require = makeRequire(import.meta.url); const __dirname = import.meta.dirname;" }
    });

/** Builds the program that is started: one file in the form that Node loads fastest, which finds the others beside it. */
const buildStart = ({ minify }) =>
    build({
        ...settings(minify),
        entryPoints: ['src/main/node/main.ts'],
        outfile: 'out/main.cjs',
        format: 'cjs',
        platform: 'node',
        plugins: [
            {
                name: 'beside',
                setup: ({ onResolve }) =>
                    onResolve({ filter: /^\.\/.*\.ts$/ }, ({ kind, path }) =>
                        kind === 'dynamic-import' ? { path: path.replace(/ts$/, 'js'), external: true } : undefined
                    )
            }
        ]
    });

/** What earlier builds left goes after a day: an application that runs may still load it. */
function removeLeftovers() {
    const isOld = path => statSync(path).mtimeMs < Date.now() - 24 * 60 * 60 * 1000;
    for (const name of readdirSync(join(root, 'out'), { recursive: true })) {
        const path = join(root, 'out', name);
        if (path !== fontsFile && path !== freeTypeFile && statSync(path).isFile() && isOld(path)) rmSync(path);
    }
}

export async function buildApplication({ minify = true } = {}) {
    const start = new Date();
    await Promise.all([buildPages({ minify }), buildPrograms({ minify }), buildStart({ minify }), writeDeviceEngine(), makeLvglFonts(), takeFreeType()]);
    removeLeftovers();
    // Whatever is newer than this file is not in the build yet.
    writeFileSync(join(root, 'out/.built'), BUILD_KIND);
    utimesSync(join(root, 'out/.built'), start, start);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildApplication();
