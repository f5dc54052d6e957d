import type { Socket } from 'node:net';
import { devNull } from 'node:os';
import type { Readable } from 'node:stream';
import { askProgram } from '../../base/node/programs/ask-program.ts';
import { endProgram, wasEnded } from '../../base/node/programs/end-program.ts';
import { findProgram } from '../../base/node/programs/find-program.ts';
import { startProgram } from '../../base/node/programs/start-program.ts';

export interface GitOptions {
    /** The folder that the command is about. */
    folder: string;
    /** How far a stage of the work is, such as "receiving", in percent. */
    onProgress?: (stage: string, percent: number) => void;
    /** How other repositories may be reached; not at all when left out. What a repository lacks, git would fetch from where that says. */
    protocols?: string;
    /** Git knows the answer at once. Without one in this time, in milliseconds, it fails: a pipe among a repository's settings keeps git waiting for ever. */
    patience?: number;
}

/**
 * A repository may come from anybody, and its settings can name programs: no hook, watcher or helper of it runs. (Filters that a
 * `.git/config` defines still would, wherever git reads or writes files of the working tree.) Nor does git ask for passwords: nobody
 * could answer.
 */
const SAFE = [
    ...['core.hooksPath=' + devNull, 'core.fsmonitor=false', 'credential.helper=', 'commit.gpgSign=false', 'log.showSignature=false'],
    'gc.auto=0',
    // Files that git reads to their end, wherever they lie: a device has none, and fills the memory.
    ...['core.attributesFile', 'core.excludesFile', 'diff.orderFile', 'mailmap.file'].map(name => `${name}=${devNull}`)
];

/**
 * Links in the repository can lead to such devices, too. What it needs for itself, in KB, has an end therefore; what it maps of the repository
 * doesn't count.
 */
const LIMITED = ['-c', 'ulimit -d 2000000 2>/dev/null; exec "$0" "$@"'];

/** A server that sends less than this many bytes a second for so many seconds has gone silent; without them git waits for ever. */
const PATIENCE = ['http.lowSpeedLimit=1', 'http.lowSpeedTime=60'];

const SETTINGS = [...SAFE, ...PATIENCE];

const ENVIRONMENT = { LC_ALL: 'C', GIT_TERMINAL_PROMPT: '0', GIT_ASKPASS: '', SSH_ASKPASS: '' };

/** This process itself may have been started by git. */
const OF_ANOTHER_REPOSITORY = /^GIT_(DIR|WORK_TREE|INDEX_FILE|OBJECT_DIRECTORY|COMMON_DIR|NAMESPACE|PREFIX|CONFIG_.*)$/;

/** What git has to say last is why it failed. */
const KEPT_OUTPUT = 4000;

let found: string | undefined;

const findGit = (): string | undefined => (found ??= findProgram('git'));

export async function isGitInstalled(): Promise<boolean> {
    const path = findGit();
    return path !== undefined && askProgram(path, ['--version']).then(() => true, () => false);
}

/** Characters of an answer that is given as a whole. One commit of a stranger can have a message of any length. */
const LONGEST_ANSWER = 64 << 20;

/** Runs git and gives its output. Put `--` before whatever comes from outside. */
export async function runGit(args: readonly string[], options: GitOptions): Promise<string> {
    const { output, ended } = startGit(args, options);
    let text = '';
    output.setEncoding('utf8').on('data', piece => {
        text += piece;
        // Git ends when nobody takes what it tells.
        if (text.length > LONGEST_ANSWER) output.destroy();
    });
    return ended
        .finally(() => {
            if (text.length > LONGEST_ANSWER) throw new Error('git tells more than can be shown');
        })
        .then(() => text);
}

/** The same for what is long: as it comes. What is wrong is told before the first piece. */
export async function readFromGit(args: readonly string[], options: GitOptions): Promise<Readable> {
    const { output, ended } = startGit(args, options);
    const hasBegun = new Promise<boolean>(resolve =>
        output.once('readable', () => {
            const isEmpty = output.readableLength === 0;
            // Only who reads comes to the end.
            if (isEmpty) output.read();
            resolve(!isEmpty);
        })
    );
    if (!(await Promise.race([hasBegun, ended.then(() => false)]))) await ended;
    return output;
}

function startGit(args: readonly string[], { folder, onProgress, protocols = '', patience }: GitOptions): { output: Readable; ended: Promise<void> } {
    const inherited = Object.entries(process.env).filter(([name]) => !OF_ANOTHER_REPOSITORY.test(name));
    const path = findGit();
    if (path === undefined) throw new Error('Git is not installed');
    const command = [path, ...SETTINGS.flatMap(setting => ['-c', setting]), ...args];
    const [program, ...words] = protocols || process.platform === 'win32' ? command : ['/bin/sh', ...LIMITED, ...command];
    const child = startProgram(program!, words, {
        cwd: folder,
        env: { ...Object.fromEntries(inherited), ...ENVIRONMENT, GIT_ALLOW_PROTOCOL: protocols },
        stdio: ['ignore', 'pipe', 'pipe']
    });
    // The application doesn't wait for it when it ends.
    for (const handle of [child, child.stdout as Socket, child.stderr as Socket]) handle.unref();
    const timer = patience === undefined ? undefined : setTimeout(() => void endProgram(child), patience).unref();
    let messages = '';
    child.stderr!.setEncoding('utf8').on('data', (text: string) => {
        messages = (messages + text).slice(-KEPT_OUTPUT);
        if (onProgress) tellProgress(text, onProgress);
    });
    const ended = new Promise<void>((resolve, reject) => {
        child.on('error', reject).on('close', code => {
            clearTimeout(timer);
            if (code === 0) resolve();
            else if (wasEnded(child)) reject(new Error('git gives no answer for this folder'));
            else reject(new Error(describeFailure(messages) || `git has ended with code ${code}`));
        });
    });
    return { output: child.stdout!, ended };
}

/** "remote: Compressing objects:  45% (9/20)" */
function tellProgress(text: string, onProgress: (stage: string, percent: number) => void): void {
    const last = [...text.matchAll(/(\w+) \w+: +(\d+)%/g)].at(-1);
    if (last) onProgress(last[1]!.toLowerCase(), Number(last[2]));
}

/** Its last complaint, without what else it told meanwhile. */
function describeFailure(messages: string): string {
    const complaints = messages.split(/[\r\n]+/).filter(line => /^(fatal|error): /.test(line));
    return complaints.map(line => line.replace(/^\w+: /, '')).join('\n');
}
