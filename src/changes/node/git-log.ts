import type { Commit } from '../common/project-history-service.ts';

export interface LoggedCommit extends Omit<Commit, 'path'> {
    /** The files that it has changed. A deleted one isn't among them; a renamed or copied one tells its old name too. */
    files: { path: string; from?: string }[];
}

/** For a log with `-z` and `--name-status`, which `parseLog` reads. Each commit begins with an empty word. */
export const LOG_FORMAT = ['', '%H', '%an', '%aI', '%s'].join('%x00');

const HASH = /^[0-9a-f]{40,}$/;

/** The words between the zeros of the log. */
export function parseLog(words: readonly string[]): LoggedCommit[] {
    const commits: LoggedCommit[] = [];
    for (let at = 0; at < words.length; ) {
        const word = words[at++]!.trim();
        if (HASH.test(word)) {
            const [author_name, date, message] = words.slice(at, (at += 3)) as [string, string, string];
            commits.push({ hash: word, message, author_name, date, files: [] });
        } else if (/^[RC]\d/.test(word)) {
            const [from, path] = words.slice(at, (at += 2)) as [string, string];
            commits.at(-1)!.files.push({ path, from });
        } else if (word) {
            const path = words[at++]!;
            // A merge has a letter for each side.
            if (!/^D+$/.test(word)) commits.at(-1)!.files.push({ path });
        }
    }
    return commits;
}
