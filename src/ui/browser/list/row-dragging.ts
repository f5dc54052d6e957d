import { type DragEvent, useState } from 'react';
import '../drag/quick-drops.ts';
import { type DropPlace, type DropPosition, findDropPlace, INSIDE_DISTANCE } from './drop-place.ts';

/** How rows are dragged, and what can be dropped among them. The events tell in `dataTransfer` what is dragged. */
export interface Dragging<Row> {
    canDrag?: ((row: Row) => boolean) | undefined;
    /** Puts what is dragged into the event's `dataTransfer`. */
    onDragStart?: ((row: Row, event: DragEvent) => void) | undefined;
    /** The drag that began in this view is over, wherever it ended. */
    onDragEnd?: ((event: DragEvent) => void) | undefined;
    /** Whether it may go there: before, after or into the row. Nothing as the row is an empty view. Without it nothing can be dropped. */
    canDrop?: ((row: Row | undefined, position: DropPosition, event: DragEvent) => boolean) | undefined;
    onDrop?: ((row: Row | undefined, position: DropPosition, event: DragEvent) => void) | undefined;
}

/** The same by the indexes of the rows. */
export interface RowDragging extends Dragging<number> {
    /** For rows with levels: the row that holds this one, -1 for none, and the pixels of a level. */
    parentAt?: ((index: number) => number) | undefined;
    indent?: number | undefined;
}

/** The dragging of rows, given that of what they stand for. */
export function draggingOf<Row, Item>(dragging: Dragging<Item>, itemOf: (row: Row) => Item): Dragging<Row> {
    const { canDrag, onDragStart, onDragEnd, canDrop, onDrop } = dragging;
    const target = (row: Row | undefined) => (row === undefined ? undefined : itemOf(row));
    return {
        onDragEnd,
        canDrag: canDrag && (row => canDrag(itemOf(row))),
        onDragStart: onDragStart && ((row, event) => onDragStart(itemOf(row), event)),
        canDrop: canDrop && ((row, position, event) => canDrop(target(row), position, event)),
        onDrop: onDrop && ((row, position, event) => onDrop(target(row), position, event))
    };
}

/** Pixels inside the holder of the rows. */
export interface DropMark {
    left: number;
    top: number;
    width: number;
    /** How far above the mark the row ends after which the place is. */
    stem: number;
}

interface Target {
    place: DropPlace;
    mark: DropMark;
}

interface Options {
    dragging: RowDragging | undefined;
    count: number;
    rowOf: (event: DragEvent) => number;
}

/** Drag and drop for the element that holds the rows. */
export function useRowDragging({ dragging, count, rowOf }: Options) {
    const [mark, setMark] = useState<DropMark>();
    if (!dragging) return { dropMark: undefined, dragProps: {} };

    const find = (event: DragEvent): Target | undefined => {
        const area = event.currentTarget as HTMLElement;
        const canDrop = ({ index, position }: DropPlace) => dragging.canDrop!(index, position, event);
        if (count === 0) {
            const place: DropPlace = { index: undefined, position: 'inside' };
            return canDrop(place) ? { place, mark: { left: 0, top: 0, width: area.clientWidth, stem: 0 } } : undefined;
        }
        const row = rowOf(event);
        return row === -1 ? undefined : findAtRow(area, row, event, canDrop);
    };
    const findAtRow = (area: HTMLElement, row: number, event: DragEvent, canDrop: (place: DropPlace) => boolean): Target | undefined => {
        const { parentAt = () => -1, indent = 0 } = dragging;
        const element = area.querySelector<HTMLElement>(`[data-row="${row}"]`)!;
        const box = element.getBoundingClientRect();
        const holder = element.parentElement!.getBoundingClientRect();
        const label = (element.querySelector('.row-text') ?? element).getBoundingClientRect().left;
        const isUpperHalf = event.clientY < (box.top + box.bottom) / 2;
        const place = findDropPlace({ count, parentAt, row, isUpperHalf, x: event.clientX - label, indent, canDrop });
        if (place?.index === undefined) return undefined;
        // The place belongs to the row under the pointer, to the next one, or to one that holds it.
        let levels = 0;
        if (place.position === 'after') for (let at = row; at !== place.index; at = parentAt(at)) levels++;
        const start = place.index > row ? area.querySelector(`[data-row="${place.index}"] .row-text`)?.getBoundingClientRect().left : undefined;
        const left = (start ?? label) - levels * indent + (place.position === 'inside' ? INSIDE_DISTANCE : 0) - holder.left;
        const top = (isUpperHalf ? box.top : box.bottom) - holder.top;
        return { place, mark: { left, top, width: box.right - holder.left - left, stem: levels > 0 ? (row - place.index) * box.height : 0 } };
    };

    const clear = () => setMark(undefined);
    const dragProps = {
        onDragStart: (event: DragEvent) => {
            const index = rowOf(event);
            if (index === -1 || !dragging.onDragStart) return;
            event.stopPropagation();
            dragging.onDragStart(index, event);
        },
        onDragEnd: (event: DragEvent) => {
            clear();
            dragging.onDragEnd?.(event);
        },
        onDragOver: (event: DragEvent) => {
            const target = dragging.canDrop && find(event);
            setMark(mark => (JSON.stringify(mark) === JSON.stringify(target?.mark) ? mark : target?.mark));
            if (!target) return;
            event.preventDefault();
            event.stopPropagation();
        },
        onDragLeave: (event: DragEvent) => {
            if (!event.currentTarget.contains(event.relatedTarget as Node | null)) clear();
        },
        onDrop: (event: DragEvent) => {
            clear();
            const target = dragging.canDrop && find(event);
            if (!target) return;
            event.preventDefault();
            event.stopPropagation();
            dragging.onDrop?.(target.place.index, target.place.position, event);
        }
    };
    return { dropMark: mark, dragProps };
}
