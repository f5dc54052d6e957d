/*
 * Previews, saves or removes one point, working from the curve as it was when the edit began. Each
 * call of show replaces the point in that starting curve, so previews don't add up, and takeBack
 * puts the starting curve back. Previews are applied to the list directly, while save and remove
 * go through editListData.
 */
import { type ListOwner, editListData } from '../model/edit-list.ts';
import type { EnvelopePoint } from '../../common/list-data.ts';
import type { EnvelopeLineController } from './envelope-line.tsx';
import { movePoint, replacePoint } from './envelope-points.ts';

/** Another time and value for a point of a curve: shown at once, and an edit of the list when it is saved. */
export class EnvelopePointEdit {
    private readonly curveAtStart: readonly EnvelopePoint[];

    constructor(
        private readonly line: EnvelopeLineController,
        private readonly owner: ListOwner,
        private readonly index: number
    ) {
        this.curveAtStart = line.values;
    }

    get start(): EnvelopePoint {
        return this.curveAtStart[this.index]!;
    }

    get point(): EnvelopePoint {
        return this.line.values[this.index]!;
    }

    /** Between the neighbours. The first point stays at the start. */
    get times(): { min: number; max: number } {
        const [before, after] = [this.curveAtStart[this.index - 1], this.curveAtStart[this.index + 1]];
        // Equal times are allowed, which is how a step arises. Between neighbours at 1 and 3 the
        // range is 1 to 3; the last point may go up to the list's maximum time.
        return before ? { min: before.time, max: after?.time ?? this.line.list.getMaxTime() } : { min: 0, max: 0 };
    }

    get values(): { min: number; max: number } {
        return { min: 0, max: this.line.yMax };
    }

    get isChanged(): boolean {
        return this.point.time !== this.start.time || this.point.value !== this.start.value;
    }

    show(point: EnvelopePoint): void {
        this.set(replacePoint(this.curveAtStart, this.index, point));
    }

    takeBack(): void {
        this.set(this.curveAtStart);
    }

    save(): void {
        // Neighbours that the point has landed on are merged here, not in show. The curve keeps
        // its length during the preview, so the index stays valid.
        this.change(movePoint(this.curveAtStart, this.index, this.point));
    }

    remove(): void {
        this.change(this.curveAtStart.toSpliced(this.index, 1));
    }

    private set(curve: readonly EnvelopePoint[]): void {
        this.line.list.applyChanges({ data: { [this.line.column]: curve } });
    }

    private change(curve: readonly EnvelopePoint[]): void {
        const { list, column } = this.line;
        // The list may already hold a previewed curve, so the starting one is passed along as the
        // earlier state.
        editListData(this.owner, list, { [column]: curve }, { [column]: this.curveAtStart });
    }
}
