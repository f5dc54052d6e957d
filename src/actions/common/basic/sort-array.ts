/*
 * Defines a component that sorts an array, if wanted by one field of a structure. The chosen
 * structure yields a list of field names, and that one list feeds the choices in the property
 * grid, the check and the number of the field in the build. What this class itself writes to the
 * image is the type, the field and a word of flags, in that order.
 */
import { COMPONENT_TYPE_SORT_ARRAY_ACTION } from '../../../flow/common/component-type-ids.ts';
import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import { getStructureFromType } from '../../../flow/common/types/project-value-types.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { propertyNotFoundMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';

/**
 * This and the next constant are single bits of the flags word in the image. They are combined
 * with a bitwise or, so a further flag would need the value 4.
 */
const ASCENDING = 1;
const IGNORE_CASE = 2;

export class SortArrayActionComponent extends ActionComponent {
    declare array: string;
    /**
     * May be unset: the build then writes -1 for the type and, as there are no field names, -1 for
     * the field too.
     */
    declare structureName?: string;
    declare structureFieldName?: string;
    declare ascending: boolean;
    declare ignoreCase: boolean;

    /**
     * Empty when no structure is chosen and also when the name leads to none, so code that has to
     * tell these apart looks at structureName first, as the check does. The order is that of
     * fieldsMap, and the build numbers the field by it.
     */
    get fieldNames(): string[] {
        const structure = this.structureName ? getStructureFromType(getProject(this), `struct:${this.structureName}`) : undefined;
        return [...(structure?.fieldsMap.keys() ?? [])];
    }

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        return [sequenceOutput, dataOutput('result', 'any'), ...super.getOutputs()];
    }

    override getBody(): string {
        const { array = '', structureName, structureFieldName, ascending, ignoreCase } = this;
        const by = structureName ? ` BY ${structureName}.${structureFieldName ?? ''}` : '';
        // With array points, structure Point, field x and the default switches this gives "points
        // BY Point.x ASCENDING IGNORE CASE". Without a structure the BY part is left out.
        return `${array}${by} ${ascending ? 'ASCENDING' : 'DESCENDING'} ${ignoreCase ? 'IGNORE CASE' : 'CASE SENSITIVE'}`;
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { structureName, structureFieldName, fieldNames, ascending, ignoreCase } = this;
        // The type that is looked up is that of the whole array, such as array:struct:Point, not
        // that of its elements.
        const type = getProjectScope(getProject(this)).toMainType(`array:struct:${structureName}`);
        // Signed, because -1 stands for no structure; a type index is asked for only when there is
        // one.
        writer.writeInt32(structureName ? assets.getTypeIndex(type) : -1);
        // The place of the field counts from 0. A field that is unset or not in the structure
        // comes out as -1, which is what indexOf returns.
        writer.writeInt32(fieldNames.indexOf(structureFieldName ?? ''));
        // The defaults, ascending and ignoring case, give 1 | 2 = 3; descending and case sensitive
        // gives 0.
        writer.writeUint32((ascending ? ASCENDING : 0) | (ignoreCase ? IGNORE_CASE : 0));
    }

    static override classInfo: ClassInfo<SortArrayActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:sort',
        flowComponentId: COMPONENT_TYPE_SORT_ARRAY_ACTION,
        properties: [
            makeExpressionProperty({ name: 'array', propertyGridGroup: 'specific' }, 'array:any'),
            {
                name: 'structureName',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'variables/structures',
                propertyGridGroup: 'specific'
            },
            {
                name: 'structureFieldName',
                type: PropertyType.Enum,
                // Computed from the component, so the choices follow the structure that is
                // selected at the time.
                enumItems: ({ fieldNames }) => fieldNames.map(id => ({ id })),
                // There is nothing to choose from until a structure with fields is selected.
                disabled: ({ fieldNames }) => fieldNames.length === 0,
                propertyGridGroup: 'specific'
            },
            { name: 'ascending', type: PropertyType.Boolean, checkboxStyleSwitch: true, propertyGridGroup: 'specific' },
            { name: 'ignoreCase', type: PropertyType.Boolean, checkboxStyleSwitch: true, propertyGridGroup: 'specific' }
        ],
        defaultValue: { ascending: true, ignoreCase: true },
        componentHeaderColor: '#C0C0C0',
        enabledInComponentPalette: isNotForLiteProjects,
        // Gives one message at most, and in the order in which a user has to fill things in: the
        // field is looked at only once the structure has yielded field names. Sorting without a
        // structure is allowed, so that case returns at once.
        check: (component, messages) => {
            const { structureName, structureFieldName, fieldNames } = component;
            if (!structureName) return;
            if (fieldNames.length === 0) messages.push(propertyNotFoundMessage(component, 'structureName'));
            else if (!structureFieldName) messages.push(propertyNotSetMessage(component, 'structureFieldName'));
            else if (!fieldNames.includes(structureFieldName)) messages.push(propertyNotFoundMessage(component, 'structureFieldName'));
        }
    });
}
registerClass('SortArrayActionComponent', SortArrayActionComponent);
