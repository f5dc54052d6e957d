import { useLayoutEffect, useReducer, useRef } from 'react';

/*
 * The page answers nothing while it draws. What comes in great numbers, such as the copies of a thousand components, comes in pieces,
 * between which the user can go on.
 */

/** More than that comes in pieces, and this is the first: much else may have been done in the same turn. */
export const FIRST_PIECE = 100;
const PIECE = 300;
/** A line takes a fraction of what a component does. */
const LINES_PIECE = 1000;
/** After each piece the browser may paint all that is there. So of very many more come at once. */
const MOST_PIECES = 8;

/** Lists of components of which some are still missing. */
const incomplete = new Set<object>();

interface Options<T> {
    /** These come first. */
    isFirst?(object: T): boolean;
    /** Given for lines: they come with the components at their ends, and whatever isn't ready then when all components are there. */
    isReady?(object: T): boolean;
}

/** Answers what is to be drawn of the objects now. The view is drawn again until that is all of them. */
export function useInPieces<T extends object>(objects: readonly T[], options: Options<T>): readonly T[] {
    const drawn = useRef<ReadonlySet<T>>(new Set());
    const isUnderWay = useRef(false);
    const [, drawMore] = useReducer((count: number) => count + 1, 0);
    const shown = addPiece(objects, drawn.current, isUnderWay.current, options);
    useLayoutEffect(() => {
        drawn.current = new Set(shown);
        isUnderWay.current = shown.length < objects.length;
        if (!isUnderWay.current) return undefined;
        if (!options.isReady) incomplete.add(drawn);
        const stop = afterInput(drawMore);
        return () => {
            stop();
            incomplete.delete(drawn);
        };
    });
    return shown;
}

function addPiece<T extends object>(objects: readonly T[], drawn: ReadonlySet<T>, isUnderWay: boolean, { isFirst, isReady }: Options<T>): readonly T[] {
    const missing = objects.filter(object => !drawn.has(object));
    const isWaiting = isReady !== undefined && incomplete.size > 0;
    const size = isUnderWay ? Math.max(isReady ? LINES_PIECE : PIECE, objects.length / MOST_PIECES) : FIRST_PIECE;
    if (missing.length <= size && !isWaiting) return objects;
    // What comes to others was made in this same turn, and that took its time.
    const isLater = !isUnderWay && (isReady !== undefined || drawn.size > 0);
    const ready = isWaiting ? missing.filter(isReady) : isLater ? [] : missing;
    const piece = new Set(isFirst ? take(ready, size, isFirst) : ready.slice(0, size));
    return objects.filter(object => drawn.has(object) || piece.has(object));
}

/** The user comes first, but not every picture does: each takes as long as all that is there. */
function afterInput(work: () => void): () => void {
    let isWanted = true;
    const run = () => void (isWanted && work());
    if ('scheduler' in globalThis) void scheduler.postTask(run, { priority: 'user-blocking' });
    else setTimeout(run);
    return () => void (isWanted = false);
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
