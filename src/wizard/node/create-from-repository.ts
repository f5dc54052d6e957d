/*
 * Makes a project from a git repository. `createFromRepository` clones into a new folder beside
 * the target and lets it take the target's place only when the project file is known to be there.
 * An example stays as it was cloned. A template loses its history, is adapted by its own script
 * and may begin a new repository with the submodules of its manifest. `Clone` does this work and
 * sends its git commands through one method, which sets the folder, the allowed protocols and the
 * progress reports. `runScriptInThread` runs a script in a worker with a time limit.
 */
import { join, resolve } from 'node:path';
import { Worker } from 'node:worker_threads';
import { fileExists, readJsObjectFromFile, readTextFile, removeFolder } from '../../base/node/files.ts';
import { isGitInstalled, runGit } from '../../platform/node/git.ts';
import type { CreationResult, RepositoryCreation } from '../common/new-projects-service.ts';
import { PROJECT_SOURCES } from '../common/sources.ts';
import { stepAt } from './creation-problem.ts';
import { NewFolder } from './new-folder.ts';
import { pathInProject, pathInside } from '../../base/node/paths-inside.ts';
import type { ScriptTask } from './template-script-program.ts';

export interface RepositoryTools {
    /** Tells the user what is being done. */
    report: (text: string) => void;
    /** Runs a template's script apart from everything. */
    runScript: (task: ScriptTask) => Promise<void>;
    /** How repositories may be reached. */
    protocols?: string;
}

interface Submodule {
    name: string;
    path: string;
    repository: string;
    branch?: string;
}

/**
 * The shape is only asserted when the JSON is read, so paths and addresses are checked where they
 * are used.
 */
interface Manifest {
    'qel-project-path': string;
    'qel-framework-location'?: string;
    /**
     * An empty list means no submodules, while an absent one brings in the framework.
     */
    submodules?: Submodule[];
}

/**
 * Counts the first attempt too, so there are three retries.
 */
const ATTEMPTS = 4;
const SCRIPT_TIME_LIMIT = 60_000;

/** Clones an example, or a template that then becomes a project of its own. */
export async function createFromRepository(request: RepositoryCreation, tools: RepositoryTools): Promise<CreationResult> {
    // Made absolute because it is compared with `replace` as a plain string.
    const folder = resolve(request.folder);
    const { url, qelProjectPath, replace } = request;
    if (!(await isGitInstalled())) return { isGitMissing: true };
    // The clone takes the place of the whole folder, so consent is asked for the folder and not
    // for its files.
    if ((await fileExists(folder)) && !replace.includes(folder)) return { exists: [folder] };
    // Undefined from here on means a template, whose project file is known only from its manifest.
    const projectPath = qelProjectPath === undefined ? undefined : pathInProject(qelProjectPath);

    const grown = await stepAt('location', () => NewFolder.beside(folder));
    try {
        const work = new Clone(grown.path, tools);
        tools.report('Cloning repository ...');
        // A template that gets its own repository is cloned without submodules, as its `.git` is
        // deleted and they are added anew from the manifest.
        await work.clone(url, projectPath !== undefined || !request.gitInit);
        const file = projectPath ?? (await work.becomeProject(request, folder));
        // Comes before the replacement, so a wrong path costs the user nothing of the old folder.
        if (!(await fileExists(pathInside(grown.path, file)))) throw new Error(`The repository has no project file "${file}"`);
        await grown.replaceTarget();
        return { filePath: join(folder, file) };
    } catch (error) {
        await grown.remove();
        throw error;
    }
}

/** A cloned repository while it is being made ready. */
class Clone {
    constructor(
        private readonly folder: string,
        private readonly tools: RepositoryTools
    ) {}

    async clone(url: string, withSubmodules: boolean): Promise<void> {
        // After `--` git takes nothing for an option. The dot clones into the folder itself, which
        // git accepts only while it is empty.
        await this.#git('clone', '--progress', ...(withSubmodules ? ['--recurse-submodules'] : []), '--', this.#checked(url), '.');
    }

    /** Lets the template's script adapt the copy, and begins a history of its own. Answers the project file. */
    async becomeProject({ name, gitInit }: RepositoryCreation, projectDirPath: string): Promise<string> {
        await removeFolder(join(this.folder, '.git'));
        const source = await readTextFile(pathInside(this.folder, 'template/post.js'));
        // The script learns two places: where the files lie now, and where the project will be in
        // the end.
        await this.tools.runScript({ source, folder: this.folder, projectDirPath, projectName: name });
        // Read after the script has run, so what the script changes in the manifest counts.
        const manifest = (await readJsObjectFromFile(pathInside(this.folder, 'template/manifest.json'))) as Manifest;
        const file = pathInProject(manifest['qel-project-path']);
        if (gitInit) await this.#beginHistory(manifest);
        return file;
    }

