import { messageOf } from './error-message.ts';

/** Why the file system refuses to write, as the user can act on it. */
export const WRITE_REASONS: Readonly<Record<string, string>> = {
    ENOSPC: 'The disk is full.',
    EDQUOT: 'Your share of the disk is full.',
    EACCES: 'You have no right to write there.',
    EPERM: 'You have no right to write there.',
    EROFS: 'The disk is write-protected.',
    ENOENT: 'Its folder is not there any more.',
    ENAMETOOLONG: 'The name is too long.'
};

/** Errors of the main process reach a page as their text, which begins with the code. */
export function describeWriteError(error: unknown): string {
    const message = messageOf(error);
    return WRITE_REASONS[/^([A-Z]+):/.exec(message)?.[1] ?? ''] ?? message;
}
