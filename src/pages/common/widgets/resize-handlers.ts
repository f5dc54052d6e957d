import type { AutoSize } from '../components/component.ts';

/** A handle of the canvas: its place in per cent of the box, and the name of its cursor. */
export interface ResizeHandler {
    x: number;
    y: number;
    type: string;
}

const handler = (type: string, x: number, y: number): ResizeHandler => ({ x, y, type: `${type}-resize` });

const TOP_AND_BOTTOM = [handler('n', 50, 0), handler('s', 50, 100)];
const LEFT_AND_RIGHT = [handler('w', 0, 50), handler('e', 100, 50)];
const ALL = [
    handler('nw', 0, 0),
    handler('n', 50, 0),
    handler('ne', 100, 0),
    handler('w', 0, 50),
    handler('e', 100, 50),
    handler('sw', 0, 100),
    handler('s', 50, 100),
    handler('se', 100, 100)
];

/** Only what the user sizes has handles. */
export function getResizeHandlers(autoSize: AutoSize): ResizeHandler[] | undefined {
    return { none: ALL, width: TOP_AND_BOTTOM, height: LEFT_AND_RIGHT, both: undefined }[autoSize];
}
