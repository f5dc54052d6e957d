import { parentPort, workerData } from 'node:worker_threads';
import Database from 'better-sqlite3';
import * as v from 'valibot';
import type { Service } from '../../common/database/service.ts';
import { describeDatabaseError } from '../database/database-errors.ts';

/** What a service has at hand in its thread. */
export interface ServiceContext {
    readonly databasePath: string;
    /** A connection to the application database that can only read. It stays open between calls. */
    readonly database: Database.Database;
    /** The same for writes that take long; the main process asks for them in `writeInWorker`. */
    readonly writer: Database.Database;
}

export interface WorkerService {
    readonly service: Service;
    run(input: any, context: ServiceContext): unknown;
}

export interface WorkerSettings {
    databasePath: string;
}

export interface Task {
    id: number;
    name: string;
    input: unknown;
}

/** How long a write waits for another program that has locked the file. The main process holds all others meanwhile. */
const LOCK_TIMEOUT = 1000;

/** The last message to a thread. */
export const END = 'end';

export type TaskAnswer = { id: number; result: unknown } | { id: number; error: { message: string; code?: string } };

/** The work of a service. Its result is plain data: rows as they stand in the table are turned into records by the asking side. */
export function implement<Input, Result>(
    service: Service<Input, Result>,
    run: (input: Input, context: ServiceContext) => Result | Promise<Result>
): WorkerService {
    return { service, run };
}

/** The program of a worker thread: it runs the listed services and no others, one after another. */
export function serveWorker(services: WorkerService[]): void {
    const byName = new Map(services.map(entry => [entry.service.serviceName, entry]));
    const { databasePath }: WorkerSettings = workerData;
    let database: Database.Database | undefined;
    let writer: Database.Database | undefined;
    const context: ServiceContext = {
        databasePath,
        get database() {
            return (database ??= openReader(databasePath));
        },
        get writer() {
            return (writer ??= openWriter(databasePath));
        }
    };

    parentPort!.on('message', async (task: Task | typeof END) => {
        if (task === END) return parentPort!.close();
        const { id, name, input } = task;
        let answer: TaskAnswer;
        try {
            const entry = byName.get(name);
            if (!entry) throw new Error(`There is no service "${name}"`);
            const result = entry.run(checkInput(entry.service, input), context);
            answer = { id, result: result instanceof Promise ? await result : result };
        } catch (error) {
            const { message, code } = describeDatabaseError(databasePath, error) as { message?: string; code?: unknown };
            answer = { id, error: { message: message ?? String(error), code: typeof code === 'string' ? code : undefined } };
        }
        parentPort!.postMessage(answer, 'result' in answer ? ownBuffer(answer.result) : []);
    });
}

function openReader(databasePath: string): Database.Database {
    // What stands in memory alone is out of reach here.
    if (databasePath === ':memory:') throw new Error('Records can\'t be shown, because no database could be opened when the application started');
    return new Database(databasePath, { readonly: true });
}

/** Nobody else of this application writes meanwhile, so it doesn't wait for the disk. */
function openWriter(databasePath: string): Database.Database {
    const connection = new Database(databasePath, { fileMustExist: true, timeout: LOCK_TIMEOUT });
    connection.pragma('synchronous = NORMAL');
    connection.pragma('wal_autocheckpoint = 0');
    return connection;
}

/** Bytes alone are handed over, not copied: there may be hundreds of millions. */
function ownBuffer(result: unknown): ArrayBuffer[] {
    return result instanceof Uint8Array && result.byteLength === result.buffer.byteLength ? [result.buffer as ArrayBuffer] : [];
}

function checkInput(service: Service, input: unknown): unknown {
    const checked = v.safeParse(service.input, input);
    if (checked.success) return checked.output;
    const [issue] = checked.issues;
    throw new Error(`The service "${service.serviceName}" was called wrongly: ${v.getDotPath(issue) ?? 'input'}: ${issue.message}`);
}
