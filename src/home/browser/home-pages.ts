import { observable, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import type { IconDescription } from '../../ui/browser/icon/icon.tsx';

/** A page of the Home tab. */
export interface HomePage {
    id: string;
    /** Pages stand in the order of these numbers. */
    order: number;
    label: string;
    tooltip: string;
    icon: IconDescription;
    /** Something on the page waits for the user; read as observable state. */
    needsAttention?: () => boolean;
    render(): ReactNode;
}

export const homePages = observable<HomePage>([], { deep: false });

/** Features add their pages here when they load. */
export function registerHomePage(page: HomePage): void {
    const position = homePages.findIndex(other => other.order > page.order);
    runInAction(() => homePages.splice(position < 0 ? homePages.length : position, 0, page));
}
