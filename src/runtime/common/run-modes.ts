import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { messageOf } from '../../base/common/error-message.ts';
import { provided } from '../../base/common/provided.ts';
import { checkDrawable } from '../../pages/common/pages/check-drawable.ts';
import { chooseFileToSave, reportError } from '../../project/common/dialogs/project-dialogs.ts';
import type { ProjectTypeTraits, RuntimeType } from '../../project/common/project/project-types.ts';
import { keepOwnProject } from '../../project/common/store/own-projects.ts';
import { projectFiles } from '../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import type { RuntimeBase } from './runtime-base.ts';

type RuntimeClass = new (store: ProjectStore) => RuntimeBase;
type IsFor = (traits: ProjectTypeTraits) => boolean;
const runtimeClasses: { type: RuntimeType; runtimeClass: RuntimeClass; isFor?: IsFor }[] = [];

/** Called by the module of a runtime while it loads: together with the first project, not with the window. One that is for some projects comes first there. */
export function registerRuntime(type: RuntimeType, runtimeClass: RuntimeClass, isFor?: IsFor): void {
    if (isFor) runtimeClasses.unshift({ type, runtimeClass, isFor });
    else runtimeClasses.push({ type, runtimeClass });
}

/** Also those that are still leaving everything as it should be. */
const running = new Set<RuntimeBase>();

/** The window is about to close: each run leaves everything as it should be, and keeps what the next one begins with. */
export async function prepareEndOfRuns(): Promise<void> {
    await Promise.all(Array.from(running, runtime => runtime.sayFarewell()));
    await Promise.all(Array.from(running, runtime => runtime.saveVariables()));
}

/** The same in the last moment of the page, which no answer reaches any more. What was prepared has only its values to keep. */
export function endRunsAtOnce(isPrepared: boolean): void {
    for (const runtime of running) {
        if (!isPrepared) runtime.sayFarewellAtOnce();
        void runtime.saveVariables();
    }
}

/** Whether a run has more to do at its end than to keep values. */
export const haveRunsFarewell = (): boolean => [...running].some(runtime => runtime.hasFarewell);

/** The error of a run that could not begin. */
export const BUILD_ERROR = 'Build error';

/** Shows what a project's code does on its device, in place of a run. What it answers is observed. */
export interface FullSimulator {
    isFor(store: ProjectStore): boolean;
    isBuilding(store: ProjectStore): boolean;
    start(store: ProjectStore): void;
    leave(store: ProjectStore): void;
    /** The project closes. */
    close(store: ProjectStore): void;
}

/** Nothing until its module has loaded. */
export const [fullSimulator, provideFullSimulator] = provided<FullSimulator | undefined>(undefined);

/** A run makes all that its pages show, before anybody could end it. */
function findRefusal({ project }: ProjectStore): string | undefined {
    try {
        for (const page of project!.userPages ?? []) checkDrawable(page);
        return undefined;
    } catch (error) {
        return `The project can't run. ${messageOf(error)}`;
    }
}

export type RunMode = 'editor' | 'runtime' | 'debugger' | 'full-simulator';

/** What the views around a project do when its mode changes. */
export interface RunModeViews {
    /** A run begins: what is being typed belongs to the project from now on. */
    finishEdits?(): void;
    showDebugger?(): void;
    showProperties?(): void;
    /** Where the errors and warnings of a build stand. */
    showOutput?(): void;
}

/**
 * A project is edited, runs, runs in the debugger, or is in the full simulator. Requests that come while a change settles are collapsed into the last of them, so
 * that quick clicks start one run and not three.
 */
export class RunModes {
    /** In milliseconds. */
    static readonly CONF_CHANGE_RUNTIME_MODE_DEBOUNCE_TIMEOUT = 250;

    runtime: RuntimeBase | undefined = undefined;
    private isInFullSimulator = false;
    private settling: ReturnType<typeof setTimeout> | undefined;
    private requested: RunMode | undefined;
    /** The last run may still be leaving everything as it should be. */
    private ending: Promise<void> | undefined;

    constructor(
        private readonly store: ProjectStore,
        private readonly views: RunModeViews = {}
    ) {
        makeObservable<this, 'setRuntime' | 'isInFullSimulator'>(this, {
            runtime: observableRef,
            isInFullSimulator: observable,
            mode: computed,
            setRuntime: action
        });
    }

    get mode(): RunMode {
        if (this.isInFullSimulator) return 'full-simulator';
        if (!this.runtime) return 'editor';
        return this.runtime.isDebuggerActive ? 'debugger' : 'runtime';
    }

    get canRun(): boolean {
        return this.runtimeClass !== undefined;
    }

    get hasFullSimulator(): boolean {
        return this.store.project !== undefined && (fullSimulator()?.isFor(this.store) ?? false);
    }

    get isFullSimulatorBuilding(): boolean {
        return fullSimulator()?.isBuilding(this.store) ?? false;
    }

