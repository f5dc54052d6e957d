/*
 * Builds the menus of all windows in one MobX autorun and gives them to the pages through a
 * mirror. Observable values that a run reads are tracked by MobX, while the settings announce
 * their changes to a subscriber and join in through an atom. Each run builds every menu anew, and
 * only a result that differs from the last one is passed on.
 */
import { autorun, createAtom, runInAction } from 'mobx';
import { buildMenu, type MenuContext } from '../../common/windows/build-menu.ts';
import { menuMirror, type MenuState } from '../../common/windows/menu-mirror.ts';
import { reservedKeybindings } from '../../common/windows/menu-keys.ts';
import type { SettingsState } from '../../common/settings/settings-service.ts';
import type { MirrorSource } from '../messages/mirrors.ts';
import type { Pages } from '../messages/pages.ts';
import type { WindowRecord } from './window-record.ts';
import type { WindowRegistry } from './window-registry.ts';

/** Undo of database changes; `canUndo` and `canRedo` are observable. */
export interface TransactionSteps {
    readonly canUndo: boolean;
    readonly canRedo: boolean;
    undo(): void;
    redo(): void;
}

export interface MenuSources {
    settings: Pick<MirrorSource<SettingsState>, 'state' | 'subscribe'>;
    transactions: TransactionSteps;
    isDev: boolean;
}

/** Keeps every window's menu in step with what the window shows, with the settings and with the other windows. */
export function followMenus(pages: Pages, registry: WindowRegistry, { settings, transactions, isDev }: MenuSources): () => void {
    const mirror = pages.mirror(menuMirror);
    const settingsAtom = createAtom('settings');
    const stopListening = settings.subscribe(() => runInAction(() => settingsAtom.reportChanged()));
    // Without a record there is neither a tab type nor a state. The menu made that way serves only
    // to find the reserved keys.
    const contextOf = (record?: WindowRecord): MenuContext => ({
        isMac: process.platform === 'darwin',
        isDev,
        activeTabType: record?.activeTabType,
        ...(record && { state: record.state }),
        hasOtherWindows: registry.hasSeveralWindows,
        recentFiles: settings.state.mru.map(({ filePath }) => filePath),
        isDarkTheme: settings.state.isDarkTheme,
        showComponentsPalette: settings.state.showComponentsPaletteInProjectEditor,
        transactions
    });
    let last = '';
    const stop = autorun(() => {
        // Ties this run to the atom. Without it, what the subscription reports would start no new
        // run.
        settingsAtom.reportObserved();
        const menus: MenuState = {
            byWindow: Object.fromEntries(registry.windows.map(record => [record.id, buildMenu(contextOf(record))])),
            reservedKeybindings: reservedKeybindings(buildMenu(contextOf()), process.platform === 'darwin')
        };
        // Compared as text, since each run makes new objects. The first run finds an empty text
        // and so passes its menus on.
        const text = JSON.stringify(menus);
        if (text !== last) mirror.change(menus);
        last = text;
    });
    return () => {
        stop();
        stopListening();
    };
}
