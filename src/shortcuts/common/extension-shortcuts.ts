import * as v from 'valibot';
import { ACTION_TYPES, getExtensionGroup, type IShortcut } from './shortcut.ts';

/** What only a shortcut with a button needs. */
export const BUTTON_FIELDS = ['toolbarButtonPosition', 'toolbarButtonColor'] as const;
/** What the user can change of a shortcut that an extension defines. */
export const CHANGEABLE_FIELDS = ['name', 'keybinding', 'requiresConfirmation', 'showInToolbar', ...BUTTON_FIELDS] as const;

const definitionSchema = v.object({
    id: v.string(),
    name: v.string(),
    action: v.object({ type: v.picklist(ACTION_TYPES), data: v.string() }),
    keybinding: v.fallback(v.string(), ''),
    showInToolbar: v.fallback(v.boolean(), false),
    toolbarButtonPosition: v.fallback(v.nullable(v.number()), null),
    toolbarButtonColor: v.fallback(v.nullable(v.string()), null),
    requiresConfirmation: v.fallback(v.boolean(), false)
});

export interface ExtensionWithShortcuts {
    id: string;
    properties?: { shortcuts?: unknown } | undefined;
}

/** The shortcuts that an extension defines. Packages come from others: what is no shortcut is left out. */
export function getExtensionShortcuts({ properties }: ExtensionWithShortcuts): IShortcut[] {
    const definitions = properties?.shortcuts;
    if (!Array.isArray(definitions)) return [];
    return definitions.flatMap(definition => {
        const result = v.safeParse(definitionSchema, definition);
        return result.success ? [{ ...result.output, groupName: '' }] : [];
    });
}

/** What is stored of an extension's shortcut, for all instruments of this kind. */
export const copyForExtension = ({ id, ...shortcut }: IShortcut, extensionId: string): Omit<IShortcut, 'id'> => ({
    ...shortcut,
    groupName: getExtensionGroup(extensionId),
    originalId: id
});

/** What the user has changed of such a copy. */
export function getOwnChanges(copy: IShortcut, definition: IShortcut): Partial<IShortcut> {
    const changed = CHANGEABLE_FIELDS.filter(name => (copy[name] ?? null) !== (definition[name] ?? null));
    return Object.fromEntries(changed.map(name => [name, copy[name]]));
}
