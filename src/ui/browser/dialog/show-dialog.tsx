import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { showFailure } from '../toast/tell-failure.ts';
import { FloatingPanel, type FloatingPanelOptions } from './floating-panel.ts';

export interface ShowDialogOptions {
    /** Becomes the id of the mounting element. */
    id?: string | undefined;
    /** Shows the view in a panel that can be moved and resized instead of as a modal dialog. */
    floatingPanel?: FloatingPanelOptions | undefined;
    /** The view could not be drawn. It is gone, and the user knows why. */
    onFailure?: ((error: unknown) => void) | undefined;
}

/** Calls back once the element has left the page, whoever took it away: by itself, or with all around it. */
function whenRemoved(element: HTMLElement, isInside: boolean, callback: () => void): void {
    const observer = new MutationObserver(() => {
        if (element.isConnected) return;
        observer.disconnect();
        callback();
    });
    observer.observe(document.body, { childList: true, subtree: isInside });
}

/**
 * Mounts a view, a modal `Dialog` unless a floating panel is asked for, and releases it when it has left the page.
 * A panel is closed through the returned panel, a modal dialog closes itself.
 */
export function showDialog(view: ReactNode, options: ShowDialogOptions = {}): [FloatingPanel | undefined, HTMLDivElement, Root] {
    const element = document.createElement('div');
    if (options.id) element.id = options.id;
    let panel: FloatingPanel | undefined;
    if (options.floatingPanel) {
        Object.assign(element.style, { position: 'absolute', width: '100%', height: '100%', display: 'flex' });
        panel = new FloatingPanel(options.floatingPanel, element);
    } else {
        document.body.append(element);
    }
    const onUncaughtError = (error: unknown) => {
        showFailure(error);
        if (panel) panel.close();
        else element.remove();
        options.onFailure?.(error);
    };
    const root = createRoot(element, { onUncaughtError });
    whenRemoved(element, options.floatingPanel?.owner !== undefined, () => {
        panel?.close();
        root.unmount();
    });
    // At once: the user may be typing the answer already.
    flushSync(() => root.render(view));
    panel?.focusContent();
    return [panel, element, root];
}
