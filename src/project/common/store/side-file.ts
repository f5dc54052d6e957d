import { messageOf } from '../../../base/common/error-message.ts';
import { describeWriteError } from '../../../base/common/file-errors.ts';
import { reportError, settle } from '../dialogs/project-dialogs.ts';
import { isValidUrl } from './file-paths.ts';
import { projectFiles } from './project-files.ts';

/** Changes that come together are written together, this long after the first, in milliseconds. */
const SAVE_DELAY = 500;

/*
 * Nobody asks before these files are read and written. Beside a project from elsewhere, a link in the place of one could lead to any file of
 * the user: none is followed.
 */

/** Writes a file beside a project's own. It takes the place of a link. The request is on its way at once: the page may be about to go. */
export function writeSideFile(path: string, data: string | Uint8Array): Promise<void> {
    const files = projectFiles();
    return (files.writeBeside ?? files.write)(path, data);
}

/** The JSON of a file beside a project's own. One that is damaged is kept under another name, and counts as missing. */
export async function readSideFile<Content extends object>(path: string): Promise<Content | undefined> {
    const files = projectFiles();
    if (!(await files.exists(path))) return undefined;
    const data = await (files.readBeside ?? files.read)(path).catch(error => {
        if (!messageOf(error).startsWith('ELOOP')) throw error;
    });
    if (!data) return undefined;
    try {
        const content: unknown = JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(data));
        if (typeof content !== 'object' || content === null) throw new Error('There is no object in it.');
        return content as Content;
    } catch (error) {
        console.warn(`${path} can't be used. It is kept as ${path}-damaged.`, error);
        await writeSideFile(`${path}-damaged`, data);
        return undefined;
    }
}

interface SideFileOptions<Content> {
    /** Where the file is now; nothing for a project that has none. */
    getPath(projectPath?: string): string | undefined;
    getContent(): Content;
    /** What the user is told when it can't be written, before the reason. */
    failure: string;
}

/** A file beside a project's own that follows what it holds: written whole, shortly after each change. */
export class SideFile<Content extends object> {
    private timer: ReturnType<typeof setTimeout> | undefined;
    private written: string | undefined;
    private ahead: { path: string | undefined; content: Promise<Content | undefined> } | undefined;

    constructor(private readonly options: SideFileOptions<Content>) {}

    /** Reads it while the project itself is still being read: `load` then has it at once. */
    readAhead(projectPath: string): void {
        const path = this.options.getPath(projectPath);
        this.ahead = { path, content: this.read(path) };
    }

    load(): Promise<Content | undefined> {
        const { path, ahead } = this;
        this.ahead = undefined;
        return ahead && ahead.path === path ? ahead.content : this.read(path);
    }

    private async read(path: string | undefined): Promise<Content | undefined> {
        try {
            return path && !isValidUrl(path) ? await readSideFile<Content>(path) : undefined;
        } catch (error) {
            console.warn(`${path} can't be read:`, error);
            return undefined;
        }
    }

    noteChange(): void {
        this.timer ??= setTimeout(() => void this.save(), SAVE_DELAY);
    }

    /** Writes what has changed, now. Never rejects. */
    async save(): Promise<void> {
        clearTimeout(this.timer);
        this.timer = undefined;
        const { path, options } = this;
        if (!path) return;
        const text = JSON.stringify(options.getContent(), undefined, 2);
        const written = `${path}\n${text}`;
        if (written === this.written) return;
        this.written = written;
        try {
            await writeSideFile(path, text);
            settle(path);
        } catch (error) {
            this.written = undefined;
            reportError(`${options.failure}${describeWriteError(error)}`, path);
        }
    }

    private get path(): string | undefined {
        const path = this.options.getPath();
        return path && !isValidUrl(path) ? path : undefined;
    }
}
