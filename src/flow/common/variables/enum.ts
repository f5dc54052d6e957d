/*
 * Models enumerations whose members carry a number of their own or take the one after the member
 * before. An automatic number isn't stored: the member goes up the object tree to its enum and
 * reads it from a map that numbers the whole list in one pass. The lookup by number in turn asks
 * each member for its value. Changing an explicit number or the order of the list therefore shifts
 * the automatic members that follow, up to the next explicit one.
 */
import { MessageType } from '../../../project/common/model/message.ts';
import { propertyInvalidValueMessage, propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { updateObject } from '../../../project/common/undo/update-command.ts';
import { findOverflow } from '../types/value-checks.ts';
import { newNamedItem } from './new-item.ts';

const isAutomatic = ({ automaticValue }: EnumMember): boolean => Boolean(automaticValue);

export class EnumMember extends QelObject {
    declare name: string;
    /** The value follows from the member before. */
    declare automaticValue: boolean;
    /**
     * Counts only while `automaticValue` is off.
     */
    declare specificValue?: number;

    /**
     * For an explicit member this is undefined as long as no number was entered, in spite of the
     * declared type; the check below reports that.
     */
    get value(): number {
        if (!this.automaticValue) return this.specificValue!;
        const members = getParent(this);
        // The parent of a member is the list, and the parent of the list is the enum. A member
        // that isn't in a list yet has no owner and gets 0.
        const owner = members && (getParent(members) as Enum | undefined);
        return owner?.memberValues.get(this) ?? 0;
    }

    static override classInfo: ClassInfo<EnumMember> = makeClassInfo({
        defaultValue: {},
        properties: [
            { name: 'name', type: PropertyType.String, uniqueIdentifier: true },
            { name: 'automaticValue', type: PropertyType.Boolean, checkboxStyleSwitch: true },
            { name: 'specificValue', type: PropertyType.Number, displayName: 'Value', hideInPropertyGrid: isAutomatic },
            {
                name: 'value',
                type: PropertyType.Number,
                computed: true,
                readOnlyInPropertyGrid: true,
                // The opposite condition to that of `specificValue`, so the property grid shows
                // either the field to edit or the computed number.
                hideInPropertyGrid: member => !isAutomatic(member)
            }
        ],
        label: ({ name }) => name,
        listLabel: ({ name, value }) => `${name}: ${value}`,
        newItem: list =>
            newNamedItem(list, {
                title: 'New Enum Member',
                toJson: ({ name }) => ({ name, automaticValue: true }),
                objectClass: EnumMember
            }),
        // `value` is a getter without a setter, so a number that the file has under that key moves
        // to `specificValue`. A record without the flag counts as explicit and keeps its number;
        // new members from the dialog bring `automaticValue: true` and aren't affected.
        beforeLoadHook: (_member, json) => {
            const value = takeKey(json, 'value');
            if (value !== undefined) json.specificValue = value;
            json.automaticValue ??= false;
        },
        // Relies on `member` still having its old state while `values` holds the new one. If a
        // member follows one with 4 and its automatic value is switched off, `member.value` still
        // gives 5, and that becomes its `specificValue`. The nested update carries only
        // `specificValue`, which matches neither branch.
        updateObjectValueHook: (member, values) => {
            if (values.automaticValue && values.specificValue !== undefined) values.specificValue = undefined;
            // What was shown stays when the value stops following its neighbours.
            else if (!values.automaticValue && values.specificValue === undefined && member.automaticValue)
                updateObject(member, { specificValue: member.value });
        },
        check: (member, messages) => {
            if (!member.name) messages.push(propertyNotSetMessage(member, 'name'));
            if (!member.automaticValue && typeof member.specificValue !== 'number') messages.push(propertyNotSetMessage(member, 'value'));
            // C has no other ones.
            else if (!Number.isInteger(member.value)) messages.push(propertyInvalidValueMessage(member, 'value'));
            // Overflow matters only where flows run. It is an error if the number is lost and a
            // warning otherwise.
            const overflow = hasFlowSupport(member) ? findOverflow(member.value) : undefined;
            if (overflow) messages.push(propertyMessage(member, 'value', overflow.text, overflow.isLost ? MessageType.ERROR : MessageType.WARNING));
        }
    });
}
registerClass('EnumMember', EnumMember);

/** Named whole numbers. */
export class Enum extends QelObject {
    declare name: string;
    declare members: EnumMember[];

    /**
     * Of several members with the same name the last one is found.
     */
    get membersMap(): ReadonlyMap<string, EnumMember> {
        return new Map(this.members.map(member => [member.name, member]));
    }

    /** Of several that have the same value the first. */
    get membersByValue(): ReadonlyMap<number, EnumMember> {
        // A Map keeps the last entry for a key, so the list is walked backwards: with A = 1 and B
        // = 1, A is entered last and wins. The copy is needed because `reverse` works in place and
        // would reorder the members of the enum itself.
        return new Map([...this.members].reverse().map(member => [member.value, member]));
    }

    get memberValues(): ReadonlyMap<EnumMember, number> {
        let next = 0;
        return new Map(
            this.members.map(member => {
                // Automatic, 5, automatic gives 0, 5, 6. An explicit member without a number
                // counts as 0 here, so an automatic one after it gets 1.
                const value = member.automaticValue ? next : (member.specificValue ?? 0);
                next = value + 1;
                return [member, value];
            })
        );
    }

    static override classInfo: ClassInfo<Enum> = makeClassInfo({
        defaultValue: {},
        properties: [
            { name: 'name', type: PropertyType.String, uniqueIdentifier: true },
            { name: 'members', type: PropertyType.Array, typeClass: EnumMember }
        ],
        label: ({ name }) => name,
        propertiesPanelLabel: ({ name }) => `Enum: ${name}`,
        newItem: list => newNamedItem(list, { title: 'New Enum', objectClass: Enum })
    });
}
registerClass('Enum', Enum);
// Each automatic member reads `memberValues`, so without the cache going through the values of a
// list would number the whole list again for every such member.
cacheGetters(Enum, ['membersMap', 'membersByValue', 'memberValues'], { isKept: true });
