import { createRequire } from 'node:module';
import type { Socket } from 'node:net';

/** In milliseconds. */
const LIMIT = 20_000;

/** In bytes. An instrument that has got more since it last said something may be too busy to take it: that isn't silence. */
const MOST_UNREAD = 1000;

/** Of TCP: how long what was sent may stay without a sign that it has arrived. Windows gives up by itself after such a time. */
const OPTIONS: Partial<Record<NodeJS.Platform, { name: number; unit: number }>> = {
    linux: { name: 18, unit: 1 },
    darwin: { name: 0x80, unit: 1000 }
};
const TCP = 6;

type SetOption = (file: number, level: number, name: number, value: Uint8Array, length: number) => number;
let setOption: SetOption | undefined;

/**
 * Ends a connection with an error soon after something was sent to an instrument that isn't there any more. The system
 * would go on trying for a quarter of an hour. Node can't set this.
 */
export class SilenceLimit {
    #socket: Socket;
    #unread = 0;
    #isSet = false;

    constructor(socket: Socket) {
        this.#socket = socket;
    }

    sent(length: number): void {
        this.#unread += length;
        const isWanted = this.#unread <= MOST_UNREAD;
        if (isWanted !== this.#isSet) this.#set(isWanted);
    }

    heard(): void {
        this.#unread = 0;
    }

    #set(isSet: boolean): void {
        this.#isSet = isSet;
        const option = OPTIONS[process.platform];
        const file = (this.#socket as unknown as { _handle?: { fd?: number } })._handle?.fd ?? -1;
        if (!option || file < 0) return;
        const value = new Uint8Array(new Int32Array([isSet ? LIMIT / option.unit : 0]).buffer);
        try {
            setOption ??= findSetOption();
            setOption(file, TCP, option.name, value, value.length);
        } catch (error) {
            console.warn('A lost connection will be noticed late:', error);
        }
    }
}

function findSetOption(): SetOption {
    const koffi = createRequire(import.meta.url)('koffi') as typeof import('koffi');
    return koffi.load(null).func('int setsockopt(int file, int level, int name, const void *value, uint32_t length)') as SetOption;
}
