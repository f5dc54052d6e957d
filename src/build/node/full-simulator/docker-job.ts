import type { ChildProcess } from 'node:child_process';
import { createInterface } from 'node:readline';
import type { Readable, Writable } from 'node:stream';
import { stripVTControlCharacters } from 'node:util';
import { endProgram } from '../../../base/node/programs/end-program.ts';
import { startProgram } from '../../../base/node/programs/start-program.ts';
import type { LogType } from '../../common/full-simulator/full-simulator-service.ts';
import { getDockerCommandPath, type Log } from './docker-command.ts';

export const ABORTED = 'Operation aborted by user';

export interface CommandResult {
    success: boolean;
    /** The end of what it wrote. */
    output: string;
    error: string;
    /** The first line in which a compiler says what is wrong. */
    complaint?: string | undefined;
}

/** What the log has of a command: all that it says, no ordinary output, or nothing at all. */
type Shown = 'logged' | 'quiet' | 'silent';

export interface DockerJobOptions {
    /** With the Dockerfile, and the file that says how its containers are run. */
    dockerBuildPath: string;
    dockerVolumeName: string;
    /** What containers and images are called by. Docker Compose would take the folder's name, and remove whatever others run under the same one. */
    composeProject: string;
    log: Log;
}

/** How long a command that was asked to end may go on before it is made to, in milliseconds. */
const PATIENCE = 1000;
/** How long Docker may take to make a container, and to remove it. */
const CREATION_TIME = 60_000;
const REMOVAL_TIME = 10_000;
const KEPT_OUTPUT = 4000;

/** With the command that ends them. They would outlive this process. */
const containers = new Map<string, string>();
process.on('exit', () => {
    for (const [container, command] of containers) startProgram(command, ['rm', '--force', container], { ends: 'any-time' });
});

/** Fails with this code while another container holds the volume. */
const BUSY = 75;
/** Holds it until nobody can write to the command any more, or the container ends. */
const HOLD = ['flock', '--no-fork', '--nonblock', '--conflict-exit-code', String(BUSY), '/project', 'sh', '-c', 'echo held; exec cat'];

/** What Docker says of its own containers, and the compiler of its libraries. */
const NOISE = /Found orphan containers|Container \S+-emscripten-build-run-|Container ID:|--remove-orphans flag|cache:INFO|^[0-9a-f]{64}$/;
export const shouldFilterDockerMessage = (line: string): boolean => NOISE.test(line.trim());

/** How compilers, linkers and build tools say what is wrong. Their commands, ten lines long, stand around it, also in a line of their own that calls the command itself the error. */
const COMPLAINT = /(^|[\s:])error: (?!.* failed \(returned \d+\)$)|^CMake Error/i;

/** CMake says where it was, and in indented lines below what is wrong. */
const TOLD_BELOW = /^CMake Error.*:$/;

/**
 * What one build does in Docker: its commands, and a container of its own in which all its steps work. So stopping it reaches nothing of
 * another build. Every value in a command is an argument of its own, and scripts get them as "$1", "$2": whatever a file is called, it
 * can't change what a command does.
 */
export class DockerJob {
    readonly log: Log;
    readonly #options: DockerJobOptions;
    readonly #aborted = new AbortController();
    #image: Promise<void> | undefined;
    #container: Promise<string> | undefined;
    /** Holds the volume while it is open. */
    #hold: Writable | undefined;

    constructor(options: DockerJobOptions) {
        this.#options = options;
        this.log = options.log;
    }

    get signal(): AbortSignal {
        return this.#aborted.signal;
    }

    /** Ends what runs. Nothing begins any more. */
    abort(): void {
        this.#aborted.abort();
    }

    throwIfAborted(): void {
        if (this.signal.aborted) throw new Error(ABORTED);
    }

    /** Runs Docker, and never fails. */
    async run(args: readonly string[], shown: Shown = 'logged'): Promise<CommandResult> {
        if (this.signal.aborted) return { success: false, output: '', error: ABORTED };
        if (shown !== 'silent') this.log(`Running: docker ${args.map(shorten).join(' ')}`);
        const result = await this.#spawn(args, shown, this.signal);
        return this.signal.aborted ? { ...result, success: false, error: ABORTED } : result;
    }

    /** The same with an error of its own for whoever can't go on without it. */
    async mustRun(args: readonly string[], failure: string, shown?: Shown): Promise<void> {
        const { success, complaint } = await this.run(args, shown);
        if (!success) throw new Error(complaint ? `${failure}: ${complaint}` : failure);
    }

    /** Runs a command in the container, in the folder of the simulator. */
    async runInside(command: readonly string[], shown?: Shown): Promise<CommandResult> {
        return this.run(['exec', await this.getContainer(), ...command], shown);
    }

    async mustRunInside(command: readonly string[], failure: string, shown?: Shown): Promise<void> {
        return this.mustRun(['exec', await this.getContainer(), ...command], failure, shown);
    }

