/*
 * Defines the entries in the type lists of parameters and responses: a word for the type and, for
 * "discrete", the name of an enumeration. Two classes share their properties and their label,
 * while only the one for parameters has a check. That check looks the enumeration up through the
 * store, so it needs an entry that belongs to a project.
 */
import { humanize } from '../../../base/common/text.ts';
import { propertyNotFoundMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, type PropertyOf } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { findScpiEnum } from './scpi-enum.ts';

/** One of the types that a value can have. */
export interface ValueType {
    /** Such as "nr1" or "discrete"; `chooseValueTypes` knows them all. */
    type: string;
    /** The name of the enumeration, for "discrete". */
    enumeration?: string | undefined;
}

/**
 * Both classes use this same array, so a change here applies to parameters and responses alike.
 */
const PROPERTIES: PropertyOf<ValueType>[] = [
    { name: 'type', type: PropertyType.String },
    { name: 'enumeration', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'scpi/enums' }
];

/**
 * "quoted-string" becomes "Quoted string", and "discrete" with "Range" becomes "Discrete<Range>".
 * Without an enumeration the brackets stay empty, which shows that something is to be filled in.
 */
const labelOf = ({ type, enumeration }: ValueType): string => (type === 'discrete' ? `Discrete<${enumeration ?? ''}>` : humanize(type));

export class ScpiParameterType extends QelObject implements ValueType {
    declare type: string;
    declare enumeration?: string;

    static override classInfo: ClassInfo<ScpiParameterType> = makeClassInfo({
        defaultValue: { type: 'numeric' },
        properties: PROPERTIES,
        label: labelOf,
        // An entry gets one message at most: an empty type ends at the second line, and a discrete
        // one lacks its enumeration or names an unknown one. For other types an enumeration is
        // ignored.
        check: (entry, messages) => {
            if (!entry.type) messages.push(propertyNotSetMessage(entry, 'type'));
            if (entry.type !== 'discrete') return;
            if (!entry.enumeration) messages.push(propertyNotSetMessage(entry, 'enumeration'));
            else if (!findScpiEnum(getProjectStore(entry), entry.enumeration)) messages.push(propertyNotFoundMessage(entry, 'enumeration'));
        }
    });
}
registerClass('ScpiParameterType', ScpiParameterType);

export class ScpiResponseType extends QelObject implements ValueType {
    declare type: string;
    declare enumeration?: string;

    static override classInfo: ClassInfo<ScpiResponseType> = makeClassInfo({
        defaultValue: { type: 'numeric' },
        properties: PROPERTIES,
        label: labelOf
    });
}
registerClass('ScpiResponseType', ScpiResponseType);
