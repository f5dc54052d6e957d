export const ACTION_TYPES = ['scpi-commands', 'commands', 'javascript', 'micropython'] as const;
export type ActionType = (typeof ACTION_TYPES)[number];

/** A named action that the user runs on an instrument, as it is stored, defined by an extension, or kept in a project. */
export interface IShortcut {
    /** Decimal text in the table, a GUID in projects and extensions. */
    id: string;
    name: string;
    action: { type: ActionType; data: string };
    /** Such as "ctrl+shift+f5": the modifiers first, in the order ctrl, shift, alt, meta. Empty for none. */
    keybinding: string;
    /**
     * The name of one of the user's groups, or one of the prefixes below with the id of whose shortcut it is. Empty only
     * for shortcuts in projects and those not stored yet.
     */
    groupName: string;
    /** It has a button on the instrument's shortcuts bar. */
    showInToolbar: boolean;
    toolbarButtonPosition?: number | null | undefined;
    toolbarButtonColor?: string | null | undefined;
    requiresConfirmation: boolean;
    /** Of a copy of an extension's shortcut: the id in the extension. */
    originalId?: string | null | undefined;
    /** The file in which it came, until the user has agreed to what it does. */
    source?: string | null | undefined;
    /** Of a project's shortcut: the build configurations that it belongs to. */
    usedIn?: string[] | undefined;
}

/** Whether the user has to agree first when it came in a file: it is a program, or its key may mean something else to him. */
export const needsAgreement = ({ action, keybinding }: Pick<IShortcut, 'action' | 'keybinding'>): boolean => action.type === 'javascript' || keybinding !== '';

/** The names of the copies that are kept of its code while that isn't saved: of a dialog, and of the page with all scripts. */
export const unsavedCopiesOf = (id: string) => ({ dialog: `shortcut/${id}`, script: `script/${id}` });

/** The fields to change, of the shortcut with this id. */
export type ShortcutChanges = Partial<IShortcut> & { id: string };

/** What to store of a shortcut that was edited: the rest may have been changed in another window meanwhile. */
export function getShortcutChanges(before: IShortcut, edited: IShortcut): ShortcutChanges {
    const original = new Map(Object.entries(before));
    const changed = Object.entries(edited).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(original.get(name)));
    return { ...Object.fromEntries(changed), id: before.id };
}

export interface ShortcutGroup {
    id: string;
    /** Instruments choose their groups by name, so it is unique. */
    name: string;
}

export const SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX = '__extension__';
export const SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX = '__instrument__';

/** What stands for the group of an extension's shortcuts where there is only one extension. */
export const FROM_EXTENSION_GROUP_NAME = 'From instrument extension';

export const isExtensionGroup = (groupName: string): boolean => groupName.startsWith(SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX);
export const isInstrumentGroup = (groupName: string): boolean => groupName.startsWith(SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX);

export const getExtensionGroup = (extensionId: string): string => SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX + extensionId;
export const getInstrumentGroup = (instrumentId: string): string => SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX + instrumentId;

const ACTION_TYPE_LABELS: Partial<Record<string, string>> = { 'scpi-commands': 'SCPI', commands: 'Commands', javascript: 'JavaScript' };

export const getActionTypeLabel = (type: string): string => ACTION_TYPE_LABELS[type] ?? 'MicroPython';
