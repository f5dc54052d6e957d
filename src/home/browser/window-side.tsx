/*
 * Draws a panel at the right edge of the window, with a thumb on its left border to drag. The
 * width is kept in a ViewState that the observer component reads, so a drag changes the state and
 * the panel follows.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { SplitterThumb } from '../../ui/browser/splitter/splitter.tsx';
import { isNumber, ViewState } from '../../ui/browser/view-state.ts';
import './window-side.css';

const width = new ViewState('home/side-width', isNumber, 412);

/**
 * In pixels. It wins over the upper limit of 60% because Math.max comes last: in a window 300 wide
 * a drag gives 240, not 180.
 */
const NARROWEST = 240;

/** Stands beside all that the window shows otherwise, its menu included. */
export const WindowSide = observer(function WindowSide({ title, icon, children }: { title: string; icon: string; children: ReactNode }) {
    return (
        <aside className="window-side splitter-horizontal" style={{ width: width.value }} aria-label={title}>
            <SplitterThumb
                horizontal
                resizeable
                style={{ left: 0, width: 4 }}
                percent={Math.round(100 - (100 * width.value) / innerWidth)}
                position={() => innerWidth - width.value}
                onMove={position => (width.value = Math.max(NARROWEST, Math.min(innerWidth - position, innerWidth * 0.6)))}
            />
            <header className="window-side-title">
                <h2>
                    <Icon icon={icon} size={16} />
                    {title}
                </h2>
            </header>
            {children}
        </aside>
    );
});
