import { existsSync, realpathSync } from 'node:fs';
import { cp, mkdir } from 'node:fs/promises';
import type { Socket } from 'node:net';
import { delimiter, dirname, isAbsolute, join } from 'node:path';
import { makeFolder, readJsObjectFromFile, removeFolder, renameFile, writeJsObjectToFile } from '../../../base/node/files.ts';
import { endProgram } from '../../../base/node/programs/end-program.ts';
import { startProgram } from '../../../base/node/programs/start-program.ts';
import { isPackageName } from '../../common/extensions/extension-ids.ts';
import type { PackageSource } from '../../common/extensions/extensions-service.ts';

/** Long enough for a package and what it needs over a slow line. */
const TIME_LIMIT = 120_000;
/** Of what it says, the end is kept. */
const KEPT_OUTPUT = 1 << 16;

/** All that the package manager changes. */
const CHANGED = ['node_modules', 'package.json', 'package-lock.json'];

/** Installs packages from the public registry, or from folders, into the extensions folder. Their install scripts never run. */
export class PackageManager {
    readonly #folder: string;
    readonly #program: string | undefined;
    /** A copy of the packages, while they are being changed. It is always whole. */
    readonly #before: string;
    /** A copy that is being made or removed. */
    readonly #partial: string;

    constructor(folder: string, program = findPackageManager()) {
        this.#folder = folder;
        this.#program = program;
        this.#before = join(folder, '.before-change');
        this.#partial = `${this.#before}.new`;
    }

    /** The installed packages: where each came from, by its name. */
    async getPackages(): Promise<Record<string, string>> {
        const path = join(this.#folder, 'package.json');
        if (!existsSync(path)) return {};
        const { dependencies = {} } = (await readJsObjectFromFile(path)) as { dependencies?: Record<string, string> };
        return Object.fromEntries(Object.entries(dependencies).filter(([name]) => isPackageName(name)));
    }

    async getPackageFolders(): Promise<string[]> {
        return Object.keys(await this.getPackages()).map(name => this.getPackageFolder(name));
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
        // It was here a moment ago: what is kept of it serves without a network.
        else await this.#run('install', '--prefer-offline', '--save-exact', '--install-links=false', '--', before.startsWith('file:') ? before : `${name}@${before}`);
    }

    async #run(command: string, ...args: string[]): Promise<void> {
        const program = this.#program;
        if (!program) throw new Error('Project extensions need "npm", which was not found. Install it together with Node.js and start Brivon again.');
        await makeFolder(this.#folder);
        const packageFile = join(this.#folder, 'package.json');
        if (!existsSync(packageFile)) await writeJsObjectToFile(packageFile, { private: true });
        // A disk that was full may have kept them from coming back.
        await this.recover();
        await this.#keepPackages();
        const options = ['--ignore-scripts', '--no-audit', '--no-fund', '--no-update-notifier', '--loglevel=error', '--logs-max=0'];
        const folders = ['--prefix', this.#folder, '--cache', join(this.#folder, 'cache')];
        try {
            await runProgram([program, command, ...options, ...folders, ...args], this.#folder);
        } catch (error) {
            await this.recover();
            throw error;
        }
        await this.#forgetPackages();
    }

    /** The package manager takes the installed packages away before the new ones are there, and can be stopped in between. */
    async #keepPackages(): Promise<void> {
        await removeFolder(this.#partial);
        await mkdir(this.#partial, { recursive: true });
        for (const name of CHANGED.filter(name => existsSync(join(this.#folder, name))))
            await cp(join(this.#folder, name), join(this.#partial, name), { recursive: true, verbatimSymlinks: true });
        await renameFile(this.#partial, this.#before);
    }

    async #forgetPackages(): Promise<void> {
        await renameFile(this.#before, this.#partial);
        await removeFolder(this.#partial);
    }

    /** Brings the packages back as they were before a change that has not ended. */
    async recover(): Promise<void> {
        if (!existsSync(this.#before)) return;
        for (const name of CHANGED) {
            const [kept, place] = [join(this.#before, name), join(this.#folder, name)];
            await removeFolder(place);
            if (existsSync(kept)) await cp(kept, place, { recursive: true, verbatimSymlinks: true });
        }
        await this.#forgetPackages();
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
    console.log(process.execPath, ...args);
    const child = startProgram(process.execPath, args, {
        cwd: folder,
        env: Object.fromEntries(inherited),
        stdio: ['ignore', 'pipe', 'pipe']
    });
    let isOverdue = false;
    const timer = setTimeout(() => {
        isOverdue = true;
        void endProgram(child, 0);
    }, TIME_LIMIT);
    // The application can end meanwhile, and then it ends too.
    for (const handle of [child, child.stdout as Socket, child.stderr as Socket, timer]) handle.unref();
    const [output, failure] = [child.stdout!, child.stderr!].map(stream => {
        let text = '';
        stream.setEncoding('utf8').on('data', (piece: string) => (text = (text + piece).slice(-KEPT_OUTPUT)));
        return () => text;
    }) as [() => string, () => string];
    return new Promise<void>((resolve, reject) =>
        child.once('error', reject).once('close', (code, signal) => {
            if (code === 0) {
                console.log(output().trim());
                return resolve();
            }
            if (isOverdue) return reject(new Error(`The package manager did not end within ${TIME_LIMIT / 1000} s`));
            // One that was ended could not say why: what it has written are warnings.
            reject(new Error((!signal && describeFailure(failure())) || `The package manager has ended with ${signal ?? `code ${code}`}`));
        })
    ).finally(() => clearTimeout(timer));
}

/** What it says, without the marks before each line and its own error codes. */
const describeFailure = (output: string): string =>
    output
        .replace(/^npm (error|ERR!) ?/gm, '')
        .replace(/^(code |Log files were not written).*$/gm, '')
        .replace(/^(notarget|network|enoent|\d{3}) /gm, '')
        .trim();

/** The package manager's own script: it lies beside Node, or the program on the path leads to it. The folder in which the application was started may come from anybody. */
function findPackageManager(): string | undefined {
    const script = join('node_modules', 'npm', 'bin', 'npm-cli.js');
    const folder = dirname(process.execPath);
    const onPath = (process.env['PATH'] ?? '').split(delimiter).filter(place => isAbsolute(place)).flatMap(place => [join(place, script), join(place, 'npm')]);
    for (const path of [join(folder, script), join(folder, '..', 'lib', script), ...onPath]) {
        if (!existsSync(path)) continue;
        const target = realpathSync(path);
        if (target.endsWith('npm-cli.js')) return target;
    }
    return;
}
