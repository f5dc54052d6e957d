import { type FocusEvent, useEffect, useRef } from 'react';

const isInside = (event: FocusEvent): boolean => {
    const next = event.relatedTarget as Element | null;
    // Menus and pickers of the row stand at the end of the page.
    return next !== null && (event.currentTarget.contains(next) || next.closest('.floating') !== null);
};

/**
 * For an element that holds an editor: one call when the focus comes into it and one when it has left, however many
 * fields, buttons and menus it passes meanwhile. What goes away with the focus has left too. So whatever is begun with
 * the first call, such as one step of an undo history, ends with the second.
 */
export function useFocusNotice(onFocus: (() => void) | undefined, onBlur: (() => void) | undefined) {
    const notice = useRef<{ onBlur?: (() => void) | undefined; hasFocus: boolean }>({ hasFocus: false }).current;
    notice.onBlur = onBlur;
    const change = (hasFocus: boolean) => {
        if (notice.hasFocus === hasFocus) return;
        notice.hasFocus = hasFocus;
        if (hasFocus) onFocus?.();
        else notice.onBlur?.();
    };
    useEffect(() => () => change(false), []);
    return { onFocus: () => change(true), onBlur: (event: FocusEvent) => isInside(event) || change(false) };
}
