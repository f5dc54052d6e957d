/** A rectangle of whole pixels. Both corners belong to it, so that a single pixel has x1 = x2. */
export interface Area {
    x1: number;
    y1: number;
    x2: number;
    y2: number;
}

export const widthOf = (area: Area) => area.x2 - area.x1 + 1;
export const heightOf = (area: Area) => area.y2 - area.y1 + 1;

export const isEmpty = (area: Area) => area.x2 < area.x1 || area.y2 < area.y1;

export const areaAt = (x: number, y: number, width: number, height: number): Area => ({ x1: x, y1: y, x2: x + width - 1, y2: y + height - 1 });

/** The common part; it may be empty. */
export const intersect = (a: Area, b: Area): Area => ({
    x1: Math.max(a.x1, b.x1),
    y1: Math.max(a.y1, b.y1),
    x2: Math.min(a.x2, b.x2),
    y2: Math.min(a.y2, b.y2)
});

export const join = (a: Area, b: Area): Area => ({
    x1: Math.min(a.x1, b.x1),
    y1: Math.min(a.y1, b.y1),
    x2: Math.max(a.x2, b.x2),
    y2: Math.max(a.y2, b.y2)
});

export const grow = (area: Area, x: number, y = x): Area => ({ x1: area.x1 - x, y1: area.y1 - y, x2: area.x2 + x, y2: area.y2 + y });

export const moved = (area: Area, x: number, y: number): Area => ({ x1: area.x1 + x, y1: area.y1 + y, x2: area.x2 + x, y2: area.y2 + y });

export const contains = (area: Area, x: number, y: number) => x >= area.x1 && x <= area.x2 && y >= area.y1 && y <= area.y2;

export const touch = (a: Area, b: Area) => a.x1 <= b.x2 && b.x1 <= a.x2 && a.y1 <= b.y2 && b.y1 <= a.y2;
