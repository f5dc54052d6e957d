import { openWindow, windows } from '../../platform/browser/windows/current-window.ts';
import { shownInWindow } from '../../platform/browser/messages/window-address.ts';
import { HOME_WINDOW_URL, type WindowParams } from '../../platform/common/windows/windows-service.ts';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';

/** "default": where the instrument is open already, else in a tab of this window. */
export type EditorTarget = 'default' | 'tab' | 'window';

interface Instrument {
    readonly id: string;
}

/** Names the window that shows this instrument alone. */
export const getEditorWindowArgs = ({ id }: Instrument): WindowParams => ({ url: `${HOME_WINDOW_URL}?${id}` });

/** Shows the instrument in one place: its window closes when it moves into a tab, and the tab when it moves out. */
export async function openEditor(instrument: Instrument, target: EditorTarget): Promise<void> {
    const ownWindow = getEditorWindowArgs(instrument);
    const tabs = getTabs();
    const tab = tabs.findTab(instrument.id);
    if (target === 'window') {
        // The tab may refuse, because of what isn't saved in it.
        if (!tab || (await tabs.closeTab(tab))) await openWindow(ownWindow);
        return;
    }
    // Its own window shows it in a tab too, which the user may have closed.
    const isInOwnWindow = shownInWindow === instrument.id;
    if (target === 'default' && !isInOwnWindow && (await windows.focusWindow(ownWindow))) return;
    // The window may refuse in the same way.
    if (tab || isInOwnWindow || (await windows.closeWindow(ownWindow))) tabs.openTabById(instrument.id, true);
}
