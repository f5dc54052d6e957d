import { when } from 'mobx';
import { delay } from '../../../base/common/delay.ts';
import { isRecord } from '../../../base/common/is-record.ts';
import { registerObjectVariableType } from '../../../flow/common/types/object-variable-types.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { ConnectionParameters } from '../../../instrument/common/connection-parameters.ts';
import { readableText } from '../../../instrument/common/readable-text.ts';
import { nextRequest } from '../../../instrument/common/send-options.ts';
import type { UploadInstructions } from '../../../instrument/common/upload-instructions.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** Keeps what is to be done when the run ends, until the answer is called. */
type Own = (release: () => void) => () => void;

interface LineOptions {
    isQuery: boolean;
    timeout?: number | undefined;
    delay?: number | undefined;
    /** The page is about to go: a command leaves before all others, and nobody waits for it. */
    isLast?: boolean;
    /** What the instrument hasn't answered by then is given up. */
    own?: Own;
}

/** An instrument of the application, as flows use it. */
export interface FlowInstrument {
    readonly id: string;
    /** The same in every database. */
    readonly uuid: string;
    readonly isConnected: boolean;
    readonly lastConnection?: ConnectionParameters | undefined;
    readonly properties: object;
    readonly defaultFileUploadInstructions?: UploadInstructions | undefined;
    readonly connection: {
        readonly isConnected: boolean;
        readonly isIdle: boolean;
        readonly isSwitchedOff?: boolean;
        readonly error: string | undefined;
        connect(): Promise<void>;
        disconnect(): Promise<void>;
        onRead(reader: (data: string | undefined) => unknown): void;
        offRead(): void;
    };
}

/** Talks to an instrument. Each request waits until nobody else does, which fails when that takes too long. */
export interface InstrumentTalk {
    query(line: string, options?: object): Promise<unknown>;
    command(line: string, options?: object): Promise<unknown>;
    upload(instructions: UploadInstructions, onSuccess: () => void, onError: (error: string) => void): void;
}

interface LockableTalk extends InstrumentTalk {
    /** Waits until nobody else may talk. */
    acquire(traceEnabled: boolean): Promise<void>;
    release(): void;
    /** Doesn't wait until others have finished. */
    sendAtOnce(line: string): Promise<void>;
    /** Ends the request that was sent with this number. */
    giveUpRequest(request: number): Promise<void>;
}

/** What a flow puts into the history of an instrument. */
export interface HistoryRow {
    type: string;
    message: string;
    data?: Uint8Array;
}

interface ChooseInstrument {
    title?: string | undefined;
    /** The one that is chosen at first. */
    instrumentId?: string | undefined;
    /** One that isn't connected is connected before it is taken; "first": only one that nobody has ever connected. */
    connect?: boolean | 'first';
}

/** What the page knows of instruments. */
export interface FlowInstruments {
    find(id: string): FlowInstrument | undefined;
    findByUuid(uuid: string): FlowInstrument | undefined;
    /** Completes when the page knows them. */
    readonly ready: Promise<void>;
    /** Lets the user choose; nothing when he doesn't. */
    choose(options?: ChooseInstrument): Promise<FlowInstrument | undefined>;
    /** Each has a lock of its own, so that flows don't disturb each other. Others who wait in vain are told who is talking. */
    openTalk(instrument: FlowInstrument, user: string): LockableTalk;
    /** The history keeps each block of bytes that comes. One that was for a flow is taken out again. */
    forgetAnswer(answer: object): Promise<void>;
    /** Answers the id of the new row. */
    addToHistory(instrumentId: string, row: HistoryRow): Promise<string>;
}

let instruments: FlowInstruments | undefined;

export function provideFlowInstruments(provided: FlowInstruments): void {
    instruments = provided;
}

export function flowInstruments(): FlowInstruments {
    if (!instruments) throw new Error('Instruments can not be reached from here');
    return instruments;
}

/** How long a flow waits for an instrument that has to be connected first, in milliseconds. */
const CONNECT_TIMEOUT = 3000;
/** Between two attempts. */
const PAUSE = 1000;

/** What is kept of a choice. Another instrument may have the `id`: in another database, or where one was given twice. */
interface ChosenInstrument {
    id: string;
    uuid: string;
}

const isChosen = (params: unknown): params is ChosenInstrument => isRecord(params) && typeof params.uuid === 'string';
const choiceOf = ({ id, uuid }: FlowInstrument): ChosenInstrument => ({ id, uuid });

/** Before, the id alone was kept: that instrument is most likely the one, but nobody knows for sure, so it is selected where the user is asked. */
const guessChosen = (params: unknown): FlowInstrument | undefined =>
    isChosen(params) ? flowInstruments().findByUuid(params.uuid) : isRecord(params) ? flowInstruments().find(String(params.id)) : undefined;


export const isInstrument = (value: unknown): value is FlowInstrument => typeof value === 'object' && value !== null && 'connection' in value;

interface Attempt {
    end: number;
    hasTried: boolean;
    result?: Promise<void>;
}

const attempts = new WeakMap<FlowInstrument, Attempt>();
const beginning = (): Attempt => ({ end: performance.now() + CONNECT_TIMEOUT, hasTried: false });

