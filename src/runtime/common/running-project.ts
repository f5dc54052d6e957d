import { ProjectStore, type ProjectStoreContext } from '../../project/common/store/project-store.ts';
import { RunModes } from './run-modes.ts';
import { RuntimeSettings } from './runtime-settings.ts';

/** A project that only runs, without an editor. */
export class RunningProject {
    readonly runModes: RunModes;

    private constructor(readonly store: ProjectStore) {
        store.runtimeSettings = new RuntimeSettings(store);
        this.runModes = new RunModes(store);
    }

    static async open(filePath: string, context: ProjectStoreContext = { type: 'run-tab' }): Promise<RunningProject> {
        const store = ProjectStore.create(context);
        await store.openFile(filePath);
        const running = new RunningProject(store);
        running.runModes.onSetRuntimeMode();
        return running;
    }

    unmount(): void {
        void this.runModes.unmount();
        this.store.unmount();
    }
}
