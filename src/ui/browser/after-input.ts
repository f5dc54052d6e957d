import { useEffect, useState } from 'react';

/** The user comes first, but not every picture does: each takes as long as all that is there. */
export function afterInput(work: () => void): () => void {
    let isWanted = true;
    const run = () => void (isWanted && work());
    if ('scheduler' in globalThis) void scheduler.postTask(run, { priority: 'user-blocking' });
    else setTimeout(run);
    return () => void (isWanted = false);
}

/** Answers a value as it was before this turn, and then draws the view again: for what is seen of a change that has taken its time. */
export function useTurnLater<T>(value: T, first: T): T {
    const [later, setLater] = useState(first);
    useEffect(() => afterInput(() => setLater(value)), [value]);
    return later;
}
