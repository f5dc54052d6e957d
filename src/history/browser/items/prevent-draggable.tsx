import type { PointerEvent, ReactNode } from 'react';

interface PreventDraggableProps {
    tag?: 'div' | 'span' | 'pre';
    className?: string;
    children?: ReactNode;
}

/** Text to select or controls to use inside something draggable, which stays in place while they are pressed. */
export function PreventDraggable({ tag: Tag = 'div', className, children }: PreventDraggableProps) {
    return (
        <Tag className={className} onPointerDown={holdDraggable}>
            {children}
        </Tag>
    );
}

function holdDraggable({ currentTarget }: PointerEvent): void {
    const draggable = currentTarget.closest<HTMLElement>('[draggable="true"]');
    if (!draggable) return;
    draggable.draggable = false;
    const release = new AbortController();
    const letGo = () => {
        draggable.draggable = true;
        release.abort();
    };
    // The button may be let go anywhere.
    for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, letGo, { capture: true, signal: release.signal });
}
