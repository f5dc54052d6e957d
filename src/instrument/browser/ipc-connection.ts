import { bytesToCharacters } from '../../base/common/bytes.ts';
import { delay } from '../../base/common/delay.ts';
import { providedFunction } from '../../base/common/provided.ts';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { type ConnectionParameters, getConnectionParametersInfo } from '../common/connection-parameters.ts';
import { type BlockAnswer, connectionService, connectionsMirror, isBlockAnswer } from '../common/connection-service.ts';
import { ConnectionState, type ConnectionStatus, IDLE_STATUS, isTransitionState } from '../common/connection-state.ts';
import type { InstrumentRecord } from '../common/instrument-record.ts';
import type { ListTransfer, TransferredList } from '../common/list-transfer.ts';
import type { CommandValueType } from '../common/scpi/command-definition.ts';
import { isQuestion, readHeader } from '../common/scpi/command-line.ts';
import { parseScpiValue } from '../common/scpi/scpi-value.ts';
import { nextRequest, type SendOptions } from '../common/send-options.ts';
import type { UploadInstructions } from '../common/upload-instructions.ts';

/** The catalog that tells what commands are answered may still be on its way, in milliseconds. */
const CATALOG_PATIENCE = { question: 1000, command: 100 };

/** The last line that was given to each instrument. */
const turns = new Map<string, Promise<unknown>>();

/** Lines are prepared side by side, but none goes before another one that was given earlier. */
function takeTurn<Prepared>(instrumentId: string, prepared: Promise<Prepared>): Promise<Prepared> {
    const turn = (turns.get(instrumentId) ?? Promise.resolve()).then(() => prepared);
    turns.set(instrumentId, turn);
    return turn;
}

const service = mainProcess.client(connectionService);
const statuses = mirror(connectionsMirror);

/** What a connection needs to know of its instrument. */
export interface InstrumentOfConnection extends Pick<InstrumentRecord, 'id' | 'commandsProtocol' | 'lastConnection'> {
    /** What a query answers with, as far as the instrument's extension tells. */
    getQueryResponseType(header: string): Promise<CommandValueType | undefined>;
    /** Whether a command that is no query makes the instrument send a block of bytes. */
    isCommandSendsBackDataBlock(header: string): Promise<boolean>;
}

/** The history shows answers that are blocks of bytes as its items; scripts get such an item, complete with its bytes. */
export const [createBlockItem, provideBlockItems] = providedFunction<(answer: BlockAnswer) => unknown>(answer => answer);

/**
 * An instrument's connection as a page sees it. Whoever wants to talk takes the lock for that time:
 *
 *     await connection.talk(async () => console.log(await connection.query('*IDN?')));
 *
 * Several of these may stand for one instrument. Each holds a lock of its own, so a script that gets one for itself can
 * be cleaned up after.
 */
export class IpcConnection {
    readonly instrument: InstrumentOfConnection;
    /** Whether what is said is recorded in the history. */
    traceEnabled = true;
    readonly #user: string | undefined;
    #lock: number | null = null;
    #stopReading: (() => void) | undefined;

    /** `user` is told to whoever has to wait for the instrument in vain. */
    constructor(instrument: InstrumentOfConnection, user?: string) {
        this.instrument = instrument;
        this.#user = user;
    }

    get state(): ConnectionState {
        return this.status.state;
    }

    get errorCode() {
        return this.status.errorCode;
    }

    get error(): string | undefined {
        return this.status.error ?? undefined;
    }

    get isPlotterEnabled(): boolean {
        return this.status.isPlotterEnabled;
    }

    get isIdle(): boolean {
        return this.state === ConnectionState.IDLE;
    }

    get isTransitionState(): boolean {
        return isTransitionState(this.state);
    }

    get isConnected(): boolean {
        return this.state === ConnectionState.CONNECTED;
    }

    get isSwitchedOff(): boolean {
        return this.status.isSwitchedOff;
    }

    /** "Connected to …", by the parameters of the last connection. */
    get interfaceInfo(): string | undefined {
        const { lastConnection } = this.instrument;
        return lastConnection && `Connected to ${getConnectionParametersInfo(lastConnection)}`;
    }

    /** With parameters, these are kept for the next time. How it goes is told by the state. */
    connect(parameters?: ConnectionParameters): Promise<void> {
        return service.connect(this.instrument.id, parameters ?? null);
    }

    disconnect(): Promise<void> {
        return service.disconnect(this.instrument.id);
    }

    switchOff(): Promise<void> {
        return service.switchOff(this.instrument.id);
    }

    dismissError(): Promise<void> {
        return service.dismissError(this.instrument.id);
    }

    enablePlotter(): Promise<void> {
        return service.enablePlotter(this.instrument.id);
    }

    abortLongOperation(): Promise<void> {
        return service.abortLongOperation(this.instrument.id);
    }

    /** Waits until this connection alone may talk to the instrument; fails with "not connected" or "timeout". */
    async acquire(traceEnabled: boolean): Promise<void> {
        this.#lock = await service.acquire(this.instrument.id, traceEnabled, this.#user ?? null);
        this.traceEnabled = traceEnabled;
    }

    release(): void {
        const lock = this.#lock;
        this.#lock = null;
        this.traceEnabled = true;
        // The lock falls anyway when the connection or the page ends.
        if (lock !== null) service.release(lock).catch(() => {});
    }

    protected get holdsLock(): boolean {
        return this.#lock !== null;
    }

    /** Has the lock while something is said, which the history records. */
    async talk<Result>(say: () => Promise<Result>): Promise<Result> {
        await this.acquire(true);
        try {
            return await say();
        } finally {
            this.release();
        }
    }

