/*
 * Holds the enumerations of the SCPI part of a project and the lookups that find them. Value types
 * refer to an enumeration by its name and not by an object, so the name works as a key and is
 * declared unique. Both lookups read the list from the project in the store at each call and see
 * an empty list if the project has no SCPI part.
 */
import { stringCompare } from '../../../base/common/text.ts';
import { newNamedItem } from '../../../flow/common/variables/new-item.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getLabel } from '../../../project/common/model/labels.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { checkOwnName } from './check-own-name.ts';

/**
 * Merged into the interface for the compiler only: it ties the path to the class of its elements
 * and registers nothing at run time.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        'scpi/enums': ScpiEnum;
    }
}

export class ScpiEnumMember extends QelObject {
    declare name: string;
    declare value?: string;

    static override classInfo: ClassInfo<ScpiEnumMember> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String },
            { name: 'value', type: PropertyType.String }
        ],
        // A member can do without a value but not without a name. The members LOW, LOW and one
        // without a name give two messages: one for the repeated name, one for the missing one.
        check: (member, messages) => {
            if (!member.name) messages.push(propertyNotSetMessage(member, 'name'));
            checkOwnName(member, 'Member', messages);
        }
    });
}
registerClass('ScpiEnumMember', ScpiEnumMember);

/** What a parameter or an answer can be that is one of several words. */
export class ScpiEnum extends QelObject {
    declare name: string;
    declare members: ScpiEnumMember[];

    static override classInfo: ClassInfo<ScpiEnum> = makeClassInfo({
        defaultValue: { members: [] },
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'members', type: PropertyType.Array, typeClass: ScpiEnumMember }
        ],
        // "Range" with the members LOW and HIGH gives "Range (LOW | HIGH)". A member without a
        // name leaves an empty place between the bars.
        label: ({ name, members }) => `${name} (${members.map(member => member.name ?? '').join(' | ')})`,
        newItem: list => newNamedItem(list, { title: 'New Enumeration', objectClass: ScpiEnum, isFreeText: true })
    });
}
registerClass('ScpiEnum', ScpiEnum);

/**
 * The store must have a project by now; only the SCPI part may be absent.
 */
const enumsOf = ({ project }: ProjectStore): readonly ScpiEnum[] => project!.scpi?.enums ?? [];

/**
 * Compares the whole name with regard to case. A reference whose enumeration is gone gives
 * undefined, which the check of a parameter type reports.
 */
export function findScpiEnum(store: ProjectStore, name: string): ScpiEnum | undefined {
    return enumsOf(store).find(scpiEnum => scpiEnum.name === name);
}

/**
 * The ID is the name, because that is what a value type stores. Mapping makes a new array, so the
 * sorting by label leaves the order in the project alone.
 */
export function getScpiEnumsAsDialogEnumItems(store: ProjectStore): { id: string; label: string }[] {
    return enumsOf(store)
        .map(scpiEnum => ({ id: scpiEnum.name, label: getLabel(scpiEnum) }))
        .sort((a, b) => stringCompare(a.label, b.label));
}
