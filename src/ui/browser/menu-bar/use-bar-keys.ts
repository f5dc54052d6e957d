import { useLayoutEffect, useRef } from 'react';
import { isMac } from '../keys-and-buttons.ts';

interface BarKeys {
    isFree: () => boolean;
    isEntered: () => boolean;
    enter: () => void;
    leave: () => void;
    openByLetter: (letter: string) => boolean;
    stepMenu: (by: number) => void;
}

/** The keys that reach the bar from anywhere in the window. On a Mac, Alt is for writing. */
export function useBarKeys(keys: BarKeys) {
    const current = useRef(keys);
    current.current = keys;
    useLayoutEffect(() => {
        let isAltAlone = false;
        const first = (event: KeyboardEvent) => {
            isAltAlone = event.key === 'Alt' && !isMac() && !hasOtherModifier(event) && !event.repeat;
            if (current.current.isEntered()) press(event);
        };
        /** From outside the bar its keys lead to it only when no view has taken them: users give them to shortcuts. */
        const last = (event: KeyboardEvent) => !event.defaultPrevented && !current.current.isEntered() && press(event);
        const press = (event: KeyboardEvent) => {
            const { key, altKey } = event;
            if (!current.current.isFree() || hasOtherModifier(event)) return;
            const isTaken = key === 'F10' ? toggle() : altKey && key.length === 1 && !isMac() ? current.current.openByLetter(key.toLowerCase()) : moveBetweenMenus(key);
            if (!isTaken) return;
            event.preventDefault();
            event.stopImmediatePropagation();
        };
        const up = (event: KeyboardEvent) => {
            if (event.key !== 'Alt' || !isAltAlone || !current.current.isFree()) return;
            event.preventDefault();
            toggle();
        };
        const toggle = () => {
            if (current.current.isEntered()) current.current.leave();
            else current.current.enter();
            return true;
        };
        /** Inside a submenu, and on an item that has one, the arrow keys are the menu's own. */
        const moveBetweenMenus = (key: string) => {
            const by = { ArrowRight: 1, ArrowLeft: -1 }[key];
            const menus = document.querySelectorAll('.menu');
            if (!by || menus.length === 0 || !current.current.isEntered()) return false;
            const isInSubmenu = menus.length > 1;
            if (by > 0 ? document.activeElement?.getAttribute('aria-haspopup') : isInSubmenu) return false;
            current.current.stepMenu(by);
            return true;
        };
        const cancel = () => (isAltAlone = false);
        addEventListener('keydown', first, true);
        addEventListener('keydown', last);
        addEventListener('keyup', up, true);
        addEventListener('pointerdown', cancel, true);
        addEventListener('wheel', cancel, { capture: true, passive: true });
        // Alt may have been pressed to change to another window.
        addEventListener('blur', cancel);
        return () => {
            removeEventListener('keydown', first, true);
            removeEventListener('keydown', last);
            removeEventListener('keyup', up, true);
            removeEventListener('pointerdown', cancel, true);
            removeEventListener('wheel', cancel, true);
            removeEventListener('blur', cancel);
        };
    }, []);
}

const hasOtherModifier = ({ ctrlKey, metaKey, shiftKey }: KeyboardEvent) => ctrlKey || metaKey || shiftKey;
