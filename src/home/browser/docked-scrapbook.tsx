/*
 * Shows the scrapbook beside the window's tabs while it is docked: one reaction, begun at load,
 * sets or clears what the frame draws there.
 */
import { reaction } from 'mobx';
import { isScrapbookDocked, ScrapbookPanel } from '../../scrapbook/browser/register.tsx';
import { showBeside } from './frame.tsx';
import { WindowSide } from './window-side.tsx';

const dockedScrapbook = (
    <WindowSide title="Scrapbook" icon="svg:project-editor-scrapbook">
        <ScrapbookPanel />
    </WindowSide>
);

// Undocked, the value is false, which React draws as nothing.
reaction(isScrapbookDocked, isDocked => showBeside(isDocked && dockedScrapbook), { fireImmediately: true });
