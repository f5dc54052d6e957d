import { type RefObject, useEffect } from 'react';
import type { ConnectionState } from '../../../instrument/common/connection-state.ts';

/**
 * Lets the user go on by keyboard when an instrument comes to the front, gets, loses or doesn't get its connection, or shows
 * another page: in the command line or, without a connection, at the button that makes one. These have the attribute
 * `data-first-focus`.
 */
export function useFirstFocus(view: RefObject<HTMLElement | null>, isActive: boolean, connection: ConnectionState, pageId: string | undefined): void {
    useEffect(() => {
        if (!isActive) return;
        // After the press that has brought the instrument to the front, which leaves the focus on the tab.
        const frame = requestAnimationFrame(() => isFocusFree() && findFirst(view.current)?.focus());
        return () => cancelAnimationFrame(frame);
    }, [isActive, connection, pageId]);
}

/** Whoever works somewhere by keyboard stays there. */
const isFocusFree = (): boolean => !document.querySelector(':focus-visible');

const findFirst = (view: HTMLElement | null): HTMLElement | undefined =>
    [...(view?.querySelectorAll<HTMLElement>('[data-first-focus]:enabled') ?? [])].findLast(({ offsetParent }) => offsetParent !== null);
