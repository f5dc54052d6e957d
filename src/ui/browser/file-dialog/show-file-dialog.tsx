import type { FileSystem, OpenDialogOptions, OpenDialogResult, SaveDialogOptions, SaveDialogResult } from '../../common/file-dialog.ts';
import { showMessageBox } from '../dialog/message-box.tsx';
import { showDialog } from '../dialog/show-dialog.tsx';
import { FileDialogModel, type FileDialogRequest } from './file-dialog-model.ts';
import { FileDialog } from './file-dialog.tsx';

let fileSystem: FileSystem | undefined;

/** Connects the file dialogs with the computer's files; called once, before the first dialog. */
export const setFileSystem = (provider: FileSystem): void => void (fileSystem = provider);

const mayReplace = async (name: string): Promise<boolean> => {
    const answer = await showMessageBox({
        type: 'warning',
        message: `"${name}" already exists. Do you want to replace it?`,
        detail: 'Its present content will be lost.',
        buttons: ['Replace', 'Cancel'],
        defaultId: 1,
        cancelId: 1
    });
    return answer === 0;
};

async function ask(request: FileDialogRequest, title: string, buttonLabel?: string): Promise<string[]> {
    if (!fileSystem) throw new Error('The file dialogs are not connected.');
    const model = new FileDialogModel(request, fileSystem, mayReplace);
    void model.start();
    return new Promise(resolve => {
        showDialog(<FileDialog model={model} title={title} buttonLabel={buttonLabel} onAnswer={(paths = []) => resolve(paths)} />);
    });
}

/** Asks for one file, several, or a folder. */
export async function showOpenDialog(options: OpenDialogOptions = {}): Promise<OpenDialogResult> {
    const { properties = [], buttonLabel, defaultPath, filters } = options;
    const kind = properties.includes('openDirectory') ? 'folder' : 'open';
    const multiple = options.multiple ?? properties.includes('multiSelections');
    const filePaths = await ask({ kind, multiple, defaultPath, filters }, options.title ?? (kind === 'folder' ? 'Select Folder' : 'Open'), buttonLabel);
    return { canceled: filePaths.length === 0, filePaths };
}

/** Asks where to save a file. The answer has its final ending, and the user agreed to replace a file of that name. */
export async function showSaveDialog({ title = 'Save', buttonLabel, ...request }: SaveDialogOptions = {}): Promise<SaveDialogResult> {
    const [filePath] = await ask({ kind: 'save', ...request }, title, buttonLabel);
    return filePath === undefined ? { canceled: true } : { canceled: false, filePath };
}
