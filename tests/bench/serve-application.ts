/*
 * Runs the built program as a child process and reads its standard output until an http address
 * appears. The caller owns the process: close ends it and resolves only after the exit, so its
 * files may be removed then.
 */
import { spawn } from 'node:child_process';
import { resolve } from 'node:path';

/** Starts the built application without a window, and answers the address that it prints. */
export async function serveApplication(userData: string): Promise<{ address: string; pid: number; close(): Promise<void> }> {
    const env = { ...process.env, BRIVON_USER_DATA: userData };
    const program = spawn(process.execPath, [resolve('out/main.cjs'), '--serve'], { env, stdio: ['ignore', 'pipe', 'ignore'] });
    // Listening from the beginning lets an early exit reject the wait for the address.
    const ended = new Promise<void>(done => program.once('exit', () => done()));
    const address = await new Promise<string>((found, fail) => {
        program.stdout.on('data', text => /http\S+/.test(text) && found(/http\S+/.exec(text)![0]));
        void ended.then(() => fail(new Error('The application has ended')));
    });
    return {
        address,
        pid: program.pid!,
        close() {
            program.kill();
            return ended;
        }
    };
}
