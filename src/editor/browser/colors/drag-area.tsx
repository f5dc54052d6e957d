import type { CSSProperties, PointerEvent, ReactNode } from 'react';
import { clamp } from '../../../base/common/numbers.ts';

interface Props {
    label: string;
    className: string;
    style?: CSSProperties;
    /** Parts of the width and height, from 0 to 1, at every move of a pressed pointer. */
    onPick: (x: number, y: number) => void;
    children: ReactNode;
}

/** An area in which a press, and what the pointer does until it is released, picks a place. */
export function DragArea({ label, className, style, onPick, children }: Props) {
    const pick = (event: PointerEvent<HTMLDivElement>) => {
        const { left, top, width, height } = event.currentTarget.getBoundingClientRect();
        onPick(clamp((event.clientX - left) / width, 0, 1), clamp((event.clientY - top) / height, 0, 1));
    };
    const onPointerDown = (event: PointerEvent<HTMLDivElement>) => {
        if (event.button !== 0) return;
        event.preventDefault();
        event.currentTarget.setPointerCapture(event.pointerId);
        pick(event);
    };
    const onPointerMove = (event: PointerEvent<HTMLDivElement>) => event.currentTarget.hasPointerCapture(event.pointerId) && pick(event);
    return (
        <div role="presentation" aria-label={label} className={className} style={style} onPointerDown={onPointerDown} onPointerMove={onPointerMove}>
            {children}
        </div>
    );
}
