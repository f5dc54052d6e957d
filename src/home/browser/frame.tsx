import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { ApplicationMenuBar } from '../../ui/browser/menu-bar/application-menu-bar.tsx';
import { isNumber, OF_THIS_WINDOW, readViewState, writeViewState } from '../../ui/browser/view-state.ts';
import './app.css';

/** How often the page was loaded in vain, one after the other. */
const FAILED_LOADS = `${OF_THIS_WINDOW}failed-loads`;
const ATTEMPTS = 3;
/** In milliseconds. */
const PAUSE = 1000;

const content = observable.box<ReactNode>(null, { deep: false });
const beside = observable.box<ReactNode>(null, { deep: false });

/** The menu, and whatever the window shows beside and below it. */
const Frame = observer(() => (
    <>
        <div className="app">
            <ApplicationMenuBar />
            {content.get()}
        </div>
        {beside.get()}
    </>
));

// The page loads this module alone: the menu is on the screen and answers before all the rest begins to run.
flushSync(() => createRoot(document.getElementById('Brivon_Content')!).render(<Frame />));
let rest: Promise<unknown> | undefined;
const loadRest = () => void (rest ??= import('./main.tsx').then(() => writeViewState(FAILED_LOADS, undefined), loadAgain));
requestAnimationFrame(() => setTimeout(loadRest));
// A window that is out of sight draws no picture.
setTimeout(loadRest, 200);

/** The browser keeps a failed request for a module as long as the page: only a new page asks again. */
function loadAgain(error: Error): void {
    console.error(error);
    // What has begun to run does what it can.
    if (content.get()) return;
    const failures = readViewState(FAILED_LOADS, isNumber, 0) + 1;
    writeViewState(FAILED_LOADS, failures <= ATTEMPTS ? failures : undefined);
    if (failures <= ATTEMPTS) setTimeout(() => location.reload(), PAUSE);
    else
        showInFrame(
            <main className="app-tab app-failure" role="alert">
                <p>This window can't be loaded: {error.message}</p>
                <p>Start Brivon again. If that doesn't help, install it anew: your data stays where it is.</p>
                <button onClick={() => location.reload()}>Try Again</button>
            </main>
        );
}

export const showInFrame = (node: ReactNode): void => runInAction(() => content.set(node));

/** Nothing: the window belongs to its tabs alone. */
export const showBeside = (node: ReactNode): void => runInAction(() => beside.set(node));
