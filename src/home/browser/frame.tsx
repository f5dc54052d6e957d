import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { ApplicationMenuBar } from '../../ui/browser/menu-bar/application-menu-bar.tsx';
import './app.css';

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
const loadRest = () => void import('./main.tsx');
requestAnimationFrame(() => setTimeout(loadRest));
// A window that is out of sight draws no picture.
setTimeout(loadRest, 200);

export const showInFrame = (node: ReactNode): void => runInAction(() => content.set(node));

/** Nothing: the window belongs to its tabs alone. */
export const showBeside = (node: ReactNode): void => runInAction(() => beside.set(node));
