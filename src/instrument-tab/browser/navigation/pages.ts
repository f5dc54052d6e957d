import { observable, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import type { IconDescription } from '../../../ui/browser/icon/icon.tsx';
import type { InstrumentAppStore } from '../instrument-app-store.ts';

/** One page of an instrument's tab. */
export interface InstrumentPage {
    readonly id: string;
    readonly icon: IconDescription;
    readonly title: string;
    /** "hidden" keeps the page out of the menu; others lead to it. */
    readonly position?: 'hidden';
    readonly attention?: boolean;
    renderContent(): ReactNode;
    /** What the page adds to the bar of the tab. */
    renderToolbarButtons(): ReactNode;
}

/** What a feature adds to every instrument's tab. */
export interface InstrumentPages {
    /** Pages stand in the order of these numbers. */
    readonly order: number;
    /** The pages that this instrument has now; read as observable state. */
    pagesOf(appStore: InstrumentAppStore): readonly InstrumentPage[];
}

const registered = observable<InstrumentPages>([], { deep: false });

/** Features add their pages here when they load. The order of those that there are: start page 10, dashboards 20, terminal 30, trash 40, scripts 50, shortcuts 60, lists 70. */
export function registerInstrumentPages(pages: InstrumentPages): () => void {
    const position = registered.findIndex(other => other.order > pages.order);
    runInAction(() => registered.splice(position < 0 ? registered.length : position, 0, pages));
    return () => runInAction(() => registered.remove(pages));
}

export const findInstrumentPages = (appStore: InstrumentAppStore): InstrumentPage[] => registered.flatMap(({ pagesOf }) => pagesOf(appStore));
