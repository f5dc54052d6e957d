import type { Widget } from '../widgets/widget.ts';

/** Where the animation of the page in the active editor stands while it is being edited. */
export interface TimelineEditorState {
    /** In seconds. */
    readonly position: number;
}

/** Without an editor nothing is animated. */
let find: (widget: Widget) => TimelineEditorState | undefined = () => undefined;

/** Present while the animation of the widget can be edited: widgets then show how they are at that moment. */
export const getTimelineEditorState = (widget: Widget): TimelineEditorState | undefined => find(widget);

export function provideTimelineEditorState(provided: typeof find): void {
    find = provided;
}
