import * as v from 'valibot';
import { defineEvent, defineService, method } from '../../../platform/common/messages/contract.ts';
import type { FileVersion } from './file-version.ts';

/** Where a page reads a whole file, whose path it gives as "path"; with "refusesLink", no link is followed. A project may be longer than any message. */
export const PROJECT_FILE_ADDRESS = '/project-file';

/** What an address gives, or the device that the user must agree to before. */
export type WebContent = Uint8Array | { host: string };

/** The files of projects, as a page reaches them through the main process. */
export const projectFilesService = defineService('project-files', {
    fetch: method<WebContent>()(v.string(), v.string()),
    /** The user agrees that a project asks a device of his own network: its file, then the device. */
    agreeToHost: method()(v.string(), v.string()),
    write: method()(v.string(), v.union([v.string(), v.instance(Uint8Array)])),
    writeBeside: method()(v.string(), v.union([v.string(), v.instance(Uint8Array)])),
    exists: method<boolean>()(v.string()),
    remove: method()(v.string()),
    findVersion: method<FileVersion | undefined>()(v.string(), v.boolean()),
    /** Whether the user has made or changed the project in this file, or pulled it into his clone of a repository where he had. */
    isOwnProject: method<boolean>()(v.string()),
    /** Answers the address, ending with "/", at which a sandboxed frame of the page can show the files of a folder. */
    showFolder: method<string>()(v.string()),
    /** Tells each change of the file by `projectFileChanged`, under the number that the page gives. */
    watch: method()(v.number(), v.string()),
    unwatch: method()(v.number()),
    /** A file is edited in one place at a time. False: another window has it open, or this one by another path. */
    claim: method<boolean>()(v.string()),
    release: method()(v.string()),
    /** Whether any window has the file open. */
    isEdited: method<boolean>()(v.string()),
    /** Has the file shown where it is open, or the object with this id in it. Nothing: that is nowhere, or just here. */
    showWhereOpen: method<'this page' | 'another page' | undefined>()(v.string(), v.nullable(v.string()))
});

/** The window is to show this file, which it has open, or an object in it. */
export const projectFileWanted = defineEvent<{ filePath: string; objID: string | null }>('project-file-wanted');

export const projectFileChanged = defineEvent<number>('project-file-changed');
