import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { delay } from '../../common/delay.ts';

/** Everywhere else than on Windows a program that is started `detached` and those that it starts are a group, which can be ended as one, and which Ctrl+C in the terminal doesn't reach. */
export const HAS_GROUPS = process.platform !== 'win32';

/** How long a program that was asked to end may go on before it is made to, in milliseconds. */
const PATIENCE = 2000;

const ended = new WeakSet<ChildProcess>();

/** Whether a program was made to end. Windows has an exit code for those too. */
export const wasEnded = (child: ChildProcess): boolean => child.signalCode !== null || ended.has(child);

/** Ends a program that `startProgram` has started, and all that it has started itself. One that has ended already keeps those. */
export async function endProgram(child: ChildProcess, patience = PATIENCE): Promise<void> {
    if (hasEnded(child)) return;
    if (!HAS_GROUPS) {
        ended.add(child);
        const helper = spawn(...endTrees([child]));
        await new Promise(resolve => helper.once('exit', resolve).once('error', resolve));
        // Without the helper at least the program itself ends.
        return void child.kill();
    }
    signalGroup(child, 'SIGTERM');
    for (const end = performance.now() + patience; performance.now() < end; await delay(20)) if (!signalGroup(child, 0)) return;
    signalGroup(child, 'SIGKILL');
}

/** The same for the last moment of this process. */
export function endPrograms(children: readonly ChildProcess[]): void {
    const running = children.filter(child => !hasEnded(child));
    if (HAS_GROUPS) for (const child of running) signalGroup(child, 'SIGTERM');
    // Windows itself ends those that this process has started, and leaves theirs.
    else if (running.length > 0) spawnSync(...endTrees(running));
}

export const hasEnded = ({ pid, exitCode, signalCode }: ChildProcess): boolean => pid === undefined || exitCode !== null || signalCode !== null;

/** Answers false when none of them runs any more. */
function signalGroup({ pid }: ChildProcess, signal: NodeJS.Signals | 0): boolean {
    try {
        return process.kill(-pid!, signal);
    } catch {
        return false;
    }
}

/** Windows knows who has started a program, and has a helper that follows this. Nobody can be asked to end there. */
const endTrees = (children: readonly ChildProcess[]): [string, string[], { windowsHide: true; stdio: 'ignore' }] => [
    join(process.env['SystemRoot'] ?? 'C:\\Windows', 'System32', 'taskkill.exe'),
    ['/T', '/F', ...children.flatMap(({ pid }) => ['/PID', String(pid)])],
    { windowsHide: true, stdio: 'ignore' }
];
