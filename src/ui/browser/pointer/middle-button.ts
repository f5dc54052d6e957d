/*
 * On Linux the middle button pastes the selected text when it is let go: into the field that has the focus, even if the pointer is on
 * something else, such as a tab that it closes. Here it pastes only where the user has pressed it. (Tests of what imports this run
 * without a page.)
 */
const MIDDLE = 1;
const FIELDS = 'input, textarea, [contenteditable]:not([contenteditable=false])';

globalThis.addEventListener?.(
    'mouseup',
    event => {
        if (event.button === MIDDLE && !(event.target as Partial<Element> | null)?.closest?.(FIELDS)) event.preventDefault();
    },
    true
);
