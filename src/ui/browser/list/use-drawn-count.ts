import { useEffect, useState } from 'react';

/** So many are drawn at a time, and more the more there are: a thousand would hold the window for half a second. */
const PIECE = 40;

/** How many of the items of a list are drawn. The first ones are there at once; of a long list the others come in pieces. */
export function useDrawnCount(count: number): number {
    const [drawn, setDrawn] = useState(PIECE);
    const isComplete = drawn >= count;
    // A list that has been long before comes in pieces again.
    const most = count + PIECE;
    useEffect(() => {
        if (drawn > most) setDrawn(most);
    }, [drawn, most]);
    useEffect(() => {
        if (isComplete) return undefined;
        const timer = setTimeout(() => setDrawn(drawn + Math.max(PIECE, drawn >> 3)));
        return () => clearTimeout(timer);
    }, [drawn, isComplete]);
    return Math.min(drawn, count);
}
