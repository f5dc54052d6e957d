/*
 * A browser asks whether something can be dropped here when the pointer comes in, and again with each move after it. Who lets go
 * before the next move is refused when only the second question has an answer. So the first one is asked as the second, and
 * whoever takes drops listens to "dragover" alone. (Tests of what imports this run without a page.)
 */
globalThis.addEventListener?.(
    'dragenter',
    event => {
        if (!event.target?.dispatchEvent(new DragEvent('dragover', event))) event.preventDefault();
    },
    true
);
