/*
 * Runs one child process for as long as at least one page is in the map. Each change to the map
 * decides anew whether the process has to start or stop, and closing its input is what ends it.
 */
import type { ChildProcess } from 'node:child_process';
import type { Socket } from 'node:net';
import { startProgram } from '../../../base/node/programs/start-program.ts';
import type { PageConnection } from '../messages/pages.ts';

/** Programs that keep the computer awake for as long as they run. */
const PROGRAMS: Partial<Record<NodeJS.Platform, string[]>> = {
    linux: ['systemd-inhibit', '--what=sleep:idle', '--who=Brivon', '--why=An instrument is being used', 'cat'],
    darwin: ['caffeinate', '-i', 'cat'],
    win32: [
        'powershell', '-NoProfile', '-Command',
        'Add-Type -Name Power -Namespace Brivon -MemberDefinition \'[DllImport("kernel32.dll")] public static extern uint SetThreadExecutionState(uint flags);\';' +
            '[Brivon.Power]::SetThreadExecutionState([uint32]"0x80000001"); [Console]::In.ReadToEnd()'
    ]
};

/** Keeps the computer from going to sleep while any page wants it awake. */
export class SleepBlocker {
    /**
     * A page is in here exactly while it wants the computer awake. The value is what its own
     * method returned, called when the page takes the wish back.
     */
    #pages = new Map<PageConnection, () => void>();
    #running: ChildProcess | undefined;

    set(page: PageConnection, isBlocked: boolean): void {
        // Repeated requests change nothing, so one false undoes any number of true.
        if (isBlocked === this.#pages.has(page)) return;
        if (isBlocked) this.#pages.set(page, page.own(() => this.set(page, false)));
        else {
            this.#pages.get(page)!();
            this.#pages.delete(page);
        }
        // If the program failed or ended early, nothing is running, so the next change that leaves
        // a page in the map tries again.
        if (this.#pages.size === 0) this.#stop();
        else if (!this.#running) this.#start();
    }

    #start(): void {
        // Platforms without an entry get the program for Linux; if it can't be started there, that
        // is only reported.
        const [program, ...args] = PROGRAMS[process.platform] ?? PROGRAMS.linux!;
        const tell = (reason: string) => console.error('The computer may go to sleep:', reason);
        let child: ChildProcess;
        try {
            child = this.#running = startProgram(program!, args, { stdio: ['pipe', 'ignore', 'ignore'] });
        } catch (error) {
            return tell((error as Error).message);
        }
        const ended = (reason: string) => {
            // An end that was asked for stays quiet, because #stop has cleared the field before.
            // It also keeps a late event of an old child from clearing a newer one, and an error
            // followed by an exit from being told twice.
            if (this.#running !== child) return;
            this.#running = undefined;
            tell(reason);
        };
        child.once('error', error => ended(error.message));
        child.once('exit', status => ended(`"${program}" has ended with status ${status}`));
        // It reads until its input ends, and so ends with this process, which must not wait for it.
        child.unref();
        // An error event without a listener would be thrown and could end the whole process, for
        // example when the child is gone before its input is closed.
        (child.stdin as Socket).on('error', () => {}).unref();
    }

    #stop() {
        const child = this.#running;
        this.#running = undefined;
        child?.stdin!.end();
    }
}
