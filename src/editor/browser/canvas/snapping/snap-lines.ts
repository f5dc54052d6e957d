/*
 * Keeps the snap lines found for a gesture and applies them to a moving box while enabled. The
 * search runs in find alone, so each move reuses its result.
 */
import { makeObservable, observable, runInAction } from 'mobx';
import { dragSnap, type SnapLineLists } from '../../../../pages/common/drawing/snap-lines.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { findSnapLines } from './snap-search.ts';

/** The lines of one gesture, as they were when it began. */
export class SnapLines {
    lines: SnapLineLists = { horizontalLines: [], verticalLines: [] };
    enabled = false;

    constructor() {
        makeObservable(this, { enabled: observable });
    }

    find(...search: Parameters<typeof findSnapLines>): void {
        this.lines = findSnapLines(...search);
    }

    /**
     * Observable, unlike the lines: views that read it follow the switch.
     */
    setEnabled(on: boolean): void {
        runInAction(() => (this.enabled = on));
    }

    dragSnap(box: ObjectRect): { left: number; top: number } {
        return this.enabled ? dragSnap(this.lines, box) : box;
    }
}
