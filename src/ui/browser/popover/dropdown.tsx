import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { classNames } from '../class-names.ts';
import { focusFirst, returnFocus } from '../dialog/modality.ts';
import { Floating } from './floating.tsx';
import type { Placement } from './place.ts';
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
    const handlers = useRef({ onClose, onEscape, onEnter });
    handlers.current = { onClose, onEscape, onEnter };
    // While it still stands in the page, so that whoever follows the focus hears where it goes.
    useLayoutEffect(() => {
        const element = box.current!;
        const giveBack = returnFocus(element);
        focusFirst(element, element);
        return () => {
            giveBack();
            if (element.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
        };
    }, []);
    useEffect(() => {
        const onPress = (event: Event) => {
            const target = event.target as Node;
            if (box.current!.contains(target) || anchor.current?.contains(target)) return;
            if (keepsPress) stopPress(event);
            handlers.current.onClose();
        };
        const onKeyDown = (event: KeyboardEvent) => {
            const act = { Escape: handlers.current.onEscape, Enter: handlers.current.onEnter }[event.key];
            if (!act) return;
            event.preventDefault();
            event.stopPropagation();
            act();
        };
        addEventListener('pointerdown', onPress, true);
        addEventListener('keydown', onKeyDown, true);
        return () => {
            removeEventListener('pointerdown', onPress, true);
            removeEventListener('keydown', onKeyDown, true);
        };
    }, []);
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
