/*
 * Turns project files into loaded projects and writes them back, either as plain JSON text or as a
 * zip package, chosen by the path alone. Reading goes from bytes, whole or in pieces, through the
 * UTF-8 decoder to `loadProject`; saving encodes the store's project, packs it if need be and
 * hands the bytes to `projectFiles()`. Failures to read are told apart from content that is no
 * project, so that each reaches the user with its own message.
 */
import { unzipSync, zipSync } from 'fflate';
import { FailureOf, messageOf } from '../../../base/common/error-message.ts';
import { joinBytes } from '../../../base/common/bytes.ts';
import { getDigest } from '../../../base/common/digest.ts';
import { describeReadError, describeWriteError } from '../../../base/common/file-errors.ts';
import { getFileName, getFileNameWithoutExtension } from '../../../base/common/file-names.ts';
import { formatBytes } from '../../../base/common/sizes.ts';
import { encodeInSlices, loadProject } from './project-text.ts';
import type { JsonObject } from '../model/class-info.ts';
import type { Project } from '../project/project.ts';
import { projectExtensions } from '../project/project-extensions.ts';
import { keepOwnDashboard } from './known-dashboards.ts';
import { isInScrapbook, isValidUrl } from './file-paths.ts';
import { LONGEST_PROJECT, projectFiles } from './project-files.ts';
import type { ProjectStore } from './project-store.ts';

/** Whether a path names a dashboard package: a zip archive with the project's text as its first entry. */
export function isDashboardPackage(filePath: string): boolean {
    return filePath.toLowerCase().endsWith('.qel-dashboard');
}

/** How the project of a file is called, also before it is read. */
export function getProjectTitle(filePath: string): string {
    if (!filePath) return 'Untitled project';
    if (isInScrapbook(filePath)) return projectFiles().titleOf?.(filePath) ?? filePath;
    const name = getFileName(filePath);
    // "Meter.qel-dashboard" becomes "Meter dashboard", and "Meter.qel-project" becomes "Meter". A
    // name with another ending stays whole.
    return isDashboardPackage(name) ? `${name.slice(0, -'.qel-dashboard'.length)} dashboard` : name.replace(/\.qel-project$/i, '');
}

interface Reading {
    /** For a project that another one uses. */
    folder?: string | undefined;
    /** The project may run without having been edited here. */
    withDigest: boolean;
}

export async function readProjectFile(store: ProjectStore, filePath: string, { folder, withDigest }: Reading): Promise<Project> {
    const isPackage = isDashboardPackage(filePath);
    // A digest needs all bytes at once, and so does unzipping. Otherwise the content stays
    // undefined and the text is decoded piece by piece, without the whole file being held as bytes
    // first.
    const content = isPackage || withDigest ? await readData(filePath, store.openedPath) : undefined;
    let project: Project;
    try {
        const pieces = content ? [isPackage ? firstEntry(content) : content] : piecesOf(filePath, store.openedPath);
        // The extensions load while the text is being read, but `loadProject` waits for both.
        const [text] = await Promise.all([toText(pieces), projectExtensions().load()]);
        project = loadProject(store, text, folder);
    } catch (error) {
        // Passed on as it is: its message is complete, and `OpenProjectsManager` looks for
        // `ProjectClosed` directly in `cause`, where another wrapping would hide it.
        if (error instanceof ReadError) throw error;
        throw new Error(`${filePath} is no valid project file. ${messageOf(error)}`, { cause: error });
    }
    // Taken of the bytes as they lie in the file, so for a package of the zip, just as
    // `keepOwnDashboard` does after saving. Without it, `isKnownDashboard` answers true.
    if (content) project._fileDigest = await getDigest(content);
    project._isDashboardBuild = isPackage;
    return project;
}

/** The text of a project without what a store makes of it. */
export async function readProjectText(filePath: string): Promise<string> {
    return toText(isDashboardPackage(filePath) ? [firstEntry(await readData(filePath))] : piecesOf(filePath));
}

