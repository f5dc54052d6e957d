import { execFile } from 'node:child_process';
import { existsSync, realpathSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { makeFolder, readJsObjectFromFile, writeJsObjectToFile } from '../../../base/node/files.ts';
import { isPackageName } from '../../common/extensions/extension-ids.ts';
import type { PackageSource } from '../../common/extensions/extensions-service.ts';

/** Long enough for a package and what it needs over a slow line. */
const TIME_LIMIT = 120_000;
const OUTPUT_LIMIT = 1 << 20;

/** Installs packages from the public registry, or from folders, into the extensions folder. Their install scripts never run. */
export class PackageManager {
    readonly #folder: string;
    readonly #program: string | undefined;

    constructor(folder: string, program = findProgram()) {
        this.#folder = folder;
        this.#program = program;
    }

    /** The installed packages: where each came from, by its name. */
    async getPackages(): Promise<Record<string, string>> {
        const path = join(this.#folder, 'package.json');
        if (!existsSync(path)) return {};
        const { dependencies = {} } = (await readJsObjectFromFile(path)) as { dependencies?: Record<string, string> };
        return Object.fromEntries(Object.entries(dependencies).filter(([name]) => isPackageName(name)));
    }

    getPackageFolder(name: string): string {
        return join(this.#folder, 'node_modules', name);
    }

    async install(source: PackageSource): Promise<void> {
        await this.#run('install', '--save-exact', '--install-links=false', '--', describeSource(source));
    }

    async uninstall(name: string): Promise<void> {
        await this.#run('uninstall', '--', name);
    }

    /** Brings back what was there under this name before, as `getPackages` told; without it the package goes. */
    async restore(name: string, before: string | undefined): Promise<void> {
        if (before === undefined) await this.uninstall(name);
        else await this.#run('install', '--save-exact', '--install-links=false', '--', before.startsWith('file:') ? before : `${name}@${before}`);
    }

    async #run(command: string, ...args: string[]): Promise<void> {
        const program = this.#program;
        if (!program) throw new Error('Project extensions need "npm", which was not found. Install it together with Node.js and start Brivon again.');
        await makeFolder(this.#folder);
        const packageFile = join(this.#folder, 'package.json');
        if (!existsSync(packageFile)) await writeJsObjectToFile(packageFile, { private: true });
        const options = ['--ignore-scripts', '--no-audit', '--no-fund', '--no-update-notifier', '--loglevel=error', '--logs-max=0'];
        const folders = ['--prefix', this.#folder, '--cache', join(this.#folder, 'cache')];
        await runProgram([program, command, ...options, ...folders, ...args], this.#folder);
    }
}

function describeSource(source: PackageSource): string {
    if ('folder' in source) return `file:${source.folder}`;
    const { name, version } = source;
    if (!isPackageName(name)) throw new Error(`"${name}" is not the name of a package`);
    if (version !== undefined && !/^[\w.+-]+$/.test(version)) throw new Error(`"${version}" is not a version of a package`);
    return version === undefined ? name : `${name}@${version}`;
}

function runProgram(args: string[], folder: string): Promise<void> {
    const inherited = Object.entries(process.env).filter(([name]) => !/^npm_(config_(local_|global_)?prefix|config_global|lifecycle|package)/i.test(name));
    const options = { cwd: folder, env: Object.fromEntries(inherited), timeout: TIME_LIMIT, maxBuffer: OUTPUT_LIMIT, windowsHide: true };
    console.log(process.execPath, ...args);
    return new Promise((resolve, reject) =>
        execFile(process.execPath, args, options, (error, output, failure) => {
            if (error?.killed) return reject(new Error(`The package manager did not end within ${TIME_LIMIT / 1000} s`));
            if (error) return reject(new Error(describeFailure(failure) || error.message));
            console.log(output.trim());
            resolve();
        })
    );
}

/** What it says, without the marks before each line and its own error codes. */
const describeFailure = (output: string): string =>
    output
        .replace(/^npm (error|ERR!) ?/gm, '')
        .replace(/^(code |Log files were not written).*$/gm, '')
        .replace(/^(notarget|network|enoent|\d{3}) /gm, '')
        .trim();

/** The package manager's own script: it lies beside Node, or the program on the path leads to it. */
function findProgram(): string | undefined {
    const script = join('node_modules', 'npm', 'bin', 'npm-cli.js');
    const folder = dirname(process.execPath);
    const onPath = (process.env['PATH'] ?? '').split(delimiter).flatMap(place => [join(place, script), join(place, 'npm')]);
    for (const path of [join(folder, script), join(folder, '..', 'lib', script), ...onPath]) {
        if (!existsSync(path)) continue;
        const target = realpathSync(path);
        if (target.endsWith('npm-cli.js')) return target;
    }
    return;
}
