/*
 * Defines the focus groups of an LVGL project: a list of named groups and, for the encoder and the
 * keyboard, the name of the group that the simulator uses. The class infos describe the stored
 * properties, the rows of the property grid and the dialog that makes a new group. Importing the
 * file registers both classes, and the two declarations add the new part and its collection to the
 * shared project types.
 */
import { validators } from '../../../base/common/validators.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/**
 * The key is the path to the collection: the project part `lvglGroups`, then its property
 * `groups`. It has to change together with those two names.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        'lvglGroups/groups': LVGLGroup;
    }
}

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        lvglGroups: LVGLGroups;
    }
}

/** Objects among which keys and an encoder move the focus. Widgets name the group that they belong to. */
export class LVGLGroup extends QelObject {
    /**
     * `declare` emits no field, so constructing a group doesn't reset the name to undefined.
     */
    declare name: string;

    /**
     * Only `name` is stored in a group. The other rows are computed: for `Encoder` the template
     * gives `defaultGroupForEncoderInSimulator`, which is the name of the field in LVGLGroups that
     * holds the choice. The casts to `name: 'name'` let these rows pass the type check, although
     * LVGLGroup has no such fields.
     */
    static override classInfo: ClassInfo<LVGLGroup> = makeClassInfo({
        label: ({ name }) => name,
        icon: 'material:view_compact',
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            ...(['Encoder', 'Keyboard'] as const).map(
                device =>
                    ({
                        name: `defaultGroupFor${device}InSimulator`,
                        displayName: `Use this for ${device} in simulator`,
                        type: PropertyType.Any,
                        computed: true,
                        skipSearch: true,
                        propertyGridRowComponent: 'lvgl-default-group'
                    }) as PropertyInfo & { name: 'name' }
            ),
            {
                name: 'groupImplementationInfo',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridRowComponent: 'lvgl-group-code'
            } as PropertyInfo & { name: 'name' }
        ],
        // The dialog demands a name that is an identifier. If its promise rejects, the rejection
        // goes on to the caller and no group is made.
        newItem: async list => {
            const { values } = await showGenericDialog(getProjectStore(list), {
                dialogDefinition: { title: 'New Group', fields: [{ name: 'name', type: 'string', validators: [validators.required, validators.identifierValidator] }] },
                values: {}
            });
            return newObject(getProjectStore(list), LVGLGroup, { name: values.name });
        }
    });
}
registerClass('LVGLGroup', LVGLGroup);

export class LVGLGroups extends QelObject {
    declare groups: LVGLGroup[];
    /** Names of groups. */
    declare defaultGroupForEncoderInSimulator?: string;
    declare defaultGroupForKeyboardInSimulator?: string;

    /**
     * The defaults are strings and not references to groups, and the property grid hides them
     * here. A new part starts with an empty list and neither default set.
     */
    static override classInfo: ClassInfo<LVGLGroups> = makeClassInfo({
        properties: [
            { name: 'groups', type: PropertyType.Array, typeClass: LVGLGroup, hideInPropertyGrid: true },
            { name: 'defaultGroupForEncoderInSimulator', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'defaultGroupForKeyboardInSimulator', type: PropertyType.String, hideInPropertyGrid: true }
        ],
        defaultValue: { groups: [] }
    });
}
registerClass('LVGLGroups', LVGLGroups);