    private get runtimeClass(): RuntimeClass | undefined {
        const { project, projectTypeTraits: traits } = this.store;
        return project && runtimeClasses.find(({ type, isFor }) => type === traits.runtimeType && (!isFor || isFor(traits)))?.runtimeClass;
    }

    readonly onSetEditorMode = (): void => this.request('editor');
    readonly onSetRuntimeMode = (): void => this.request('runtime');
    readonly onSetDebuggerMode = (): void => this.request('debugger');
    readonly onSetFullSimulatorMode = (): void => this.request('full-simulator');

    /** Writes how the run stands to a file that the user chooses. */
    async saveDebugInfo(): Promise<void> {
        if (!this.runtime) return;
        const { packDebugInfo, recordDebugInfo } = await import('./recorded/debug-info.ts');
        const data = packDebugInfo(recordDebugInfo(this.runtime));
        const path = await chooseFileToSave({ filters: [{ name: 'QEL Debug Info', extensions: ['qel-debug-info'] }], extension: 'qel-debug-info' });
        if (path) await projectFiles().write(path, data);
    }

    /** Shows a run that was recorded before, in place of one that is there. */
    async loadDebugInfo(filePath: string): Promise<void> {
        const [{ unpackDebugInfo }, { DebugInfoRuntime }] = await Promise.all([import('./recorded/debug-info.ts'), import('./recorded/debug-info-runtime.ts')]);
        const debugInfo = unpackDebugInfo(await projectFiles().read(filePath));
        await this.stop();
        this.run(new DebugInfoRuntime(this.store, debugInfo), true);
        this.views.showDebugger?.();
    }

    /** Ends what runs, without a way back. */
    async unmount(): Promise<void> {
        clearTimeout(this.settling);
        fullSimulator()?.close(this.store);
        await this.stop();
    }

    private request(mode: RunMode): void {
        if (this.settling) {
            this.requested = mode;
            return;
        }
        if (mode === this.mode || !this.canEnter(mode)) return;
        this.settle();
        if (this.isInFullSimulator) this.leaveFullSimulator();
        if (mode === 'editor') this.leave();
        else if (mode === 'full-simulator') this.enterFullSimulator();
        else if (this.runtime) this.runtime.toggleDebugger();
        else {
            this.views.finishEdits?.();
            const refusal = findRefusal(this.store);
            if (refusal !== undefined) return reportError(refusal);
            keepOwnProject(this.store.fileVersion.get()).catch(console.error);
            this.run(new this.runtimeClass!(this.store), mode === 'debugger');
        }
        if (mode === 'debugger') this.views.showDebugger?.();
    }

    private canEnter(mode: RunMode): boolean {
        if (mode === 'full-simulator') return this.hasFullSimulator;
        return mode === 'editor' || this.canRun;
    }

    private enterFullSimulator(): void {
        this.views.finishEdits?.();
        void this.stop();
        runInAction(() => (this.isInFullSimulator = true));
        fullSimulator()!.start(this.store);
    }

    private leaveFullSimulator(): void {
        runInAction(() => (this.isInFullSimulator = false));
        fullSimulator()!.leave(this.store);
    }

    private settle(): void {
        this.settling = setTimeout(() => {
            this.settling = undefined;
            const { requested } = this;
            this.requested = undefined;
            if (requested) this.request(requested);
        }, RunModes.CONF_CHANGE_RUNTIME_MODE_DEBOUNCE_TIMEOUT);
    }

    private run(runtime: RuntimeBase, isDebuggerActive: boolean): void {
        // A run that fails comes back at once, however short its life was.
        runtime.leave = () => {
            if (this.runtime !== runtime) return;
            void this.stop();
            if (runtime.error !== BUILD_ERROR) return;
            reportError('Build failed. Check Output panel for errors.');
            this.views.showOutput?.();
        };
        runtime.showOutput = () => this.views.showOutput?.();
        this.setRuntime(runtime);
        const start = () => runtime.startRuntime(isDebuggerActive);
        Promise.resolve(this.ending ? this.ending.then(start) : start()).catch((error: Error) => {
            console.error(error);
            reportError(error.message);
            runtime.leave();
        });
    }

    private leave(): void {
        const { runtime } = this;
        if (runtime && !runtime.isStopped) runtime.stop();
        else void this.stop();
        this.views.showProperties?.();
    }

    /** The views see at once that nothing runs any more. */
    private async stop(): Promise<void> {
        const { runtime } = this;
        this.setRuntime(undefined);
        if (!runtime) return this.ending;
        const ending = runtime.stopRuntime(false).finally(() => {
            running.delete(runtime);
            if (this.ending === ending) this.ending = undefined;
        });
        await (this.ending = ending);
    }

    private setRuntime(runtime: RuntimeBase | undefined): void {
        if (runtime) running.add(runtime);
        this.runtime = runtime;
        this.store.runtime = runtime;
    }
}
