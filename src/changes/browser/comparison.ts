import { action, computed, makeObservable, observable, observableRef, reaction, runInAction, when } from 'mobx';
import { messageOf } from '../../base/common/error-message.ts';
import { getObjectBoundingRect } from '../../editor/browser/canvas/object-rects.ts';
import { Component } from '../../pages/common/components/component.ts';
import { Transform } from '../../pages/common/drawing/transform.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { inSlices } from '../../project/common/work-in-slices.ts';
import type { ObjectChanges, ProjectChange } from '../common/change-records.ts';
import type { ComparePair } from '../common/changes.ts';
import { diffProjects } from '../common/diff.ts';
import { MEMORY_HASH } from '../common/revisions.ts';
import { type ChangeRow, findRows } from './change-rows.ts';
import { findChangedObjects, findFlowChange, type FlowChange, type FlowObject } from './flow-focus.ts';
import { type BeforeAndAfter, getBeforeAndAfterProject } from './load-revisions.ts';

/** The scale at which a flow is shown first. */
export const DEFAULT_SCALE = 0.75;

interface Result {
    pair: ComparePair;
    projectBeforeAndAfter: BeforeAndAfter;
    projectChanges: ObjectChanges;
    rows: readonly ChangeRow[];
}

/** Two revisions side by side: what differs, and where the user looks. */
export class Comparison {
    /** Present while revisions are loaded. */
    progressPercent: number | undefined = undefined;
    result: Result | undefined = undefined;
    /** Why there is none. */
    failure: string | undefined = undefined;
    selectedProjectChange: ProjectChange | undefined = undefined;
    /** The keys of the project's parts that the user has folded. */
    readonly closedParts = observable.set<string>();
    /** The viewers show the same place. */
    readonly transformBefore = new Transform({ scale: DEFAULT_SCALE });
    readonly transformAfter = new Transform({ scale: DEFAULT_SCALE });
    private lastRequest = 0;
    private stopCentering = () => {};

    constructor(
        private readonly store: ProjectStore,
        private readonly getPair: () => ComparePair
    ) {
        this.transformBefore.linkWith(this.transformAfter);
        makeObservable(this, {
            progressPercent: observable,
            result: observableRef,
            failure: observable,
            selectedProjectChange: observableRef,
            shownRows: computed,
            flowChange: computed,
            changedFlowObjects: computed,
            isRevertChangesEnabled: computed,
            onSelectProjectChange: action
        });
    }

    /** Compares what the user has chosen now and from then on. */
    follow(): () => void {
        const stop = reaction(this.getPair, () => void this.refresh(), { fireImmediately: true });
        return () => {
            stop();
            this.stopCentering();
            this.lastRequest++;
        };
    }

    /** Of several that are under way, the one that was asked for last counts. */
    async refresh(): Promise<void> {
        const request = ++this.lastRequest;
        const pair = this.getPair();
        const onProgress = (percent: number) => {
            if (request !== this.lastRequest) throw new Error('Another comparison has begun.');
            runInAction(() => (this.progressPercent = Math.round(percent)));
        };
        runInAction(() => (this.failure = undefined));
        let result: Result | undefined;
        let failure: string | undefined;
        try {
            result = pair.revisionAfter && (await this.compare(pair, onProgress));
        } catch (error) {
            failure = messageOf(error);
        }
        if (request !== this.lastRequest) return;
        runInAction(() => {
            this.result = result;
            this.failure = failure;
            this.progressPercent = undefined;
            this.selectedProjectChange = result && this.findSelected(result);
        });
    }

    private async compare(pair: ComparePair, onProgress: (percent: number) => void): Promise<Result> {
        const projectBeforeAndAfter = await getBeforeAndAfterProject(this.store, pair, onProgress);
        onProgress(95);
        const { projectBefore, projectAfter } = projectBeforeAndAfter;
        const projectChanges = await inSlices(diffProjects(projectBefore, projectAfter));
        return { pair, projectBeforeAndAfter, projectChanges, rows: findRows(projectChanges) };
    }

    /** The same change, as the new result has it; after a revert, where it was. */
    private findSelected({ rows, pair }: Result): ProjectChange | undefined {
        const { selectedProjectChange: selected } = this;
        const key = selected && this.result?.rows.find(({ change }) => change === selected)?.key;
        const isPlaceThere = pair.revisionAfter?.hash === MEMORY_HASH;
        return rows.find(row => row.key === key)?.change ?? (isPlaceThere ? selected : undefined);
    }

    /** The same revisions are loaded again: what is there can stay until then. */
    get isSameAgain(): boolean {
        const { pair } = this.result ?? {};
        const { revisionBefore, revisionAfter } = this.getPair();
        return pair !== undefined && pair.revisionBefore?.hash === revisionBefore?.hash && pair.revisionAfter?.hash === revisionAfter?.hash;
    }

    get shownRows(): readonly ChangeRow[] {
        let isClosed = false;
        return (this.result?.rows ?? []).filter(({ key, level }) => {
            if (level === 0) isClosed = this.closedParts.has(key);
            return level === 0 || !isClosed;
        });
    }

    get flowChange(): FlowChange | undefined {
        return this.result && this.selectedProjectChange && findFlowChange(this.selectedProjectChange, this.result.projectBeforeAndAfter);
    }

    get changedFlowObjects() {
        return this.result && this.flowChange && findChangedObjects(this.result.projectChanges, this.flowChange.flowAfter);
    }

    /** Brings the changed object into the middle. */
    onSelectProjectChange(change: ProjectChange): void {
        const flowBefore = this.flowChange?.flowAfter;
        this.selectedProjectChange = change;
        const { flowChange } = this;
        if (flowChange?.flowAfter !== flowBefore) this.resetTransform();
        this.stopCentering();
        const object = flowChange?.selectedFlowObjectAfter ?? flowChange?.selectedFlowObjectBefore;
        if (!object) return;
        this.center(object);
        // What sizes itself has its place only when it was drawn.
        this.stopCentering = when(
            () => isMeasured(object),
            () => this.center(object)
        );
    }

    resetTransform(): void {
        this.transformAfter.set({ translate: { x: 0, y: 0 }, scale: DEFAULT_SCALE });
    }

    private center(object: FlowObject): void {
        const { scale } = this.transformAfter;
        const { left, top, width, height } = getObjectBoundingRect(object);
        this.transformAfter.set({ translate: { x: -scale * (left + width / 2), y: -scale * (top + height / 2) } });
    }

    /** Only what is in memory can be changed, and only what still differs. */
    get isRevertChangesEnabled(): boolean {
        const { result, selectedProjectChange: selected } = this;
        if (result?.pair.revisionAfter?.hash !== MEMORY_HASH || !selected?.revertable) return false;
        return result.rows.some(({ change }) => change === selected);
    }

    /** Takes the selected change back. Throws when that can't be. */
    revertChanges(): void {
        if (!this.isRevertChangesEnabled) return;
        try {
            this.selectedProjectChange!.revert(this.store.project!);
        } finally {
            // A change that can't be taken back is no longer as it was shown.
            void this.refresh();
        }
    }
}

function isMeasured(object: FlowObject): boolean {
    if (object instanceof Component) return object.geometry !== undefined;
    return Boolean(object.sourceComponent?.geometry && object.targetComponent?.geometry);
}
