import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { classNames } from '../class-names.ts';
import { focusFirst, returnFocus } from './modality.ts';
import { Floating } from './floating.tsx';
import type { Placement } from './place.ts';
import { useOutsideInput } from './use-outside-input.ts';
import './dropdown.css';

export interface DropdownProps {
    /** What it belongs to: a button, or a field with one. */
    anchor: RefObject<HTMLElement | null>;
    placement?: Placement;
    onClose: () => void;
    /** In place of closing. */
    onEscape?: () => void;
    /** Given: Enter does this, in whatever field it is pressed. */
    onEnter?: () => void;
    /** The press that closes it does nothing else. */
    keepsPress?: boolean;
    /** The name that assistive technology reads. */
    label: string;
    className?: string;
    children: ReactNode;
}

/** A box of fields that drops down from its anchor, such as a picker. Escape and a press elsewhere close it; the focus returns. */
export function Dropdown({ anchor, placement = 'below-end', onClose, onEscape = onClose, onEnter, keepsPress, label, className, children }: DropdownProps) {
    const box = useRef<HTMLDivElement>(null);
    // While it still stands in the page, so that whoever follows the focus hears where it goes.
    useLayoutEffect(() => {
        const element = box.current!;
        // The button beside a field has given the focus away: it returns to the field.
        if (!anchor.current!.contains(document.activeElement)) anchor.current!.querySelector('input')?.focus({ preventScroll: true });
        const giveBack = returnFocus(element);
        focusFirst(element, element);
        return () => {
            giveBack();
            if (element.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
        };
    }, []);
    useOutsideInput(box, {
        onPress: event => {
            if (anchor.current?.contains(event.target as Node)) return;
            if (keepsPress) stopPress(event);
            onClose();
        },
        keys: { Escape: onEscape, Enter: onEnter }
    });
    return (
        <Floating anchor={() => anchor.current!.getBoundingClientRect()} placement={placement} gap={2}>
            <div ref={box} role="dialog" aria-label={label} tabIndex={-1} className={classNames('dropdown', className)}>
                {children}
            </div>
        </Floating>
    );
}

/** Keeps a press from all others, with the click that comes of it. */
function stopPress(event: Event): void {
    const stop = (event: Event) => {
        event.preventDefault();
        event.stopPropagation();
    };
    stop(event);
    const types = ['mousedown', 'mouseup', 'click'];
    for (const type of types) addEventListener(type, stop, true);
    // The click follows at once, if there is one.
    const release = () => setTimeout(() => types.forEach(type => removeEventListener(type, stop, true)));
    addEventListener('pointerup', release, { capture: true, once: true });
}
