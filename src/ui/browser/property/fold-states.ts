import { isRecord } from '../../../base/common/is-record.ts';
import { type Check, isFlag, ViewState } from '../view-state.ts';

const areFlags: Check<Record<string, boolean>> = (value): value is Record<string, boolean> => isRecord(value) && Object.values(value).every(isFlag);

/** Which sections are folded, by their ids: remembered under one key, and the same in every view that reads it. */
export class FoldStates {
    private readonly stored: ViewState<Record<string, boolean>>;

    constructor(key: string) {
        this.stored = new ViewState(key, areFlags, {});
    }

    /** @param fallback what holds until the user has folded or unfolded it */
    isFolded(id: string, fallback = false): boolean {
        const { value } = this.stored;
        return Object.hasOwn(value, id) ? value[id]! : fallback;
    }

    open(id: string, fallback = false): void {
        if (this.isFolded(id, fallback)) this.toggle(id, fallback);
    }

    toggle(id: string, fallback = false): void {
        this.stored.value = { ...this.stored.value, [id]: !this.isFolded(id, fallback) };
    }
}
