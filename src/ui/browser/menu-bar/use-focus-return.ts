/*
 * Holds the last focused element outside the bar and its menus, so that moving within them never
 * overwrites it.
 */
import { useRef } from 'react';

/** Remembers what had the focus before the bar took it. */
export function useFocusReturn(bar: { current: HTMLElement | null }) {
    const element = useRef<HTMLElement>(null);
    return {
        keep: () => {
            const active = document.activeElement as HTMLElement | null;
            if (active && !bar.current!.contains(active) && !active.closest('.menu')) element.current = active;
        },
        previous: () => element.current,
        giveBack: () => {
            const active = document.activeElement as HTMLElement | null;
            // With nothing remembered, or an element that has left the page, the focus is just
            // dropped from where it is.
            if (!element.current?.isConnected || element.current === document.body) active?.blur();
            else if (active !== element.current) element.current.focus({ preventScroll: true });
        }
    };
}
