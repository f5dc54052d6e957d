/**
 * "interactive" takes the wheel, drags and keys; a drag on nothing zooms to a rectangle. "editable" does the same, but there
 * such a drag does nothing. "preview" is a still picture of the whole range.
 */
export type ChartMode = 'interactive' | 'editable' | 'preview';

export interface ChartBookmark {
    /** On the x axis. */
    value: number;
    text: string;
}
