import '../../ui/browser/theme/tokens.css';
import '../../ui/browser/theme/base.css';
import '../../ui/browser/settings/keep-view-state.ts';
import './features.ts';
import { autorun } from 'mobx';
import '../../platform/browser/database/connect.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { onBeforeClose, onClosing } from '../../platform/browser/windows/before-close.ts';
import { startWindow, windows, windowStarted } from '../../platform/browser/windows/current-window.ts';
import { onSimpleMessage } from '../../platform/browser/windows/simple-messages.ts';
import { isApplicationWindow, shownInWindow } from '../../platform/browser/messages/window-address.ts';
import { onWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { filesService } from '../../platform/common/files/files-service.ts';
import { HUNG_TAB_KEY } from '../../platform/common/settings/kept-view-state.ts';
import { HOME_WINDOW_URL } from '../../platform/common/windows/windows-service.ts';
import { showAboutBox } from '../../ui/browser/about/show-about-box.tsx';
import { confirmPromise } from '../../ui/browser/dialog/message-box.tsx';
import { ignoreStrayInput } from '../../ui/browser/dialog/stray-input.ts';
import { setFileSystem } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { handleDragAndDrop } from '../../ui/browser/file-drop/file-drop.ts';
import { bindFileCommands } from '../../ui/browser/menu-bar/file-commands.ts';
import { settingsController } from '../../ui/browser/settings/settings-controller.ts';
import { layoutModels } from '../../ui/browser/side-dock/layout-models.ts';
import { registeredTabKinds } from '../../ui/browser/tabs/tab-registry.ts';
import { Tabs } from '../../ui/browser/tabs/tabs.ts';
import { setTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { setDarkTheme } from '../../ui/browser/theme/theme.ts';
import * as toast from '../../ui/browser/toast/toast.tsx';
import { OF_THIS_WINDOW, readViewText, writeViewText } from '../../ui/browser/view-state.ts';
import { App } from './app.tsx';
import { showInFrame } from './frame.tsx';
import { isFurther } from './further-window.ts';
import { homeLayoutModels } from './home-tab/home-layout-models.ts';
import { homeTabStore } from './home-tab/home-tab-store.ts';
import { noticeDisconnection, showNotices } from './notices.tsx';

/** What the next start opens again. A further window begins with tabs of its own, which it leaves there only when it closes. */
const TABS_KEY = 'home/tabs';
const OWN_TABS_KEY = isFurther ? `${OF_THIS_WINDOW}tabs` : TABS_KEY;

autorun(() => setDarkTheme(settingsController.isDarkTheme));
ignoreStrayInput();
setFileSystem(mainProcess.client(filesService));
startWindow();
bindFileCommands();

const tabs = new Tabs(id => homeTabStore.select(id));
setTabs(tabs);
onBeforeClose(mayTabsClose);
onBeforeClose(() => {
    layoutModels.saveToLocalStorage();
    return true;
});
// A tab of the user's own browser goes without being asked.
if (!isApplicationWindow) for (const models of [layoutModels, homeLayoutModels]) addEventListener('pagehide', () => models.saveToLocalStorage());
onWindowCommand('show-next-tab', () => tabs.showNextTab());
onWindowCommand('show-previous-tab', () => tabs.showPreviousTab());
onWindowCommand('show-about-box', showAboutBox);

/** The tab with which the window stood still, if it did. */
const hungId = readViewText(HUNG_TAB_KEY);
// This one is always shown: the fault is that of its page.
if (hungId === 'home') homeTabStore.select('open');

/** The Home tab can be used before the others are back. */
let isInUse = false;
const noticeUse = ({ target }: Event) => (isInUse ||= (target as Element).closest('.app-header, .app-tab') !== null);
for (const type of ['pointerdown', 'keydown']) document.addEventListener(type, noticeUse, true);

showInFrame(<App tabs={tabs} />);
handleDragAndDrop(tabs);
noticeDisconnection();
showNotices();

await Promise.allSettled(registeredTabKinds().map(kind => kind.ready));
// A window whose instrument is gone is one like any other.
const showsOneTab = shownInWindow !== undefined && tabs.openTabById(shownInWindow, true) !== undefined;
if (!showsOneTab) {
    restoreTabs();
    tabs.follow(OWN_TABS_KEY);
    onClosing(() => tabs.keep(TABS_KEY));
    // A further one may have closed.
    if (!isFurther) addEventListener('focus', () => tabs.keep(TABS_KEY));
    onWindowCommand('home/show-section', ({ sectionId, itemId }) => tabs.navigateToTab(sectionId, itemId));
    onWindowCommand('openTab', id => void tabs.openTabById(id, true));
    onSimpleMessage('home/show-section', ({ sectionId, itemId }) => {
        void windows.focusWindow({ url: HOME_WINDOW_URL });
        tabs.navigateToTab(sectionId, itemId);
    });
}
// It is forgotten only when the tabs are kept with another one active: the application can end at any time.
writeViewText(HUNG_TAB_KEY, undefined);
// The menu depends on the active tab, from the first one on.
autorun(() => void windows.tabsChange(tabs.saved));
autorun(() => {
    const tab = tabs.activeTab;
    document.title = tab ? `${tab.modified ? '* ' : ''}${tab.titleStr} - Brivon` : 'Brivon';
});
windowStarted();

function restoreTabs(): void {
    const hung = tabs.restore(OWN_TABS_KEY, { hungId, isInUse });
    if (hung || isInUse) tabs.keep(OWN_TABS_KEY);
    if (!hung) return;
    toast.warn(`The window stood still while it showed "${hung.titleStr}", which now waits in the background. Choose its tab to try again, or close it.`, { autoClose: false });
}

/** A mistake in a tab must not keep its window open for good: the user decides. */
async function mayTabsClose(): Promise<boolean> {
    try {
        return await tabs.beforeAppClose();
    } catch (error) {
        console.error(error);
        return confirmPromise('Close the window all the same?', `One of its tabs can't be asked whether something is left to save: ${(error as Error).message}`);
    }
}
