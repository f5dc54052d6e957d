/*
 * Gives an upload its bytes by position, whether they come from memory or from a file. `open`
 * reserves a buffer of the full size and reads just the beginning, to detect the type; `read` then
 * fills the pieces asked for. So the length of `data` is right from the start, but its content
 * only where it has been read. The owner must call `close`.
 */
import { type FileHandle, open } from 'node:fs/promises';
import { detectFileType, type FileType, SAMPLE_LENGTH } from '../../../common/files/file-type.ts';
import type { UploadInstructions } from '../../../common/upload-instructions.ts';

/** The bytes of an upload: of a file, read piece by piece when they are due, or of data in memory. */
export class UploadSource {
    readonly fileType: FileType | string;
    /** All bytes; those of a file are there once they were read. */
    readonly data: Uint8Array;
    #file: FileHandle | undefined;

    private constructor(data: Uint8Array, fileType: FileType | string, file?: FileHandle) {
        this.data = data;
        this.fileType = fileType;
        this.#file = file;
    }

    static async open({ sourceFilePath, sourceData, sourceFileType, destinationFileName }: UploadInstructions): Promise<UploadSource> {
        if (!sourceFilePath) {
            const data = typeof sourceData === 'string' ? new TextEncoder().encode(sourceData) : (sourceData ?? new Uint8Array());
            return new UploadSource(data, sourceFileType ?? typeOf(data, destinationFileName));
        }
        const file = await open(sourceFilePath);
        try {
            const data = new Uint8Array((await file.stat()).size);
            // A view into `data`, not a copy: the sample lands in its final place.
            const sample = data.subarray(0, SAMPLE_LENGTH);
            await readFully(file, sample, 0);
            return new UploadSource(data, typeOf(sample, sourceFilePath), file);
        } catch (error) {
            // No source exists yet that could close the handle later.
            await file.close();
            throw error;
        }
    }

    async read(start: number, length: number): Promise<Uint8Array> {
        const piece = this.data.subarray(start, start + length);
        if (this.#file) await readFully(this.#file, piece, start);
        return piece;
    }

    async close(): Promise<void> {
        const file = this.#file;
        // Cleared before the wait, so a second call closes nothing twice.
        this.#file = undefined;
        await file?.close();
    }
}

function typeOf(data: Uint8Array, name: string): FileType {
    const { ext, mime } = detectFileType(data, name);
    return { ext, mime };
}

async function readFully(file: FileHandle, target: Uint8Array, position: number): Promise<void> {
    // One read may bring less than asked: if 6 of 10 bytes come, the next asks for 4, at `position
    // + 6`. An empty target reads nothing.
    for (let done = 0; done < target.length; ) {
        const { bytesRead } = await file.read(target, done, target.length - done, position + done);
        // Without this, a file cut after opening would keep the loop running forever.
        if (bytesRead === 0) throw new Error('The file has become shorter');
        done += bytesRead;
    }
}
