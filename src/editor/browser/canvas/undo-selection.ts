/*
 * Gives the undo manager a way to read the selection of the active editor and to put it back
 * later, into the same editor state it was read from.
 */
import type { EditorSession } from '../session/editor-session.ts';
import type { EditorState } from '../session/editors/editor-registry.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

interface Kept {
    state: EditorState;
    objects: readonly QelObject[];
}

/** Undoing brings back what was selected. */
export function keepSelectionWithUndo({ store: { undoManager }, editorsStore }: EditorSession): void {
    // A handler that is already set stays, so calling this again changes nothing.
    undoManager.selection ??= {
        get: (): Kept | undefined => {
            const state = editorsStore.activeEditor?.state;
            return state?.selectedObjects && { state, objects: state.selectedObjects };
        },
        set: kept => (kept as Kept | undefined)?.state.selectObjects?.((kept as Kept).objects)
    };
}
