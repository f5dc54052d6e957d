import { CodedError } from '../../common/messages/peer.ts';

/** What a user can do about the failures of SQLite, by the beginning of their code. */
const REASONS: [code: string, reason: string][] = [
    ['SQLITE_NOTADB', 'the file is not a database, or it is damaged'],
    ['SQLITE_CORRUPT', 'the file is damaged'],
    ['SQLITE_BUSY', 'another program is using the file; close that program and try again'],
    ['SQLITE_LOCKED', 'another program is using the file; close that program and try again'],
    ['SQLITE_READONLY', 'the file or its folder is write-protected'],
    ['SQLITE_CANTOPEN', "the file can't be opened; check that its folder exists and that you may write there"],
    ['SQLITE_FULL', 'the disk is full'],
    ['SQLITE_IOERR', 'the disk reports an error'],
    ['ENOENT', 'its folder does not exist'],
    ['EACCES', 'you have no permission to open it'],
    ['EPERM', 'you have no permission to open it'],
    ['EISDIR', 'it is a folder'],
    ['EROFS', 'the disk is write-protected']
];

/** Says what is wrong with a database file. Errors that have nothing to do with the file stay as they are. */
export function describeDatabaseError(path: string, error: unknown): unknown {
    const code = (error as { code?: unknown } | null)?.code;
    const reason = typeof code === 'string' && REASONS.find(([start]) => code.startsWith(start))?.[1];
    return reason ? new CodedError(`The database "${path}" can't be used: ${reason}.`, code) : error;
}
