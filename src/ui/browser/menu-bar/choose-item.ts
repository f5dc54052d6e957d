/*
 * Turns a chosen menu item into one effect, the first that fits: editing the focused text field,
 * copying selected text, a command of this window, or one of the application. An item with both
 * `edit` and `action` therefore reaches its action only when no text takes it.
 */
import type { ApplicationCommand, MenuItem } from '../../../platform/common/windows/menu.ts';
import { HOME_WINDOW_URL } from '../../../platform/common/windows/windows-service.ts';
import { openWindow, windows } from '../../../platform/browser/windows/current-window.ts';
import { isApplicationWindow } from '../../../platform/browser/messages/window-address.ts';
import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { isTextField } from '../text-field.ts';
import { editText, isTextSelected } from './edit-text.ts';

/** Carries out an item of the menu. Text that is being edited or is selected comes first. */
export function chooseItem({ edit, action }: MenuItem): void {
    if (edit && isTextField(document.activeElement)) editText(edit);
    else if (edit === 'Copy' && isTextSelected()) document.execCommand('copy');
    else if (action && 'window' in action) runWindowCommand(action);
    else if (action) void runInApplication(action.application);
}

/**
 * Outside the application's window, full screen and new windows are done by means of the page
 * itself; other commands go to `windows.runCommand`, whose failures are shown in a message.
 */
async function runInApplication(command: ApplicationCommand) {
    if (!isApplicationWindow && command === 'toggle-full-screen') {
        await (document.fullscreenElement ? document.exitFullscreen() : document.documentElement.requestFullscreen());
        return;
    }
    if (!isApplicationWindow && command === 'new-window') return openWindow({ url: HOME_WINDOW_URL });
    try {
        await windows.runCommand(command);
    } catch (reason) {
        // The window may be gone by the time of the answer.
        if ((reason as { code?: string }).code === 'closed') return;
        // Loaded only once there is a failure to show.
        const { error } = await import('../dialog/message-box.tsx');
        await error((reason as Error).message);
    }
}
