/*
 * Carries messages to and from an instrument by way of visaProcess, which makes the calls to the
 * library. Opening gives a session number, which goes along with each later request. A write or a
 * close first waits for the latest read, so that it doesn't run into it.
 */
import type { TransportHost } from '../../connection/transport.ts';
import { type MessageLink, type MessagePart, MessageTransport } from '../message-transport.ts';
import { VI_SUCCESS, VI_SUCCESS_TERM_CHAR } from './visa-constants.ts';
import { visaProcess } from './visa-process.ts';
import { hasOnlyLines } from './visa-service.ts';

const LINE_FEED = 10;

/** An instrument that is reached through the VISA library of the computer. */
export class VisaInterface extends MessageTransport {
    constructor(host: TransportHost) {
        super(host, openResource);
    }
}

async function openResource(host: TransportHost, _: AbortSignal, onLost: (error: Error) => void): Promise<MessageLink> {
    const { resource } = host.connectionParameters.visaParameters;
    try {
        return new VisaSession(await visaProcess.ask('open', resource), hasOnlyLines(resource), onLost);
    } catch (error) {
        throw new Error(`Failed to open VISA resource: ${(error as Error).message}`);
    }
}

class VisaSession implements MessageLink {
    readonly #session: number;
    /** Lines end messages, and nothing else does. */
    readonly #hasOnlyLines: boolean;
    readonly #forget: () => void;
    #reading: Promise<unknown> = Promise.resolve();

    constructor(session: number, hasOnlyLines: boolean, onLost: (error: Error) => void) {
        this.#session = session;
        this.#hasOnlyLines = hasOnlyLines;
        this.#forget = visaProcess.onCrash(onLost);
    }

    async write(bytes: Uint8Array): Promise<void> {
        // Not every library can do both at a time. It gives up reading after a while.
        await this.#reading;
        // Where more than lines can end a message, the final line feed is left off: "VOLT?" and a
        // line feed go out as five bytes. On a resource with only lines it has to stay, as nothing
        // else ends the message.
        const hasEnd = !this.#hasOnlyLines && bytes.at(-1) === LINE_FEED;
        try {
            await visaProcess.ask('write', this.#session, hasEnd ? bytes.subarray(0, -1) : bytes);
        } catch (error) {
            throw new Error(`Failed to write to VISA resource: ${(error as Error).message}`);
        }
    }

    read(): Promise<MessagePart | undefined> {
        const reading = this.#read();
        // The caller of read gets the failure. Here only the end of the reading counts, and a
        // failed one must not stop a later write or close.
        this.#reading = reading.catch(() => {});
        return reading;
    }

    cancelRead(): void {
        // It ends by itself soon.
    }

    async close(): Promise<void> {
        // Comes first, so that a crash while closing isn't reported as a lost connection.
        this.#forget();
        await this.#reading;
        await visaProcess.ask('close', this.#session);
    }

    async #read(): Promise<MessagePart | undefined> {
        const { bytes, status } = await visaProcess.ask('read', this.#session);
        // Nothing has come in time, which is no failure. Bytes that came before the time was up
        // are still passed on below.
        if (bytes.length === 0 && status !== VI_SUCCESS) return undefined;
        // Undefined leaves open whether the message is complete, as a line feed can also stand
        // inside one. Otherwise success means the end, and a timeout after some bytes gives false.
        return { bytes, isEnd: this.#hasOnlyLines || status === VI_SUCCESS_TERM_CHAR ? undefined : status === VI_SUCCESS };
    }
}
