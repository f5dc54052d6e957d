/*
 * Runs a dashboard file inside a widget of another project. The constructor refuses a file that is
 * running around it already, and otherwise starts loading. What was loaded runs at once or waits
 * for the user, which the base class keeps track of. While it runs, a reaction hands the widget's
 * parameters to its global variables, until close ends both.
 */
import { reaction, runInAction } from 'mobx';
import { isMissing } from '../../../base/common/file-errors.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getPlaceInRun } from '../../../pages/common/drawing/place-in-run.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { isKnownDashboard, letDashboardRun } from '../../../project/common/store/known-dashboards.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { type EmbeddedDashboardWidget, parameterValueName } from '../../../widgets/common/dashboard/embedded-dashboard.ts';
import { RunningProject } from '../../common/running-project.ts';
import { DashboardInside } from './dashboard-inside.ts';

/** One file as it runs inside a widget, from its loading to its end. */
export class InnerDashboard extends DashboardInside {
    /**
     * A loading can't be broken off, so it looks here when it is done and unmounts what it has
     * opened.
     */
    private isClosed = false;
    /**
     * Does nothing until the dashboard starts, so close can call it in any state.
     */
    private stopParameters = () => {};

    constructor(
        private readonly widget: EmbeddedDashboardWidget,
        private readonly flowContext: FlowContext,
        private readonly path: string,
        /** The user has agreed to what the path gives. */
        private readonly isExpected = false
    ) {
        super();
        // The loading begins here and not in the base constructor, as the fields of this class are
        // set only after super() returns.
        if (isInside(flowContext.projectStore, path)) this.error = 'Cycle detected in Embedded Dashboard widget';
        else void this.load();
    }

    protected agree = letDashboardRun;

    override close(): void {
        this.isClosed = true;
        // Comes before the unmounting, so that no values are passed to a project that is being
        // taken down.
        this.stopParameters();
        super.close();
    }

    private async load(): Promise<void> {
        const { projectStore: parentProjectStore } = this.flowContext;
        try {
            const opened = await RunningProject.load(this.path, {
                type: 'run-embedded',
                parentProjectStore,
                dashboardPath: getPlaceInRun(this.widget, this.flowContext)
            });
            // The agreements are looked up only if neither of the first two settles it. The wait
            // for them comes before the look at isClosed, so a close during it is noticed too.
            const mayRun = this.isExpected || isEditedHere(parentProjectStore) || (await isKnownDashboard(opened.store));
            // Another file may be wanted by now, or none.
            if (this.isClosed) opened.unmount();
            else this.take(opened, mayRun);
        } catch (error) {
            // Only a missing file is told with its path; any other failure keeps its own message.
            const { message, cause } = error as Error;
            runInAction(() => (this.error = isMissing(cause) ? `Failed to load: ${this.path}` : message));
        }
    }

    protected override start(running: RunningProject): void {
        // Has to come first: the reaction reads the runtime as soon as it is made.
        super.start(running);
        // While nothing runs, the first function gives no values and the second passes none on.
        // The array is new each time, so a change of one parameter sends them all again.
        this.stopParameters = reaction(
            () => running.runModes.runtime?.isRunning && this.values,
            values => values && this.setParameters(running, values),
            { fireImmediately: true }
        );
    }

    private get values(): readonly unknown[] {
        return this.widget.dashboardParameters.map((_, index) => evalProperty(this.flowContext, this.widget, parameterValueName(index)));
    }

    private setParameters(running: RunningProject, values: readonly unknown[]): void {
        for (const [index, { name }] of this.widget.dashboardParameters.entries()) {
            // A parameter without a value leaves the variable as the dashboard has set it.
            if (values[index] === undefined) continue;
            // A name that isn't accepted is logged, and the remaining parameters are still set.
            if (!running.runModes.runtime?.setGlobalVariable(name, values[index])) console.error('Invalid dashboard parameter', name);
        }
    }
}

/** Whether the file runs already, here or around. */
function isInside(store: ProjectStore, path: string): boolean {
    // A project that was never saved has no path and matches nothing.
    const isSame = store.filePath !== undefined && store.getAbsoluteFilePath(store.filePath) === path;
    // Goes outwards through the embedding projects: if /a shows /b and /b wants /a, then /b
    // differs, but its parent /a is the same, so the answer is true. It ends at the first project
    // that isn't embedded.
    return isSame || (store.context.type === 'run-embedded' && isInside(store.context.parentProjectStore, path));
}

/** Whoever edits a project runs it himself, with all that is in it. A dashboard that runs by itself was agreed to without what it shows. */
const isEditedHere = ({ context, project }: ProjectStore): boolean =>
    context.type === 'run-embedded' ? isEditedHere(context.parentProjectStore) : project?._fileDigest === undefined;
