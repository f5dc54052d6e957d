import { INITIAL_CONTENT_STATE, windowPageService, windowsService, type WindowContentState, type WindowParams } from '../../common/windows/windows-service.ts';
import { mainProcess } from '../messages/main-process.ts';
import { guardPage, mayClose, reloadAtOnce, reloadWindow, windowCloses } from './before-close.ts';
import { isApplicationWindow } from '../messages/window-address.ts';
import { onWindowCommand, runEarlyCommands } from './window-commands.ts';

/** The windows of the application, as the main process manages them. */
export const windows = mainProcess.client(windowsService);

/** Shows a further window: in the user's own browser that is another tab. */
export async function openWindow({ url }: WindowParams): Promise<void> {
    if (isApplicationWindow) return windows.openWindow({ url });
    const shown = url.split('?')[1];
    open(shown ? `/?show=${encodeURIComponent(shown)}` : '/', '_blank', 'noopener');
}

/** Shows a page of the web, or writes a mail, with what the user has for it. */
export async function openLink(url: string): Promise<void> {
    if (isApplicationWindow) return windows.openLink(url);
    open(url, '_blank', 'noopener');
}

let contentState = INITIAL_CONTENT_STATE;

/** Tells the menu what the active content can do. Fields that are left out return to their first values. */
export function windowSetState(state: Partial<WindowContentState>): void {
    contentState = { ...INITIAL_CONTENT_STATE, ...state };
    void windows.windowSetState(contentState);
}

/** Makes the page a proper part of its window. Called once, when the page starts. */
export function startWindow(): void {
    mainProcess.serve(windowPageService, { beforeClose: mayClose, closing: windowCloses, isResponding: () => true });
    guardPage(() => !isApplicationWindow && !contentState.modified);
    leaveNothingOpen();
    onWindowCommand('reload', reloadWindow);
    addEventListener('focus', () => void windows.focused());
    if (document.hasFocus()) void windows.focused();
    if (isApplicationWindow) watchPlace();
    keepInPlace();
}

/**
 * The browser keeps a page that was left, for who goes back to it. When all is done that is to be done as it goes, it lets go of what it holds
 * in the main process. So it can't go on, and is loaded anew.
 */
function leaveNothingOpen() {
    addEventListener('pagehide', ({ persisted }) => persisted && document.addEventListener('freeze', () => mainProcess.disconnect()));
    addEventListener('pageshow', ({ persisted }) => persisted && reloadAtOnce());
}

/** The last step of a page's start: what waits for the window is done now, such as opening a file of the command line. */
export function windowStarted(): void {
    runEarlyCommands();
    void windows.openCommandLineProject();
}

/** Moving a window raises no event, but the pointer or the focus comes back to the page afterwards. */
function watchPlace() {
    const place = () => [screenX, screenY, outerWidth, outerHeight].join();
    let last = place();
    const check = () => {
        if (place() === last) return;
        last = place();
        void windows.moved();
    };
    for (const type of ['resize', 'focus', 'blur']) addEventListener(type, check);
    document.documentElement.addEventListener('pointerenter', check);
    // It may have been moved while the page was loading.
    void windows.moved();
}

/** Links that lead out of the application open in the user's own browser; what is dropped doesn't replace the page. */
function keepInPlace() {
    const refuse = (event: DragEvent) => {
        const isText = !event.dataTransfer!.types.includes('Files');
        const isField = (event.target as Element).closest?.('input, textarea, [contenteditable]');
        if (event.defaultPrevented || (isText && isField)) return;
        event.preventDefault();
        event.dataTransfer!.dropEffect = 'none';
    };
    addEventListener('dragover', refuse);
    addEventListener('drop', refuse);
    const follow = (event: MouseEvent) => {
        const link = (event.target as Element).closest?.('a[href]');
        if (!(link instanceof HTMLAnchorElement) || event.defaultPrevented || link.hasAttribute('download')) return;
        if (link.origin === location.origin && link.getAttribute('href')!.startsWith('#')) return;
        event.preventDefault();
        if (/^(https?|mailto):$/.test(link.protocol) && link.origin !== location.origin) void openLink(link.href);
    };
    addEventListener('click', follow);
    // The right button only asks for a menu.
    addEventListener('auxclick', event => event.button === 1 && follow(event));
    navigation.addEventListener('navigate', event => {
        const { url } = event.destination;
        if (!event.cancelable || event.downloadRequest !== null || new URL(url).origin === location.origin) return;
        event.preventDefault();
        void openLink(url);
    });
}
