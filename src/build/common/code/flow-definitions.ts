/*
 * Writes C enumerations for the numbers that flows are stored with: component types and their
 * properties, operations, system structures, object types and arrays of basic types. Numbers of
 * types are looked up in the assets, those of components come from their classes, and those of
 * fields and properties are places in a list. Reordering such a list therefore changes the
 * generated constants. Each helper returns finished enumerations, which buildFlowDefs joins with a
 * blank line between them.
 */
import {
    FIRST_DASHBOARD_ACTION_COMPONENT_TYPE,
    FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE,
    FIRST_LVGL_WIDGET_COMPONENT_TYPE
} from '../../../flow/common/component-type-ids.ts';
import { operationIndexes } from '../../../flow/common/expression/built-in-functions.ts';
import { objectVariableTypes } from '../../../flow/common/types/object-variable-types.ts';
import { SYSTEM_STRUCTURES } from '../../../flow/common/types/system-structures.ts';
import { BASIC_TYPE_NAMES } from '../../../flow/common/types/value-type-names.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { getClassesDerivedFrom } from '../../../project/common/model/class-registry.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Assets } from '../assets/asset-collector.ts';
import { getName, makeEnum, NamingConvention } from './code-text.ts';

const USER_WIDGETS = ['UserWidgetWidget', 'LVGLUserWidgetWidget'];

const toUpperCase = (name: string): string => getName('', name, NamingConvention.UnderscoreUpperCase);

/** Everything that the engine of a device and an image number alike, whatever the project. */
export function buildFlowDefs(assets: Assets): string {
    return [
        ...makeComponentEnums(assets),
        makeEnum('OperationTypes', Object.entries(operationIndexes).map(([name, index]) => `OPERATION_TYPE_${toUpperCase(name)} = ${index}`)),
        ...makeStructureEnums(assets),
        ...makeObjectEnums(assets),
        makeEnum('ArrayTypes', BASIC_TYPE_NAMES.map(name => `ARRAY_TYPE_${toUpperCase(name)} = ${assets.getTypeIndex(`array:${name}`)}`))
    ].join('\n\n');
}

/** The places of fields, and their number. */
function makeFieldEnum(name: string, prefix: string, fields: readonly { name: string }[]): string {
    // The last entry has no number, so C makes it one more than the entry before: fields at 0 and
    // 1 give a count of 2, and no fields give 0.
    return makeEnum(name, [...fields.map((field, index) => `${prefix}_FIELD_${toUpperCase(field.name)} = ${index}`), `${prefix}_NUM_FIELDS`]);
}

function makeComponentEnums({ project }: Assets): string[] {
    // Classes without an id for flows drop out. The comparison is with undefined, so an id of 0
    // would stay. Sorting by id makes the output independent of the order in which classes are
    // found.
    const classes = getClassesDerivedFrom(getProjectStore(project), Component)
        .flatMap(({ name, objectClass: { classInfo } }) => (classInfo.flowComponentId === undefined ? [] : { name, classInfo, id: classInfo.flowComponentId }))
        .sort((a, b) => a.id - b.id);
    // The FIRST entries may repeat the number of a component, which C allows within an
    // enumeration. The ending "Component" is cut off here but stays in the names of the property
    // enumerations.
    const types = makeEnum('ComponentTypes', [
        'COMPONENT_TYPE_NONE = 0',
        ...classes.map(({ name, id }) => `COMPONENT_TYPE_${toUpperCase(name.replace(/Component$/, ''))} = ${id}`),
        `FIRST_DASHBOARD_ACTION_COMPONENT_TYPE = ${FIRST_DASHBOARD_ACTION_COMPONENT_TYPE}`,
        `FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE = ${FIRST_DASHBOARD_WIDGET_COMPONENT_TYPE}`,
        `FIRST_LVGL_WIDGET_COMPONENT_TYPE = ${FIRST_LVGL_WIDGET_COMPONENT_TYPE}`
    ]);
    const properties = classes.flatMap(({ name, classInfo }) => {
        const prefix = toUpperCase(name);
        // What depends on the component has no place that all share.
        const kinds = classInfo.properties.filter(({ flowProperty }) => ['input', 'template-literal', 'assignable'].includes(flowProperty as string));
        // Places are counted after the filter: if just the first and third property pass it, they
        // get 0 and 1.
        const entries = kinds.map((property, position) => `${prefix}_PROPERTY_${toUpperCase(property.name)} = ${position}`);
        // The user's own properties follow the fixed ones: with three of those, at 0 to 2, they
        // start at 3.
        if (USER_WIDGETS.includes(name)) entries.push(`${prefix}_USER_PROPERTIES_START = ${kinds.length}`);
        // A class without entries gets no enumeration, as C doesn't allow an empty one. A user
        // widget has at least its start entry.
        return entries.length > 0 ? makeEnum(`Component_${prefix}_Properties`, entries) : [];
    });
    return [types, ...properties];
}

/**
 * The name of a field enumeration leaves out the first character of the structure's name, while
 * the constants are made from the full name.
 */
function makeStructureEnums(assets: Assets): string[] {
    const prefixOf = (name: string) => `SYSTEM_STRUCTURE_${toUpperCase(name)}`;
    return [
        makeEnum('SystemStructures', SYSTEM_STRUCTURES.map(({ name }) => `${prefixOf(name)} = ${assets.getTypeIndex(`struct:${name}`)}`)),
        ...SYSTEM_STRUCTURES.map(({ name, fields }) => makeFieldEnum(`${name.slice(1)}SystemStructureFields`, prefixOf(name), fields))
    ];
}

function makeObjectEnums({ typesStore }: Assets): string[] {
    const { typeIndexes } = typesStore;
    const types = [...objectVariableTypes].flatMap(([name, { valueFieldDescriptions: fields }]) => {
        const index = typeIndexes[`object:${name}`];
        // Where no flow can hold objects, they have no numbers.
        return index === undefined ? [] : { name, index, fields, prefix: `OBJECT_TYPE_${toUpperCase(name)}` };
    });
    // The first and last entry follow the order of objectVariableTypes, not the size of the
    // numbers. They enclose the other types as long as the numbers rise in that order. Without any
    // object types both are 0.
    return [
        makeEnum('ObjectTypes', [
            `FIRST_OBJECT_TYPE = ${types[0]?.index ?? 0}`,
            ...types.map(({ prefix, index }) => `${prefix} = ${index}`),
            `LAST_OBJECT_TYPE = ${types.at(-1)?.index ?? 0}`
        ]),
        ...types.map(({ name, prefix, fields }) => makeFieldEnum(`${name}ObjectTypeFields`, prefix, fields))
    ];
}
