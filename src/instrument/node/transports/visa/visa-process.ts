/*
 * Runs the VISA library in a child process and turns each call into a message with its own number,
 * whose answer settles the promise that waits under that number. Only `open` and `listResources`
 * start the child; the other methods need a session from a running one and are refused without it.
 * When the child ends, the waiting calls are rejected first, and then the crash listeners are
 * told.
 */
import type { ChildProcess } from 'node:child_process';
import { join } from 'node:path';
import { sourceRootDir } from '../../../../base/node/application-folder.ts';
import { startProgram } from '../../../../base/node/programs/start-program.ts';
import type { VisaAnswer, VisaRequest, VisaService } from './visa-service.ts';

/** Every call that waits has one. */
const THREADS = 64;

const CRASHED = 'The VISA library has crashed. Connect again to start it anew.';

interface Waiting {
    resolve: (result: never) => void;
    reject: (error: Error) => void;
}

/** The program with the VISA library, which runs from the first time that somebody needs it until the application ends. */
class VisaProcess {
    #child: ChildProcess | undefined;
    /**
     * By the id of the request. An entry leaves when its answer comes or when the child ends.
     */
    #waiting = new Map<number, Waiting>();
    /**
     * Goes on counting when a new child is started, so an id is not used twice.
     */
    #lastId = 0;
    #crashListeners = new Set<(error: Error) => void>();

    ask<Method extends keyof VisaService>(method: Method, ...parameters: Parameters<VisaService[Method]>): ReturnType<VisaService[Method]> {
        // A session has ended with the program that it belonged to.
        if (method === 'open' || method === 'listResources') this.#child ??= this.#start();
        const child = this.#child;
        if (!child) return Promise.reject(new Error(CRASHED)) as ReturnType<VisaService[Method]>;
        const request: VisaRequest = { id: ++this.#lastId, method, parameters };
        // The promise runs this function at once, so the entry is there before the request is
        // sent.
        const answer = new Promise<never>((resolve, reject) => this.#waiting.set(request.id, { resolve, reject }));
        child.send(request);
        return answer as unknown as ReturnType<VisaService[Method]>;
    }

    /** Calls back when all connections are lost, unless the answer is called before. */
    onCrash(listener: (error: Error) => void): () => void {
        this.#crashListeners.add(listener);
        return () => this.#crashListeners.delete(listener);
    }

    #start(): ChildProcess {
        // The child gets the Node options of this process. Advanced serialization keeps the bytes
        // of `write` and `read` as typed arrays, which JSON would not.
        const child = startProgram(process.execPath, [...process.execArgv, join(sourceRootDir(), 'visa.js')], {
            stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
            serialization: 'advanced',
            env: { ...process.env, UV_THREADPOOL_SIZE: String(THREADS) }
        });
        child.on('message', message => {
            const { id, result, error } = message as VisaAnswer;
            const { resolve, reject } = this.#waiting.get(id)!;
            this.#waiting.delete(id);
            if (error === undefined) resolve(result as never);
            else reject(new Error(error));
        });
        // Both `error` and `exit` can come for one child. The first clears `#child`, so the second
        // does nothing, and neither touches a child that was started since.
        const end = () => {
            if (this.#child !== child) return;
            this.#child = undefined;
            const error = new Error(CRASHED);
            for (const { reject } of this.#waiting.values()) reject(error);
            this.#waiting.clear();
            // A copy, because a listener may add or remove listeners while it is told. `#child` is
            // already cleared, so one that opens again gets a new program.
            for (const tell of [...this.#crashListeners]) tell(error);
        };
        child.on('exit', end).on('error', end);
        // It doesn't keep the application.
        child.unref();
        // The channel holds the event loop on its own, apart from the process.
        child.channel!.unref();
        return child;
    }
}

export const visaProcess = new VisaProcess();

/** Nothing where no library is installed. */
export async function listVisaResources(searchesNetwork: boolean): Promise<string[] | null> {
    return visaProcess.ask('listResources', searchesNetwork).catch(error => {
        console.warn('The VISA resources can not be listed:', (error as Error).message);
        return null;
    });
}
