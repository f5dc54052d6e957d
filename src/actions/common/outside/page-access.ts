import { provided } from '../../../base/common/provided.ts';
import type { OpenDialogOptions, OpenDialogResult, SaveDialogOptions, SaveDialogResult } from '../../../ui/common/file-dialog.ts';

/** What only a page with a window can do for flows. */
export interface PageAccess {
    showOpenDialog(options: OpenDialogOptions): Promise<OpenDialogResult>;
    showSaveDialog(options: SaveDialogOptions): Promise<SaveDialogResult>;
    /** Answers the index of the button. */
    showMessageBox(options: { type: 'info' | 'error' | 'question'; message: string; buttons: string[]; cancelId: number }): Promise<number>;
    /** What stands beside a field whose choices can change while its dialog is open. */
    makeRefreshButton(title: string, refresh: () => void): object;
    /** The interpreter that the user has set; nothing for the one that the system finds. */
    pythonPath(): string | undefined;
    pathSeparator(): string;
    /** A text, or the bytes of a picture. */
    writeClipboard(data: string | Uint8Array): Promise<void>;
    playSound(bytes: Uint8Array): Promise<void>;
    /** Makes a function of its body, which knows its argument as `values`. Fails when the text can't be read. */
    loadScript(body: string): Promise<(values: Record<string, unknown>) => unknown>;
}

export const [pageAccess, providePageAccess] = provided<PageAccess>('Flows that run here have no window');
