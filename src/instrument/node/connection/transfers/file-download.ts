/*
 * Takes in a block of bytes piece by piece, finds where it ends and keeps it with the type of file
 * that it holds. `receive` gathers the pieces, reads the header first if there is one, and gives
 * back what follows the block. Silence ends a block without a header but fails one that has a
 * header. A BMP picture or a long table keeps the transfer open after its last byte, until the
 * work on it is finished, time is up or it's aborted; what comes meanwhile goes to the host at the
 * end.
 */
import type { FileStateMessage } from '../../../common/files/file-state.ts';
import { convertBmpToPng, detectTableType } from '../../../common/files/file-services.ts';
import { detectFileType, type FileType, getLinesOfLongTable } from '../../../common/files/file-type.ts';
import { ByteCollector } from './byte-collector.ts';
import { CONF_FILE_TRANSFER_TIMEOUT_MS, FileTransfer } from './file-transfer.ts';
import type { LongOperationHost } from '../long-operation.ts';
import { skipLineEnd, toText } from '../received-text.ts';

/** A block without a header ends with this much silence, in milliseconds. */
const CONF_FILE_TRANSFER_TIMEOUT_FOR_ARBITRARY_BLOCK_MS = 2500;

export interface FileDownloadOptions {
    /** The block has no header that tells its length. */
    arbitraryBlock: boolean;
    /** The longest silence before the transfer has failed, in milliseconds. */
    timeout: number;
}

/** A block of bytes that an instrument sends: "#", the number of digits of its length, the length, the bytes. */
export class FileDownload extends FileTransfer {
    readonly isListening = true;
    data: Uint8Array | undefined;
    /** What has come when it is no block after all. */
    misread: Uint8Array | undefined;
    #options: FileDownloadOptions;
    #received = new ByteCollector();
    #expectedLength: number | undefined;
    #fileType: FileType | string | undefined;
    #note: string | undefined;
    /** While a picture is being converted or a long table read: what came after it. */
    #heldBack: Uint8Array | undefined;

    constructor(host: LongOperationHost, options: FileDownloadOptions) {
        super(host, 'instrument/file-download');
        this.#options = options;
        this.state = options.arbitraryBlock ? 'progress' : 'init';
    }

