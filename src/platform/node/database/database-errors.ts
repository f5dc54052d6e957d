import { CodedError } from '../../common/messages/peer.ts';

/** What a user can do about the failures of SQLite, by the beginning of their code. */
const SQLITE_REASONS: [code: string, reason: string][] = [
    ['SQLITE_NOTADB', 'the file is not a database, or it is damaged'],
    ['SQLITE_CORRUPT', 'the file is damaged'],
    ['SQLITE_BUSY', 'another program is using the file; close that program and try again'],
    ['SQLITE_LOCKED', 'another program is using the file; close that program and try again'],
    ['SQLITE_READONLY', 'the file or its folder is write-protected'],
    ['SQLITE_CANTOPEN', "the file can't be opened; check that its folder exists and that you may write there"],
    ['SQLITE_FULL', 'the disk is full'],
    // The file beside it, which all that use the database share, gets no room.
    ['SQLITE_IOERR_SHMSIZE', 'the disk is full'],
    ['SQLITE_IOERR', 'the disk reports an error']
];

/** And about those of the file system, when a file is made or opened. */
const FILE_REASONS: [code: string, reason: string][] = [
    ['ENOENT', 'its folder does not exist'],
    ['EACCES', 'you have no permission to open it'],
    ['EPERM', 'you have no permission to open it'],
    ['EISDIR', 'it is a folder'],
    ['EROFS', 'the disk is write-protected']
];

const codeOf = (error: unknown): string => {
    const code = (error as { code?: unknown } | null)?.code;
    return typeof code === 'string' ? code : '';
};

export const isOfDatabase = (error: unknown): boolean => codeOf(error).startsWith('SQLITE_');

/** The file was a database, and something in it is not as SQLite has written it. */
export const isDamage = (error: unknown): boolean => codeOf(error).startsWith('SQLITE_CORRUPT');

/** Another program has locked the file. */
export const isBusy = (error: unknown): boolean => /^SQLITE_(BUSY|LOCKED)/.test(codeOf(error));

/** What can't be written now may be written later, without a change of it. */
export const canPass = (error: unknown): boolean => isBusy(error) || /^SQLITE_(FULL|IOERR)/.test(codeOf(error));

/** Puts into words what SQLite says of a database file. Errors that are in words already, or are about something else, stay as they are. */
export const describeDatabaseError = (path: string, error: unknown): unknown => describe(path, error, SQLITE_REASONS);

/** The same for whoever makes or opens the file, where the file system may refuse. */
export const describeOpenError = (path: string, error: unknown): unknown => describe(path, error, [...SQLITE_REASONS, ...FILE_REASONS]);

function describe(path: string, error: unknown, reasons: [code: string, reason: string][]): unknown {
    const code = codeOf(error);
    const reason = error instanceof CodedError ? undefined : reasons.find(([start]) => code.startsWith(start))?.[1];
    return reason ? new CodedError(`The database "${path}" can't be used: ${reason}.`, code) : error;
}
