import { isBrowserKey } from '../../../platform/common/windows/browser-keys.ts';
import type { ApplicationCommand, MenuItem, MenuModel } from '../../../platform/common/windows/menu.ts';
import { isPressed, itemsOf } from '../../../platform/common/windows/menu-keys.ts';
import { isMac } from '../keys-and-buttons.ts';
import { isTextField } from '../text-field.ts';
import { isTextSelected } from './edit-text.ts';

export interface MenuKeyboard {
    menus: () => MenuModel;
    /** False while a dialog has the window for itself: then only what the application does as a whole goes on. */
    isWindowFree: () => boolean;
    /** False for an item that would do nothing now. */
    isAvailable: (item: MenuItem) => boolean;
    /** What the browser around the page does itself, and with the same keys. */
    isLeftToBrowser: (command: ApplicationCommand) => boolean;
    choose: (item: MenuItem) => void;
}

/**
 * Makes the menu's keys work wherever the focus is, and keeps every key of the browser from acting by itself. Keys that a
 * view may want for itself (editing, zoom) reach the menu only when no view has taken them, and so do all keys that are
 * pressed in an element with the attribute `data-all-keys`.
 */
export function listenForMenuKeys(keyboard: MenuKeyboard): () => void {
    const findItem = (event: KeyboardEvent) => {
        for (const item of itemsOf(keyboard.menus())) if (item.keys && isPressed(item.keys, event, isMac())) return item;
        return undefined;
    };
    const choose = (item: MenuItem, event: KeyboardEvent) => {
        event.preventDefault();
        const isAllowed = keyboard.isWindowFree() || (item.action && 'application' in item.action);
        // The menu hears a little late what can be undone and redone, and whoever has nothing to undo does nothing.
        const isEnabled = !item.isDisabled || item.edit;
        if (isAllowed && isEnabled && keyboard.isAvailable(item) && !event.repeat) keyboard.choose(item);
    };
    const isLeftToBrowser = ({ action }: MenuItem) => action !== undefined && 'application' in action && keyboard.isLeftToBrowser(action.application);
    const mayBrowserAct = (event: KeyboardEvent) => isBrowserKey(event, isMac(), isTextField(document.activeElement));
    const first = (event: KeyboardEvent) => {
        if (event.isComposing || (event.target instanceof Element && event.target.matches('[data-all-keys]'))) return;
        const item = findItem(event);
        if (item && isLeftToBrowser(item)) return;
        if (item && !item.edit && !item.areKeysFree) {
            event.stopPropagation();
            choose(item, event);
        } else if (!isTextKey(item) && mayBrowserAct(event)) preventWhenStopped(event);
    };
    const last = (event: KeyboardEvent) => {
        if (event.defaultPrevented || event.isComposing) return;
        const item = findItem(event);
        if (isTextKey(item) || (item && isLeftToBrowser(item))) return;
        if (item) choose(item, event);
        else if (mayBrowserAct(event)) event.preventDefault();
    };
    /** Views still get the event, and may zoom their own content. */
    const wheel = (event: WheelEvent) => {
        if (event.ctrlKey && !keyboard.isLeftToBrowser('zoom-in')) event.preventDefault();
    };
    addEventListener('keydown', first, true);
    addEventListener('keydown', last);
    addEventListener('wheel', wheel, { capture: true, passive: false });
    return () => {
        removeEventListener('keydown', first, true);
        removeEventListener('keydown', last);
        removeEventListener('wheel', wheel, true);
    };
}

/** The browser's own editing does what the key says, or tells an element with the attribute `data-takes-paste` what was pasted there. */
const isTextKey = (item?: MenuItem) =>
    item?.edit !== undefined &&
    (isTextField(document.activeElement) ||
        (item.edit === 'Copy' && isTextSelected()) ||
        (item.edit === 'Paste' && Boolean(document.activeElement?.closest('[data-takes-paste]'))));

/** A view that ends the event's way has taken the key; the browser must not act on it as well. */
function preventWhenStopped(event: KeyboardEvent): void {
    for (const name of ['stopPropagation', 'stopImmediatePropagation'] as const) {
        event[name] = () => {
            event.preventDefault();
            Event.prototype[name].call(event);
        };
    }
}
