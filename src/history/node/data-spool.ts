import { closeSync, constants, existsSync, openSync, readSync, rmSync, write as writeCallback, writeSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { uptime } from 'node:os';
import { promisify } from 'node:util';
import Database from 'better-sqlite3';
import { readBootId } from '../../base/node/boot-id.ts';
import type { FilePart } from '../common/history-queries.ts';
import { MAX_DATA_LENGTH } from './read-attachment.ts';

/** Bytes on their way into a row. */
export interface SpooledData {
    id: string;
    /** As it stands in the row. With it the row is meant, not a later one that was given the same id. */
    date: number;
    message: string;
    data: Uint8Array;
}

const SLOTS = 4;
const SLOT_LENGTH = 16 << 20;

/** A slot begins with the length of its description, which is 0 when it's empty, and the description. The bytes come after this. */
const HEADER_LENGTH = 4096;
const DESCRIPTION = 4;
const EMPTY = new Uint8Array(DESCRIPTION);

/** What comes is written in pieces of at least this length. */
const PIECE_LENGTH = 2 << 20;

/** Where only the clock tells when the computer was started, that is known about as exactly as this, in milliseconds. */
const START_TOLERANCE = 60_000;

const write = promisify(writeCallback);

/** Room for one block. */
interface Slot {
    path: string;
    start: number;
}

/**
 * Files beside the database that keep large blocks of bytes until the database has them. To write over a file takes a
 * tenth of the time, and survives a crash of the application as well. What a power cut leaves isn't read: a description
 * may be on the disk without its bytes.
 */
export class DataSpool {
    #path: string;
    /** Of one file. The one used last is the first: the disk has its place already. */
    #free: Slot[];
    /** Each in a file of its own that is removed with the block, for those that are larger. */
    #freeFiles: Slot[];

    constructor(databasePath: string) {
        const path = `${databasePath}-incoming`;
        this.#path = path;
        this.#free = Array.from({ length: SLOTS }, (_, slot) => ({ path, start: slot * SLOT_LENGTH }));
        this.#freeFiles = Array.from({ length: SLOTS }, (_, slot) => ({ path: `${path}-${slot + 1}`, start: 0 }));
    }

    /**
     * Room for a block of so many bytes, until it is released. There is none when the database could never take them, when
     * every slot is taken, or when another process has the spool.
     */
    open(length: number): SpooledBlock | undefined {
        const isLarge = length > SLOT_LENGTH - HEADER_LENGTH;
        const free = isLarge ? this.#freeFiles : this.#free;
        if (length > MAX_DATA_LENGTH || free.length === 0 || !hold(this.#path)) return undefined;
        const slot = free[0]!;
        try {
            const file = openSync(slot.path, constants.O_RDWR | constants.O_CREAT, 0o600);
            free.shift();
            return new SpooledBlock(slot, file, async () => {
                if (isLarge) await rm(slot.path, { force: true });
                free.unshift(slot);
            });
        } catch (error) {
            console.error(`"${slot.path}" can't be written:`, error);
            return undefined;
        }
    }

    /** Gives `store` what a killed process has left. What it can't store stays for the next start. */
    recover(store: (left: SpooledData) => void): void {
        if (!existsSync(this.#path) && !this.#freeFiles.some(({ path }) => existsSync(path))) return;
        if (!hold(this.#path)) return;
        this.#free = this.#free.filter(slot => recoverSlot(slot, store));
        this.#freeFiles = this.#freeFiles.filter(slot => recoverSlot(slot, store));
        for (const { path } of this.#freeFiles) rmSync(path, { force: true });
        letGo(this.#path);
    }
}

/** One block in the spool. Most of it can be written while the rest still comes. */
export class SpooledBlock {
    #slot: Slot;
    #file: number;
    #free: () => Promise<void>;
    #written = 0;
    #writing: Promise<void>[] = [];
    #hasHeader = false;

    constructor(slot: Slot, file: number, free: () => Promise<void>) {
        this.#slot = slot;
        this.#file = file;
        this.#free = free;
    }

    /** Takes all that has come so far. Another thread writes it, so it must stay as it is. */
    advance(bytes: Uint8Array): void {
        if (bytes.length - this.#written >= PIECE_LENGTH) this.#write(bytes);
    }

    /** The block is complete. From when this completes its bytes are safe, unless the answer is nothing, as with a full disk. */
    async keep({ data, ...description }: SpooledData): Promise<FilePart | undefined> {
        const text = Buffer.from(JSON.stringify({ ...description, length: data.length, ...describeStart() }));
        if (text.length > HEADER_LENGTH - DESCRIPTION) return undefined;
        const { path, start } = this.#slot;
        const header = Buffer.alloc(DESCRIPTION + text.length);
        header.writeUInt32LE(text.length);
        header.set(text, DESCRIPTION);
        try {
            if (this.#written < data.length) this.#write(data);
            await Promise.all(this.#writing);
            // With its header, the slot counts.
            this.#hasHeader = true;
            writeSync(this.#file, header, 0, header.length, start);
            return { filePath: path, position: start + HEADER_LENGTH, length: data.length };
        } catch (error) {
            console.error(`"${path}" can't be written:`, error);
            return undefined;
        }
    }

    /** The bytes are in the database, or nobody wants them any more. */
    async release(): Promise<void> {
        await Promise.allSettled(this.#writing);
        try {
            try {
                if (this.#hasHeader) writeSync(this.#file, EMPTY, 0, EMPTY.length, this.#slot.start);
            } finally {
                closeSync(this.#file);
            }
            await this.#free();
        } catch (error) {
            console.error(`"${this.#slot.path}" can't be written:`, error);
        }
    }

    #write(bytes: Uint8Array): void {
        const from = this.#written;
        const length = bytes.length - from;
        this.#written = bytes.length;
        const writing = write(this.#file, bytes, from, length, this.#slot.start + HEADER_LENGTH + from).then(({ bytesWritten }) => {
            if (bytesWritten < length) throw new Error('The disk is full');
        });
        // `keep` tells of it.
        writing.catch(() => {});
        this.#writing.push(writing);
    }
}

/** By the path of the spool. */
const locks = new Map<string, Database.Database>();

/** Two processes that use the same database would write over each other's blocks. SQLite knows locks that end with their process. */
function hold(path: string): boolean {
    if (locks.has(path)) return true;
    try {
        const lock = new Database(`${path}-lock`, { timeout: 0 });
        try {
            lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
        } catch {
            lock.close();
            return false;
        }
        locks.set(path, lock);
        return true;
    } catch (error) {
        console.error(`"${path}" can't be used:`, error);
        return false;
    }
}

function letGo(path: string): void {
    locks.get(path)?.close();
    locks.delete(path);
}

/** Whether the slot is free then. */
function recoverSlot({ path, start }: Slot, store: (left: SpooledData) => void): boolean {
    if (!existsSync(path)) return true;
    try {
        const file = openSync(path, 'r+');
        try {
            const left = readSlot(file, start);
            if (left) store(left);
            writeSync(file, EMPTY, 0, EMPTY.length, start);
            return true;
        } finally {
            closeSync(file);
        }
    } catch (error) {
        console.error(`Bytes in "${path}" can't be stored yet:`, error);
        return false;
    }
}

/** Nothing when the slot is empty or of no use. */
function readSlot(file: number, start: number): SpooledData | undefined {
    const header = Buffer.alloc(HEADER_LENGTH);
    readSync(file, header, 0, HEADER_LENGTH, start);
    const description = parseDescription(header);
    if (!description) return undefined;
    const { length, startOfComputer, bootId, ...row } = description;
    if (!isSameStart({ startOfComputer, bootId })) return undefined;
    const data = Buffer.alloc(length);
    readSync(file, data, 0, length, start + HEADER_LENGTH);
    return { ...row, data };
}

function parseDescription(header: Buffer): (Omit<SpooledData, 'data'> & { length: number } & ComputerStart) | undefined {
    try {
        return JSON.parse(header.toString('utf8', DESCRIPTION, DESCRIPTION + header.readUInt32LE()));
    } catch {
        return undefined;
    }
}

interface ComputerStart {
    startOfComputer: number;
    bootId?: string | undefined;
}

const describeStart = (): ComputerStart => ({ startOfComputer: Date.now() - uptime() * 1000, bootId: readBootId() });

/** What was written before the computer was started anew may never have reached the disk. */
function isSameStart(then: ComputerStart): boolean {
    const now = describeStart();
    if (then.bootId !== undefined && now.bootId !== undefined) return then.bootId === now.bootId;
    return Math.abs(then.startOfComputer - now.startOfComputer) < START_TOLERANCE;
}
