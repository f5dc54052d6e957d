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
    /** Answers a path to which a copy of a file with this name can be saved. It is removed when the page goes. */
    placeForCopy: method<string>()(v.string())
});

/** A POST to `…?path=PATH` writes its body into the file. A file of that name is replaced when all of it has come; with `&replacesLink=true` so is a link. */
export const SAVE_FILE = '/save-file';