    async #beginHistory({ submodules, 'qel-framework-location': frameworkPath }: Manifest): Promise<void> {
        const framework = { name: 'qel-framework', path: frameworkPath ?? '', repository: PROJECT_SOURCES.framework };
        const wanted = submodules ?? [framework];
        // Nothing is removed before all of them are known to be sound.
        for (const { path, repository } of wanted) {
            pathInside(this.folder, path);
            this.#checked(repository);
        }
        this.tools.report('Git init ...');
        await this.#git('init');
        // Listed submodules get several attempts each, the framework just one.
        if (submodules) for (const submodule of submodules) await this.#addPatiently(submodule);
        else {
            this.tools.report('Adding submodule qel-framework ...');
            await this.#add(framework);
        }
        await this.#git('add', '.');
        // Git takes `-c` settings only before the command, so they stand in front of `commit`.
        await this.#git(...(await this.#author()), 'commit', '-m', 'Inital commit');
    }

    async #addPatiently(submodule: Submodule): Promise<void> {
        // Needs no end condition: success returns, and the attempt numbered 3 throws its error on.
        for (let attempt = 0; ; attempt++) {
            this.tools.report(`Adding submodule ${submodule.name} ${attempt ? `retry ${attempt} of ${ATTEMPTS - 1}` : ''} ...`);
            try {
                // The `await` matters, since without it a rejection would leave the method past
                // the `catch`.
                return await this.#add(submodule);
            } catch (error) {
                console.error(`Adding the submodule ${submodule.name} failed:`, error);
                if (attempt === ATTEMPTS - 1) throw error;
            }
        }
    }

    async #add({ path, repository, branch }: Submodule): Promise<void> {
        // Checked before anything is removed, because git could read such a name as an option.
        if (branch?.startsWith('-')) throw new Error(`"${branch}" is no branch`);
        // Git names a submodule by its path with forward slashes and keeps it under that name in
        // `.git/modules`, so both uses below need this one form.
        const place = pathInProject(path).replaceAll('\\', '/').replace(/\/$/, '');
        // Files of the template at this place would stand in the way of the submodule.
        await removeFolder(pathInside(this.folder, path));
        // What an attempt before has left would be taken for an answer.
        await removeFolder(join(this.folder, '.git/modules', place));
        await this.#git('submodule', 'add', '--force', ...(branch ? ['-b', branch] : []), '--', repository, place);
    }

    /** Nobody's first project fails because git doesn't know his name yet. */
    async #author(): Promise<string[]> {
        // Git fails when the setting is absent. That and an empty answer both count as unknown.
        const isKnown = await this.#git('config', 'user.email').then(Boolean, () => false);
        // Settings given with `-c` hold for one command and are not stored in the repository.
        return isKnown ? [] : ['-c', 'user.name=Brivon', '-c', 'user.email=brivon@localhost'];
    }

    /**
     * One or more names with colons between them, such as `file:https`.
     */
    get #protocols(): string {
        return this.tools.protocols ?? 'https';
    }

    #checked(url: string): string {
        if (!this.#protocols.split(':').some(protocol => url.toLowerCase().startsWith(`${protocol}://`))) throw new Error(`"${url}" is no https address of a repository`);
        return url;
    }

    #git(...args: string[]): Promise<string> {
        // The first argument of lowercase letters alone is the command: in `-c user.name=Brivon
        // commit` the dash and the dot rule out the first two, which leaves `commit`.
        const command = args.find(arg => /^[a-z]+$/.test(arg));
        const onProgress = (stage: string, percent: number) => this.tools.report(`git.${command} ${stage} stage ${percent}% complete`);
        return runGit(args, { folder: this.folder, protocols: this.#protocols, onProgress });
    }
}

/** Runs the script in a thread that ends with it, given the bundled program. */
export function runScriptInThread(program: URL, task: ScriptTask): Promise<void> {
    // Worker data is copied to the thread, so the task can hold plain data but no functions.
    const worker = new Worker(program, { workerData: task });
    return new Promise((resolve, reject) => {
        const timer = setTimeout(() => {
            // Rejects before stopping the thread, as the exit that follows calls `resolve`, which
            // changes nothing once the promise is settled.
            reject(new Error(`The script of the template did not end within ${SCRIPT_TIME_LIMIT / 1000} s`));
            void worker.terminate();
        }, SCRIPT_TIME_LIMIT);
        worker.on('error', reject).on('exit', () => {
            // A timer left running would keep the process alive for up to a minute.
            clearTimeout(timer);
            resolve();
        });
    });
}
