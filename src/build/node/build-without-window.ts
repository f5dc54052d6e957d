import { provideProjectDialogs } from '../../project/common/dialogs/project-dialogs.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { buildProject } from '../common/project-build.ts';
import { commandLineFolders } from './expected-folders.ts';

/** Builds a project where nobody can be asked: what a window would ask is answered beforehand. */
export async function buildWithoutWindow(store: ProjectStore, agrees: boolean): Promise<void> {
    provideProjectDialogs({
        confirm: async (message, detail) => {
            if (!agrees) console.log(`${message} ${detail} Add --yes to the command line to agree.`);
            return agrees;
        }
    });
    await buildProject(store, commandLineFolders);
}
