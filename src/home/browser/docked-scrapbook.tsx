import { reaction } from 'mobx';
import { shownInWindow } from '../../platform/browser/messages/window-address.ts';
import { isScrapbookDocked, ScrapbookPanel } from '../../scrapbook/browser/register.tsx';
import { showBeside } from './frame.tsx';
import { WindowSide } from './window-side.tsx';

if (shownInWindow === undefined)
    reaction(
        isScrapbookDocked,
        isDocked =>
            showBeside(
                isDocked && (
                    <WindowSide title="Scrapbook" icon="svg:project-editor-scrapbook">
                        <ScrapbookPanel />
                    </WindowSide>
                )
            ),
        { fireImmediately: true }
    );
