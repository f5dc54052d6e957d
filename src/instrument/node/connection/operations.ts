import type { ConnectionLog } from './log/connection-log.ts';
import type { TrafficLog } from './log/traffic-log.ts';
import type { Exchange } from './exchange.ts';
import type { LongOperation, LongOperationHost } from './long-operation.ts';
import { toText } from './received-text.ts';
import type { Send } from './send.ts';
import { FileDownload } from './transfers/file-download.ts';

export interface OperationsOptions {
    exchange: Exchange;
    log: TrafficLog;
    activityLog: ConnectionLog;
    instrumentId: () => string;
    /** How long a block may pause that nobody has asked for. */
    timeout: () => number;
    /** Writes a command of an operation. */
    send: (command: string) => void;
    /** Takes what has come after the end of an operation. */
    receive: (bytes: Uint8Array) => void;
    /** One has begun, or come to its end. */
    onChange: () => void;
}

const TRANSFERRING = 'file transfer in progress';

/** So often an upload lets others ask before it begins. */
const PATIENCE = 3;

/** Long operations, one at a time: it gets all that the instrument sends. Blocks of bytes begin one by themselves. */
export class Operations {
    #options: OperationsOptions;
    #current: LongOperation | undefined;
    /** While a block of bytes comes: which query it answers; null when nobody has asked for it, or not any more. */
    #downloadFor: Send | null | undefined;
    /** An upload is about to begin. So often it has asked whether the instrument is done with all else. */
    #preparing: number | undefined;
    /** Since the last question of its preparation, somebody has sent a command. */
    #hasHeardPassing = false;

    constructor(options: OperationsOptions) {
        this.#options = options;
    }

    get current(): LongOperation | undefined {
        return this.#current;
    }

    /** Why no other one can begin. */
    get busyReason(): string | undefined {
        return this.#preparing === undefined ? this.#describeCurrent() : TRANSFERRING;
    }

    /** Why nothing can be asked. Questions wait until a late block has come, as they do for a late line. */
    get reasonNotToAsk(): string | undefined {
        if (this.#preparing !== undefined && this.#preparing > PATIENCE) return TRANSFERRING;
        return this.#downloadFor === null ? undefined : this.#describeCurrent();
    }

    /** Why no upload can prepare itself. It waits for a late block, too. */
    get reasonNotToPrepare(): string | undefined {
        return this.#preparing === undefined ? this.reasonNotToAsk : TRANSFERRING;
    }

    /** Somebody has sent a command past it. */
    hearPassing(command: string): void {
        this.#hasHeardPassing = true;
        this.#current?.hearPassing?.(command);
    }

    /**
     * For an operation that would take any answer for one to its own steps: asks until nothing older can come, and begins before
     * anybody else can ask. No other one can begin meanwhile, and who goes on asking is refused after a while.
     */
    async prepare<Operation>(ask: () => Promise<unknown>, begin: () => Operation): Promise<Operation> {
        const { exchange } = this.#options;
        this.#preparing = 0;
        try {
            // The first question may get the error of a command before it. After the second one nothing old is left, though an
            // instrument with a prompt always seems to have more to say.
            for (let rounds = 0; exchange.isAsking || (rounds < 2 && exchange.isBehind); ) {
                const isAlone = !exchange.isAsking;
                this.#hasHeardPassing = false;
                this.#preparing++;
                await ask();
                rounds = isAlone && !this.#hasHeardPassing ? rounds + 1 : 0;
            }
        } finally {
            this.#preparing = undefined;
        }
        return begin();
    }

    start<Operation extends LongOperation>(create: (host: LongOperationHost) => Operation, onDone?: (operation: Operation) => void): Operation {
        const { activityLog, exchange, instrumentId, onChange, receive, send } = this.#options;
        const operation = create({
            instrumentId: instrumentId(),
            activityLog,
            send,
            operationDone: surplus => {
                if (this.#current !== operation) return;
                this.#current = undefined;
                onChange();
                onDone?.(operation);
                if (surplus) receive(surplus);
                // What has come together with the end is taken first.
                queueMicrotask(() => exchange.proceed());
            }
        });
        this.#current = operation;
        onChange();
        return operation;
    }

    /** A block of bytes begins, as the answer to the waiting query or unasked. */
    startDownload(): void {
        const { exchange, log, timeout } = this.#options;
        const query = exchange.beginBlock();
        this.#downloadFor = query ?? null;
        const arbitraryBlock = query?.responseType === 'non-standard-data-block';
        const download = this.start(
            host => new FileDownload(host, { arbitraryBlock, timeout: query?.timeout ?? timeout() }),
            () => {
                this.#downloadFor = undefined;
                if (query) exchange.endBlock(query, describe(download, query));
                // It ended with a silence, which may have been a pause.
                if (arbitraryBlock) exchange.expectMore();
                if (download.misread) log.logAnswer(toText(download.misread));
                else if (download.state !== 'success') exchange.mute();
            }
        );
    }

    #describeCurrent(): string | undefined {
        return this.#current && (this.#current.kind === 'file-transfer' ? TRANSFERRING : 'another operation in progress');
    }

    /** Breaks off the block that answers one of these. */
    giveUp(isMeant: (send: Send) => boolean): void {
        if (this.#downloadFor && isMeant(this.#downloadFor)) this.#current?.abort();
    }

    /** The connection has ended. */
    close(): void {
        const operation = this.#current;
        this.#current = this.#downloadFor = undefined;
        operation?.abort();
    }
}

function describe(download: FileDownload, { command }: Send) {
    if (download.state === 'success') return { logEntry: download.logEntry, data: download.data! };
    if (download.state === 'timeout') return new Error(`Timeout while executing query: ${command}`);
    return new Error(download.state === 'abort' ? 'Aborted' : download.error);
}
