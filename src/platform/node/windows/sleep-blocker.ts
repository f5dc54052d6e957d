import { type ChildProcess, spawn } from 'node:child_process';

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

/** Keeps the computer from going to sleep. It ends with this process, since the program reads until its input ends. */
export class SleepBlocker {
    #running: ChildProcess | undefined;

    set(isBlocked: boolean): void {
        if (isBlocked === (this.#running !== undefined)) return;
        if (!isBlocked) {
            this.#running!.stdin!.end();
            this.#running = undefined;
            return;
        }
        const [program, ...args] = PROGRAMS[process.platform] ?? PROGRAMS.linux!;
        const child = (this.#running = spawn(program!, args, { stdio: ['pipe', 'ignore', 'ignore'] }));
        child.once('error', error => {
            console.error('The computer may go to sleep:', error.message);
            if (this.#running === child) this.#running = undefined;
        });
        child.stdin!.on('error', () => {});
    }
}