/**
 * Writes a store's project in the form that the path names, as it is when `onCopied` gets the copy. The old file stays until the new one
 * is complete.
 */
export async function save(store: ProjectStore, filePath: string, onCopied?: (copy: JsonObject) => void): Promise<void> {
    const isPackage = isDashboardPackage(filePath);
    let time = 0;
    const follow = (copy: JsonObject) => {
        // The moment of the copy, not of the writing: edits made while the slices are encoded are
        // later than this and not in the content.
        time = Date.now();
        onCopied?.(copy);
    };
    const bytes = joinBytes(await encodeInSlices(store, isPackage ? 0 : 2, follow));
    const content = isPackage ? packProject(bytes, filePath) : bytes;
    // Has to be finished before the write begins. If it fails, the file isn't touched.
    await projectFiles().noteSaving?.(filePath, content, time);
    try {
        await projectFiles().write(filePath, content);
    } catch (error) {
        const name = isInScrapbook(filePath) ? getProjectTitle(filePath) : getFileName(filePath);
        throw new FailureOf(filePath, `"${name}" was not saved. ${describeWriteError(error)}`, { cause: error });
    }
    // Only after the write has succeeded, and with the very bytes written, since agreements are
    // found by digest.
    if (isPackage) await keepOwnDashboard(store, content);
}

function packProject(bytes: Uint8Array, filePath: string): Uint8Array {
    const name = `${getFileNameWithoutExtension(filePath)}.qel-project`;
    return zipSync({ [name]: bytes }, { level: 9 });
}

function firstEntry(data: Uint8Array): Uint8Array {
    let isFirst = true;
    const filter = ({ originalSize }: { originalSize: number }) => {
        // Checked for each entry, even those that are skipped, and before anything is unpacked.
        // Exactly 512 MiB still passes.
        if (originalSize > LONGEST_PROJECT) throw new Error(`It holds more than ${formatBytes(LONGEST_PROJECT)}.`);
        // True once: the first call sets the flag to false and negates that, later calls stop at
        // the flag.
        return isFirst && !(isFirst = false);
    };
    const [entry] = Object.values(unzipSync(data, { filter }));
    if (!entry) throw new Error('The package is empty.');
    return entry;
}

/** Decodes what has come while the rest is on its way. */
export async function toText(pieces: Iterable<Uint8Array> | AsyncIterable<Uint8Array>): Promise<string> {
    const decoder = new TextDecoder('utf-8', { fatal: true });
    const decode = (piece?: Uint8Array) => {
        try {
            // With `stream`, a character cut between two pieces is kept until its rest comes: C3
            // at the end of one and A9 at the start of the next give one "é". The last call,
            // without a piece, fails if a character is still incomplete.
            return decoder.decode(piece, { stream: piece !== undefined });
        } catch {
            throw new Error('The file is no text in UTF-8.');
        }
    };
    let text = '';
    for await (const piece of pieces) text += decode(piece);
    return text + decode();
}

class ReadError extends Error {}

/** As they come, where that is possible. */
async function* piecesOf(filePath: string, openedPath = filePath): AsyncGenerator<Uint8Array> {
    const { readPieces } = projectFiles();
    // One piece with everything. `readData` wraps its own errors, so this stays outside the `try`.
    if (!readPieces || isValidUrl(filePath)) return yield await readData(filePath, openedPath);
    try {
        yield* readPieces(filePath);
    } catch (error) {
        throw new ReadError(`File read error: ${describeReadError(filePath, error)}`, { cause: error });
    }
}

async function readData(filePath: string, openedPath = filePath): Promise<Uint8Array> {
    const isUrl = isValidUrl(filePath);
    try {
        // Without `await`, a rejected promise would leave the `try` before the `catch` could wrap
        // its error.
        return await (isUrl ? projectFiles().fetch(filePath, openedPath) : projectFiles().read(filePath));
    } catch (error) {
        throw new ReadError(isUrl ? `URL fetch error: ${messageOf(error)}` : `File read error: ${describeReadError(filePath, error)}`, { cause: error });
    }
}
