import { Worker } from 'node:worker_threads';
import { CodedError } from '../../common/messages/peer.ts';
import { END, type Task, type TaskAnswer, type WorkerSettings } from './worker-services.ts';

interface WaitingTask extends Task {
    resolve(result: unknown): void;
    reject(error: Error): void;
}

/** So a long task, such as compacting the database, leaves room for the others. */
const THREADS = 3;

/** Milliseconds that a thread has for its last task when the application ends. */
const END_TIMEOUT = 3000;

/**
 * Runs services in worker threads. The first thread starts at once, so that the first view needn't wait for it, and the
 * second when that view has its answer: whoever asks while something long goes on needn't wait for it either.
 */
export class WorkerPool {
    #program: URL;
    #settings: WorkerSettings;
    #idle: Worker[] = [];
    #running = new Map<Worker, WaitingTask | undefined>();
    #waiting: WaitingTask[] = [];
    #lastId = 0;
    #isClosed = false;

    /** `program` is the bundled program that calls `serveWorker`. */
    constructor(program: URL, settings: WorkerSettings) {
        this.#program = program;
        this.#settings = settings;
        this.#idle.push(this.#start());
    }

    run = (name: string, input: unknown): Promise<unknown> =>
        new Promise((resolve, reject) => {
            if (this.#isClosed) return reject(closing());
            this.#waiting.push({ id: ++this.#lastId, name, input, resolve, reject });
            this.#next();
        });

    async close(): Promise<void> {
        this.#isClosed = true;
        await Promise.all([...this.#running.keys()].map(endWorker));
        for (const task of this.#waiting.splice(0)) task.reject(closing());
    }

    #next() {
        if (this.#waiting.length === 0) return;
        const worker = this.#idle.pop() ?? (this.#running.size < THREADS ? this.#start() : undefined);
        if (!worker) return;
        const task = this.#waiting.shift()!;
        this.#running.set(worker, task);
        const { id, name, input } = task;
        try {
            worker.postMessage({ id, name, input } satisfies Task);
        } catch (error) {
            this.#release(worker)?.reject(error as Error);
        }
    }

    #start(): Worker {
        const worker = new Worker(this.#program, { workerData: this.#settings });
        this.#running.set(worker, undefined);
        let failure = new Error('A worker thread ended unexpectedly');
        worker.on('message', (answer: TaskAnswer) => {
            const task = this.#release(worker);
            if ('error' in answer) task?.reject(toError(answer.error));
            else task?.resolve(answer.result);
            if (this.#running.size === 1 && !this.#isClosed) this.#idle.unshift(this.#start());
        });
        worker.on('error', error => (failure = error as Error));
        worker.on('exit', () => {
            this.#running.get(worker)?.reject(this.#isClosed ? closing() : failure);
            this.#running.delete(worker);
            this.#idle = this.#idle.filter(idle => idle !== worker);
            if (!this.#isClosed) this.#next();
        });
        // Threads never keep the process alive.
        worker.unref();
        return worker;
    }

    #release(worker: Worker): WaitingTask | undefined {
        const task = this.#running.get(worker);
        this.#running.set(worker, undefined);
        this.#idle.push(worker);
        this.#next();
        return task;
    }
}

/**
 * Lets the thread finish what it is doing. To terminate one in the middle of a database call can end the whole process,
 * so that happens only to those that take too long.
 */
async function endWorker(worker: Worker): Promise<void> {
    worker.ref();
    worker.postMessage(END);
    await new Promise<unknown>(resolve => {
        const timer = setTimeout(() => resolve(worker.terminate()), END_TIMEOUT);
        worker.once('exit', () => {
            clearTimeout(timer);
            resolve(undefined);
        });
    });
}

const closing = () => new CodedError('The application is closing', 'closing');

function toError({ message, code }: { message: string; code?: string }): Error {
    return code ? new CodedError(message, code) : new Error(message);
}