/** Tries until the instrument is connected or the time is up. Whoever wants it meanwhile waits for the same attempt. */
export function connectInstrument(instrument: FlowInstrument): Promise<void> {
    let attempt = attempts.get(instrument);
    if (!attempt) {
        attempts.set(instrument, (attempt = beginning()));
        attempt.result = tryToConnect(instrument, attempt).finally(() => attempts.delete(instrument));
    }
    return attempt.result!;
}

/** Whoever begins with an instrument wants it on, though the user has switched it off before. */
export function switchOn(instrument: FlowInstrument): void {
    if (!instrument.connection.isSwitchedOff) return;
    // An attempt that goes on would end because of that.
    Object.assign(attempts.get(instrument) ?? {}, beginning());
    connectInstrument(instrument).catch(() => {});
}

async function tryToConnect({ connection }: FlowInstrument, attempt: Attempt): Promise<void> {
    // The user may switch it off meanwhile.
    while (!connection.isConnected && !(attempt.hasTried && connection.isSwitchedOff) && performance.now() < attempt.end) {
        if (connection.isIdle) {
            attempt.hasTried = true;
            await connection.connect().catch(() => {});
        }
        await when(() => connection.isConnected || connection.isIdle, { timeout: Math.max(attempt.end - performance.now(), 1) }).catch(() => {});
        if (!connection.isConnected) await delay(PAUSE);
    }
    if (!connection.isConnected) throw new Error(connection.error ? `instrument not connected: ${connection.error}` : 'instrument not connected');
}

/** Has an instrument for itself while something is said, none of which goes into the history. */
export async function talkTo<Result>(instrument: FlowInstrument, say: (talk: InstrumentTalk) => Promise<Result>): Promise<Result> {
    const talk = flowInstruments().openTalk(instrument, 'a project that is started on it');
    await talk.acquire(false);
    try {
        return await say(talk);
    } finally {
        talk.release();
    }
}

/** Sends a line. A query completes with a number, a text or bytes. */
export async function sendToInstrument(store: ProjectStore, instrument: unknown, line: string, { isQuery, timeout, delay, own, isLast = false }: LineOptions): Promise<unknown> {
    // One that was deleted says so itself.
    if (!isInstrument(instrument)) throw new Error((instrument as { status?: { error?: string } } | null)?.status?.error ?? 'Invalid instrument');
    const { connection } = instrument;
    const { context } = store;
    // The tab of an instrument shows whether that is connected, and connects it.
    const isOwn = context.type === 'instrument-dashboard' && (context.instrument as unknown) === instrument;
    if (!connection.isConnected && !isOwn) {
        if (connection.isSwitchedOff && !attempts.has(instrument)) throw new Error('instrument not connected');
        await connectInstrument(instrument);
    }
    const talk = flowInstruments().openTalk(instrument, isOwn ? 'its dashboard' : `"${store.title}"`);
    if (isLast && !isQuery) {
        void talk.sendAtOnce(line);
        return '';
    }
    const request = nextRequest();
    const options = { log: false, request, ...(timeout! > 0 && { timeout }), ...(delay! >= 0 && { delay }) };
    const disown = own?.(() => void talk.giveUpRequest(request).catch(() => {}));
    try {
        if (isQuery) return await takeAnswer(await talk.query(line, options));
        await talk.command(line, options);
        return '';
    } finally {
        disown?.();
    }
}

async function takeAnswer(answer: unknown): Promise<unknown> {
    if (answer === undefined) throw new Error('The answer goes to the stream that reads from this instrument');
    if (typeof answer === 'string') return readableText(answer);
    if (typeof answer !== 'object' || answer === null) return answer;
    const { data, error } = answer as { data?: unknown; error?: string };
    if (!(data instanceof Uint8Array)) throw new Error(error ?? 'unknown SCPI result');
    await flowInstruments().forgetAnswer(answer);
    return data;
}

registerObjectVariableType('Instrument', {
    editConstructorParams: async (variable, params, isRuntime) => {
        const { description, fullName } = variable as Variable;
        const chosen = await flowInstruments().choose({ title: description || fullName, instrumentId: guessChosen(params)?.id, connect: isRuntime });
        return chosen && choiceOf(chosen);
    },
    createValue: (params, isRuntime) => {
        if (!isChosen(params)) return undefined;
        const instrument = flowInstruments().findByUuid(params.uuid);
        if (!instrument) return { constructorParams: params, status: { label: 'Unknown instrument', error: `Instrument with ID [${params.id}] is not found` } };
        if (isRuntime && instrument.lastConnection) connectInstrument(instrument).catch(() => {});
        return instrument;
    },
    getConstructorParams: value => (isInstrument(value) ? choiceOf(value) : value?.constructorParams),
    // Instruments outlive the flows that use them.
    destroyValue: () => {},
    getValue: value => (isInstrument(value) && flowInstruments().find(value.id)) || null,
    ready: async () => instruments?.ready,
    valueFieldDescriptions: [
        { name: 'id', valueType: 'string', getFieldValue: ({ id }) => id },
        { name: 'isConnected', valueType: 'boolean', getFieldValue: ({ isConnected }) => isConnected ?? false }
    ]
});
