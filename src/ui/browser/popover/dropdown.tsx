import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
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
    /** The name that assistive technology reads. */
    label: string;
    className?: string;
    children: ReactNode;
}

/** A box of fields that drops down from its anchor, such as a picker. Escape and a press elsewhere close it; the focus returns. */
export function Dropdown({ anchor, placement = 'below-end', onClose, onEscape = onClose, label, className, children }: DropdownProps) {
    const box = useRef<HTMLDivElement>(null);
    const handlers = useRef({ onClose, onEscape });
    handlers.current = { onClose, onEscape };
    useEffect(() => {
        const giveBack = returnFocus(box.current!);
        focusFirst(box.current!, box.current);
        return giveBack;
    }, []);
    useEffect(() => {
        const onPress = ({ target }: Event) => {
            if (!box.current!.contains(target as Node) && !anchor.current?.contains(target as Node)) handlers.current.onClose();
        };
        const onKeyDown = (event: KeyboardEvent) => {
            if (event.key !== 'Escape') return;
            event.preventDefault();
            event.stopPropagation();
            handlers.current.onEscape();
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
