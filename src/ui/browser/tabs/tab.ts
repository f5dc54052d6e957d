import type { ReactNode } from 'react';
import type { IconDescription } from '../icon/icon.tsx';

/** What every tab of a home window offers. */
export interface ITab {
    /** Unique within the window; a tab is stored and opened by it. */
    readonly id: string;
    /** What the tab's header shows. */
    readonly title: ReactNode;
    /** The title as plain text, for the window's title. */
    readonly titleStr: string;
    readonly tooltipTitle?: string;
    readonly icon?: IconDescription;
    /** Set by the tab set alone, which keeps one tab active: here a tab binds and releases its commands and keys. */
    active: boolean;
    /** A tab that isn't shows its title in italics. */
    readonly permanent: boolean;
    readonly dragDisabled?: boolean;
    /** Its id is that of a record, which is another one in another database. There it is found again by this. */
    readonly recordUuid?: string;
    /** The header shows a spinner. */
    readonly loading?: boolean;
    /** There are unsaved changes. */
    readonly modified?: boolean;
    /** "instrument" marks the kinds that the instruments page offers as buttons. */
    readonly category: 'none' | 'instrument';
    makeActive(): void;
    render(): ReactNode;
    /** Asked before the tab closes, whether alone or with its window; false keeps it open. */
    beforeAppClose?(): Promise<boolean>;
    /** Asks to close the tab (`closeTab` of the set); absent for a tab that can't be closed. */
    close?(): void;
    /** The tab has left the set: it releases what it holds. */
    terminate?(): void;
    openInWindow?(): void;
    copyProjectPath?(): void;
}

/** A page that a feature adds to the home window, as a tab of its own. */
export interface IHomeSection {
    readonly id: string;
    readonly title: string;
    readonly icon: string;
    readonly category: 'none' | 'instrument';
    renderContent(): ReactNode;
    selectItem?(itemId: string): void;
}

/** A tab that can be opened by its id alone, as menus and buttons do. */
export interface TabDefinition {
    readonly id: string;
    readonly title: string;
    readonly tooltipTitle?: string;
    readonly icon: IconDescription;
    readonly category: 'none' | 'instrument';
    create(): ITab;
    selectItem?(itemId: string): void;
}

/** Finds the tabs of one kind by what their ids say, such as the id of a stored instrument or the path of a project. */
export interface TabKind {
    /** Also given a `recordUuid`. Nothing when the id isn't of this kind, or names something that is gone. */
    create(id: string): ITab | undefined;
    /** Saved tabs are restored when this is done. */
    readonly ready?: Promise<unknown>;
}
