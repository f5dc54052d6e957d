import type { Point } from '../../../pages/common/drawing/transform.ts';

interface Size {
    width: number;
    height: number;
}

export function getListPlace(index: number, item: Size, listType: string | undefined, gap = 0): Point {
    return listType === 'horizontal' ? { x: index * (item.width + gap), y: 0 } : { x: 0, y: index * (item.height + gap) };
}

/** A grid that is smaller than its items has one row and one column. */
export function getGridPlace(index: number, item: Size, grid: Size, gridFlow: string | undefined): Point {
    const fitting = (length: number, itemLength: number) => Math.max(Math.floor(length / itemLength) || 0, 1);
    const [rows, columns] = [fitting(grid.height, item.height), fitting(grid.width, item.width)];
    const [row, column] = gridFlow === 'column' ? [index % rows, Math.floor(index / rows)] : [Math.floor(index / columns), index % columns];
    return { x: column * item.width, y: row * item.height };
}

/* How many items there are for a value. One that is no array is a single item; a grid shows nothing without a value. */
export const countListItems = (value: unknown): number => (Array.isArray(value) ? value.length : 1);
export const countGridItems = (value: unknown): number => (value === undefined || value === null ? 0 : countListItems(value));
