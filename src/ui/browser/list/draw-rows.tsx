import type { ReactNode } from 'react';
import type { RowWindow } from './row-window.ts';

const Space = (height: number, key: string): ReactNode => height > 0 && <div key={key} aria-hidden style={{ height }} />;

/**
 * The children of the holder: the rows near to what can be seen, one that has the focus or is being dragged wherever it
 * is, and the room of all others.
 * @param space stands for rows that are not drawn; a table gives its own
 */
export function drawRows(rows: RowWindow, renderRow: (index: number) => ReactNode, space = Space): ReactNode {
    const { first, end, before, after, outside } = rows;
    const near = Array.from({ length: end - first }, (_, offset) => renderRow(first + offset));
    const far = outside && [space(outside.before, 'before-held'), renderRow(outside.index), space(outside.after, 'after-held')];
    const isAbove = outside && outside.index < first;
    // In one list, so that the row stays the same element while the others come and go around it.
    return [...(isAbove ? far! : [space(before, 'before')]), ...near, ...(far && !isAbove ? far : [space(after, 'after')])];
}
