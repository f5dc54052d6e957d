const isWithin = (source: MessageEventSource | null, frame: Window): boolean => {
    for (let page = source as Window | null; page; page = page.parent === page ? null : page.parent) if (page === frame) return true;
    return false;
};

/** Tells of each message that a frame sends to this window, or a frame within it. What they hold isn't looked at: that would take the time. */
export function countMessages(frame: HTMLIFrameElement, isExpected: (event: MessageEvent) => boolean, onMessage: () => void): () => void {
    const hear = (event: MessageEvent) => void (!isExpected(event) && isWithin(event.source, frame.contentWindow!) && onMessage());
    addEventListener('message', hear);
    return () => removeEventListener('message', hear);
}