    /** A command that must not wait passes all that is held up, whoever holds the lock, but not what was sent here before it. */
    async sendAtOnce(command: string): Promise<void> {
        await service.give(this.instrument.id, command, { followsOwn: true });
    }

    /**
     * What the user has typed, or a shortcut: it reaches the instrument in the order in which he gives it, and a command like
     * `sendAtOnce`. Completes when a question is answered; `onSent` hears that it was sent.
     */
    async give(line: string, { request = nextRequest(), onSent }: { request?: number; onSent?: () => void } = {}): Promise<void> {
        this.checkOpen();
        const { id } = this.instrument;
        const options = await takeTurn(id, this.#describeSoon(line, { isQuery: this.#isScpi && isQuestion(line), request }));
        const done = service.give(id, line, options);
        if (onSent && options.isQuery) void service.whenWritten(id, request).then(isWritten => isWritten && onSent(), () => {});
        await done;
    }

    /** For the user, after a "timeout": who is talking to the instrument. */
    describeBusy(): Promise<string> {
        return service.describeBusy(this.instrument.id);
    }

    /** Ends what waits for its answer or to be sent. */
    giveUp(): Promise<void> {
        return service.giveUp(this.instrument.id, this.#lock);
    }

    /** The same for what was sent with this number. */
    giveUpRequest(request: number): Promise<void> {
        return service.giveUpRequest(this.instrument.id, request);
    }

    /** Sends a command line. One that the instrument answers completes with the answer. */
    send(command: string, options?: SendOptions): Promise<unknown> {
        return this.request(command, options);
    }

    get #isScpi(): boolean {
        return this.instrument.commandsProtocol === 'SCPI';
    }

    /** With what the catalog of commands tells of the answer. */
    async #describe(command: string, options: SendOptions): Promise<SendOptions> {
        const header = readHeader(command);
        if (header.endsWith('?')) {
            const queryResponseType = (await this.instrument.getQueryResponseType(header)) ?? options.queryResponseType;
            return { ...options, queryResponseType, isQuery: true };
        }
        if (await this.instrument.isCommandSendsBackDataBlock(header)) return { ...options, queryResponseType: 'non-standard-data-block', isQuery: true };
        return options;
    }

    /** What follows must not wait for long. */
    #describeSoon(line: string, options: SendOptions): Promise<SendOptions> {
        if (!this.#isScpi) return Promise.resolve(options);
        const patience = options.isQuery ? CATALOG_PATIENCE.question : CATALOG_PATIENCE.command;
        return Promise.race([this.#describe(line, options), delay(patience).then(() => options)]).catch(() => options);
    }

    command(command: string, options?: SendOptions): Promise<unknown> {
        return this.send(command, options);
    }

    /** Completes with a number, a text, a record with an `error`, or a history item that holds a block of bytes. */
    query(command: string, options: SendOptions = {}): Promise<unknown> {
        return this.request(command, { ...options, isQuery: true });
    }

    /** Calls back when the instrument has the file, or with the reason why it hasn't. */
    upload(instructions: UploadInstructions, onSuccess?: () => void, onError?: (error: string) => void): void {
        service.upload(this.instrument.id, this.#lock, instructions).then(
            () => onSuccess?.(),
            error => onError?.(error.message)
        );
    }

    /** The history tells what became of it. */
    transferList(transfer: ListTransfer): Promise<TransferredList> {
        return service.transferList(this.instrument.id, transfer);
    }

    /** @contract */
    doUpload(instructions: UploadInstructions, onSuccess?: () => void, onError?: (error: string) => void): void {
        this.upload(instructions, onSuccess, onError);
    }

    /**
     * Gives all that the instrument sends to the reader, one character per byte, and the next when it is done with that. Without data it
     * hears that this has ended.
     */
    onRead(reader: (data: string | undefined) => unknown): void {
        this.#stopReading?.();
        const stream = mainProcess.openStream();
        const stop = () => {
            if (this.#stopReading !== stop) return;
            this.#stopReading = undefined;
            stream.end();
            reader(undefined);
        };
        this.#stopReading = stop;
        const read = async () => {
            for await (const chunk of stream) if (this.#stopReading === stop) await reader(bytesToCharacters(chunk));
        };
        void read()
            .catch(error => console.error('What an instrument sends can no longer be read:', error))
            .then(stop);
        service.startReading(this.instrument.id, stream.id).catch(stop);
    }

    offRead(): void {
        if (!this.#stopReading) return;
        this.#stopReading();
        service.stopReading(this.instrument.id).catch(() => {});
    }

    /** As the main process last told it. */
    get status(): ConnectionStatus {
        return statuses[this.instrument.id] ?? IDLE_STATUS;
    }

    /** Throws when nothing may be sent any more. */
    protected checkOpen(): void {}

    /** Whatever is sent goes this way, but what the user gives himself. */
    protected async request(command: string, options: SendOptions = {}): Promise<unknown> {
        if (options.isQuery && !this.isConnected) throw new Error('not connected');
        const described = this.#isScpi ? await this.#describe(command, options) : options;
        this.checkOpen();
        const withUser = this.#lock === null ? { ...described, user: this.#user } : described;
        const answer = await service.send(this.instrument.id, this.#lock, command, this.traceEnabled ? withUser : { ...withUser, log: false });
        // An infinite number comes as its text.
        if (typeof answer === 'string') return parseScpiValue(answer);
        return answer !== undefined && isBlockAnswer(answer) ? createBlockItem(answer) : answer;
    }
}
