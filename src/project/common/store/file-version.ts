import { projectFiles } from './project-files.ts';

/** What tells one content of a file from another. */
export interface FileVersion {
    /** Its size and the time of its last change: as long as they stay, so does the content. */
    stamp: string;
    /** Of the content. Absent where only the stamp was asked for. */
    digest?: string;
}

/**
 * Remembers what a file held when it was last read or written here. Other programs may write into it too, such as a text editor or a
 * version control system.
 */
export class KnownVersion {
    private known: Promise<FileVersion | undefined> = Promise.resolve(undefined);

    /** Reads the file. The digest is worked out behind that: opening needn't wait for it. */
    whileReading<T>(filePath: string, read: () => Promise<T>): Promise<T> {
        const stamp = findVersion(filePath, false);
        const reading = read();
        this.known = Promise.all([stamp, reading]).then(
            async ([before]) => {
                const version = await findVersion(filePath, true);
                // It was written meanwhile: nobody knows which content was read.
                return version?.stamp === before?.stamp ? version : before;
            },
            () => undefined
        );
        return reading;
    }

    /** The file was just written. */
    follow(filePath: string): void {
        this.known = findVersion(filePath, true);
    }

    /** For a project that comes from elsewhere: what the file held when that was made of it. */
    set(version: FileVersion | undefined): void {
        this.known = Promise.resolve(version);
    }

    get(): Promise<FileVersion | undefined> {
        return this.known;
    }

    /** Whether writing the file would replace what another program has written there. */
    async isOutdated(filePath: string): Promise<boolean> {
        const known = await this.known;
        const current = known && (await findVersion(filePath, false));
        // A file that has gone holds nothing to lose.
        if (!current || current.stamp === known.stamp) return false;
        return known.digest === undefined || (await findVersion(filePath, true))?.digest !== known.digest;
    }
}

const findVersion = async (filePath: string, withDigest: boolean): Promise<FileVersion | undefined> =>
    projectFiles().findVersion?.(filePath, withDigest).catch(() => undefined);