    receive(bytes: Uint8Array, endOfMessage = false): Uint8Array | undefined {
        if (this.isDone) return bytes;
        if (this.#heldBack) {
            // This returns before the wait is started anew, so more bytes don't lengthen the time
            // that the work on a picture or table may take.
            this.#heldBack = Buffer.concat([this.#heldBack, bytes]);
            return undefined;
        }
        try {
            this.#received.append(bytes);
        } catch (error) {
            this.#fail((error as Error).message);
        }
        if (this.state === 'init') this.#readHeader();
        let surplus: Uint8Array | undefined;
        // A wrong header leaves the length undefined and so leads to `#proceed`, which writes the
        // error to the row. With `#15hello` and a line end, 5 bytes are expected and 6 are there:
        // the block is complete, and the line end is dropped.
        if (this.#expectedLength !== undefined && this.#received.length >= this.#expectedLength) surplus = this.#complete(this.#expectedLength);
        else if (this.#options.arbitraryBlock && endOfMessage) this.#complete(this.#received.length);
        else this.#proceed();
        // Work in the background leaves the state at `progress`, so the same limit that was meant
        // for silence also bounds that work.
        if (this.isDone) this.#end();
        else this.awaitData(this.#silenceLimit);
        return surplus;
    }

    get destination(): Uint8Array | undefined {
        return this.isDone || this.#heldBack ? undefined : this.#received.destination;
    }

    abort(): void {
        if (this.isDone) return;
        // The block is whole already and only the work on it is given up, so this is a success
        // with what there is.
        if (this.#heldBack) return this.#succeedAndEnd();
        this.state = 'abort';
        this.updateRow();
        this.#end();
    }

    protected override message(): FileStateMessage {
        const { state, error } = this;
        const note = this.#note;
        if (state === 'progress')
            return {
                state,
                note,
                dataLength: this.#received.length,
                expectedDataLength: this.#expectedLength,
                transferSpeed: this.transferSpeed(this.#received.length)
            };
        if (state === 'success') return { state, note, dataLength: this.data!.length, fileType: this.#fileType };
        return { state, note, error };
    }

    protected override onTimeout(): void {
        if (this.#heldBack) return this.#succeedAndEnd();
        if (this.#options.arbitraryBlock) {
            // For want of a length, silence is the ordinary end here. The bytes may turn out to be
            // a picture or a long table, and then the wait goes on below.
            this.#complete(this.#received.length);
        } else {
            this.state = 'timeout';
            this.updateRow();
        }
        if (this.isDone) this.#end();
        else this.awaitData(this.#silenceLimit);
    }

    get #silenceLimit(): number {
        if (this.#options.arbitraryBlock) return CONF_FILE_TRANSFER_TIMEOUT_FOR_ARBITRARY_BLOCK_MS;
        return Math.min(this.#options.timeout, CONF_FILE_TRANSFER_TIMEOUT_MS);
    }

    /** Waits until the header is whole, then drops it. */
    #readHeader(): void {
        const { bytes } = this.#received;
        if (bytes.length < 2) return;
        const digits = Number.parseInt(String.fromCharCode(bytes[1]));
        if (Number.isNaN(digits)) return this.#misread('Expected the number of decimal digits');
        // The header may be cut between two pieces. Nothing has been dropped yet, so the next call
        // begins again at the first byte.
        if (bytes.length < 2 + digits) return;
        const length = /^\s*(\d+)/.exec(toText(bytes.subarray(2, 2 + digits)))?.[1];
        if (length === undefined) return this.#misread('Expected the number of data bytes to follow');
        this.#expectedLength = Number(length);
        this.state = 'progress';
        // From here on the collector counts data only, as the comparison with the expected length
        // in `receive` needs. For `#15` three bytes go.
        this.#received.drop(2 + digits);
        this.#received.expect(this.#expectedLength);
        this.expectBlock(this.#expectedLength);
    }

    #proceed(): void {
        this.block?.advance(this.#received.bytes);
        this.updateRow();
    }

    #complete(length: number): Uint8Array | undefined {
        const { bytes } = this.#received;
        this.data = bytes.subarray(0, length);
        const firstLines = getLinesOfLongTable(this.data);
        const { comment, ...fileType } = detectFileType(firstLines ?? this.data);
        // Set before any background work, so that there is a type even if that work fails or comes
        // too late.
        this.#fileType = fileType;
        if (comment !== undefined) this.#note = JSON.stringify([{ insert: comment }]);
        const surplus = this.#withoutTerminator(bytes.subarray(length));
        if (!firstLines && fileType.mime !== 'image/bmp') {
            this.#succeed();
            return surplus;
        }
        // Even an empty array marks that work is under way, because `receive`, `abort` and
        // `onTimeout` only look whether there is one. It has to be there before the work starts.
        this.#heldBack = surplus ?? new Uint8Array();
        void (firstLines ? this.#readTable(this.data) : this.#convert(this.data));
        return undefined;
    }

    /** Pictures are shown and kept as PNG files. One that can't be converted in time stays as it is. */
    async #convert(bmp: Uint8Array): Promise<void> {
        try {
            const png = await convertBmpToPng(bmp);
            // The transfer may have ended during the conversion, and its data and row must stay as
            // they are then.
            if (this.isDone) return;
            // A block opened for the BMP has the wrong length now, so it's replaced by one for the
            // PNG, or by none below 1 MiB.
            this.expectBlock(png.length);
            this.data = png;
            this.#fileType = 'image/png';
        } catch (error) {
            console.error('A BMP file can\'t be converted:', error);
        }
        this.#succeedAndEnd();
    }

    /** One that can't be read in time is what its first lines are. */
    async #readTable(table: Uint8Array): Promise<void> {
        try {
            const fileType = await detectTableType(table);
            if (this.isDone) return;
            this.#fileType = fileType;
        } catch (error) {
            console.error('A long table can\'t be read:', error);
        }
        this.#succeedAndEnd();
    }

    #succeedAndEnd(): void {
        if (this.isDone) return;
        // This comes first because storing many bytes takes the open block over; `#end` discards a
        // block that is still there.
        this.#succeed();
        this.#end();
    }

    #succeed(): void {
        this.state = 'success';
        this.updateRow(this.data);
    }

    /** What follows the block and the end of its line: mostly nothing, or more answers. */
    #withoutTerminator(surplus: Uint8Array): Uint8Array | undefined {
        const rest = skipLineEnd(surplus, false);
        return rest.length === 0 ? undefined : rest;
    }

    #misread(error: string): void {
        this.misread = this.#received.bytes;
        this.#fail(error);
    }

    #fail(error: string): void {
        this.state = 'error';
        this.error = error;
    }

    #end(): void {
        this.stopWaiting();
        this.host.operationDone(this.#heldBack);
    }
}
