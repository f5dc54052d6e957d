/*
 * Reads a project file, builds a read-only store from nothing but its settings, and asks the
 * project type whether it supports flows.
 */
import { projectFiles } from '../../../project/common/store/project-files.ts';

/** Whether a project can run, by its settings alone. Nothing for a file that can't be read. */
export async function readFlowSupport(filePath: string): Promise<boolean | undefined> {
    try {
        // The project code is imported only here, while the file is being read.
        const [{ loadProject }, { ProjectStore }, data] = await Promise.all([
            import('../../../project/common/store/project-text.ts'),
            import('../../../project/common/store/project-store.ts'),
            projectFiles().read(filePath)
        ]);
        const { settings } = JSON.parse(new TextDecoder().decode(data)) as { settings: object };
        const store = ProjectStore.create({ type: 'read-only' });
        store.setProject(loadProject(store, { settings }), undefined);
        return store.projectTypeTraits.hasFlowSupport;
    } catch (error) {
        console.warn(`${filePath} can't be read:`, error);
        // The caller then falls back on what the recent list says.
        return undefined;
    }
}
