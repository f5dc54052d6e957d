/*
 * Describes one parameter of a flow: its fields, how new ones are made, how stored ones are
 * brought up to date and what is checked. The id links a parameter to the values of its callers,
 * while the name is what expressions inside the flow use. The property at the end puts a list of
 * these on flows and decides which flows offer it.
 */
import { guid } from '../../../base/common/guid.ts';
import { isValidType } from '../../../flow/common/types/project-value-types.ts';
import { migrateType } from '../../../flow/common/types/value-type-names.ts';
import { variableTypeProperty } from '../../../flow/common/types/value-type-property.ts';
import { newNamedItem, typeField } from '../../../flow/common/variables/new-item.ts';
import { amongVariablesAndUserProperties, leaveGlobalMeaning, newVariableOrUserPropertyName, uniqueForVariableAndUserProperty } from '../../../flow/common/variables/unique-names.ts';
import { getFlow } from './get-flow.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasNotFlowSupport } from '../../../project/common/project/project-types.ts';

/** A parameter of a user widget or a user action; inside the flow it is a variable. */
export class UserProperty extends QelObject {
    /** Callers keep their values under it, so it never changes. */
    declare id: string;
    /**
     * Unique among the variables and user properties together, since expressions name both in the
     * same way.
     */
    declare name: string;
    declare type: string;
    /** The caller passes a place to assign to. */
    declare assignable: boolean;
    declare displayName?: string;
    declare description?: string;

    get fullName(): string {
        return this.name;
    }

    /** What callers see. */
    get label(): string {
        return this.displayName || this.name;
    }

    static override classInfo: ClassInfo<UserProperty> = makeClassInfo({
        properties: [
            { name: 'id', type: PropertyType.String, hideInPropertyGrid: true, unique: true, makeUnique: guid },
            { name: 'name', type: PropertyType.String, uniqueIdentifier: true, uniqueValidator: uniqueForVariableAndUserProperty, uniqueAmong: amongVariablesAndUserProperties },
            variableTypeProperty,
            { name: 'assignable', type: PropertyType.Boolean, checkboxStyleSwitch: true },
            { name: 'displayName', type: PropertyType.String },
            { name: 'description', type: PropertyType.MultilineText }
        ],
        label: ({ name }) => name,
        // A collapsed entry shows both, such as "level integer"; an open one shows nothing.
        listLabel: ({ name, type }, isCollapsed) => (isCollapsed ? `${name} ${type}` : ''),
        referencedWithin: getFlow,
        beforePaste: leaveGlobalMeaning,
        newItem: list =>
            newNamedItem(list, {
                title: 'New User Property',
                nameValidator: newVariableOrUserPropertyName(list),
                fields: [typeField(list), { name: 'assignable', type: 'boolean' }],
                // The id is made here, so callers can store values for the property from the
                // start. An assignable left undefined becomes false.
                toJson: ({ name, type, assignable }) => ({ id: guid(), name, type, assignable: Boolean(assignable) }),
                objectClass: UserProperty
            }),
        beforeLoadHook: (_property, json) => {
            migrateType(json);
            // The objID is preferred to a new guid because it is stored with the object: a
            // property with objID p1 and no id gets p1, and values kept under p1 still find it. An
            // id that is present stays.
            json.id ??= json.objID ?? guid();
        },
        check: (property, messages) => {
            // A missing type gives this one message; the validity check is skipped for it.
            if (!property.type) messages.push(propertyNotSetMessage(property, 'type'));
            else if (!isValidType(getProject(property), property.type)) messages.push(propertyMessage(property, 'type', 'Invalid type'));
        }
    });
}
registerClass('UserProperty', UserProperty);

/** What flows declare. Pages that aren't used as user widgets have no callers. */
export const userPropertiesProperty: PropertyInfo & { name: 'userProperties' } = {
    name: 'userProperties',
    type: PropertyType.Array,
    typeClass: UserProperty,
    defaultValue: [],
    propertyGridGroup: 'specific',
    partOfNavigation: false,
    enumerable: false,
    // The in test matters for flows without that field, such as user actions: they stay enabled,
    // while a page with the field set to false is disabled.
    disabled: flow => hasNotFlowSupport(flow) || ('isUsedAsUserWidget' in flow && !flow.isUsedAsUserWidget)
};
