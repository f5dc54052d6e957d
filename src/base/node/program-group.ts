import type { ChildProcess } from 'node:child_process';

/** Everywhere else than on Windows a program that is started `detached` and those that it starts are a group, which can be ended as one. */
export const HAS_GROUPS = process.platform !== 'win32';

/** Answers false when none of them runs any more. */
export function signalGroup(child: ChildProcess, signal: NodeJS.Signals | 0): boolean {
    if (!HAS_GROUPS) return child.kill(signal);
    try {
        return process.kill(-child.pid!, signal);
    } catch {
        return false;
    }
}
