/*
 * Offers the file actions and note actions shared by plots and tables in the history. The caller
 * supplies functions that turn its figure into CSV or JSON and take JSON back; this component
 * handles the dialogs, the files and the messages to the user. Exports and imports go through one
 * wrapper that blocks the file buttons while it runs and reports failures.
 */
import { useState } from 'react';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { saveFile } from '../../../platform/browser/files/file-path.ts';
import { filesService } from '../../../platform/common/files/files-service.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { showOpenDialog, showSaveDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { success } from '../../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import type { AnnotatedHistoryItem } from '../items/annotated-item.tsx';

const files = mainProcess.client(filesService);

/**
 * For 'csv' the first filter reads "CSV Files"; the second lets the user pick a file with another
 * ending.
 */
const filtersOf = (extension: 'csv' | 'json') => [
    { name: `${extension.toUpperCase()} Files`, extensions: [extension] },
    ALL_FILES
];

interface FigureToolsProps {
    item: AnnotatedHistoryItem;
    /** Proposed for the files, without an ending. */
    name: string;
    toCsv: () => string | Promise<string>;
    /** What is written as JSON. */
    toJson: () => object;
    /** Takes such an object back. */
    fromJson: (value: Record<string, unknown>) => Promise<void>;
}

/** What can be done with a plot or a table, one at a time. */
export function FigureTools({ item, name, toCsv, toJson, fromJson }: FigureToolsProps) {
    const [isRunning, setRunning] = useState(false);
    // Wraps work into a click handler. The file buttons are disabled from the click until
    // tellFailure has resolved, so a second export or import cannot start from here meanwhile. The
    // note actions stay usable.
    const run = (work: () => Promise<void>) => async () => {
        setRunning(true);
        await tellFailure(work);
        setRunning(false);
    };
    const save = async (extension: 'csv' | 'json', text: string, done: string) => {
        const { filePath } = await showSaveDialog({ filters: filtersOf(extension), defaultPath: `${name}.${extension}`, extension });
        // No path means that the dialog was cancelled: nothing is written and no success is shown.
        // The text has already been made by then.
        if (filePath === undefined) return;
        await saveFile(new Blob([text]), filePath);
        success(`${done} "${filePath}"`);
    };
    const load = async () => {
        const { filePaths } = await showOpenDialog({ filters: filtersOf('json') });
        if (filePaths[0] === undefined) return;
        const value = JSON.parse(await files.readText(filePaths[0]));
        // JSON.parse also accepts numbers, strings, null and lists. They are refused here because
        // fromJson reads named fields; what those fields contain is left to fromJson.
        if (typeof value !== 'object' || value === null || Array.isArray(value)) throw new Error(`"${filePaths[0]}" holds something else.`);
        await fromJson(value);
        success(`Imported from "${filePaths[0]}"`);
    };
    return (
        <div className="file-actions">
            <IconAction icon="material:save" overlayText="CSV" title="Save as CSV file" enabled={!isRunning} onClick={run(async () => save('csv', await toCsv(), 'Saved as'))} />
            <IconAction
                icon="material:file_download"
                overlayText="JSON"
                title="Export to JSON file"
                enabled={!isRunning}
                onClick={run(() => save('json', JSON.stringify(toJson(), null, 2), 'Exported to'))}
            />
            <IconAction icon="material:file_upload" overlayText="JSON" title="Import from JSON file" enabled={!isRunning} onClick={run(load)} />
            {item.renderAddNoteAction()}
            {item.renderAddMediaNoteAction()}
        </div>
    );
}
