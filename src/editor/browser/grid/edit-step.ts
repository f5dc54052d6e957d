import { action, computed, makeObservable, observableRef } from 'mobx';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { UndoGroup } from '../../../project/common/undo/undo-manager.ts';

const ACTIONS = ['pointerdown', 'keydown'] as const;

/** What the user changes while an editor has the focus: one step to undo. It ends with the view that began it. */
export class EditStep {
    private group: UndoGroup | undefined = undefined;
    private revision: unknown;

    constructor(private readonly store: ProjectStore) {
        makeObservable<this, 'group'>(this, { group: observableRef, isOpen: computed, begin: action, end: action, renew: action, revert: action });
    }

    get isOpen(): boolean {
        return this.group !== undefined;
    }

    begin(): void {
        if (this.group || !this.store.canEdit) return;
        for (const type of ACTIONS) globalThis.addEventListener?.(type, this.endWithFocus, true);
        this.group = this.store.undoManager.openGroup();
        this.revision = this.store.lastRevision;
    }

    end(): void {
        for (const type of ACTIONS) globalThis.removeEventListener?.(type, this.endWithFocus, true);
        this.group?.close();
        this.group = undefined;
    }

    /** Nobody hears that a button which was pressed has lost the focus when it vanishes. What the user does next is no part of the step. */
    private readonly endWithFocus = (): void => {
        if (document.activeElement === document.body) this.end();
    };

    /** What follows is another step, as when a picker opens or closes. */
    renew(): void {
        if (!this.group) return;
        this.end();
        this.begin();
    }

    /** Takes back what the step has changed and goes on. Answers false when that was nothing. */
    revert(): boolean {
        if (!this.group || this.revision === this.store.lastRevision) return false;
        this.group.cancel();
        this.group = undefined;
        this.begin();
        return true;
    }
}
