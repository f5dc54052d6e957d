import { extensions, tryLoadExtensionCode } from '../../../platform/browser/extensions/extensions.ts';
import { getFilePath } from '../../../platform/browser/files/file-path.ts';
import type { ITab } from '../tabs/tab.ts';
import { tellFailure } from '../toast/tell-failure.ts';

interface DropContext {
    activeTab: ITab | undefined;
}

/** The path can lead to a copy that goes with the page; whoever goes on writing to the file needs a place of its own for it. */
type DropHook = (path: string, context: DropContext & { file: File }) => Promise<boolean> | boolean;

const hooks: DropHook[] = [];

/** Features of the application take files in this way, before any extension. True: the file was taken. */
export const registerFileDrop = (hook: DropHook): void => void hooks.push(hook);

/** Offers files that are dropped on the window, and that no view takes for itself, to features and to extensions. */
export function handleDragAndDrop(context: DropContext): void {
    const isFree = (event: DragEvent) => !event.defaultPrevented && event.dataTransfer!.types.includes('Files');
    document.addEventListener('dragover', event => {
        if (!isFree(event)) return;
        event.preventDefault();
        event.dataTransfer!.dropEffect = 'copy';
    });
    document.addEventListener('drop', event => {
        if (!isFree(event)) return;
        event.preventDefault();
        void offerAll([...event.dataTransfer!.files], context);
    });
}

async function offerAll(files: File[], { activeTab }: DropContext) {
    for (const file of files) await tellFailure(async () => offer(await getFilePath(file), { activeTab, file }));
}

/** The first extension that takes the file ends it; a file that none takes is left alone. One that fails hinders no other. */
async function offer(path: string, context: DropContext & { file: File }) {
    for (const hook of hooks) if (await hook(path, context)) return;
    for (const extension of extensions.values()) {
        const code = await tryLoadExtensionCode(extension);
        const hook = code['handleDragAndDropFile'] as DropHook | undefined;
        let isTaken = false;
        if (hook) await tellFailure(async () => (isTaken = await hook.call(code, path, context)));
        if (isTaken) return;
    }
}
