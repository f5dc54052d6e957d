/*
 * Defines the steps of the File group that let the user pick a file or folder, or that show a file
 * in its folder. The dialog steps read what properties they have first, then hand choosePath a
 * function that opens the dialog; choosePath sends the path to the step's output and lets the flow
 * go on. Paths travel through the flow with forward slashes, and ShowFileInFolder turns them back
 * into the separator of the platform.
 */
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import type { PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { systemService } from '../../../platform/common/system/system-service.ts';
import { ALL_FILES, type FileFilter } from '../../../ui/common/file-dialog.ts';
import { mainProcess } from '../outside/main-process.ts';
import { pageAccess } from '../outside/page-access.ts';
import { readOptional, readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';

/**
 * Spread first into each dialog step and ShowFileInFolder, so that an icon written after it wins.
 */
const look = { icon: 'material:folder_open', componentHeaderColor: '#f1ffc4' };
const filtersProperty: PropertyDefinition = { name: 'filters', type: 'expression', valueType: 'array:string', optional: () => true, formText: '["CSV files|csv|txt", "All Files|*"]' };

/** Each text is a name and then the endings, with "|" between them. */
export function parseFilters(value: unknown): FileFilter[] | undefined {
    // No filters at all is allowed and stays undefined, which lets each caller choose: the open
    // dialog falls back to ALL_FILES, the save dialog passes undefined on.
    if (value === undefined || value === null) return undefined;
    if (!Array.isArray(value)) throw new Error('filters is not an array');
    // An empty array would pass the check with every below, so it is refused here.
    if (value.length === 0) throw new Error('filters empty');
    if (!value.every(filter => typeof filter === 'string')) throw new Error('filters is not an array of strings');
    return value.map((filter, index) => {
        // "CSV files|csv|txt" gives the name "CSV files" and the endings csv and txt. A text
        // without "|" leaves no endings and is refused; the position in the message counts from 1.
        const [name, ...extensions] = filter.split('|');
        if (extensions.length === 0) throw new Error(`invalid filter at position ${index + 1}`);
        return { name: name!, extensions };
    });
}

/** Goes on without a path when the user cancels. */
function choosePath(context: ComponentExecution, output: string, choose: () => Promise<string | undefined>): void {
    runLater(context, async later => {
        const path = await choose();
        // The path must go out before seqout, so that the next step finds it. "C:\data\a.csv"
        // becomes "C:/data/a.csv".
        if (path !== undefined) later.propagateValue(output, path.replaceAll('\\', '/'));
        later.propagateValueThroughSeqout();
    });
}

registerActionComponents('File', [
    {
        ...look,
        name: 'FileOpenDialog',
        properties: [filtersProperty],
        outputs: [dataOutput('file_path', 'string')],
        execute: context => {
            // Read before choosePath, so that a wrong filter throws here and no dialog opens.
            const filters = parseFilters(context.evalProperty('filters')) ?? [ALL_FILES];
            choosePath(context, 'file_path', async () => (await pageAccess().showOpenDialog({ properties: ['openFile'], filters })).filePaths[0]);
        }
    },
    {
        ...look,
        name: 'FileSaveDialog',
        icon: 'material:save_as',
        properties: [{ name: 'fileName', type: 'expression', valueType: 'string' }, filtersProperty],
        outputs: [dataOutput('file_path', 'string')],
        execute: context => {
            const defaultPath = readOptional<string>(context, 'fileName', readText, 'fileName is not a string');
            const filters = parseFilters(context.evalProperty('filters'));
            choosePath(context, 'file_path', async () => (await pageAccess().showSaveDialog({ defaultPath, filters })).filePath);
        }
    },
    {
        ...look,
        name: 'FolderOpenDialog',
        icon: 'material:drive_file_move',
        outputs: [dataOutput('folder_path', 'string')],
        execute: context =>
            choosePath(context, 'folder_path', async () => (await pageAccess().showOpenDialog({ properties: ['openDirectory'] })).filePaths[0])
    },
    {
        ...look,
        name: 'ShowFileInFolder',
        icon: 'material:folder_special',
        properties: [{ name: 'filePath', type: 'expression', valueType: 'string' }],
        execute: context => {
            const path = readText(context, 'filePath', 'filePathValue is not a string');
            runLater(context, () => mainProcess().client(systemService).showItemInFolder(path.replaceAll('/', pageAccess().pathSeparator())));
            // Stands outside runLater, so the next step does not wait until the folder is shown.
            context.propagateValueThroughSeqout();
        }
    }
]);
