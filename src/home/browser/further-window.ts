import { isApplicationWindow, isFurtherWindow, windowId } from '../../platform/browser/messages/window-address.ts';
import { isFlag, isText, OF_THIS_WINDOW, readViewState, writeViewState } from '../../ui/browser/view-state.ts';

/** It stays what it is when its page is loaded again. */
const FURTHER_KEY = `${OF_THIS_WINDOW}is-further`;

/** Tabs of the user's own browser that have closed. A busy application may notice that only after the next one has opened. */
const CLOSED_KEY = 'home/closed-windows';
const readClosed = () => readViewState(CLOSED_KEY, (value): value is string[] => Array.isArray(value) && value.every(isText), []);

/** Whether another window was there when this one was opened: it has tabs of its own. */
export const isFurther = readViewState(FURTHER_KEY, isFlag, isApplicationWindow ? isFurtherWindow : isAnotherOpen());
writeViewState(FURTHER_KEY, isFurther);
if (!isApplicationWindow) addEventListener('pagehide', () => writeViewState(CLOSED_KEY, [...readClosed(), windowId]));

function isAnotherOpen(): boolean {
    const known = globalThis.brivonStart?.openWindows ?? [];
    const closed = readClosed().filter(id => known.includes(id));
    writeViewState(CLOSED_KEY, closed.length > 0 ? closed : undefined);
    return known.some(id => !closed.includes(id));
}