    /** Makes what containers are made of, once for a job, which gets another container then. Little is left to do when nothing has changed. */
    buildImage(): Promise<void> {
        return (this.#image ??= this.#buildImage());
    }

    /** The container of this job. It is made when it is first needed, and does nothing by itself. */
    getContainer(): Promise<string> {
        return (this.#container ??= this.#createContainer());
    }

    /** To be called when nothing runs any more. */
    async removeContainer(): Promise<void> {
        const container = await this.#container?.catch(() => undefined);
        this.#container = undefined;
        if (container) await this.#remove(container);
    }

    async #buildImage(): Promise<void> {
        this.log('Building Docker image...');
        const { success, error } = await this.run(['compose', 'build'], 'quiet');
        if (!success) {
            if (error && !this.signal.aborted) this.log(`Docker build error: ${error}`, 'error');
            throw new Error('Failed to build Docker image');
        }
        this.log('Docker image built successfully.', 'success');
        // An application that was killed has left its container. This job's own one would go with it.
        await this.removeContainer();
        await this.run(['compose', 'down', '--remove-orphans'], 'silent');
    }

    async #createContainer(): Promise<string> {
        this.throwIfAborted();
        // Who stops the job doesn't interrupt this: a container that is made all the same must be known, to be removed.
        const command = ['compose', 'run', '-d', 'emscripten-build', 'sleep', 'infinity'];
        const { success, output, error } = await this.#spawn(command, 'silent', AbortSignal.timeout(CREATION_TIME));
        const container = output.trim().split(/\s+/).at(-1);
        if (success && container) {
            containers.set(container, (await getDockerCommandPath())!);
            await this.#holdVolume(container).catch(async problem => {
                await this.#remove(container);
                throw problem;
            });
            return container;
        }
        if (error) this.log(`Container creation error: ${error}`, 'error');
        throw new Error('Failed to create temporary container');
    }

    /** Several users of a computer can share the volume. Whatever ends this process, or the container, lets go of it. */
    async #holdVolume(container: string): Promise<void> {
        const child = await this.#start(['exec', '--interactive', container, ...HOLD], 'pipe');
        // The command may have ended before it is told to.
        this.#hold = child.stdin!.on('error', () => {});
        const code = await new Promise((resolve, reject) => {
            child.once('close', resolve).once('error', reject);
            child.stdout.once('data', () => resolve(0));
        });
        if (code === BUSY) throw new Error('Build already in progress for another user of this computer. Please wait for it to complete.');
        if (code !== 0) throw new Error('Failed to open the Docker volume');
    }

    async #remove(container: string): Promise<void> {
        // Docker may not answer, and the next job mustn't wait for this one then.
        this.#hold?.end();
        const { success } = await this.#spawn(['rm', '--force', container], 'silent', AbortSignal.timeout(REMOVAL_TIME));
        if (success) containers.delete(container);
    }

    async #start(args: readonly string[], input: 'ignore' | 'pipe' = 'ignore'): Promise<ChildProcess & { stdout: Readable; stderr: Readable }> {
        return startProgram((await getDockerCommandPath()) ?? 'docker', args, {
            cwd: this.#options.dockerBuildPath,
            env: { ...process.env, PROJECT_VOLUME: this.#options.dockerVolumeName, COMPOSE_PROJECT_NAME: this.#options.composeProject },
            stdio: [input, 'pipe', 'pipe']
        }) as ChildProcess & { stdout: Readable; stderr: Readable };
    }

    async #spawn(args: readonly string[], shown: Shown, signal?: AbortSignal): Promise<CommandResult> {
        const child = await this.#start(args);
        const end = () => void endProgram(child, PATIENCE);
        signal?.addEventListener('abort', end);
        if (signal?.aborted) end();
        let complaint: string | undefined;
        let isToldBelow = false;
        const tell = (line: string, type: LogType) => {
            const isComplaint = COMPLAINT.test(line);
            isToldBelow &&= /^\s/.test(line);
            if (isToldBelow) complaint += ` ${line.trim()}`;
            else if (isComplaint && complaint === undefined) {
                complaint = line.trim().replace(/^\/project\/src\//, '');
                isToldBelow = TOLD_BELOW.test(complaint);
            }
            this.log(line, isComplaint ? 'error' : type);
        };
        const output = collect(child.stdout, shown === 'logged' ? line => tell(line, 'info') : undefined);
        const error = collect(child.stderr, shown === 'silent' ? undefined : line => shouldFilterDockerMessage(line) || tell(line, 'warning'));
        try {
            const code = await new Promise((resolve, reject) => child.once('close', resolve).once('error', reject));
            return { success: code === 0, output: output(), error: error(), complaint };
        } catch (problem) {
            return { success: false, output: output(), error: (problem as Error).message };
        } finally {
            signal?.removeEventListener('abort', end);
        }
    }
}

/** Of a script, its first line says enough. */
function shorten(argument: string): string {
    const [line = '', ...more] = argument.split('\n');
    return more.length > 0 ? `${line} …` : line;
}

/** Passes on each line that says something. The answer gives the last of them. */
function collect(stream: Readable, tell?: (line: string) => void): () => string {
    let text = '';
    createInterface({ input: stream, crlfDelay: Infinity }).on('line', written => {
        const line = stripVTControlCharacters(written).trimEnd();
        if (!line.trim()) return;
        text = `${text}${line}\n`.slice(-KEPT_OUTPUT);
        tell?.(line);
    });
    return () => text.trim();
}
