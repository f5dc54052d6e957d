/*
 * Shows a picture inside a button and, while zoomed, once more in a modal dialog that exists only
 * for that time.
 */
import { type MouseEvent, useEffect, useRef, useState } from 'react';

/** A picture that a click shows at its natural size, until the next one. */
export function ZoomablePicture({ address, name }: { address: string; name: string }) {
    const [isZoomed, setZoomed] = useState(false);
    const layer = useRef<HTMLDialogElement>(null);
    // `showModal` needs the dialog in the document, so it waits for the render that adds it.
    // Closing by Escape also resets the state, or the next click would not open it.
    useEffect(() => {
        if (isZoomed) layer.current?.showModal();
    }, [isZoomed]);
    const toggle = (event: MouseEvent) => {
        // Keeps the click from also reaching handlers of the elements around the picture.
        event.stopPropagation();
        setZoomed(!isZoomed);
    };
    return (
        <>
            <button type="button" className="wizard-zoom" title="Show it in full size" onClick={toggle}>
                <img src={address} alt={name} />
            </button>
            {isZoomed && (
                <dialog ref={layer} className="wizard-zoomed" aria-label={name} onClick={toggle} onClose={() => setZoomed(false)}>
                    <img src={address} alt={name} />
                </dialog>
            )}
        </>
    );
}
