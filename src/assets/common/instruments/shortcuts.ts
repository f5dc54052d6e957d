/*
 * Keeps the shortcuts that a project defines for its instrument extensions, and hands them over
 * when an extension is put together. Shortcuts holds the list, each Shortcut holds one
 * ShortcutAction, and loading a record first passes through a hook that tidies its keys. The
 * feature hook at the end filters the list by the build configuration of the extension definition
 * and turns what is left into plain records.
 */
import { addFeatureHooks } from '../../../project/common/project/features/feature-hooks.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { type ClassInfo, type JsonObject, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ActionType } from '../../../shortcuts/common/shortcut.ts';
import type { ExtensionDefinition } from './extension-definition.ts';

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        shortcuts?: Shortcuts;
    }
}

export class ShortcutAction extends QelObject {
    declare type: ActionType;
    /** The commands or the code. */
    declare data: string;

    static override classInfo: ClassInfo<ShortcutAction> = makeClassInfo({
        defaultValue: { type: 'commands', data: '' },
        label: ({ data }) => data ?? '',
        properties: [
            { name: 'type', type: PropertyType.String },
            { name: 'data', type: PropertyType.String }
        ]
    });
}
registerClass('ShortcutAction', ShortcutAction);

/** A named action that comes with an instrument extension. */
export class Shortcut extends QelObject {
    /**
     * Unique within the list. A record that comes without one takes over its objID at loading.
     */
    declare id: string;
    declare name: string;
    /** The build configurations whose instrument extensions have the shortcut; absent: all. */
    declare usedIn?: string[];
    declare action: ShortcutAction;
    declare keybinding: string;
    declare showInToolbar: boolean;
    declare toolbarButtonPosition?: number;
    declare toolbarButtonColor?: string;
    declare requiresConfirmation: boolean;

    /**
     * Static fields are evaluated with the class, and this one refers to ShortcutAction, so that
     * class has to stand above; Shortcuts stands below for the same reason.
     */
    static override classInfo: ClassInfo<Shortcut> = makeClassInfo({
        properties: [
            { name: 'id', type: PropertyType.GUID, unique: true, hideInPropertyGrid: true },
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'usedIn', type: PropertyType.ConfigurationReference, referencedObjectCollectionPath: 'settings/build/configurations' },
            { name: 'action', type: PropertyType.Object, typeClass: ShortcutAction, readOnlyInPropertyGrid: true },
            { name: 'keybinding', type: PropertyType.String },
            { name: 'showInToolbar', type: PropertyType.Boolean },
            { name: 'toolbarButtonPosition', type: PropertyType.Number },
            { name: 'toolbarButtonColor', type: PropertyType.String },
            { name: 'requiresConfirmation', type: PropertyType.Boolean }
        ],
        // Works on the raw record before it becomes a Shortcut, and changes it in place. An id
        // that is there wins: objID is taken over only when id is null or absent.
        beforeLoadHook: (_, json) => {
            // Templates and files that were written by hand may have none. Users keep their keys by it.
            json.id ??= json.objID;
            // What only the application's own shortcuts have.
            for (const name of ['selected', 'groupName', 'originalId']) delete json[name];
        }
    });
}
registerClass('Shortcut', Shortcut);

/** The shortcuts of the instrument extensions that a project describes. */
export class Shortcuts extends QelObject {
    declare shortcuts: Shortcut[];

    /**
     * The list exists from the start, so the hook below can filter it without a test for a missing
     * one.
     */
    static override classInfo: ClassInfo<Shortcuts> = makeClassInfo({
        defaultValue: { shortcuts: [] },
        label: () => 'Shortcuts',
        icon: 'material:playlist_play',
        properties: [{ name: 'shortcuts', type: PropertyType.Array, typeClass: Shortcut, hideInPropertyGrid: true }]
    });
}
registerClass('Shortcuts', Shortcuts);

/** Whether what stands in a project goes into the extensions of a build configuration. */
export const isUsedIn = ({ usedIn }: { usedIn?: readonly string[] }, configuration: string | undefined): boolean =>
    !usedIn || (configuration !== undefined && usedIn.includes(configuration));

addFeatureHooks('shortcuts', {
    collectExtensionDefinitions: (project, definition, result) => {
        // With no build configuration isUsedIn accepts only shortcuts that lack usedIn. An empty
        // usedIn list is not the same as an absent one: it matches no configuration.
        const { buildConfiguration } = definition as ExtensionDefinition;
        // The "!" relies on this hook being run for projects that have the shortcuts part.
        result.shortcuts = project.shortcuts!.shortcuts
            .filter(shortcut => isUsedIn(shortcut, buildConfiguration))
            .map(shortcut => {
                // usedIn has done its work in the filter and is split off. A shortcut used in
                // ['Release'] goes into a definition built for 'Release' and is stored there
                // without that key, while the project's own object keeps it.
                const { usedIn: _usedIn, ...record }: JsonObject = objectToJS(shortcut);
                return record;
            });
    }
});
