import { messageOf } from './error-message.ts';

/** Why the file system refuses to write, as the user can act on it. */
export const WRITE_REASONS: Readonly<Record<string, string>> = {
    ENOSPC: 'The disk is full.',
    EDQUOT: 'Your share of the disk is full.',
    EACCES: 'You have no right to write there.',
    EPERM: 'You have no right to write there.',
    EROFS: 'The disk is write-protected.',
    ENOENT: 'Its folder is not there any more.',
    ENAMETOOLONG: 'The name is too long.',
    ENOTDIR: 'A file stands where the folder would be.',
    EEXIST: 'A file stands where the folder would be.'
};

/** And why it refuses to read, behind the name of the file. */
const READ_REASONS: Readonly<Record<string, string>> = {
    ENOENT: 'is not there.',
    EACCES: 'may not be read by you.',
    EPERM: 'may not be read by you.'
};

export const describeWriteError = (error: unknown): string => WRITE_REASONS[codeOf(error)] ?? messageOf(error);

export function describeReadError(path: string, error: unknown): string {
    const reason = READ_REASONS[codeOf(error)];
    return reason ? `"${path}" ${reason}` : messageOf(error);
}

/** Whether it was about a file that is not there. */
export const isMissing = (error: unknown): boolean => codeOf(error) === 'ENOENT';

/** Errors of the main process reach a page as their text, which begins with the code. */
const codeOf = (error: unknown): string => /^([A-Z]+):/.exec(messageOf(error))?.[1] ?? '';
