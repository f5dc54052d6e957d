import type { EventContract, ServiceClient, ServiceContract } from './contract.ts';
import type { Endpoint } from './endpoint.ts';
import { decodeMessage, encodeMessage, type Frame, isTooLarge, MESSAGE_FRAME, STREAM_FRAME } from './frames.ts';
import { ByteStream, type StreamCarrier } from './stream.ts';

/** An error that the other side can tell apart by its code. */
export class CodedError extends Error {
    readonly code: string;

    constructor(message: string, code: string) {
        super(message);
        this.code = code;
    }
}

type Pending = { resolve: (result: unknown) => void; reject: (error: Error) => void };

// The first element of every message.
const CALL = 0;
const RESULT = 1;
const ERROR = 2;
const EVENT = 3;
const MIRROR = 4;
const STREAM_CREDIT = 5;
const STREAM_END = 6;

/** One connection, seen from either side: it asks and answers over one socket, in order. */
export abstract class Peer<Self extends Peer<Self>> {
    #endpoint: Endpoint<Self>;
    #send: (frame: Frame) => void;
    #pending = new Map<number, Pending>();
    #streams = new Map<number, ByteStream>();
    #lastCall = 0;
    #closed = false;

    constructor(endpoint: Endpoint<Self>, send: (frame: Frame) => void) {
        this.#endpoint = endpoint;
        this.#send = send;
    }

    /** The other side's service. A call that can't be answered any more fails. */
    client<Contract extends ServiceContract<any>>(contract: Contract): ServiceClient<Contract> {
        const methods = Object.keys(contract.methods).map(name => [name, (...args: unknown[]) => this.#call(contract.name, name, args)]);
        return Object.fromEntries(methods);
    }

    emit<Data>(contract: EventContract<Data>, data: Data): void {
        if (!this.#closed) this.#send(JSON.stringify([EVENT, contract.event, data]));
    }

    /** Tells the other side which fields of a mirror have changed. */
    protected sendMirror(name: string, patch: object): void {
        if (!this.#closed) this.#send(JSON.stringify([MIRROR, name, patch]));
    }

    /** Only pages hold mirrors. */
    protected changeMirror(_name: string, _patch: object): void {}

    /**
     * The stream with an id that a page has opened and passed on. The method that gets the id must take the stream before
     * it waits for anything: bytes of a stream that nobody has taken are dropped.
     */
    stream(id: number): ByteStream {
        let stream = this.#streams.get(id);
        if (!stream) {
            stream = new ByteStream(id, this.#carrier);
            if (this.#closed) stream.ended('The connection has ended');
            else this.#streams.set(id, stream);
        }
        return stream;
    }

    /** Throws when the frame is none of ours; the socket is then closed. */
    protected receive(frame: Frame): void {
        if (typeof frame !== 'string' && frame[0] === STREAM_FRAME) {
            const id = new DataView(frame.buffer, frame.byteOffset).getUint32(1, true);
            this.#streams.get(id)?.receive(frame.subarray(5));
            return;
        }
        if (typeof frame !== 'string' && frame[0] !== MESSAGE_FRAME) throw new Error('Malformed message');
        const message = decodeMessage(frame);
        switch (message[0]) {
            case CALL:
                return this.#answer(message);
            case RESULT:
                return this.#take(message[1])?.resolve(message[2]);
            case ERROR:
                return this.#take(message[1])?.reject(toError(message[2], message[3]));
            case EVENT:
                return this.#endpoint.hear(this as unknown as Self, message[1], message[2]);
            case MIRROR:
                return this.changeMirror(String(message[1]), message[2] as object);
            case STREAM_CREDIT:
                return this.#streams.get(Number(message[1]))?.credit(Number(message[2]));
            case STREAM_END:
                return this.#streams.get(Number(message[1]))?.ended(message[2] as string | undefined);
            default:
                throw new Error('Malformed message');
        }
    }

    /** The socket is gone: whoever still waits is told. */
    protected closed(): void {
        if (this.#closed) return;
        this.#closed = true;
        for (const { reject } of this.#pending.values()) reject(new CodedError('The connection has ended', 'closed'));
        this.#pending.clear();
        for (const stream of [...this.#streams.values()]) stream.ended('The connection has ended');
    }

    #call(service: string, method: string, args: unknown[]): Promise<unknown> {
        if (this.#closed) return Promise.reject(new CodedError('The connection has ended', 'closed'));
        const id = ++this.#lastCall;
        return new Promise((resolve, reject) => {
            const frame = encodeMessage([CALL, id, service, method, args]);
            if (isTooLarge(frame)) throw new Error(`This is too much for one message ("${service}.${method}")`);
            this.#send(frame);
            this.#pending.set(id, { resolve, reject });
        });
    }

    /** What answers at once is sent at once, before anything that the method has left to happen later. */
    #answer([, id, service, method, args]: unknown[]): void {
        const fail = (error: unknown) => {
            const { message, code } = describeError(error);
            this.#reply([ERROR, id, message, code]);
        };
        const succeed = (result: unknown) => {
            try {
                this.#reply(result === undefined ? [RESULT, id] : [RESULT, id, result]);
            } catch (error) {
                fail(error);
            }
        };
        try {
            const result = this.#endpoint.call(this as unknown as Self, service, method, args);
            if (result instanceof Promise) result.then(succeed, fail);
            else succeed(result);
        } catch (error) {
            fail(error);
        }
    }

    #reply(message: unknown[]) {
        if (!this.#closed) this.#send(encodeMessage(message));
    }

    #take(id: unknown): Pending | undefined {
        const pending = this.#pending.get(id as number);
        this.#pending.delete(id as number);
        return pending;
    }

    #carrier: StreamCarrier = {
        sendChunk: (id, chunk) => {
            const frame = new Uint8Array(5 + chunk.length);
            frame[0] = STREAM_FRAME;
            new DataView(frame.buffer).setUint32(1, id, true);
            frame.set(chunk, 5);
            this.#send(frame);
        },
        sendCredit: (id, bytes) => this.#reply([STREAM_CREDIT, id, bytes]),
        sendEnd: (id, error) => this.#reply([STREAM_END, id, error]),
        forget: id => this.#streams.delete(id)
    };
}

function describeError(error: unknown): { message: string; code?: string } {
    if (!(error instanceof Error)) return { message: String(error) };
    const code = (error as { code?: unknown }).code;
    return typeof code === 'string' ? { message: error.message, code } : { message: error.message };
}

function toError(message: unknown, code: unknown): Error {
    return typeof code === 'string' ? new CodedError(String(message), code) : new Error(String(message));
}
