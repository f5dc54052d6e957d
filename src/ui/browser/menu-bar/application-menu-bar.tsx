/*
 * Draws the menu bar of this window from the menus mirrored under its `windowId`, and binds its
 * keys while it is mounted. The drawn bar and the key listener share the same menus, the same test
 * for availability and `chooseItem`, so a click and a key lead to the same result.
 */
import { observer } from 'mobx-react-lite';
import { useLayoutEffect } from 'react';
import type { ApplicationCommand, MenuItem } from '../../../platform/common/windows/menu.ts';
import type { WindowCommandName } from '../../../platform/common/windows/window-commands.ts';
import { menuMirror } from '../../../platform/common/windows/menu-mirror.ts';
import { mirror } from '../../../platform/browser/messages/main-process.ts';
import { isApplicationWindow, windowId } from '../../../platform/browser/messages/window-address.ts';
import { isWindowCommandBound } from '../../../platform/browser/windows/window-commands.ts';
import { isWindowFree } from '../popover/modality.ts';
import { isTabKnown } from '../tabs/tab-registry.ts';
import { chooseItem } from './choose-item.ts';
import { MenuBar } from './menu-bar.tsx';
import { listenForMenuKeys } from './menu-keyboard.ts';
import { listenForTextMenu } from './text-menu.ts';

/** What a file is chosen for. */
const FOLLOWING_COMMANDS: Partial<Record<WindowCommandName, WindowCommandName>> = {
    'choose-project': 'open-project',
    'open-recent': 'open-project',
    'choose-debug-info': 'load-debug-info'
};

/** The user's own browser does these for its tabs. */
const BROWSER_COMMANDS: readonly ApplicationCommand[] = ['toggle-developer-tools', 'zoom-in', 'zoom-out', 'reset-zoom'];
/**
 * True only outside the application's own window; inside it these commands stay with the menu.
 */
const isLeftToBrowser = (command: ApplicationCommand) => !isApplicationWindow && BROWSER_COMMANDS.includes(command);

/**
 * A function, not a value: the key listener is set up once and reads the present menus with each
 * call. A window without an entry has an empty menu.
 */
const menus = () => mirror(menuMirror).byWindow[windowId] ?? [];

/**
 * An item without an action, such as one with only an `edit` role, is available. A window command
 * needs a handler bound to it, and `openTab` also needs its first argument to be a known tab. For
 * a command that only chooses a file, the one that follows counts: `open-recent` is available
 * while `open-project` is bound.
 */
function isAvailable({ action }: MenuItem): boolean {
    if (!action) return true;
    if ('application' in action) return !isLeftToBrowser(action.application);
    if (action.window === 'openTab' && !isTabKnown(String(action.args?.[0]))) return false;
    return isWindowCommandBound(FOLLOWING_COMMANDS[action.window] ?? action.window);
}

/** The menu of this window. While it is shown, its keys work everywhere in the window. */
export const ApplicationMenuBar = observer(() => {
    // The keys work as soon as the bar can be seen.
    useLayoutEffect(() => {
        const undo = [
            listenForMenuKeys({
                menus,
                isWindowFree,
                isAvailable,
                isLeftToBrowser,
                choose: chooseItem
            }),
            listenForTextMenu()
        ];
        return () => undo.forEach(undoOne => undoOne());
    }, []);
    return <MenuBar menus={menus()} isAvailable={isAvailable} onChoose={chooseItem} />;
});
