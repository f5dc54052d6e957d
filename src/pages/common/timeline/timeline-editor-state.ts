import { providedFunction } from '../../../base/common/provided.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** Where the animation of the page in the active editor stands while it is being edited. */
export interface TimelineEditorState {
    /** In seconds. */
    readonly position: number;
}

/** Present while the animation of the widget can be edited: widgets then show how they are at that moment. */
export const [getTimelineEditorState, provideTimelineEditorState] = providedFunction<(widget: QelObject) => TimelineEditorState | undefined>(() => undefined);
