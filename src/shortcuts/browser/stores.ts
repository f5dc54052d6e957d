import type { ReactNode } from 'react';
import type { IShortcut, ShortcutChanges, ShortcutGroup } from '../common/shortcut.ts';

type MayWait<T> = T | Promise<T>;

/** The shortcuts that a list or dialog is about. Without `addShortcut` they can only be looked at. */
export interface IShortcutsStore {
    readonly shortcuts: ReadonlyMap<string, IShortcut>;
    /** Decides which types of action are offered. */
    readonly isScpiInstrument: boolean;
    /** Answers the new id. */
    addShortcut?(shortcut: IShortcut): MayWait<string>;
    updateShortcut?(shortcut: ShortcutChanges): MayWait<void>;
    deleteShortcut?(shortcut: IShortcut): MayWait<void>;
    /** A further row of the dialog, which may change the given record. */
    renderUsedInProperty?(shortcut: IShortcut): ReactNode;
    /** Opens the dialog in another way than usual. */
    showShortcutDialog?: ShowShortcutDialog | undefined;
}

/**
 * The groups that the shortcuts are in. Views of one instrument's shortcuts have `isGroupEnabled` and `enableGroup`:
 * there a shortcut needs no group, and the instrument shows those groups that are enabled.
 */
export interface IGroupsStore {
    readonly groups: ReadonlyMap<string, ShortcutGroup>;
    addGroup(group: ShortcutGroup): MayWait<string>;
    updateGroup(group: ShortcutGroup): MayWait<void>;
    deleteGroup(group: ShortcutGroup): MayWait<void>;
    isGroupEnabled?(group: ShortcutGroup): boolean;
    enableGroup?(group: ShortcutGroup, enabled: boolean): MayWait<void>;
}

export type ShowShortcutDialog = (
    shortcutsStore: IShortcutsStore,
    groupsStore: IGroupsStore | undefined,
    shortcut: IShortcut,
    /** Gets the edited record. If it fails, the dialog stays open and shows why. */
    callback: (shortcut: IShortcut) => MayWait<unknown>,
    codeError?: string,
    codeErrorLineNumber?: number,
    codeErrorColumnNumber?: number,
    hideCodeEditor?: boolean
) => void;
