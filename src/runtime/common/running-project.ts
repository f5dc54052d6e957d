/*
 * Opens a project from a file and runs it without an editor around it. Loading must end before the
 * constructor, as the settings and the run modes are made for a store that already has its
 * project.
 */
import { initProjectEditor } from '../../project/common/project-editor.ts';
import { ProjectStore, type ProjectStoreContext } from '../../project/common/store/project-store.ts';
import { RunModes } from './run-modes.ts';
import { RuntimeSettings } from './settings/runtime-settings.ts';

/** A project that only runs, without an editor. */
export class RunningProject {
    readonly runModes: RunModes;

    private constructor(readonly store: ProjectStore) {
        store.runtimeSettings = new RuntimeSettings(store);
        this.runModes = new RunModes(store);
    }

    /** Reads it with all that it imports. */
    static async load(filePath: string, context: ProjectStoreContext): Promise<RunningProject> {
        await initProjectEditor();
        const store = ProjectStore.create(context);
        await store.openFile(filePath);
        return new RunningProject(store);
    }

    start(): void {
        this.runModes.onSetRuntimeMode();
    }

    unmount(): void {
        // Not awaited, but its beginning runs at once: a waiting mode change is cancelled and the
        // runtime is taken from the store before that is unmounted.
        void this.runModes.unmount();
        this.store.unmount();
    }
}
