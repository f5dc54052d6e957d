// What every command of a fresh machine needs: the packages, installed as the lock file says, and the current build.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { BUILD_KIND } from './build-kind.mjs';
import { inTurn } from './in-turn.mjs';
import { NATIVE_PACKAGE, npm } from './npm.mjs';
import { COMPILER, findMissing, provide } from './system-programs.mjs';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const MACHINE = `${process.platform} ${process.arch} ${process.versions.modules}`;
/** Says for which machine and Node version the native package was last seen to work. */
const machineFile = join(root, 'node_modules/.brivon-machine');

const stop = message => {
    console.error(`\n${message}`);
    process.exit(1);
};

/**
 * Installs packages that are missing or outdated, and says so. Takes a millisecond when there is nothing to do.
 * @param programs what the command needs of the computer, by the names of Debian's packages
 */
export async function installPackages(programs = []) {
    const [major, minor] = process.versions.node.split('.').map(Number);
    if (major < 20 || (major === 20 && minor < 19)) stop(`Brivon needs Node 20.19 or newer; this is ${process.version}.`);
    const isNew = findPackageProblem() || !isMachineKnown();
    const missing = findMissing(programs);
    // Whoever has to install something hears at once of all that may be needed.
    if (missing.length > 0) requirePrograms([...new Set([...missing, ...(isNew ? findMissing(COMPILER) : [])])]);
    if (isNew) await inTurn(installMissing);
}

function requirePrograms(missing) {
    const problem = provide(missing);
    if (problem) stop(problem);
}

/** Compiling needs programs that nobody misses before. With them it is tried again. */
async function withCompiler(install) {
    const problem = await install();
    const missing = problem?.isCompiling ? findMissing(COMPILER) : [];
    if (missing.length === 0) return problem;
    console.log('\nWhere no ready-made database library can be downloaded, it is compiled. What that takes is missing here.');
    requirePrograms(missing);
    return install();
}

async function installMissing() {
    const why = findPackageProblem();
    if (why) {
        console.log(`Installing the packages that Brivon is made of (${why}), which takes a minute or two ...`);
        // An existing folder is brought up to date: another command may be using it.
        const problem = await withCompiler(() => npm(existsSync(join(root, 'node_modules')) ? 'install' : 'ci', '--include=dev'));
        if (problem) stop(`The packages could not be installed: ${problem.reason}`);
    }
    if (!isMachineKnown()) await checkNativePackage();
}

const isMachineKnown = () => existsSync(machineFile) && readFileSync(machineFile, 'utf8') === MACHINE;

function findPackageProblem() {
    const installed = readPackages('node_modules/.package-lock.json');
    if (!installed) return 'none are there yet';
    const outdated = Object.entries(readPackages('package-lock.json')).filter(
        ([path, { version, optional, peer, link }]) => path && !optional && !peer && !link && installed[path]?.version !== version
    );
    return outdated.length > 0 && `${outdated.length} of them changed`;
}

function readPackages(file) {
    return existsSync(join(root, file)) && JSON.parse(readFileSync(join(root, file), 'utf8')).packages;
}

async function checkNativePackage() {
    const works = () => spawnSync(process.execPath, ['-e', `new (require('${NATIVE_PACKAGE}'))(':memory:')`], { cwd: root }).status === 0;
    if (!works()) {
        console.log(`Preparing the database library for ${process.platform} and Node ${process.version} ...`);
        const problem = await withCompiler(() => npm('rebuild', NATIVE_PACKAGE, '--ignore-scripts=false'));
        if (problem) stop(`The database library could not be prepared: ${problem.reason}`);
        if (!works()) stop("The database library can't be loaded by this Node.");
    }
    writeFileSync(machineFile, MACHINE);
}

/** Builds the application when a source has changed since the last build. */
export async function buildIfChanged() {
    if (isBuilt()) return;
    await inTurn(async () => {
        if (isBuilt()) return;
        console.log('Building Brivon ...');
        const { buildApplication } = await import('./build.mjs');
        await buildApplication().catch(() => stop('Brivon could not be built; the lines above say why.'));
        // Else the compiler keeps more than a gigabyte of memory until the application ends.
        await (await import('esbuild')).stop();
    });
}

function isBuilt() {
    const file = join(root, 'out/.built');
    const built = statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
    const packages = ['package.json', 'package-lock.json'].map(file => join(root, file));
    return built > 0 && readFileSync(file, 'utf8') === BUILD_KIND && !packages.some(file => statSync(file).mtimeMs > built) && !['src', 'scripts'].some(folder => hasChangedSince(join(root, folder), built));
}

/** A folder counts as changed when something in it was added, renamed or removed. */
function hasChangedSince(folder, time) {
    if (statSync(folder).mtimeMs > time) return true;
    return readdirSync(folder, { withFileTypes: true }).some(entry => {
        const path = join(folder, entry.name);
        return entry.isDirectory() ? hasChangedSince(path, time) : !/\.test\.tsx?$/.test(entry.name) && statSync(path).mtimeMs > time;
    });
}

/** Loads one of the application's own modules, so that scripts need no second copy of what it knows. */
export async function loadSource(file) {
    const { build } = await import('esbuild');
    const { outputFiles } = await build({ absWorkingDir: root, entryPoints: [file], bundle: true, write: false, format: 'esm', platform: 'node' });
    return import(`data:text/javascript;base64,${Buffer.from(outputFiles[0].contents).toString('base64')}`);
}
