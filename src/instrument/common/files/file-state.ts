import type { FileType } from './file-type.ts';

/** How far the transfer of a file is. */
export type FileTransferState =
    | 'init'
    | 'upload-filesize'
    | 'upload-start'
    | 'progress'
    | 'upload-finish'
    | 'upload-error'
    | 'live'
    | 'success'
    | 'error'
    | 'timeout'
    | 'abort';

/** The message of every history row that stands for a file, as JSON text. */
export interface FileStateMessage {
    /** Absent before an upload has read its source. */
    state?: FileTransferState;
    /** A text is a MIME type. */
    fileType?: FileType | string;
    /** Bytes so far while in progress, of the whole file afterwards. */
    dataLength?: number;
    expectedDataLength?: number;
    /** Bytes per second. */
    transferSpeed?: number;
    sourceFilePath?: string;
    destinationFilePath?: string;
    error?: string;
    /** A note in the form of the rich-text editor. */
    note?: string;
    [field: string]: unknown;
}

export function isTransferDone(state: FileTransferState | undefined): boolean {
    return state === 'success' || state === 'abort' || state === 'timeout' || state === 'error';
}

const UNDER_WAY: (FileTransferState | undefined)[] = ['init', 'upload-filesize', 'upload-start', 'progress', 'upload-error'];

/**
 * What the message of a file row says when nobody goes on with the transfer. What a plotter has recorded is whole. A row without data may
 * have no state yet; one that has its data is complete without it.
 */
export function endTransfer(message: string, error: string, isEmpty = false): string {
    const fileState = parseFileState(message);
    if (fileState?.state === 'live') return JSON.stringify({ ...fileState, state: 'success' });
    if (!fileState || !UNDER_WAY.includes(fileState.state ?? (isEmpty ? 'init' : undefined))) return message;
    return JSON.stringify({ ...fileState, dataLength: undefined, expectedDataLength: undefined, transferSpeed: undefined, state: 'error', error });
}

/** Whether a file row's message tells of a complete file of one of these MIME types. */
export function checkMime(message: string, mimeTypes: string[]): boolean {
    const fileState = parseFileState(message);
    if (fileState?.state !== 'success' && fileState?.state !== 'upload-finish') return false;
    const { fileType } = fileState;
    const mime = typeof fileType === 'string' ? fileType : fileType?.mime;
    return mime !== undefined && mimeTypes.includes(mime);
}

function parseFileState(message: string): FileStateMessage | undefined {
    try {
        const fileState = JSON.parse(message);
        return typeof fileState === 'object' && fileState !== null ? fileState : undefined;
    } catch {
        return undefined;
    }
}
