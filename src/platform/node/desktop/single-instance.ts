import { connect, type Server, type Socket } from 'node:net';
import { join } from 'node:path';
import { delay } from '../../../base/common/delay.ts';
import { findSocketPath, listen, removeLeftover } from '../../../base/node/local-socket.ts';

/** What a second start hands to the first. */
export interface SecondStart {
    commandLine: string[];
    workingFolder: string;
}

/** The longest socket path that every system takes. */
const MAX_PATH = 100;
const MAX_MESSAGE = 1 << 20;
const ANSWER_TIMEOUT = 10_000;

/** Who waits for this application to end asks again after so long, before it gives up. */
const HOLD_TIME = ANSWER_TIMEOUT / 2;

/** The hold that one running application has on a user-data folder. */
export class SingleInstance {
    #server: Server;
    #early: SecondStart[] = [];
    #listener: ((start: SecondStart) => string | undefined) | undefined;
    #isEnding = false;
    #markReleased = () => {};
    #released = new Promise<void>(resolve => (this.#markReleased = resolve));

    private constructor(server: Server) {
        this.#server = server;
        server.on('connection', socket => this.#receive(socket));
        server.unref();
    }

    /**
     * Takes the folder for this process, or tells the application that has it of this start and answers undefined. What a
     * killed application has left behind is taken over.
     */
    static async request(userDataFolder: string, start: SecondStart): Promise<SingleInstance | undefined> {
        const path = await socketPath(userDataFolder);
        for (let attempt = 0; attempt < 400; attempt++) {
            const server = await listen(path);
            if (server) return new SingleInstance(server);
            if (await tellFirst(path, start)) return undefined;
            const isRemoved = await removeLeftover(path).catch(error => {
                throw inTheWay(path, error);
            });
            if (!isRemoved) await delay(25);
        }
        throw inTheWay(path);
    }

    /** Starts that came before there was a listener are told first. What the listener answers is why a start was for nothing: the user reads it there. */
    onSecondStart(listener: (start: SecondStart) => string | undefined): void {
        this.#listener = listener;
        for (const start of this.#early.splice(0)) listener(start);
    }

    /** The application ends: who starts it now waits for that, and then runs in its place. */
    holdStarts(): void {
        this.#isEnding = true;
    }

    async release(): Promise<void> {
        this.holdStarts();
        const closed = new Promise(resolve => this.#server.close(resolve));
        this.#markReleased();
        await closed;
    }

    async #receive(socket: Socket) {
        const text = await readLine(socket).catch(() => undefined);
        const start = text && parseStart(text);
        if (start && this.#isEnding) await Promise.race([this.#released, new Promise(resolve => setTimeout(resolve, HOLD_TIME).unref())]);
        if (!start || this.#isEnding) return socket.destroy();
        if (!this.#listener) this.#early.push(start);
        socket.end(`${this.#listener?.(start) ?? 'ok'}\n`);
    }
}

/** In the folder itself, which only its owner can open; a path too long for a socket moves to a folder like it. */
async function socketPath(userDataFolder: string): Promise<string> {
    const path = join(userDataFolder, 'instance.sock');
    return process.platform !== 'win32' && Buffer.byteLength(path) <= MAX_PATH ? path : findSocketPath(userDataFolder);
}

const inTheWay = (path: string, cause?: unknown): Error =>
    new Error(`Whether Brivon is running already can't be found out: "${path}" is in the way. Remove it and start again.`, { cause });

/** False when nobody listens there any more. */
function tellFirst(path: string, start: SecondStart): Promise<boolean> {
    return new Promise((resolve, reject) => {
        const socket = connect(path, () => socket.write(`${JSON.stringify(start)}\n`));
        const silent = () => socket.destroy(new Error('Brivon is running already, but it does not answer. End it and start again.'));
        socket.setTimeout(ANSWER_TIMEOUT, silent);
        socket.once('data', (answer: Buffer) => {
            const refusal = answer.toString().trim();
            if (refusal === 'ok') resolve(true);
            else reject(new Error(refusal));
            socket.destroy();
        });
        socket.once('error', (error: NodeJS.ErrnoException) => {
            if (error.code === 'ECONNREFUSED' || error.code === 'ENOENT') resolve(false);
            else reject(error);
        });
        // It was just ending.
        socket.once('close', () => resolve(false));
    });
}

function readLine(socket: Socket): Promise<string> {
    return new Promise((resolve, reject) => {
        let text = '';
        socket.setTimeout(ANSWER_TIMEOUT, () => socket.destroy());
        socket.setEncoding('utf8').on('data', (chunk: string) => {
            text += chunk;
            if (text.includes('\n')) resolve(text.slice(0, text.indexOf('\n')));
            else if (text.length > MAX_MESSAGE) socket.destroy();
        });
        socket.once('error', reject);
        socket.once('close', () => reject(new Error('The other start has ended')));
    });
}

function parseStart(text: string): SecondStart | undefined {
    try {
        const { commandLine, workingFolder } = JSON.parse(text);
        const isValid = Array.isArray(commandLine) && commandLine.every(element => typeof element === 'string') && typeof workingFolder === 'string';
        return isValid ? { commandLine, workingFolder } : undefined;
    } catch {
        return undefined;
    }
}
