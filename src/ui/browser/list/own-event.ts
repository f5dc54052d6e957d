import type { MouseEvent } from 'react';

/** A handler that keeps its event to itself: no default action, and enclosing views do not see it. */
export const ownEvent = (handler: (event: MouseEvent) => void) => (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    handler(event);
};
