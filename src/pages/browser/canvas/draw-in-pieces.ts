import { useContext, useEffect, useLayoutEffect, useReducer, useRef } from 'react';
import { indexAround } from '../../../project/common/model/guarded-changes.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isStanding } from '../../../project/common/undo/refusals.ts';
import { afterInput } from '../../../ui/browser/after-input.ts';
import { type Drawing, DrawingContext } from './drawing.ts';

/*
 * The page answers nothing while it draws. What comes in great numbers, such as the copies of a thousand components, comes in pieces,
 * between which the user can go on. What is deleted in such numbers goes in the next turn: the one in which that was done has been long
 * enough. And in yet another one the views let go of what they have observed, because React isn't made to draw at once.
 */

/** More than that comes in pieces, and this is the first: much else may have been done in the same turn. */
export const FIRST_PIECE = 100;
/** Each further piece is as large as can be drawn in this time, in milliseconds, as far as the one before tells. */
const TURN = 50;
/** After each piece the browser may paint all that is there. So of very many more come at once. */
const MOST_PIECES = 20;

interface Options<T> {
    /** These come first. */
    isFirst?(object: T): boolean;
    /** Given for lines: they come with the components at their ends, and whatever isn't ready then when all components are there. */
    isReady?(object: T): boolean;
}

interface Progress<T> {
    /** In their order. */
    drawn: ReadonlySet<T>;
    isUnderWay: boolean;
    /** Of the next piece. */
    size: number;
    /** The turn in which many were deleted. */
    deletedIn?: number;
}

/** Answers what is to be drawn of the objects now. The view is drawn again until that is all of them. */
export function useInPieces<T extends QelObject>(objects: readonly T[], options: Options<T>): readonly T[] {
    const drawing = useContext(DrawingContext);
    const progress = useRef<Progress<T>>({ drawn: new Set(), isUnderWay: false, size: FIRST_PIECE });
    const [turn, drawMore] = useReducer((count: number) => count + 1, 0);
    const start = performance.now();
    const { drawn, size, deletedIn = turn } = progress.current;
    const missing = objects.filter(object => !drawn.has(object));
    const isForLater = deletedIn === turn && areManyDeleted(objects, missing, drawn);
    const piece = new Set(isForLater ? [] : choosePiece(objects, missing, progress.current, drawing, options));
    const isUnderWay = piece.size < missing.length;
    const shown = isForLater ? [...drawn] : isUnderWay ? objects.filter(object => drawn.has(object) || piece.has(object)) : objects;
    useLayoutEffect(() => {
        if (isForLater) {
            progress.current.deletedIn = turn;
            return afterInput(drawMore);
        }
        const made: Progress<T> = { drawn: new Set(shown), isUnderWay, size: isUnderWay ? size : FIRST_PIECE };
        progress.current = made;
        drawing.note(progress, { shown: shown.length, all: objects.length, areLines: options.isReady !== undefined });
        if (!isUnderWay) return undefined;
        // What has been drawn is measured before that.
        queueMicrotask(() => {
            const inTurn = piece.size > 0 ? (piece.size * TURN) / (performance.now() - start) : size;
            made.size = Math.max(inTurn, objects.length / MOST_PIECES);
        });
        return afterInput(drawMore);
    });
    useEffect(() => () => drawing.forget(progress), [drawing]);
    return shown;
}

/** What only stands elsewhere now goes at once: it is drawn there. */
function areManyDeleted<T extends QelObject>(objects: readonly T[], missing: readonly T[], drawn: ReadonlySet<T>): boolean {
    if (drawn.size - (objects.length - missing.length) <= FIRST_PIECE) return false;
    const left = new Set(objects);
    return [...drawn].every(object => left.has(object) || !isStanding(object));
}

/** Where what was deleted stands doesn't matter any more: it goes in a moment. Who asks hears when it comes back. */
export function isDeleted(object: QelObject): boolean {
    const index = indexAround(object);
    return index !== undefined && !index.holds(object) && index.get(object.objID) !== object;
}

function choosePiece<T extends object>(
    objects: readonly T[],
    missing: readonly T[],
    { isUnderWay, size }: Progress<T>,
    { lacksComponents }: Drawing,
    { isFirst, isReady }: Options<T>
): readonly T[] {
    const isWaiting = isReady !== undefined && lacksComponents;
    if (missing.length <= size && !isWaiting) return missing;
    // What comes to others was made in this same turn, and that took its time.
    const isLater = !isUnderWay && (isReady !== undefined || missing.length < objects.length);
    const ready = isWaiting ? missing.filter(isReady) : isLater ? [] : missing;
    return isFirst ? take(ready, size, isFirst) : ready.slice(0, size);
}

/** So many objects, the first ones before the others. */
function take<T>(objects: readonly T[], count: number, isFirst: (object: T) => boolean): readonly T[] {
    const [first, others]: [T[], T[]] = [[], []];
    for (const object of objects) {
        if (first.length >= count) break;
        (isFirst(object) ? first : others).push(object);
    }
    return [...first, ...others].slice(0, count);
}
