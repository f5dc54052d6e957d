import { makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { getObjectPathAsString } from '../../../project/common/model/object-path.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { type EmbeddedDashboardWidget, parameterValueName } from '../../../widgets/common/dashboard/embedded-dashboard.ts';
import { RunningProject } from '../../common/running-project.ts';

/** One file as it runs inside a widget, from its loading to its end. */
export class InnerDashboard {
    running: RunningProject | undefined = undefined;
    error: string | undefined = undefined;
    private isClosed = false;
    private stopParameters = () => {};

    constructor(
        private readonly widget: EmbeddedDashboardWidget,
        private readonly flowContext: FlowContext,
        private readonly path: string
    ) {
        makeObservable(this, { running: observableRef, error: observable });
        if (isInside(flowContext.projectStore, path)) this.error = 'Cycle detected in Embedded Dashboard widget';
        else void this.load();
    }

    close(): void {
        this.isClosed = true;
        this.stopParameters();
        this.running?.unmount();
    }

    private async load(): Promise<void> {
        const { projectStore: parentProjectStore } = this.flowContext;
        try {
            const running = await RunningProject.open(this.path, {
                type: 'run-embedded',
                parentProjectStore,
                dashboardPath: getObjectPathAsString(this.widget)
            });
            // Another file may be wanted by now, or none.
            if (this.isClosed) return running.unmount();
            runInAction(() => (this.running = running));
            this.stopParameters = reaction(
                () => running.runModes.runtime?.isRunning && this.values,
                values => values && this.setParameters(running, values),
                { fireImmediately: true }
            );
        } catch (error) {
            const { message } = error as Error;
            runInAction(() => (this.error = message.includes('ENOENT') ? `Failed to load: ${this.path}` : message));
        }
    }

    private get values(): readonly unknown[] {
        return this.widget.dashboardParameters.map((_, index) => evalProperty(this.flowContext, this.widget, parameterValueName(index)));
    }

    private setParameters(running: RunningProject, values: readonly unknown[]): void {
        for (const [index, { name }] of this.widget.dashboardParameters.entries()) {
            if (values[index] === undefined) continue;
            if (!running.runModes.runtime?.setGlobalVariable(name, values[index])) console.error('Invalid dashboard parameter', name);
        }
    }
}

/** Whether the file runs already, here or around. */
function isInside(store: ProjectStore, path: string): boolean {
    const isSame = store.filePath !== undefined && store.getAbsoluteFilePath(store.filePath) === path;
    return isSame || (store.context.type === 'run-embedded' && isInside(store.context.parentProjectStore, path));
}
