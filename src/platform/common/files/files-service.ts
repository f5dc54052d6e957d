import * as v from 'valibot';
import { defineService, method } from '../messages/contract.ts';

export interface FolderEntry {
    name: string;
    isFolder: boolean;
    size: number;
    /** Milliseconds since 1970. */
    modified: number;
}

export interface FolderListing {
    path: string;
    /** Absent at the top. */
    parent?: string;
    entries: FolderEntry[];
}

export interface FolderPlace {
    name: string;
    path: string;
    icon: string;
}

/** The main process's folders, as the application's file dialogs show them. */
export const filesService = defineService('files', {
    list: method<FolderListing>()(v.string()),
    createFolder: method()(v.string()),
    exists: method<boolean>()(v.string()),
    places: method<FolderPlace[]>()(),
    /** A file of text that was made by hand. */
    readText: method<string>()(v.string()),
    /** Takes a file out of a stream, given its name and the stream's id. Answers its path; it is removed when the page goes. */
    keepCopy: method<string>()(v.string(), v.number()),
    /** Writes what comes through a stream, given the file's path and the stream's id. A file of that name is replaced. */
    save: method()(v.string(), v.number())
});
