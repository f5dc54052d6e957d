import { resolve } from 'node:path';
import { isProjectFile } from '../../common/windows/project-files.ts';
import type { SecondStart } from '../desktop/single-instance.ts';
import type { WindowRecord } from './window-record.ts';
import type { WindowRegistry } from './window-registry.ts';

/** Opens a project file in the given window, else in the one with the focus, else in the home window. Other files are left alone. */
export async function openFile(registry: WindowRegistry, path: string, window?: WindowRecord, runMode?: boolean): Promise<void> {
    if (!isProjectFile(path)) return;
    const target = window ?? registry.focusedWindow ?? (await registry.bringHomeWindowToFocus());
    target.send({ window: 'open-project', args: runMode === undefined ? [path] : [path, runMode] });
}

/** The project file that a command line names; it stands last. */
export function fileOf({ commandLine, workingFolder }: SecondStart): string {
    const last = commandLine.at(-1) ?? '';
    return isProjectFile(last) ? resolve(workingFolder, last) : '';
}

/** What the running application does when it is started once more. */
export async function handleSecondStart(registry: WindowRegistry, start: SecondStart): Promise<void> {
    const { commandLine } = start;
    if (commandLine.includes('--reload-project')) {
        console.log('[reload-project] second-instance triggered, commandLine:', commandLine);
        const isFound = registry.sendToHomeWindow({ window: 'reload-project' });
        console.log('[reload-project] homeWindow found:', isFound);
        return;
    }
    console.log('[second-instance] commandLine:', commandLine);
    const home = await registry.bringHomeWindowToFocus();
    await openFile(registry, fileOf(start), home);
}
