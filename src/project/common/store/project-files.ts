import { provided } from '../../../base/common/provided.ts';
import type { FileVersion } from './file-version.ts';

/** No project can be longer, in bytes: it's read into a text. */
export const LONGEST_PROJECT = 512 << 20;

/** Why nothing more is read for a project: its user is told nothing. */
export class ProjectClosed extends Error {
    override message = 'The project was closed';
}

/** The files beside which projects live. A page asks the main process for them; a program reads them itself. */
export interface ProjectFiles {
    read(path: string): Promise<Uint8Array>;
    /** The same as it comes. Absent where files come at once. */
    readPieces?(path: string): AsyncIterable<Uint8Array>;
    /** Also names the project for which something is fetched: the user agrees to what one may reach. */
    fetch(url: string, projectPath: string): Promise<Uint8Array>;
    /** Replaces the whole file or leaves it as it was. */
    write(path: string, data: string | Uint8Array): Promise<void>;
    /** Called before a project is written, with what it was at a time. Absent where no copies of unsaved changes are kept. */
    noteSaving?(path: string, data: Uint8Array, time: number): Promise<void>;
    /** For a file beside a project's own, where a link could lead anywhere: it is refused, with ELOOP as the beginning of the message. Absent where there are no links. */
    readBeside?(path: string): Promise<Uint8Array>;
    /** There a link is replaced. Absent where there are none. */
    writeBeside?(path: string, data: string | Uint8Array): Promise<void>;
    exists(path: string): Promise<boolean>;
    /** Absent where nothing is kept beside projects. */
    remove?(path: string): Promise<void>;
    /** Nothing for a file that isn't there. Absent where no other program writes files. */
    findVersion?(path: string, withDigest: boolean): Promise<FileVersion | undefined>;
    /** Whether any window edits the file. Absent where there are no windows. */
    isEdited?(path: string): Promise<boolean>;
    /** How a project is called that lies in a scrapbook. Absent where there is none. */
    titleOf?(address: string): string;
    /** Tells when the file has changed, was replaced or has gone, until the answer is called. Absent where nobody can be told. */
    watch?(path: string, onChange: () => void): () => void;
}

export const [projectFiles, provideProjectFiles] = provided<ProjectFiles>('No access to project files has been provided.');
