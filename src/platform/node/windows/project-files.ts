import { resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { isProjectFile } from '../../common/windows/project-files.ts';
import { HOME_WINDOW_URL } from '../../common/windows/windows-service.ts';
import type { SecondStart } from '../desktop/single-instance.ts';
import type { WindowRecord } from './window-record.ts';
import type { WindowRegistry } from './window-registry.ts';

/** Opens a project file in a window. Other files are left alone. */
export function openFile(path: string, window: WindowRecord): void {
    if (isProjectFile(path)) window.send({ window: 'open-project', args: [path] });
}

/** The project file that a command line names; it stands last. Some desktops give its address. */
export function fileOf({ commandLine, workingFolder }: SecondStart): string {
    const last = commandLine.at(-1) ?? '';
    if (!isProjectFile(last)) return '';
    if (!/^file:\/\//i.test(last)) return resolve(workingFolder, last);
    try {
        return fileURLToPath(last);
    } catch (error) {
        // It leads to another computer, perhaps. The application starts all the same.
        console.error(`"${last}" can't be opened:`, (error as Error).message);
        return '';
    }
}

/** What the running application does when it is started once more. */
export async function handleSecondStart(registry: WindowRegistry, start: SecondStart): Promise<void> {
    const { commandLine } = start;
    if (commandLine.includes('--reload-project')) {
        console.log('[reload-project] second-instance triggered, commandLine:', commandLine);
        reloadProject(registry);
        return;
    }
    console.log('[second-instance] commandLine:', commandLine);
    openFile(fileOf(start), await registry.bringHomeWindowToFocus());
}

function reloadProject(registry: WindowRegistry): void {
    const home = registry.findWindowByParams({ url: HOME_WINDOW_URL });
    console.log('[reload-project] homeWindow found:', home !== undefined);
    if (!home) return;
    console.log('[reload-project] sending IPC reload-project to renderer');
    home.send({ window: 'reload-project' });
}
