import { useEffect, useRef, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { returnFocus } from './modality.ts';
import { Floating } from './floating.tsx';
import { useOutsideInput } from './use-outside-input.ts';

function Popup({ target, onClose, children }: { target: Element; onClose: () => void; children: ReactNode }) {
    const box = useRef<HTMLDivElement>(null);
    useEffect(() => returnFocus(box.current!), []);
    // What lies below the popup stays open, and a drag or a drawing there doesn't begin with the press that closes it.
    const close = (event: Event) => {
        event.stopPropagation();
        onClose();
    };
    useOutsideInput(box, { onPress: close, keys: { Escape: onClose } });
    return (
        <Floating anchor={() => target.getBoundingClientRect()} placement="above-center" gap={6}>
            <div ref={box} tabIndex={0} className="popup">
                {children}
            </div>
        </Floating>
    );
}

/** Shows content above an element until the user presses anywhere else, which only closes it, or `dispose` is called. */
export function showPopup(target: Element, content: ReactNode): { dispose: () => void } {
    const root = createRoot(document.createElement('div'));
    const dispose = () => root.render(null);
    root.render(
        <Popup target={target} onClose={dispose}>
            {content}
        </Popup>
    );
    return { dispose };
}
