/**
 * The browser tells of a copy or a paste where the text selection is. In a table whose cells are selected as ranges there is none, and the
 * next table would hear of it: the one that has the focus shall. Answers how to end that.
 */
export function takeClipboardEvents(element: HTMLElement): () => void {
    const pass = (event: ClipboardEvent) => {
        if (!element.contains(document.activeElement) || element.contains(event.target as Node)) return;
        event.stopImmediatePropagation();
        event.preventDefault();
        element.dispatchEvent(new ClipboardEvent(event.type, { clipboardData: event.clipboardData }));
    };
    addEventListener('copy', pass, true);
    addEventListener('paste', pass, true);
    return () => {
        removeEventListener('copy', pass, true);
        removeEventListener('paste', pass, true);
    };
}
