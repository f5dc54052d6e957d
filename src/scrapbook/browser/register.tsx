/*
 * Connects the scrapbook to the window: it hands the model to the toolbar button, answers the
 * window command and keeps a floating panel in step with the model. The model decides and the
 * panel follows, except that closing the panel hides the scrapbook in the model.
 */
import { reaction } from 'mobx';
import { createRoot } from 'react-dom/client';
import { provideScrapbookManager } from '../../editor/browser/frame/toolbar/scrapbook-button.tsx';
import { shownInWindow } from '../../platform/browser/messages/window-address.ts';
import { onWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import type { FloatingPanel, FloatingPanelOptions } from '../../ui/browser/dialog/floating-panel.ts';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { makeLazyComponent } from '../../ui/browser/lazy/make-lazy-component.tsx';
import './item-files.ts';
import { model } from './scrapbook-manager.ts';

/** The panel's content, whether it floats or stands beside the window's. */
export const ScrapbookPanel = makeLazyComponent(
    () => import('./manager-view.tsx'),
    ({ ScrapbookManagerDialog }) => <ScrapbookManagerDialog />
);

export const isScrapbookDocked = (): boolean => shownInWindow === undefined && model.isVisible && model.dockOption === 'dock';

const isFloating = () => model.isVisible && model.dockOption === 'float';

let panel: FloatingPanel | undefined;

function showPanel(): void {
    const headerLogo = document.createElement('span');
    createRoot(headerLogo).render(<Icon icon="svg:project-editor-scrapbook" size={18} className="scrapbook-logo" />);
    // The panel is forgotten first, so that the reaction to show(false) finds nothing left to
    // close. If the panel closes because the scrapbook was docked, isFloating is already false and
    // the model stays visible.
    const onclosed = () => {
        panel = undefined;
        if (isFloating()) model.show(false);
    };
    const options: FloatingPanelOptions = { id: 'scrapbook-manager-dialog', title: 'Scrapbook', width: 1280, height: 800, modeless: true, headerLogo, controls: ['maximize'], onclosed };
    [panel] = showDialog(<ScrapbookPanel />, { floatingPanel: options });
}

// A window of one instrument has no projects.
if (shownInWindow === undefined) {
    provideScrapbookManager(model);
    onWindowCommand('showScrapbookManager', () => model.toggle());
    // The saved state may already say visible and floating, so the first run must open the panel
    // without waiting for a change.
    reaction(
        isFloating,
        isFloating => {
            if (isFloating) showPanel();
            else panel?.close();
        },
        { fireImmediately: true }
    );
}
