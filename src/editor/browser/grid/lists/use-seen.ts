import { type RefObject, useLayoutEffect, useState } from 'react';

/** Whether an element that the browser lays out only near the view (`content-visibility: auto`) has been there. */
export function useSeen(element: RefObject<HTMLElement | null>, isSeenAtOnce: boolean): boolean {
    const [isSeen, setSeen] = useState(isSeenAtOnce);
    useLayoutEffect(() => {
        if (isSeen) return undefined;
        const { current } = element;
        const look = (event: Event) => setSeen(!(event as ContentVisibilityAutoStateChangeEvent).skipped);
        current!.addEventListener('contentvisibilityautostatechange', look);
        return () => current!.removeEventListener('contentvisibilityautostatechange', look);
    }, [element, isSeen]);
    return isSeen;
}
