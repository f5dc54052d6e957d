export type DropPosition = 'before' | 'after' | 'inside';

/** Where something dragged goes: before or after a row, or into it. Without a row it goes into a list that has none. */
export interface DropPlace {
    index: number | undefined;
    position: DropPosition;
}

export interface DropSituation {
    count: number;
    /** The row that holds this one, -1 for none. */
    parentAt: (index: number) => number;
    /** The row under the pointer. */
    row: number;
    isUpperHalf: boolean;
    /** How far the pointer is to the right of the row's label. */
    x: number;
    /** By how much labels stand further right at each level. */
    indent: number;
    canDrop: (place: DropPlace) => boolean;
}

/** So far to the right of a label the pointer asks for a place inside its row. */
export const INSIDE_DISTANCE = 25;

/**
 * The place that the pointer asks for, or nothing when nothing may go there. In the lower half of the last row of a
 * branch, the further left the pointer is, the further out the place: after the branch, or after the one around it.
 */
export function findDropPlace({ count, parentAt, row, isUpperHalf, x, indent, canDrop }: DropSituation): DropPlace | undefined {
    const ifAllowed = (place: DropPlace) => (canDrop(place) ? place : undefined);
    if (isUpperHalf) return ifAllowed({ index: row, position: 'before' });

    const next = row + 1 < count ? row + 1 : undefined;
    const nextParent = next === undefined ? undefined : parentAt(next);
    if (nextParent === row) return ifAllowed({ index: next!, position: 'before' });
    if (x > INSIDE_DISTANCE && canDrop({ index: row, position: 'inside' })) return { index: row, position: 'inside' };

    let found: number | undefined;
    for (let at = row, label = 0; ; at = parentAt(at), label -= indent) {
        if (canDrop({ index: at, position: 'after' })) {
            found = at;
            if (x > label) break;
        }
        if (parentAt(at) === -1 || parentAt(at) === nextParent) break;
    }
    if (found === undefined) return undefined;
    return next !== undefined && parentAt(found) === nextParent ? ifAllowed({ index: next, position: 'before' }) : { index: found, position: 'after' };
}
