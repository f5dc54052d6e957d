import { CsvNotation, withoutByteOrderMark } from '../../../base/common/csv-notation.ts';

export interface FileType {
    /** Without its dot. */
    ext?: string;
    mime: string;
}

/** A recognised file, and the comment that it carries, if any. */
export interface DetectedFileType extends FileType {
    comment?: string;
}

export const MIME_QEL_DLOG = 'application/qel-dlog';
export const MIME_QEL_LIST = 'application/qel-list';
export const MIME_QEL_RAW = 'application/qel-raw';
export const MIME_CSV = 'text/csv';

/** How many bytes of a file are enough to recognise it. */
export const SAMPLE_LENGTH = 4096;

type Detector = (bytes: Uint8Array) => DetectedFileType | undefined;

const formatDetectors: Detector[] = [];

/** Adds a format of the application's own; it is recognised before all others. */
export function registerFileFormat(detector: Detector): void {
    formatDetectors.push(detector);
}

/** The kind of a file, found from its bytes first and its name last. Always gives an answer. */
export function detectFileType(bytes: Uint8Array, fileName?: string): DetectedFileType {
    for (const detect of [...formatDetectors, detectSignature, detectNumericCsv]) {
        const type = detect(bytes);
        if (type) return type;
    }
    const ext = /\.([^./\\]*)$/.exec(fileName ?? '')?.[1];
    return { ext, mime: ext?.toLowerCase() === 'raw' ? MIME_QEL_RAW : 'application/octet-stream' };
}

/** The first bytes of common formats, one character per byte; a dot stands for any byte. */
const SIGNATURES: [start: string, ext: string, mime: string][] = [
    ['\x89PNG\r\n\x1a\n', 'png', 'image/png'],
    ['\xff\xd8\xff', 'jpg', 'image/jpeg'],
    ['GIF8', 'gif', 'image/gif'],
    ['BM', 'bmp', 'image/bmp'],
    ['RIFF....WEBP', 'webp', 'image/webp'],
    ['RIFF....WAVE', 'wav', 'audio/vnd.wave'],
    ['II*\0', 'tif', 'image/tiff'],
    ['MM\0*', 'tif', 'image/tiff'],
    ['%PDF-', 'pdf', 'application/pdf'],
    ['PK\x03\x04', 'zip', 'application/zip'],
    ['\x1f\x8b\x08', 'gz', 'application/gzip'],
    ['\x1aE\xdf\xa3', 'webm', 'video/webm'],
    ['OggS', 'ogg', 'audio/ogg'],
    ['....ftyp', 'mp4', 'video/mp4']
];

/**
 * Whether files of this kind are pictures of points. Others are programs for the browser, which a stranger can have written to never end; it
 * also finds SVG in a kind that only begins as another one.
 */
export const isPicture = (mime: string | undefined): boolean => mime?.startsWith('image/') === true && SIGNATURES.some(([, , known]) => known === mime);

function detectSignature(bytes: Uint8Array): FileType | undefined {
    const matches = (start: string) =>
        bytes.length >= start.length && [...start].every((character, index) => character === '.' || bytes[index] === character.charCodeAt(0));
    const found = SIGNATURES.find(([start]) => matches(start));
    // Two letters are a weak sign: a BMP file also tells its own length or has a header of a known size.
    if (!found || (found[1] === 'bmp' && !isBmp(bytes))) return undefined;
    return { ext: found[1], mime: found[2] };
}

function isBmp(bytes: Uint8Array): boolean {
    if (bytes.length < 18) return false;
    const headerSize = new DataView(bytes.buffer, bytes.byteOffset).getUint32(14, true);
    return [12, 40, 52, 56, 64, 108, 124].includes(headerSize);
}

const LINE_FEED = 10;
const latin1 = new TextDecoder('latin1');

/** To read a table of so many bytes takes a few milliseconds. */
const LONG_TABLE = 1 << 16;

/** The first lines of what may be a long table of numbers; nothing for all else, which is recognised at once. */
export function getLinesOfLongTable(bytes: Uint8Array): Uint8Array | undefined {
    if (bytes.length <= LONG_TABLE || !mayBeTable(beginningOf(bytes))) return undefined;
    return bytes.subarray(0, bytes.lastIndexOf(LINE_FEED, LONG_TABLE) + 1);
}

const beginningOf = (bytes: Uint8Array): string => latin1.decode(withoutByteOrderMark(bytes).subarray(0, SAMPLE_LENGTH));

/** Most other data is told apart by its beginning, however large it is. Samples may begin like a digit, but are no text. */
const mayBeTable = (beginning: string): boolean => !/^\s*[^\s\d+.=-]|[\0-\x08\x0e-\x1f]/.test(beginning.slice(0, 400));

/** Lines of the same number of numeric fields; three columns are a list of dwell, voltage and current. */
function detectNumericCsv(data: Uint8Array): FileType | undefined {
    const bytes = withoutByteOrderMark(data);
    const beginning = beginningOf(bytes);
    if (!mayBeTable(beginning)) return undefined;
    const notation = new CsvNotation(beginning);
    let columns: number | undefined;
    for (let start = 0; start < bytes.length; ) {
        const end = bytes.indexOf(LINE_FEED, start);
        const line = bytes.subarray(start, end < 0 ? bytes.length : end);
        const count = countNumericFields(line, notation);
        if (count === undefined || (count > 0 && columns !== undefined && count !== columns)) return undefined;
        if (count > 0) columns = count;
        start += line.length + 1;
    }
    return { ext: 'csv', mime: columns === 3 ? MIME_QEL_LIST : MIME_CSV };
}

/** 0 for an empty line, nothing when a field is neither a number nor "=". Stops at the first such field. */
function countNumericFields(line: Uint8Array, notation: CsvNotation): number | undefined {
    const separator = notation.separator.charCodeAt(0);
    let count = 0;
    for (let start = 0; start <= line.length; count++) {
        const found = line.indexOf(separator, start);
        const end = found < 0 ? line.length : found;
        // No number is longer.
        const field = latin1.decode(line.subarray(start, Math.min(end, start + 400))).trim();
        if (field === '' && count === 0 && found < 0) return 0;
        if (field !== '=' && Number.isNaN(notation.readNumber(field))) return undefined;
        start = end + 1;
    }
    return count;
}
