import { useLayoutEffect, useReducer, useRef } from 'react';

/*
 * The page answers nothing while it draws. What comes in great numbers, such as the copies of a thousand components, comes in pieces,
 * between which the user can go on.
 */

/** More than that comes in pieces, and this is the first: much else may have been done in the same turn. */
export const FIRST_PIECE = 100;
/** Each further piece is as large as can be drawn in this time, in milliseconds, as far as the one before tells. */
const TURN = 50;
/** After each piece the browser may paint all that is there. So of very many more come at once. */
const MOST_PIECES = 20;

/** Lists of components of which some are still missing. */
const incomplete = new Set<object>();

interface Options<T> {
    /** These come first. */
    isFirst?(object: T): boolean;
    /** Given for lines: they come with the components at their ends, and whatever isn't ready then when all components are there. */
    isReady?(object: T): boolean;
}

interface Progress<T> {
    drawn: ReadonlySet<T>;
    isUnderWay: boolean;
    /** Of the next piece. */
    size: number;
}

/** Answers what is to be drawn of the objects now. The view is drawn again until that is all of them. */
export function useInPieces<T extends object>(objects: readonly T[], options: Options<T>): readonly T[] {
    const progress = useRef<Progress<T>>({ drawn: new Set(), isUnderWay: false, size: FIRST_PIECE });
    const [, drawMore] = useReducer((count: number) => count + 1, 0);
    const start = performance.now();
    const missing = objects.filter(object => !progress.current.drawn.has(object));
    const piece = new Set(choosePiece(objects, missing, progress.current, options));
    const isUnderWay = piece.size < missing.length;
    const shown = isUnderWay ? objects.filter(object => progress.current.drawn.has(object) || piece.has(object)) : objects;
    useLayoutEffect(() => {
        const { size } = progress.current;
        const inTurn = piece.size > 0 ? (piece.size * TURN) / (performance.now() - start) : size;
        progress.current = { drawn: new Set(shown), isUnderWay, size: isUnderWay ? Math.max(inTurn, objects.length / MOST_PIECES) : FIRST_PIECE };
        if (!isUnderWay) return undefined;
        if (!options.isReady) incomplete.add(progress);
        const stop = afterInput(drawMore);
        return () => {
            stop();
            incomplete.delete(progress);
        };
    });
    return shown;
}

function choosePiece<T extends object>(objects: readonly T[], missing: readonly T[], { isUnderWay, size }: Progress<T>, { isFirst, isReady }: Options<T>): readonly T[] {
    const isWaiting = isReady !== undefined && incomplete.size > 0;
    if (missing.length <= size && !isWaiting) return missing;
    // What comes to others was made in this same turn, and that took its time.
    const isLater = !isUnderWay && (isReady !== undefined || missing.length < objects.length);
    const ready = isWaiting ? missing.filter(isReady) : isLater ? [] : missing;
    return isFirst ? take(ready, size, isFirst) : ready.slice(0, size);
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
