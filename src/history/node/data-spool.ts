import { createCipheriv } from 'node:crypto';
import { closeSync, constants, existsSync, openSync, readSync, write as writeCallback, writeSync } from 'node:fs';
import { promisify } from 'node:util';

/** Bytes on their way into a row. */
export interface SpooledData {
    id: string;
    /** As it stands in the row. With it the row is meant, not a later one that was given the same id. */
    date: number;
    message: string;
    data: Uint8Array;
}

export interface KeptData {
    /** Where the bytes are until they are released. */
    place: { filePath: string; position: number; length: number };
    release: () => void;
}

const SLOTS = 4;
const SLOT_LENGTH = 16 << 20;

/** A slot begins with a checksum of what follows, the length of the description, and the description. The bytes come after this. */
const HEADER_LENGTH = 4096;
const CHECKSUM_LENGTH = 16;
const DESCRIPTION = CHECKSUM_LENGTH + 4;

const EMPTY = new Uint8Array(DESCRIPTION);

const write = promisify(writeCallback);

/**
 * A file beside the database that keeps large blocks of bytes until the database has them. To write over a file takes a
 * tenth of the time, and survives a crash of the application as well. A power cut may take the bytes, but never mixes them up.
 */
export class DataSpool {
    #path: string;
    #opened: number | undefined;
    /** The one used last is the first: the disk has its place already. */
    #free = Array.from({ length: SLOTS }, (_, slot) => slot);

    constructor(databasePath: string) {
        this.#path = `${databasePath}-incoming`;
    }

    /**
     * Keeps the bytes from when this completes until they are released. Answers nothing when it can't: they are too many,
     * every slot is taken, or the disk is full.
     */
    async keep({ data, ...description }: SpooledData): Promise<KeptData | undefined> {
        const text = Buffer.from(JSON.stringify({ ...description, length: data.length }));
        if (data.length > SLOT_LENGTH - HEADER_LENGTH || text.length > HEADER_LENGTH - DESCRIPTION) return undefined;
        const slot = this.#free.shift();
        if (slot === undefined) return undefined;
        const start = slot * SLOT_LENGTH;
        try {
            // Another thread writes the bytes while this one adds them up. With its header, the slot counts.
            const writing = write(this.#file, data, 0, data.length, start + HEADER_LENGTH);
            const header = toHeader(text, data);
            const { bytesWritten } = await writing;
            if (bytesWritten < data.length) throw new Error('The disk is full');
            writeSync(this.#file, header, 0, header.length, start);
        } catch (error) {
            console.error(`"${this.#path}" can't be written:`, error);
            this.#free.push(slot);
            return undefined;
        }
        const release = () => {
            this.#clear(slot);
            this.#free.unshift(slot);
        };
        return { place: { filePath: this.#path, position: start + HEADER_LENGTH, length: data.length }, release };
    }

    /** Gives `store` what a killed process has left. What it can't store stays for the next start. */
    recover(store: (left: SpooledData) => void): void {
        if (!existsSync(this.#path)) return;
        this.#free = this.#free.filter(slot => {
            try {
                const left = this.#read(slot);
                if (left) store(left);
                if (left) this.#clear(slot);
                return true;
            } catch (error) {
                console.error(`Bytes in "${this.#path}" can't be stored yet:`, error);
                return false;
            }
        });
    }

    close(): void {
        if (this.#opened !== undefined) closeSync(this.#opened);
        this.#opened = undefined;
    }

    get #file(): number {
        return (this.#opened ??= openSync(this.#path, constants.O_RDWR | constants.O_CREAT, 0o600));
    }

    #clear(slot: number): void {
        writeSync(this.#file, EMPTY, 0, EMPTY.length, slot * SLOT_LENGTH);
    }

    /** Nothing when the slot is empty or isn't whole. */
    #read(slot: number): SpooledData | undefined {
        const start = slot * SLOT_LENGTH;
        const header = Buffer.alloc(HEADER_LENGTH);
        readSync(this.#file, header, 0, HEADER_LENGTH, start);
        const end = DESCRIPTION + header.readUInt32LE(CHECKSUM_LENGTH);
        if (end === DESCRIPTION || end > HEADER_LENGTH) return undefined;
        const text = header.subarray(DESCRIPTION, end);
        try {
            const { length, ...description } = JSON.parse(text.toString());
            const data = Buffer.alloc(length);
            readSync(this.#file, data, 0, length, start + HEADER_LENGTH);
            return toHeader(text, data).equals(header.subarray(0, end)) ? { ...description, data } : undefined;
        } catch {
            return undefined;
        }
    }
}

function toHeader(description: Buffer, data: Uint8Array): Buffer {
    const header = Buffer.alloc(DESCRIPTION + description.length);
    header.set(checksumOf(description, data));
    header.writeUInt32LE(description.length, CHECKSUM_LENGTH);
    header.set(description, DESCRIPTION);
    return header;
}

/** Poly1305 under a key that is no secret. It takes half the time of a CRC. */
function checksumOf(description: Buffer, data: Uint8Array): Buffer {
    const cipher = createCipheriv('chacha20-poly1305', Buffer.alloc(32), Buffer.alloc(12), { authTagLength: CHECKSUM_LENGTH });
    cipher.setAAD(data, { plaintextLength: description.length });
    cipher.update(description);
    cipher.final();
    return cipher.getAuthTag();
}
