// What every command of a fresh machine needs: the packages, installed as the lock file says, and the current build.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { inTurn } from './in-turn.mjs';
import { COMPILER, findMissing, provide } from './system-programs.mjs';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const NATIVE_PACKAGE = 'better-sqlite3';
const MACHINE = `${process.platform} ${process.arch} ${process.versions.modules}`;
/** Says for which machine and Node version the native package was last seen to work. */
const machineFile = join(root, 'node_modules/.brivon-machine');

const stop = message => {
    console.error(`\n${message}`);
    process.exit(1);
};

/** Where this Node brought its headers along, a native package that has to be compiled needs no download of them. */
const nodeFolder = join(dirname(process.execPath), '..');
const headers = existsSync(join(nodeFolder, 'include/node/node.h')) ? { npm_config_nodedir: nodeFolder } : {};

const npm = (...args) =>
    spawnSync('npm', [...args, '--no-audit', '--no-fund', '--loglevel=error'], {
        cwd: root,
        stdio: 'inherit',
        shell: process.platform === 'win32',
        env: { ...process.env, ...headers, npm_config_jobs: 'max' }
    }).status === 0;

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
function withCompiler(install) {
    if (install()) return true;
    const missing = findMissing(COMPILER);
    if (missing.length === 0) return false;
    console.log('\nWhere no ready-made database library can be downloaded, it is compiled. What that takes is missing here.');
    requirePrograms(missing);
    return install();
}

function installMissing() {
    const problem = findPackageProblem();
    if (problem) {
        console.log(`Installing the packages that Brivon is made of (${problem}) ...`);
        // An existing folder is brought up to date: another command may be using it.
        const install = () => (existsSync(join(root, 'node_modules')) ? npm('install', '--include=dev') : npm('ci', '--include=dev'));
        if (!withCompiler(install)) stop('The packages could not be installed. The lines above say why; mostly the network or a proxy is in the way.');
    }
    if (!isMachineKnown()) checkNativePackage();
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

function checkNativePackage() {
    const works = () => spawnSync(process.execPath, ['-e', `new (require('${NATIVE_PACKAGE}'))(':memory:')`], { cwd: root }).status === 0;
    if (!works()) {
        console.log(`Preparing the database library for ${process.platform} and Node ${process.version} ...`);
        const compile = () => npm('rebuild', NATIVE_PACKAGE, '--ignore-scripts=false') && works();
        if (!withCompiler(compile)) stop('The database library can\'t be loaded. Where no ready-made one fits, it is compiled: that needs Python 3, make and a C++ compiler.');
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
    });
}

function isBuilt() {
    const built = statSync(join(root, 'out/.built'), { throwIfNoEntry: false })?.mtimeMs ?? 0;
    const packages = ['package.json', 'package-lock.json'].map(file => join(root, file));
    return built > 0 && !packages.some(file => statSync(file).mtimeMs > built) && !['src', 'scripts'].some(folder => hasChangedSince(join(root, folder), built));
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
