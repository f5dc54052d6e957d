import type { FolderListing, FolderPlace } from '../../platform/common/files/files-service.ts';

/** What the file dialogs need of the computer's files. */
export interface FileSystem {
    /** The content of a folder; of the user's home folder when the path is empty. Rejects for what is no folder. */
    list(path: string): Promise<FolderListing>;
    createFolder(path: string): Promise<void>;
    exists(path: string): Promise<boolean>;
    /** Where users start from, such as their home folder and the drives. */
    places(): Promise<FolderPlace[]>;
}

export interface FileFilter {
    name: string;
    /** Without dots; "*" stands for all files. */
    extensions: readonly string[];
}

/** For the end of a list of filters. */
export const ALL_FILES = { name: 'All Files', extensions: ['*'] };

interface DialogOptions {
    title?: string | undefined;
    /** Where to start: a folder, a file, or the name of a file in the folder that was used last. */
    defaultPath?: string | undefined;
    filters?: readonly FileFilter[] | undefined;
    buttonLabel?: string | undefined;
}

export interface OpenDialogOptions extends DialogOptions {
    properties?: readonly ('openFile' | 'openDirectory' | 'multiSelections')[] | undefined;
    /** The same as the property 'multiSelections'. */
    multiple?: boolean | undefined;
}

export interface SaveDialogOptions extends DialogOptions {
    /** The ending that the file gets in any case, also under "All Files". Of several it gets the first one, unless it has another. */
    extension?: string | readonly string[] | undefined;
    /** Says why a path can't be taken, before anybody is asked whether to replace what is there. */
    refuse?: ((path: string) => string | undefined) | undefined;
}

export interface OpenDialogResult {
    canceled: boolean;
    filePaths: string[];
}

export interface SaveDialogResult {
    canceled: boolean;
    filePath?: string;
}

const hasExtension = (name: string, extension: string): boolean => name.toLowerCase().endsWith(`.${extension.toLowerCase()}`);

export const matchesFilter = (name: string, filter: FileFilter | undefined): boolean =>
    !filter || filter.extensions.some(extension => extension === '*' || hasExtension(name, extension));

/** The name under which a file is saved: with the filter's first ending unless it has one of them already. */
export function withEnding(name: string, filter: FileFilter | undefined, extension: string | readonly string[] = []): string {
    const wanted = matchesFilter(name, filter) ? name : `${name}.${filter!.extensions[0]}`;
    const endings = [extension].flat();
    return endings.length === 0 || endings.some(ending => hasExtension(wanted, ending)) ? wanted : `${wanted}.${endings[0]}`;
}
