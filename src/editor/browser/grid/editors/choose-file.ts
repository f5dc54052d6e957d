/*
 * Opens the dialog that fits what is wanted and answers with a list of paths, even where there can
 * be only one. The start comes from the UI state of the project's editor session, and the first
 * chosen path is stored there for the next dialog. Without a session it begins at the project's
 * own file and remembers nothing.
 */
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { showOpenDialog, showSaveDialog } from '../../../../ui/browser/file-dialog/show-file-dialog.tsx';
import type { FileFilter, SaveDialogOptions } from '../../../../ui/common/file-dialog.ts';
import { findEditorSession } from '../../session/editor-session.ts';

export type WantedPath = 'file' | 'files' | 'folder' | 'new-file';

export interface WantedKind {
    filters?: readonly FileFilter[] | undefined;
    /** The ending that a new file gets in any case. */
    extension?: SaveDialogOptions['extension'];
}

/** Begins where the user has chosen last in this project, or else beside the project. Answers nothing when he cancels. */
export async function choosePaths(store: ProjectStore, wanted: WantedPath, kind: WantedKind = {}): Promise<string[]> {
    const uiState = findEditorSession(store)?.uiState;
    const options = { defaultPath: uiState?.openDialogDefaultPath ?? store.filePath, ...kind };
    const paths = await (wanted === 'new-file' ? chooseNewFile(options) : chooseExisting(wanted, options));
    // An empty list has no first path, so a cancelled dialog leaves the remembered place as it
    // was.
    if (uiState && paths[0] !== undefined) uiState.openDialogDefaultPath = paths[0];
    return paths;
}

type Options = Parameters<typeof showOpenDialog>[0];

async function chooseNewFile(options: Options): Promise<string[]> {
    const { filePath } = await showSaveDialog(options);
    // A missing path becomes an empty list, so callers can treat both dialogs alike.
    return filePath ? [filePath] : [];
}

async function chooseExisting(wanted: WantedPath, options: Options): Promise<string[]> {
    const properties = wanted === 'folder' ? (['openDirectory'] as const) : (['openFile'] as const);
    // Just 'files' allows more than one path; 'file' and 'folder' differ only in `properties`.
    return (await showOpenDialog({ ...options, properties, multiple: wanted === 'files' })).filePaths;
}
